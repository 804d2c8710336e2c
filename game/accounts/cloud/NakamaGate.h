#pragma once
#include "base/SharedTask.h"

namespace game {

// Decides whether this device uses the game's server. It does if an account was linked on it, or if the cloud save is
// switched on.
class NakamaGate {
 public:
  static bool HasLinkedAccount();
  static bool ShouldRun();
  static void SetLinked(bool linked);
  // Returns true only if the account surely has no login. The server client also says "not linked" if it cannot ask.
  static base::SharedTask<bool> IsSurelyUnlinkedAsync();
};

}  // namespace game
