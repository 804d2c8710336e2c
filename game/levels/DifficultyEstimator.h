#pragma once
#include <array>
#include <vector>

namespace game {
struct LevelCheck;
struct LevelDataGeneratorSettings;
struct RingCheck;

// What makes a ring hard, and how much it counts.
struct DifficultyEstimatorSettings {
  float turnWeight = 1;  // the way to the nearest exit
  float gapWeight = 1;   // how narrow it is
  float exitWeight = 1;  // how few there are
  float trapWeight = 1;  // something deadly where the ball comes down
  float redWeight = 1;   // the deadly share of the ring
  float maxTurn = 180;   // from here on it cannot be harder
  float maxGapSlack = 90;
  float maxExitArc = 180;
  float opaqueRingScore = 0.5f;  // of ready-made rings that no feature rule scores
  float risk = 0.05f;            // chance to fail on the hardest ring
  float sharpness = 2;           // the higher, the less the easier rings count
};

struct LevelScore {
  float score = 0;  // of its rings on average
  float predictedFailRate = 0;
  int opaqueRings = 0;
  std::vector<float> rings;
};

// Scores rings from 0 to 1 by what the validator found, and predicts how many players fail a level.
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
