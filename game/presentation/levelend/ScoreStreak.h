#pragma once
#include <cstdint>

#include "base/Event.h"

namespace game {

// Points of rings passed in a row. They go into the score when the ball lands, and are lost when it dies.
class ScoreStreak {
 public:
  inline static base::Event<int, std::int64_t> Grew;    // passes, pending points
  inline static base::Event<int, std::int64_t> Banked;  // passes, points
  inline static base::Event<> Dropped, Cleared;
  inline static base::Event<> DisplayChanged;  // the score on the screen must be written again

  inline static int Count = 0;
  inline static std::int64_t Pending = 0;
  inline static std::int64_t Unshown = 0;   // in the score already, but not yet on the screen
  inline static bool AnimatesBank = false;  // a view reveals banked points itself

  static bool Enabled();
  static bool MultiplierEnabled();
  static void Award(std::int64_t amount);  // into the streak, or straight into the score when there are no streaks
  static void Add(std::int64_t amount);
  static void Bank();
  static void Drop();
  static void Clear();
  static void Reveal(std::int64_t amount);
};

}  // namespace game
