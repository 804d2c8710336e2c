/*
 * Keeps the held reasons as bits of one number and pauses the clock while any is set. Holding
 * Banner (2) and Settings (8) gives 10; releasing Banner leaves 8, so the pause goes on.
 */
#include "game/common/helpers/GamePause.h"

#include "engine/platform/Clock.h"

namespace game {
using engine::Clock;

static unsigned held = 0;  // one bit for each reason

static unsigned BitOf(GamePause::Reason reason) { return 1u << static_cast<unsigned>(reason); }

void GamePause::Hold(Reason reason) {
  held |= BitOf(reason);
  Clock::SetPaused(true);
}

void GamePause::Release(Reason reason) {
  held &= ~BitOf(reason);
  Clock::SetPaused(held != 0);
}

bool GamePause::IsHeld() { return held != 0; }
bool GamePause::IsHeldBy(Reason reason) { return (held & BitOf(reason)) != 0; }
bool GamePause::IsHeldOnlyBy(Reason reason) { return held == BitOf(reason); }

}  // namespace game
