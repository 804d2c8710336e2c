/*
 * Ends the mission at the finish by stopping the ball, playing sound and vibration, and handing
 * over to MissionLevelScreenManager, which tells a win from a miss.
 */
#include "game/run/missions/LevelEndPlatform.h"

#include <utility>

#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/missions/MissionLevelScreenManager.h"

namespace game {

void LevelEndPlatform::OnReached() {
  // Tests and sets the flag in one step, so later contacts return here.
  if (std::exchange(triggered_, true)) return;
  if (const Ref<mc> ball = Expected<mc>()) ball->StopBall();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Finish);
  HapticController::Play(HapticPreset::Medium);
  if (const auto mission = Expected<MissionLevelScreenManager>()) mission->OnMissionLevelCompleted();
}

}  // namespace game
