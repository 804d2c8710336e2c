#include "game/run/lives/LifeSystemManager.h"

#include <algorithm>

#include "engine/render/Particles.h"
#include "game/common/config/ModeConfigs.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {

void LifeSystemManager::OnStart() {
  const Ref<ReviveManager> revives = ReviveManager::Instance();
  if (revives) revives->OnRevive.Add(this, &LifeSystemManager::GiveLifeBack);
}

// After a revive, the ball has at least one life.
void LifeSystemManager::GiveLifeBack() {
  lives_ = std::max(lives_, 1);
  OnLifeGivenBack.Raise();
}

void LifeSystemManager::ResetForNewLevel() {
  const KWZLifeSystemConfig& config = Config<KWZLifeSystemConfig>();
  enabledForBoss_ = config.EnabledForBOSS;
  enabledForNormal_ = config.EnabledForNormal;
  lives_ = config.StartLives;
}

bool LifeSystemManager::IsEnabled() const {
  if (EndlessGenerator::IsAvailable()) return false;
  const LevelType type = LevelManager::CurrentType();
  return (enabledForBoss_ && type == LevelType::BOSS) || (enabledForNormal_ && type == LevelType::NORMAL);
}

void LifeSystemManager::UseLife(bool effect) {
  --lives_;
  if (effect) {
    HapticController::Play(HapticPreset::Medium);
    const Ref<mc> ball = mc::Instance();
    if (ball && ball->extraSplashDeath) ball->extraSplashDeath->Play();
  }
  OnLifeUsed.Raise(lives_);
}

}  // namespace game
