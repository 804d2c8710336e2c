#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Shows how far the small mission is.
class SingularMissionProgressView : public SingletonMB<SingularMissionProgressView> {
 public:
  void ShowDiskReward(bool) {}
};

}  // namespace game
