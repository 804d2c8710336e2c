/*
 * Keeps the lives of a level. ResetForNewLevel copies the rules from the config, and IsEnabled
 * compares those copies with the type of the current level, so a changed config counts only after
 * the next reset.
 */
#include "game/meta/saga/run/LifeSystemManager.h"

#include "engine/render/Particles.h"
#include "game/config/ModeConfigs.h"
#include "game/kits/HapticController.h"
#include "game/levels/LevelManager.h"
#include "game/tower/ball/mc.h"

namespace game {

void LifeSystemManager::ResetForNewLevel() {
  const KWZLifeSystemConfig& config = Config<KWZLifeSystemConfig>();
  enabledForBOSS = config.EnabledForBOSS;
  enabledForNormal = config.EnabledForNormal;
  lives = config.StartLives;
}

bool LifeSystemManager::IsEnabled() const {
  const LevelType type = LevelManager::CurrentType();
  return (enabledForBOSS && type == LevelType::BOSS) || (enabledForNormal && type == LevelType::NORMAL);
}

void LifeSystemManager::UseLife(bool effect) {
  --lives;
  if (effect) {
    HapticController::Play(HapticPreset::Medium);
    const Ref<mc> ball = mc::Instance();
    if (ball && ball->extraSplashDeath) ball->extraSplashDeath->Play();
  }
  // Raised with or without the effect, and after the subtraction: from 3 lives, listeners hear 2.
  OnLifeUsed.Raise(lives);
}

}  // namespace game
