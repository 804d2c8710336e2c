#include "game/run/finish/ScoreStreak.h"

#include <algorithm>
#include <utility>

#include "game/common/config/ModeConfigs.h"
#include "game/run/ball/PlayerScoreSystem.h"

namespace game {

bool ScoreStreak::Enabled() { return Config<VTL_ScoreStreak>().levelScore; }
bool ScoreStreak::MultiplierEnabled() { return Config<VTL_ScoreStreak>().multiplierScore; }

void ScoreStreak::Award(std::int64_t amount) {
  if (Enabled()) return Add(amount);
  PlayerScoreSystem::SetScore(PlayerScoreSystem::Total() + amount);
}

void ScoreStreak::Add(std::int64_t amount) {
  ++Count;
  Pending += amount;
  Grew.Raise(Count, Pending);
}

void ScoreStreak::Bank() {
  if (Count == 0) return;
  const int passes = std::exchange(Count, 0);
  const std::int64_t points = std::exchange(Pending, 0);
  if (points < 1) return Dropped.Raise();
  if (AnimatesBank) Unshown += points;  // before the score changes, so that the number on the screen does not jump
  PlayerScoreSystem::SetScore(PlayerScoreSystem::Total() + points);
  Banked.Raise(passes, points);
}

void ScoreStreak::Drop() {
  if (Count == 0) return;
  Count = 0;
  Pending = 0;
  Dropped.Raise();
}

void ScoreStreak::Clear() {
  Count = 0;
  Pending = Unshown = 0;
  Cleared.Raise();
  DisplayChanged.Raise();
}

void ScoreStreak::Hold(std::int64_t amount) {
  Unshown += amount;
  DisplayChanged.Raise();
}

void ScoreStreak::Reveal(std::int64_t amount) {
  const std::int64_t shown = std::min(Unshown, amount);
  if (shown < 1) return;
  Unshown -= shown;
  DisplayChanged.Raise();
}

}  // namespace game
