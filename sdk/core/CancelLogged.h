#pragma once
#include "base/Cancellation.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

// Ends work whose callbacks may be anybody's: what they throw is logged with this text, and whoever ends it goes on.
inline void CancelLogged(const base::CancellationSource& work, const LogCategory& log, const char* failure) {
  try {
    work.Cancel();
  } catch (...) {
    log.Exception(std::current_exception(), failure);
  }
}

}  // namespace sdk
