#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Random.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataValidator.h"
#include "game/levels/difficulty/BallModel.h"
#include "game/levels/difficulty/DifficultyEstimator.h"
#include "game/levels/making/LevelRequest.h"
#include "game/levels/making/PieceSet.h"

namespace game {
struct LevelDataGeneratorSettings;

// The wanted properties of one ring.
struct RingTarget {
  float difficulty = 0;
  // True: the ring is part of a fever stretch. This is a row of rings whose gaps lie below each other, so that the ball
  // falls through all of them and gets into fever.
  bool fever = false;
  float feverTurn = 0;  // degrees between the gaps of this ring and of the ring above in the stretch
  bool first = false;   // true: the first ring of the level
};

// Returns true if gaps at these angles would let the ball fall through rings that should stop it.
using FallTest = std::function<bool(const std::vector<Arc>& worldGaps)>;

// The rings around a new ring.
struct RingPlace {
  const RingData* above = nullptr;
  int previousDirection = 0;              // direction in which `above` turned from the ring above it: 1, -1 or 0
  FallTest unplannedFall = {};            // may be empty
  const RingData* windowBelow = nullptr;  // the ring below if it begins a fever stretch, otherwise null
  float windowStep = 0;                   // `feverTurn` of this stretch
};

// The arguments of GenerateRing: values of RingTarget and RingPlace, and the turn that GenerateRingNear has drawn.
struct RingContext {
  float targetDifficulty = 0;
  const RingData* previousRing = nullptr;
  float turnOffset = 0;   // added to the usual turn from the ring above, in degrees
  int turnDirection = 0;  // 1 or -1; 0: either
  FallTest unplannedFall = {};
  const RingData* windowBelow = nullptr;
  float windowStep = 0;
  Random& random;
  bool aligned = false;  // true: a gap must be below the gap of the ring above
  float feverTurn = 0;
  bool spikes = true;
  bool first = false;
};

// Generates rings that the ball can pass, with nearly the wanted difficulty. The same seed gives the same rings.
class LevelDataGenerator {
 public:
  LevelDataGenerator(const LevelDataGeneratorSettings& tuning, const BallModel& model,
                     const DifficultyEstimator& judge);

  // Returns a ring that can replace an existing one. Does not change the level.
  RingData RegenerateRing(const LevelData& level, int index, const LevelRequest& request, Random& random) const;

  // Returns a whole level. `keep` may return a fixed ring for an index, or null.
  LevelData Generate(const LevelRequest& request, const std::function<const RingData*(int)>& keep = nullptr) const;

  struct CheckedRing {
    RingData ring;
    RingCheck check;
  };
  // Generates a ring with nearly the wanted difficulty. The validator must have accepted the ring above.
  CheckedRing GenerateRingNear(const RingTarget& target, const RingPlace& place, bool spikes, float spacing,
                               Random& random, const LevelDataValidator& validator) const;
  // Generates a ring once, without checking the result. The caller sets its spacing.
  RingData GenerateRing(const RingContext& context) const;

  // Plans the rings of a new level: their difficulty and the fever stretches. Fever stretches avoid `locked` rings.
  std::vector<RingTarget> PlanLevel(const LevelRequest& request,
                                    const std::function<bool(int)>& locked = nullptr) const;
  // The same for an existing level: keeps its fever stretches.
  std::vector<RingTarget> PlanAsBuilt(const LevelData& level, const LevelRequest& request) const;

  // IncludedRules returns the rules of the features that the request includes. RollFeatures makes a ring special by
  // these rules, or returns it unchanged.
  std::vector<const FeatureRule*> IncludedRules(const LevelRequest& request) const;
  RingData RollFeatures(const RingData& ring, const LevelData& level, int index, const std::vector<RingTarget>& targets,
                        const LevelRequest& request, const std::vector<const FeatureRule*>& rules, int seed) const;

  // ---- for authors of levels ----

  // Returns the number of rings with each included feature, and why there are none or no more: "Glass 2, Moving 0
  // (chance)".
  std::string FeatureSummary(const LevelData& level, const LevelRequest& request) const;
  // Returns why no level for this request can have the feature; empty if some can.
  std::string WhyNoFeature(FeatureKind kind, const LevelRequest& request) const;
  std::string WhyNonePlaced(const FeatureRule& rule, const LevelData& level, const LevelRequest& request) const;
  // Returns a few example rings for each difficulty in `targets`. Leaves out targets that cannot have a feature.
  const std::vector<RingData>& SampleRings(const LevelRequest& request, const std::vector<RingTarget>& targets) const;

 private:
  struct Fever {
    int windows, length;
    float difficulty, turn;
  };
  Fever FeverOf(const LevelRequest& request) const;
  using Rings = std::vector<const RingData*>;  // null where no ring exists yet
  RingPlace PlaceOf(const Rings& rings, int index, const std::vector<RingTarget>& targets) const;
  FallTest UnplannedFall(const Rings& rings, int index, const std::vector<RingTarget>& targets) const;

  // Returns a separate random generator for each kind and ring, so that the draws of one kind do not affect the others.
  static Random KindRandom(int seed, FeatureKind kind, int ring);
  static bool CanPlace(const std::vector<RingTarget>& targets, int ring);  // true if that ring can have a feature

  // The layout of a ring. These functions are in RingLayout.cpp.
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
  mutable std::map<std::string, std::vector<RingData>> samples_;  // results of SampleRings
};

}  // namespace game
