#pragma once
#include <array>
#include <vector>

namespace game {
struct LevelCheck;
struct LevelDataGeneratorSettings;
struct RingCheck;

// What makes a ring hard, with the weight of each feature.
struct DifficultyEstimatorSettings {
  float turnWeight = 1;          // degrees to the nearest exit
  float gapWeight = 1;           // narrow exits
  float exitWeight = 1;          // few exits
  float trapWeight = 1;          // something deadly where the ball lands
  float redWeight = 1;           // the deadly share of the ring
  float maxTurn = 180;           // a larger turn is not harder
  float maxGapSlack = 90;        // a gap that is wider than the ball by more than this is not easier
  float maxExitArc = 180;        // more degrees of exits are not easier
  float opaqueRingScore = 0.5f;  // score of a ready-made ring (RingData::prefab) that is in no FeatureRule
  float risk = 0.05f;            // chance to fail on a ring with the score 1
  float sharpness = 2;           // a higher value gives the easier rings less weight
};

struct LevelScore {
  float score = 0;  // average of the rings
  float predictedFailRate = 0;
  int opaqueRings = 0;  // number of ready-made rings
  std::vector<float> rings;
};

// Scores rings from 0 to 1 by the validator's results, and predicts how many players fail a level.
class DifficultyEstimator {
 public:
  DifficultyEstimator(const DifficultyEstimatorSettings& wanted, const LevelDataGeneratorSettings* rules)
      : settings_(wanted), features_(rules) {}

  std::array<float, 5> Features(const RingCheck& check) const;  // turn, gap, exit, trap, red; each 0 to 1
  float ScoreRing(const RingCheck& check) const;
  float FailRate(const std::vector<float>& ringScores) const;
  LevelScore ScoreLevel(const LevelCheck& check) const;

 private:
  DifficultyEstimatorSettings settings_;
  const LevelDataGeneratorSettings* features_;  // may be null
};

}  // namespace game
