#include "game/run/ball/PlayerScoreSystem.h"

#include <algorithm>
#include <limits>

#include "game/common/helpers/Expected.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/SingularMissionsManager.h"

namespace game {

static OfPlayer<std::int64_t> total;

std::int64_t PlayerScoreSystem::Total() { return total; }

void PlayerScoreSystem::SetTotal(std::int64_t value) {
  if (value == total) return;
  total = value;
  ScoreChanged.Raise(value);
}

void PlayerScoreSystem::SetScore(std::int64_t value) {
  if (const Ref<FSMManager> phases = Expected<FSMManager>(); phases && phases->CurrentPhase == GamePhase::GAME) {
    const std::int64_t gained = std::clamp<std::int64_t>(value - total, 0, std::numeric_limits<int>::max());
    SingularMissionsManager::Report("SCORE_POINTS", static_cast<int>(gained));
  }
  SetTotal(value);
}

}  // namespace game
