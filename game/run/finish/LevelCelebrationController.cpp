#include "game/run/finish/LevelCelebrationController.h"

#include <algorithm>

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/run/effects/ParticleEffects.h"

namespace game {

void LevelCelebrationController::FinishReached(Vec3 position, bool bonusEndEnabled) {
  Celebrate(position - Vec3{0, bonusEndEnabled ? 10.0f : 15.0f, 0});
}
void LevelCelebrationController::DiskRewardReached(Vec3 position) { Celebrate(position - Vec3{0, 10, 0}); }
void LevelCelebrationController::BonusRewardReached(Vec3 position) { Celebrate(position - Vec3{0, 10, 0}); }

void LevelCelebrationController::Celebrate(Vec3 position) {
  if (!celebrationEffect) return;
  std::erase_if(effects_, [](const Ref<GameObject>& effect) { return !effect; });
  GameObject& effect = celebrationEffect.Copy(Place());
  effect.Place().SetPosition(position);
  effect.Place().SetRotation({});
  PlayAll(effect);
  effects_.emplace_back(effect);
  StartRoutine(ReleaseWhenOver(effect));
}

Routine LevelCelebrationController::ReleaseWhenOver(Ref<GameObject> effect) {
  const std::vector<Ref<Particles>> parts = effect->FindAllBelow<Particles>();
  if (parts.empty()) co_return;
  const auto isAlive = [](const Ref<Particles>& part) { return part && part->IsAlive(); };
  co_await NextFrame();
  while (effect && std::any_of(parts.begin(), parts.end(), isAlive)) co_await Seconds(0.25);
  std::erase(effects_, effect);
  if (effect) effect->Destroy();
}

void LevelCelebrationController::ClearEffects() {
  StopRoutines();
  for (const Ref<GameObject>& effect : effects_) {
    if (effect) effect->Destroy();
  }
  effects_.clear();
}

}  // namespace game
