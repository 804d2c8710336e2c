#pragma once
#include <functional>

#include "base/Log.h"

namespace game {

// The gate in front of a level for who plays without a connection.
class PlaneModeController {
 public:
  // Calls back at once, or shows why not.
  static void TryStartGame(std::function<void()> onStart) { onStart(); }
  static void RegisterToInGameDisconnection(std::function<void()>, std::function<void()>) {}
  static void UnregisterFromInGameDisconnection() {}
};

}  // namespace game
