#include "game/meta/saga/missions/LevelEndPlatform.h"

#include <utility>

#include "game/kits/HapticController.h"
#include "game/meta/saga/missions/MissionLevelScreenManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/tower/ball/mc.h"

namespace game {

void LevelEndPlatform::OnReached() {
  if (std::exchange(triggered_, true)) return;
  if (const Ref<mc> ball = mc::Instance()) ball->StopBall();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Finish);
  HapticController::Play(HapticPreset::Medium);
  if (const auto mission = MissionLevelScreenManager::Instance()) mission->OnMissionLevelCompleted();
}

}  // namespace game
