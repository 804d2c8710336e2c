#pragma once
#include "base/Cancellation.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

// Cancels work that may have callbacks of any code. What they throw is logged with this text and does not reach the
// caller.
inline void CancelLogged(const base::CancellationSource& work, const LogCategory& log, const char* failure) {
  try {
    work.Cancel();
  } catch (...) {
    log.Exception(std::current_exception(), failure);
  }
}

}  // namespace sdk
