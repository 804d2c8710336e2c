#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/Game.h"

namespace game {
struct VTL_DynamicDifficultyConfig;

// The results of the player's last levels. Stored as JSON in the preferences.
struct StruggleState {
  // "new" if the player had won no level when this state was first stored, otherwise "existing". Never changes later.
  std::string segment;
  std::vector<int> history;  // oldest first: 1 for a win, 0 for a close fail, -1 for a fail
  int trendAssist = 0;       // help that the history has earned; negative: levels may be harder
  int level = 0;             // level of the last result
  int failsOnLevel = 0;      // fails on that level in a row
  int lastDeathRing = -1;    // ring of the last fail on that level
  std::string configHash;    // hash of the configuration with which this state was created
  static const base::Record& Fields();
};

// How much to change the next level.
struct AssistDecision {
  int assist = 0;  // in steps: positive easier, negative harder
  int trend = 0;   // the part that comes from the results of the last levels
  int pity = 0;    // the part that comes from fails on this level
  int fails = 0;
  int deathRing = -1;
};

// The rules that decide how much help the results of the player earn.
struct StruggleTracker {
  static AssistDecision Decide(const StruggleState& state, int level, const VTL_DynamicDifficultyConfig& config);
  static void Record(StruggleState& state, int level, bool win, float progress, int deathRing,
                     const VTL_DynamicDifficultyConfig& config);
  static int Outcome(bool win, float progress, const VTL_DynamicDifficultyConfig& config);

  static std::string Hash(const VTL_DynamicDifficultyConfig& config);  // the state is reset when this hash changes
  static void ResetLoop(StruggleState& state, const std::string& configHash);  // resets everything except the segment
};

}  // namespace game
