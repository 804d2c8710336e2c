#pragma once
#include <cstdint>

#include "base/Event.h"

namespace game {

// The score. The total grows from level to level while the player wins. A restart after a failure sets it to 0.
class PlayerScoreSystem {
 public:
  inline static base::Event<std::int64_t> ScoreChanged;

  static std::int64_t Total();
  static void SetTotal(std::int64_t value);
  // Like SetTotal, but also reports points that were gained during a run to the missions.
  static void SetScore(std::int64_t value);

  std::int64_t CurrentScore = 0;
  std::int64_t BestScore = 0;
};

}  // namespace game
