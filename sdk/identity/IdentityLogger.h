#pragma once
#include "sdk/core/LogCategory.h"

namespace sdk {

// The logs for sign-ins and for the ids of this device. Never log tokens or account ids.
class IdentityLogger {
 public:
  static LogCategory& Auth();
  static LogCategory& StickyId();
};

}  // namespace sdk
