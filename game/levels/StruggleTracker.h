#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/Game.h"

namespace game {
struct VTL_DynamicDifficultyConfig;

// How the player's last levels went. Kept as JSON in the preferences.
struct StruggleState {
  std::string segment;       // "new" or "existing"; empty until it is decided, once
  std::vector<int> history;  // oldest first: 1 a win, 0 a close fail, -1 a fail
  int trendAssist = 0;       // help that the history earned; negative: the levels may be harder
  int level = 0;             // of the last result
  int failsOnLevel = 0;      // since it was last won
  int lastDeathRing = -1;    // on that level
  std::string configHash;    // of the configuration that the memory was made with
  static const base::Record& Fields();
};

// What the next level shall be like.
struct AssistDecision {
  int assist = 0;  // steps: positive easier, negative harder
  int trend = 0;   // that part of it that the history earned
  int pity = 0;    // and the fails on this level
  int fails = 0;
  int deathRing = -1;
};

// The rules by which results earn help.
struct StruggleTracker {
  static AssistDecision Decide(const StruggleState& state, int level, const VTL_DynamicDifficultyConfig& config);
  static void Record(StruggleState& state, int level, bool win, float progress, int deathRing,
                     const VTL_DynamicDifficultyConfig& config);
  static int Outcome(bool win, float progress, const VTL_DynamicDifficultyConfig& config);

  static std::string Hash(const VTL_DynamicDifficultyConfig& config);          // of all that shapes the memory
  static void ResetLoop(StruggleState& state, const std::string& configHash);  // forgets everything but the segment
};

}  // namespace game
