/*
 * Turns the validator's results into difficulty. A ring's score is the weighted mean of its
 * features, or a fixed value for a ready-made ring. The level's score is the plain mean of its
 * rings, while the fail rate multiplies the chances to survive each ring, so it grows with the
 * number of rings.
 */
#include "game/levels/difficulty/DifficultyEstimator.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "game/levels/LevelDataValidator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {

// Returns 0 for NaN, which a limit of 0 in the settings can cause.
static float Clamp01(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }

std::array<float, 5> DifficultyEstimator::Features(const RingCheck& check) const {
  // The order must match the weights in ScoreRing. With the default limits, a turn of 90 degrees
  // gives 0.5, and a gap slack of 30 gives 1 - 30 / 90, about 0.67.
  return {Clamp01(check.turnNeeded / settings_.maxTurn), 1 - Clamp01(check.gapSlack / settings_.maxGapSlack),
          1 - Clamp01(check.exitArc / settings_.maxExitArc), check.trapUnderGap ? 1.0f : 0.0f, check.redShare};
}

float DifficultyEstimator::ScoreRing(const RingCheck& check) const {
  // Comes before the test for reachability, so a ready-made ring gets its fixed score either way.
  if (check.opaque) {
    const FeatureRule* const rule = features_ ? features_->RuleFor(check.prefab) : nullptr;
    return rule ? rule->score : settings_.opaqueRingScore;
  }
  if (!check.reachable) return 1;
  const std::array weights = {settings_.turnWeight, settings_.gapWeight, settings_.exitWeight, settings_.trapWeight,
                              settings_.redWeight};
  const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
  const std::array found = Features(check);
  return sum > 0 ? std::inner_product(found.begin(), found.end(), weights.begin(), 0.0f) / sum : 0;
}

float DifficultyEstimator::FailRate(const std::vector<float>& ringScores) const {
  float success = 1;
  // With the default risk and sharpness, a score of 0.5 costs 0.05 * 0.25 = 0.0125. Ten such rings
  // give a fail rate of about 0.12.
  for (const float score : ringScores) success *= 1 - Clamp01(settings_.risk * std::pow(score, settings_.sharpness));
  return 1 - success;
}

LevelScore DifficultyEstimator::ScoreLevel(const LevelCheck& check) const {
  LevelScore level;
  for (const RingCheck& ring : check.rings) {
    level.rings.push_back(ScoreRing(ring));
    if (ring.opaque) ++level.opaqueRings;
  }
  if (level.rings.empty()) return level;
  level.score = std::accumulate(level.rings.begin(), level.rings.end(), 0.0f) / static_cast<float>(level.rings.size());
  level.predictedFailRate = FailRate(level.rings);
  return level;
}

}  // namespace game
