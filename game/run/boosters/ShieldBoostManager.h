#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class BoosterFlash;

// The booster that saves the ball from one danger.
class ShieldBoostManager : public KnownFromStart<ShieldBoostManager> {
 public:
  Ref<BoosterFlash> fx;
  void UseBooster();
};

}  // namespace game
