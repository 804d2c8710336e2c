#include "game/run/missions/LevelEndPlatform.h"

#include <utility>

#include "game/common/helpers/HapticController.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/ball/mc.h"
#include "game/run/missions/MissionLevelScreenManager.h"

namespace game {

void LevelEndPlatform::OnReached() {
  if (std::exchange(triggered_, true)) return;
  if (const Ref<mc> ball = mc::Instance()) ball->StopBall();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Finish);
  HapticController::Play(HapticPreset::Medium);
  if (const auto mission = MissionLevelScreenManager::Instance()) mission->OnMissionLevelCompleted();
}

}  // namespace game
