#pragma once
#include "sdk/core/LogCategory.h"

namespace game {

// Who signs in, and the ids of this device. They never log a token, nor whose account it is.
class IdentityLogger {
 public:
  static sdk::LogCategory& Auth();
  static sdk::LogCategory& StickyId();
};

}  // namespace game
