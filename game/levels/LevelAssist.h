#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/levels/DifficultyEstimator.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataValidator.h"

namespace game {
class LevelDataGenerator;
struct AssistDecision;
struct FeatureVariant;
struct LevelDataGeneratorSettings;
struct LevelDataSettings;
struct VTL_DynamicDifficultyConfig;

// Makes a copy of a level easier or harder, until the wanted share of players fails it. The same call returns the same
// level, and every result can be won. DynamicDifficulty calls it before it builds a level.
class LevelAssist {
 public:
  struct Result {
    LevelData level;
    std::vector<std::string> levers;  // short names of the changes
    float baseFail = 0, target = 0, reachedFail = 0;
    int obstacles = 0;   // ready-made rings replaced or added
    int spikes = 0;      // rings that lost their deadly pieces, or got one
    int edgeSpikes = 0;  // the same for pieces beside gaps
    int gaps = 0;        // widened, or narrowed
    int gapSkipped = 0;  // gaps left unchanged because no mesh fits
    int fever = 0;       // stretches of rings in line
    int steps = 0;       // edits tried
    bool balanced = false;
  };
  static Result Apply(const LevelData& source, const AssistDecision& decision,
                      const VTL_DynamicDifficultyConfig& config, const LevelDataSettings& settings, bool bonus = false);

  // True: takes the best edit first, not one kind after another.
  static bool IsBalanced(const VTL_DynamicDifficultyConfig& config);
  // Wanted change of the fail rate; negative: fewer fails.
  static float TargetShare(int assist, const VTL_DynamicDifficultyConfig& config);
  static float HardPoints(int assist, const VTL_DynamicDifficultyConfig& config);
  static float BonusPoints(int assist, const VTL_DynamicDifficultyConfig& config);
  static std::vector<std::string> Levers(const std::string& order);  // the known names of a list, in its order

  // ---- trying ----

  using Edit = std::optional<RingData>;  // the ring that replaces another; empty if impossible
  using EditOf = std::function<Edit(int ring)>;

  // Scores rings. After a change, scores only the rings that it affects.
  class Scorer {
   public:
    Scorer(std::vector<RingData>& scored, const BallModel& model, const DifficultyEstimator& judge);
    float FailRate() const { return estimator_.FailRate(scores_); }
    float Score() const;  // average of the rings
    bool Beatable() const;
    float RingScore(int ring) const { return scores_[static_cast<std::size_t>(ring)]; }

    struct Saved {
      std::vector<RingCheck> checks;
      std::vector<float> scores;
    };
    Saved Save() const { return {checks_, scores_}; }
    void Restore(Saved saved);
    void Update(int from, int last);  // scores again after the rings `from` to `last` were changed

   private:
    std::vector<RingData>& rings_;
    BallModel ball_;
    DifficultyEstimator estimator_;
    std::vector<RingCheck> checks_;
    std::vector<float> scores_;
  };
  using Test = std::function<bool(const Scorer&)>;  // must hold after an edit; otherwise the edit is undone

  // Keeps edits that bring the fail rate closer to the target.
  class Search {
   public:
    static constexpr int MaxSteps = 128, BonusHardSteps = 256, MaxPasses = 4;

    Search(std::vector<RingData>& edited, Scorer& judge) : rings(edited), scorer(judge) {}
    bool Reached() const;
    bool IsOver() const { return Reached() || steps_ >= maxSteps; }
    int Steps() const { return steps_; }

    bool TryReplace(int ring, const Edit& edit, const Test& allowed);
    // Gain of the edit, without keeping it; 0 if it is not allowed.
    float Trial(int ring, const Edit& edit, const Test& allowed);
    void Apply(int ring, const Edit& edit);
    // Returns how many edits were kept.
    int Each(const std::vector<int>& order, const EditOf& edit, const Test& allowed);
    int Repeat(const std::function<int()>& pass);  // repeats until nothing more is gained

    std::vector<RingData>& rings;
    Scorer& scorer;
    float target = 0;
    bool easier = false;
    int maxSteps = MaxSteps;

   private:
    float Gain(int ring, const RingData& edit, const Test& allowed);  // returns the gain, and leaves the edit in place

    int steps_ = 0;
  };

