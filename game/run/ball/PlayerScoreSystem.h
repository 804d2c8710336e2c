#pragma once
#include <cstdint>

#include "base/Event.h"

namespace game {

// The score. The total grows from level to level while the player wins. Leaving a lost level sets it to 0, except for a
// mission.
class PlayerScoreSystem {
 public:
  inline static base::Event<std::int64_t> ScoreChanged;

  static std::int64_t Total();
  static void SetTotal(std::int64_t value);
  // Like SetTotal. During a run, also tells the missions how many points were gained.
  static void SetScore(std::int64_t value);

  std::int64_t CurrentScore = 0;
  std::int64_t BestScore = 0;
};

}  // namespace game
