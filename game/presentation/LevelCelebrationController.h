#pragma once
#include "game/Game.h"

namespace game {

// Confetti and the like at the end of a level, on the tower's own object.
class LevelCelebrationController : public Component {
 public:
  void FinishReached(Vec3 position, bool bonusEndEnabled);
  void DiskRewardReached(Vec3 position);
  void BonusRewardReached(Vec3 position);
  void ClearEffects();
};

}  // namespace game
