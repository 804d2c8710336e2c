#pragma once
#include "base/SharedEvent.h"
#include "server/offers/common/OffersLogger.h"

namespace server {

class OfferEventDispatch {
 public:
  // Calls each subscriber; what one throws is logged with this text.
  template <class... Args>
  static void InvokeSafely(const base::SharedEvent<void(Args...)>& event, const char* errorMessage,
                           std::type_identity_t<Args>... args) {
    const auto report = [errorMessage](const std::exception_ptr& error) { OffersLog().Exception(error, errorMessage); };
    event.RaiseReporting(report, std::forward<Args>(args)...);
  }
};

}  // namespace server
