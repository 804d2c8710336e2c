#pragma once
#include <type_traits>

#include "base/SharedEvent.h"
#include "sdk/core/LogCategory.h"

namespace server {

// Raises an event. What a subscriber throws is logged with `failure`, and the others are still called.
template <class... Args>
void RaiseLogged(const base::SharedEvent<void(Args...)>& event, const sdk::LogCategory& log, const char* failure,
                 std::type_identity_t<Args>... args) {
  const auto report = [&](const std::exception_ptr& error) { log.Exception(error, failure); };
  event.RaiseReporting(report, args...);
}

}  // namespace server
