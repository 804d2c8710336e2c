/*
 * Turns the drag of each frame into swooshes, spaced by a cooldown that a change of direction
 * shortens.
 */
#include "game/presentation/PlayerRotateSound.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "game/config/SoundConfigs.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/tower/PlayerController.h"

namespace game {

void PlayerRotateSound::OnFrame() {
  const Ref<PlayerController> input = PlayerController::Instance();
  if (!Config<SoundsList>().RotatingSound || !input) return;
  constexpr double shortestPause = 0.2;
  const float drag = input->GetLastDeltaDrag();
  if (std::abs(drag) < dragThreshold) return;
  const int direction = drag > 0 ? 1 : -1;
  const double silence = Clock::GameTime() - _lastTimePlayed;
  // With the default cooldown, a steady drag sounds every 0.5 seconds and a reversal after 0.2. A
  // reversal at 0.1 is silent and not remembered, so it can still sound once 0.2 is reached.
  const bool turnedBack = direction != _lastDragDirection && silence >= shortestPause;
  if (silence < soundCooldown && !turnedBack) return;
  if (const auto sounds = SagaMapSoundManager::Instance()) sounds->PlaySoundEffect(SagaMapSoundEffectType::Swoosh, 1);
  _lastDragDirection = direction;
  _lastTimePlayed = Clock::GameTime();
}

}  // namespace game
