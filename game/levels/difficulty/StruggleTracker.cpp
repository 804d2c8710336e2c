/*
 * Turns the results of the player into a number of help steps. Record adds each result to the
 * state: it counts fails on the current level and moves a slow trend by the average of recent
 * results. Decide only reads that state and combines both parts with the fixed help and the limits
 * of the configuration. Hash and ResetLoop let a caller start afresh when the rules behind the
 * stored state change.
 */
#include "game/levels/difficulty/StruggleTracker.h"

#include <algorithm>
#include <numeric>

#include "base/Text.h"
#include "game/common/config/LevelConfigs.h"

namespace game {

RECORD_FIELDS(StruggleState, segment, history, trendAssist, level, failsOnLevel, lastDeathRing, configHash)

static int ClampAssist(int assist, const VTL_DynamicDifficultyConfig& config) {
  // A negative limit counts as 0. This keeps the lower bound at or below the upper one, which
  // std::clamp requires.
  return std::clamp(assist, -std::max(config.maxChallenge, 0), std::max(config.maxAssist, 0));
}

AssistDecision StruggleTracker::Decide(const StruggleState& state, int level,
                                       const VTL_DynamicDifficultyConfig& config) {
  AssistDecision decision;
  if (level < config.fromLevel || level > config.toLevel) return decision;
  if (config.adaptive) {
    // Fails count only for the level they happened on. On another level, the fails stay 0 and the
    // death ring stays -1.
    if (state.level == level) {
      decision.fails = state.failsOnLevel;
      decision.deathRing = state.lastDeathRing;
    }
    const int failsForHelp = level <= config.earlyLevelsTo ? config.pityFailsEarly : config.pityFailsLate;
    // Whole steps only: with 3 fails per step, 7 fails give 2. A setting below 1 turns this help
    // off.
    decision.pity = failsForHelp >= 1 ? decision.fails / failsForHelp : 0;
    decision.trend = state.trendAssist;
  }
  // Fails on this level earn help (`pity`). A negative trend, which comes from earlier wins, does not reduce this help.
  int assist = decision.pity > 0 ? decision.pity + std::max(decision.trend, 0) : decision.trend;
  if (level < config.challengeFromLevel) assist = std::max(assist, 0);
  const bool hasFixedHelp =
      config.staticAssist >= 1 && level >= config.staticFromLevel && level <= config.staticToLevel;
  // Fixed help is a minimum and is not added to earned help. It also applies if `adaptive` is off.
  if (hasFixedHelp) assist = std::max(assist, config.staticAssist);
  decision.assist = ClampAssist(assist, config);
  return decision;
}

int StruggleTracker::Outcome(bool win, float progress, const VTL_DynamicDifficultyConfig& config) {
  if (win) return 1;
  return progress >= config.nearMissProgress ? 0 : -1;
}

void StruggleTracker::Record(StruggleState& state, int level, bool win, float progress, int deathRing,
                             const VTL_DynamicDifficultyConfig& config) {
  // Must run before the new fail is counted, so that the first fail on another level gives 1.
  if (win || level != state.level) {
    state.failsOnLevel = 0;
    state.lastDeathRing = -1;
  }
  state.level = level;
  if (!win) {
    ++state.failsOnLevel;
    state.lastDeathRing = deathRing;
  }

  std::vector<int>& history = state.history;
  history.push_back(Outcome(win, progress, config));
  // Keeps at least one result, so the mean below never divides by zero.
  const int tooMany = static_cast<int>(history.size()) - std::max(config.historyLength, 1);
  if (tooMany > 0) history.erase(history.begin(), history.begin() + tooMany);
  if (static_cast<int>(history.size()) <= config.gracePeriod) return;

  const double sum = std::accumulate(history.begin(), history.end(), 0.0);
  const float mean = static_cast<float>(sum / static_cast<double>(history.size()));
  // The trend moves by at most one step per result. The history 1, -1, -1, 0 has a mean of -0.25,
  // which earns help if `raiseTrend` is -0.25 or higher.
  if (mean <= config.raiseTrend) {
    ++state.trendAssist;
  } else if (mean >= config.lowerTrend) {
    --state.trendAssist;
  }
  state.trendAssist = ClampAssist(state.trendAssist, config);
}

// Does not depend on the language of the phone. Otherwise a change of language would reset the player's state.
std::string StruggleTracker::Hash(const VTL_DynamicDifficultyConfig& config) {
  // The level range and the fixed help are left out, so a change of these keeps the player's
  // state.
  const std::string text = base::Format(
      "{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}", config.adaptive ? "True" : "False", config.earlyLevelsTo,
      config.pityFailsEarly, config.pityFailsLate, config.historyLength, config.gracePeriod, config.nearMissProgress,
      config.raiseTrend, config.lowerTrend, config.maxAssist, config.maxChallenge, config.challengeFromLevel);
  return base::Fingerprint(text);
}

void StruggleTracker::ResetLoop(StruggleState& state, const std::string& configHash) {
  StruggleState fresh;
  fresh.segment = state.segment;
  fresh.configHash = configHash;
  state = fresh;
}

}  // namespace game
