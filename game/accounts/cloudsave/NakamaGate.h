#pragma once
#include "base/SharedTask.h"

namespace game {

// Decides whether this device uses the game's server. It does if an account is linked on this device, or if the tuning
// switches the cloud save on.
class NakamaGate {
 public:
  static bool HasLinkedAccount();
  static bool ShouldRun();
  static void SetLinked(bool linked);
  // Returns true if no account is linked on this device, or if the server says that the account has no login. Returns
  // false if the server cannot be asked, for example because the server client does not run.
  static base::SharedTask<bool> IsSurelyUnlinkedAsync();
};

}  // namespace game
