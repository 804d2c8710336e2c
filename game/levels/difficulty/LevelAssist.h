#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/levels/LevelData.h"
#include "game/levels/LevelDataValidator.h"
#include "game/levels/difficulty/DifficultyEstimator.h"

namespace game {
class LevelDataGenerator;
struct AssistDecision;
struct FeatureVariant;
struct LevelDataGeneratorSettings;
struct LevelDataSettings;
struct VTL_DynamicDifficultyConfig;

// Makes a copy of a level easier or harder, to bring the share of players that fail it to the wanted one. The same call
// returns the same level, and every result can be won. DynamicDifficulty calls Apply before a level is built.
class LevelAssist {
 public:
  struct Result {
    LevelData level;
    std::vector<std::string> levers;  // short names of the changes
    float baseFail = 0, target = 0, reachedFail = 0;
    int obstacles = 0;   // moving ready-made rings (RingData::prefab) that were removed or added
    int spikes = 0;      // rings that lost their deadly pieces, or got one
    int edgeSpikes = 0;  // the same for pieces beside gaps
    int gaps = 0;        // gaps that were widened or narrowed
    int gapSkipped = 0;  // failed attempts to change a gap, since no mesh fits
    int fever = 0;       // fever stretches added
    int steps = 0;       // edits tried
    bool balanced = false;
  };
  static Result Apply(const LevelData& source, const AssistDecision& decision,
                      const VTL_DynamicDifficultyConfig& config, const LevelDataSettings& settings, bool bonus = false);

  // True: takes the best edit of all kinds first. False: tries one kind after another.
  static bool IsBalanced(const VTL_DynamicDifficultyConfig& config);
  // Returns the wanted change of the fail rate as a fraction of this rate; negative if fewer players should fail.
  static float TargetShare(int assist, const VTL_DynamicDifficultyConfig& config);
  // Return an amount that is added to the fail rate to make a level harder: 0.1 raises a rate of 20 % to 30 %. Bonus
  // levels use BonusPoints. Ordinary levels use TargetShare, or HardPoints if it gives a higher rate.
  static float HardPoints(int assist, const VTL_DynamicDifficultyConfig& config);
  static float BonusPoints(int assist, const VTL_DynamicDifficultyConfig& config);
  // Splits a text such as VTL_DynamicDifficultyConfig::easyOrder into names of edits. Leaves out unknown names.
  static std::vector<std::string> Levers(const std::string& order);

  // ---- trying edits ----

  using Edit = std::optional<RingData>;  // the ring that replaces another ring; empty if the edit is impossible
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
    void Update(int from, int last);  // updates the scores after a change of the rings `from` to `last`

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
    // Returns the gain of the edit without keeping it; 0 if the edit is not allowed.
    float Trial(int ring, const Edit& edit, const Test& allowed);
    void Apply(int ring, const Edit& edit);
    // Returns how many edits were kept.
    int Each(const std::vector<int>& order, const EditOf& edit, const Test& allowed);
    int Repeat(const std::function<int()>& pass);  // repeats the pass while it gains, at most MaxPasses times

    std::vector<RingData>& rings;
    Scorer& scorer;
    float target = 0;
    bool easier = false;
    int maxSteps = MaxSteps;

   private:
    float Gain(int ring, const RingData& edit, const Test& allowed);  // returns the gain, and leaves the edit in place

    int steps_ = 0;
  };

  // An edit that is built only when it is tried, from the rings at that time.
  struct Candidate {
    int ring = 0;
    std::function<Edit()> build;
  };
  using Candidates = std::function<std::optional<Candidate>()>;  // returns the next candidate; empty at the end
  // Goes through a list up to `most` times. Builds the list again for each round, and stops after a round without a
  // gain.
  static Candidates Rounds(int most, const std::function<std::vector<Candidate>()>& list, const int& gained);
  static void Balance(Search& search, const std::vector<std::string>& levers,
                      const std::function<Candidates(const std::string& lever)>& candidates, int deathRing,
                      float deathBonus, const Test& allowed, Result& result);

  // ---- single rings ----

  static std::vector<int> EdgePieces(const RingData& ring, SegmentType type);  // indexes of the pieces beside a gap
  // True for each ring that belongs to a row of three or more aligned rings.
  static std::vector<bool> FeverRuns(const std::vector<RingData>& rings);
  // True for a ready-made ring of the kind Moving, AutoFlip, InOut or TurningWall.
  static bool IsDanger(const RingData& ring, const LevelDataGeneratorSettings& making);
  static std::vector<const FeatureVariant*> DangerVariants(const LevelDataSettings& settings);

  static Edit EdgeToSafe(const RingData& ring, int piece, const LevelDataSettings& settings);
  static Edit WithoutRed(const RingData& ring, const LevelDataSettings& settings);
  static Edit ResizeGap(const RingData& ring, float delta, const LevelDataSettings& settings, Result& result);
  // Returns one of the ready-made rings in `variants` in place of the ring `index`. Impossible for the first and the
  // last ring, and beside another ready-made ring.
  static Edit Obstacle(const std::vector<RingData>& rings, int index,
                       const std::vector<const FeatureVariant*>& variants);
  static RingData PlainRing(const LevelDataGenerator& generator, const LevelData& level, int index,
                            const Scorer& scorer);

  // Adds a deadly piece beside a gap or within a safe piece, but never below a gap of the ring above, since that would
  // be unfair. `halfBall` is half the ball's width, in degrees of a ring.
  static Edit Slice(const RingData& ring, const RingData& above, float halfBall, const LevelDataSettings& settings,
                    bool atEdge);
  static bool CanSlice(const LevelData& level, const LevelDataSettings& settings);

  // The steps of a slice. SliceOffsets returns where in a safe piece the deadly piece may begin, best first. SpanSplits
  // returns how two neighbouring safe pieces can be cut again around it. EvenSplit returns two safe pieces of nearly
  // the same size, or nothing. Cut makes the cut and returns the deadly piece. Fits checks whether the result is fair.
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
  // Adds a fever stretch, unless there is no room or the level would become harder. Returns 1 if it was added,
  // otherwise 0. `scorer` must belong to `rings`. For `opensNoDanger` see LevelDataSettings.
  static int AddFever(std::vector<RingData>& rings, Scorer& scorer, const VTL_DynamicDifficultyConfig& config,
                      bool opensNoDanger = false);
  // Aligns some rings, so that the ball can fall into fever. Returns the index of the first of these rings, or -1 if
  // there is no room.
  static int AddFeverWindow(std::vector<RingData>& rings, const VTL_DynamicDifficultyConfig& config);
  static void Harden(Search& search, const std::vector<RingData>& source, const VTL_DynamicDifficultyConfig& config,
                     const LevelDataSettings& settings, Result& result, const std::string& order);
  // Replaces suitable rings by ready-made rings that move, easy rings first. Returns how many replacements were kept.
  static int AddObstacles(Search& search, const LevelDataSettings& settings, const std::function<bool(int ring)>& free,
                          const Test& allowed);
};

}  // namespace game
