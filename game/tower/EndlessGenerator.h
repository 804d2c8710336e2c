#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The tower without an end.
class EndlessGenerator : public SingletonMB<EndlessGenerator> {
 public:
  inline static Event<> OnStateChanged;  // a run or its screen before begins; others raise it too

  int level = 1;

  static bool IsActive() { return false; }    // an endless run is on
  static bool IsSelected() { return false; }  // the next run will be one
  static void ResetSession() {}
  void Run() {}
  void SuspendForLevelTransition() {}
  void PrepareForNewLevel() {}
};

}  // namespace game
