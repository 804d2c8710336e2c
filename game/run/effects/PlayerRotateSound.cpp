#include "game/run/effects/PlayerRotateSound.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "game/common/config/SoundConfigs.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/controls/PlayerController.h"

namespace game {

void PlayerRotateSound::OnFrame() {
  if (!Config<SoundsList>().RotatingSound || (!drag && !playerController)) return;
  constexpr double shortestPause = 0.2;
  const float way = drag ? drag() : playerController->GetLastDeltaDrag();
  if (way == 0 || std::abs(way) < dragThreshold) return;
  const int direction = way > 0 ? 1 : -1;
  const double silence = Clock::GameTime() - lastTimePlayed_;
  const bool turnedBack = direction != lastDragDirection_ && silence >= shortestPause;
  if (silence < soundCooldown && !turnedBack) return;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  lastDragDirection_ = direction;
  lastTimePlayed_ = Clock::GameTime();
}

}  // namespace game
