#pragma once
#include <cstdint>

#include "base/Event.h"

namespace game {

// The score. The total grows from level to level while the player wins; a restart after a failure takes it back to 0.
class PlayerScoreSystem {
 public:
  inline static base::Event<std::int64_t> ScoreChanged;

  static std::int64_t Total();
  static void SetTotal(std::int64_t value);
  static void SetScore(std::int64_t value);  // like SetTotal, and reports the gain during the run to the missions

  std::int64_t CurrentScore = 0;
  std::int64_t BestScore = 0;
};

}  // namespace game
