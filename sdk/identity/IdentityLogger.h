#pragma once
#include "sdk/core/LogCategory.h"

namespace game {

// The logs for sign-ins and for the ids of this device. Never log tokens or account ids.
class IdentityLogger {
 public:
  static sdk::LogCategory& Auth();
  static sdk::LogCategory& StickyId();
};

}  // namespace game
