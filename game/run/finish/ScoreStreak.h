#pragma once
#include <cstdint>

#include "base/Event.h"

namespace game {

// Collects the points of rings that the ball passes in a row. They are added to the score when the ball lands, and lost
// when it dies.
class ScoreStreak {
 public:
  inline static base::Event<int, std::int64_t> Grew;    // with the number of passed rings and the pending points
  inline static base::Event<int, std::int64_t> Banked;  // with the number of passed rings and their points
  inline static base::Event<> Dropped, Cleared;
  inline static base::Event<> DisplayChanged;  // raised when Unshown decreases: update the score on the screen

  inline static int Count = 0;
  inline static std::int64_t Pending = 0;
  inline static std::int64_t Unshown = 0;   // points that are in the score but not on the screen yet
  inline static bool AnimatesBank = false;  // true: a view adds banked points to the screen itself, with Reveal

  static bool Enabled();
  static bool MultiplierEnabled();
  // Adds the points to the streak, or directly to the score if streaks are disabled.
  static void Award(std::int64_t amount);
  static void Add(std::int64_t amount);
  static void Bank();
  static void Drop();
  static void Clear();
  static void Hold(std::int64_t amount);  // takes points off the screen, not off the score, until Reveal
  static void Reveal(std::int64_t amount);
};

}  // namespace game
