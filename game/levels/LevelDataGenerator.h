#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Random.h"
#include "game/levels/BallModel.h"
#include "game/levels/DifficultyEstimator.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataValidator.h"
#include "game/levels/LevelRequest.h"
#include "game/levels/PieceSet.h"

namespace game {
struct LevelDataGeneratorSettings;

// What one ring of a level should be like.
struct RingTarget {
  float difficulty = 0;
  bool fever = false;   // one of some rings in line, through which the ball falls into fever
  float feverTurn = 0;  // from the ring above, along that line
  bool first = false;
};

// True when gaps there would let the ball fall through rings that should stop it.
using FallTest = std::function<bool(const std::vector<Arc>& worldGaps)>;

// What stands round the place of a new ring.
struct RingPlace {
  const RingData* above = nullptr;
  int previousDirection = 0;              // the way that ring turned from the one above it: 1, -1 or 0
  FallTest unplannedFall = {};            // may be none
  const RingData* windowBelow = nullptr;  // the first ring of a fever stretch, when one begins right below
  float windowStep = 0;                   // its turn from ring to ring
};

struct RingContext {
  float targetDifficulty = 0;
  const RingData* previousRing = nullptr;
  float turnOffset = 0;
  int turnDirection = 0;  // 0: either
  FallTest unplannedFall = {};
  const RingData* windowBelow = nullptr;
  float windowStep = 0;
  Random& random;
  bool aligned = false;  // its gap belongs below that of the ring above
  float feverTurn = 0;
  bool spikes = true;
  bool first = false;
};

// Makes rings of level data that are as hard as wanted and can always be passed. The same seed gives the same rings.
class LevelDataGenerator {
 public:
  LevelDataGenerator(const LevelDataGeneratorSettings& tuning, const BallModel& model,
                     const DifficultyEstimator& judge);

  // A ring that can take the place of an existing one. The level stays as it is.
  RingData RegenerateRing(const LevelData& level, int index, const LevelRequest& request, Random& random) const;

  // A whole level. `keep` may name rings that are to stand at an index; it gives null for the others.
  LevelData Generate(const LevelRequest& request, const std::function<const RingData*(int)>& keep = nullptr) const;

  struct CheckedRing {
    RingData ring;
    RingCheck check;
  };
  // The validator stands below the ring above.
  CheckedRing GenerateRingNear(const RingTarget& target, const RingPlace& place, bool spikes, float spacing,
                               Random& random, const LevelDataValidator& validator) const;
  RingData GenerateRing(const RingContext& context) const;  // one try, without its spacing

  std::vector<RingTarget> PlanLevel(const LevelRequest& request,
                                    const std::function<bool(int)>& locked = nullptr) const;
  std::vector<RingTarget> PlanAsBuilt(const LevelData& level, const LevelRequest& request) const;

  // Makes some rings special, by the rules that the request includes.
  std::vector<const FeatureRule*> IncludedRules(const LevelRequest& request) const;
  RingData RollFeatures(const RingData& ring, const LevelData& level, int index, const std::vector<RingTarget>& targets,
                        const LevelRequest& request, const std::vector<const FeatureRule*>& rules, int seed) const;

  // ---- for authors of levels ----

  // How many rings have each feature that the request includes, and why there are no more: "Glass 2, Moving 0 (chance)"
  std::string FeatureSummary(const LevelData& level, const LevelRequest& request) const;
  // Why no such level can have it; empty when some can.
  std::string WhyNoFeature(FeatureKind kind, const LevelRequest& request) const;
  std::string WhyNonePlaced(const FeatureRule& rule, const LevelData& level, const LevelRequest& request) const;
  // Some of each difficulty at which the level has rings for features.
  const std::vector<RingData>& SampleRings(const LevelRequest& request, const std::vector<RingTarget>& targets) const;

 private:
  struct Fever {
    int windows, length;
    float difficulty, turn;
  };
  Fever FeverOf(const LevelRequest& request) const;
  using Rings = std::vector<const RingData*>;  // null where there is none yet
  RingPlace PlaceOf(const Rings& rings, int index, const std::vector<RingTarget>& targets) const;
  FallTest UnplannedFall(const Rings& rings, int index, const std::vector<RingTarget>& targets) const;

  // A generator for each kind at each ring, so that the draws of one do not shift those of another.
  static Random KindRandom(int seed, FeatureKind kind, int ring);
  static bool CanPlace(const std::vector<RingTarget>& targets, int ring);  // a feature, there

  // Layout, in RingLayout.cpp.
  struct Layout;
  Layout LayGaps(const RingContext& context) const;
  std::vector<int> SplitSolid(int total, int parts, Random& random) const;
  float ChooseRotation(const RingContext& context, const Layout& layout) const;
  float SearchTurn(const RingContext& context, const Layout& layout) const;
  void PaintRed(const RingContext& context, Layout& layout, float rotation) const;
  int SpikeLength(const Layout& layout, const std::vector<bool>& candidates, int cell, int budget,
                  Random& random) const;
  std::vector<SegmentData> SegmentsOf(const Layout& layout) const;

  const LevelDataGeneratorSettings& settings_;
  BallModel ball_;
  DifficultyEstimator estimator_;
  PieceSet gapPieces_, normalPieces_, spikePieces_;
  static constexpr int SamplesPerDifficulty = 4;
  mutable std::map<std::string, std::vector<RingData>> samples_;  // by what was asked for
};

}  // namespace game
