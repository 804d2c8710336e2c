#pragma once
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// Shows confetti at the end of a level. Place it on the object of the tower.
class LevelCelebrationController : public Component {
 public:
  Template celebrationEffect;

  void FinishReached(Vec3 position, bool bonusEndEnabled);
  void DiskRewardReached(Vec3 position);
  void BonusRewardReached(Vec3 position);
  void ClearEffects();

 protected:
  void OnDestroyed() override { ClearEffects(); }

 private:
  void Celebrate(Vec3 position);
  Routine ReleaseWhenOver(Ref<GameObject> effect);

  std::vector<Ref<GameObject>> effects_;
};

}  // namespace game
