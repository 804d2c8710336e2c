#pragma once
#include "base/SharedTask.h"

namespace game {

// Whether this device has anything to do with the game's server: an account was linked on it, or the cloud save is
// switched on. Everybody else plays without one.
class NakamaGate {
 public:
  static bool HasLinkedAccount();
  static bool ShouldRun();
  static void SetLinked(bool linked);
  // The server client says "not linked" also when it cannot ask. Whether that is so.
  static base::SharedTask<bool> IsSurelyUnlinkedAsync();
};

}  // namespace game