  // An edit that is made when its turn comes, from the rings as they are then.
  struct Candidate {
    int ring = 0;
    std::function<Edit()> build;
  };
  using Candidates = std::function<std::optional<Candidate>()>;  // returns the next candidate; empty at the end
  // Goes through a list up to `most` times. Makes the list again each time, and stops after a round without a gain.
  static Candidates Rounds(int most, const std::function<std::vector<Candidate>()>& list, const int& gained);
  static void Balance(Search& search, const std::vector<std::string>& levers,
                      const std::function<Candidates(const std::string& lever)>& candidates, int deathRing,
                      float deathBonus, const Test& allowed, Result& result);

  // ---- single rings ----

  static std::vector<int> EdgePieces(const RingData& ring, SegmentType type);  // beside a gap
  static std::vector<bool> FeverRuns(const std::vector<RingData>& rings);  // rings that belong to three or more in line
  // true for a ready-made ring that moves
  static bool IsDanger(const RingData& ring, const LevelDataGeneratorSettings& making);
  static std::vector<const FeatureVariant*> DangerVariants(const LevelDataSettings& settings);

  static Edit EdgeToSafe(const RingData& ring, int piece, const LevelDataSettings& settings);
  static Edit WithoutRed(const RingData& ring, const LevelDataSettings& settings);
  static Edit ResizeGap(const RingData& ring, float delta, const LevelDataSettings& settings, Result& result);
  // Never replaces the first or the last ring, or a ring beside another ready-made one.
  static Edit Obstacle(const std::vector<RingData>& rings, int index,
                       const std::vector<const FeatureVariant*>& variants);
  static RingData PlainRing(const LevelDataGenerator& generator, const LevelData& level, int index,
                            const Scorer& scorer);

  // Adds a deadly piece beside a gap or within a safe piece, where it is fair: never below a gap of the ring above.
  // `halfBall` is half the ball's width, in degrees of a ring.
  static Edit Slice(const RingData& ring, const RingData& above, float halfBall, const LevelDataSettings& settings,
                    bool atEdge);
  static bool CanSlice(const LevelData& level, const LevelDataSettings& settings);

  // The steps of a slice: where in a safe piece the red may begin, best first; how two safe pieces side by side can be
  // cut anew around it; two safe pieces of nearly the same size, or none; the cut itself, which gives the red; and
  // whether it is fair.
  struct Split {
    std::vector<float> arcs;
    std::size_t redIndex;
  };
  static std::vector<float> SliceOffsets(const SegmentData& piece, float size, const std::vector<Arc>& gaps,
                                         bool atEdge);
  static std::vector<Split> SpanSplits(const SegmentData& first, const SegmentData& second, float size,
                                       const std::vector<Arc>& gaps, bool atEdge, const LevelDataSettings& settings);
  static std::vector<float> EvenSplit(float total, const std::string& style, const LevelDataSettings& settings);
  static const SegmentData& Cut(RingData& ring, std::size_t index, float offset, float size);
  static bool Fits(const RingData& copy, const SegmentData& red, const std::vector<Arc>& exits);
  static std::vector<Arc> Exits(const RingData& above, float halfBall);  // where the ball may come down
  static float RedShare(const RingData& ring);

  // ---- whole levels ----

  static void Ease(Search& search, LevelData& level, int deathRing, const VTL_DynamicDifficultyConfig& config,
                   const LevelDataSettings& settings, const BallModel& ball, const DifficultyEstimator& estimator,
                   Result& result);
  // Returns 1 if a window was added, 0 if it would have made the level harder. `scorer` must belong to `rings`.
  static int AddFever(std::vector<RingData>& rings, Scorer& scorer, const VTL_DynamicDifficultyConfig& config,
                      bool opensNoDanger = false);
  // Returns its first ring.
  static int AddFeverWindow(std::vector<RingData>& rings, const VTL_DynamicDifficultyConfig& config);
  static void Harden(Search& search, const std::vector<RingData>& source, const VTL_DynamicDifficultyConfig& config,
                     const LevelDataSettings& settings, Result& result, const std::string& order);
  // Replaces suitable rings by ready-made ones that move, the easiest first. Returns how many were kept.
  static int AddObstacles(Search& search, const LevelDataSettings& settings, const std::function<bool(int ring)>& free,
                          const Test& allowed);
};

}  // namespace game
