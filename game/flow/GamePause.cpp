#include "game/flow/GamePause.h"

#include "engine/platform/Clock.h"

namespace game {
using engine::Clock;

static unsigned held = 0;  // a bit for each reason
static float scaleBefore = 1;

static unsigned BitOf(GamePause::Reason reason) { return 1u << static_cast<unsigned>(reason); }

void GamePause::Hold(Reason reason) {
  if (!held) scaleBefore = Clock::TimeScale();
  held |= BitOf(reason);
  Clock::SetTimeScale(0);
}

void GamePause::Release(Reason reason) {
  if (!(held & BitOf(reason))) return;
  held &= ~BitOf(reason);
  if (!held) Clock::SetTimeScale(scaleBefore);
}

bool GamePause::IsHeld() { return held != 0; }

void GamePause::SetPace(float timeScale) {
  if (held) {
    scaleBefore = timeScale;
  } else {
    Clock::SetTimeScale(timeScale);
  }
}

}  // namespace game
