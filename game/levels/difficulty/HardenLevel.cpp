// The part of LevelAssist that makes levels harder.
#include <algorithm>

#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/RingEdits.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
constexpr float GapStep = -15;

// Returns how many degrees of the ring's gaps have nothing deadly below them.
float SafeWay(const RingData& ring, const RingData& below) {
  float open = 0;
  for (const Arc& gap : ring.GetGaps()) open += gap.Width();
  return open - RedBelow(ring, below);
}

// True if the edit removes a safe part of a gap that also leads onto something deadly. Such an edit would leave the
// ball no place to land.
bool TakesSafeWay(const RingData& ring, const RingData& narrower, const RingData& below) {
  // A 60 degree gap with 20 red degrees below has 40 safe ones. Narrowing it to 45 from the safe
  // side leaves 25, so the edit counts as unfair. Narrowing it from the red side leaves 5 red and
  // still 40 safe, which is fine.
  constexpr float tolerance = 0.5f;
  return RedBelow(narrower, below) > tolerance && SafeWay(narrower, below) < SafeWay(ring, below) - tolerance;
}

// Returns the free rings from easy to hard.
std::vector<int> CalmOrder(const LevelAssist::Search& search, const std::function<bool(int ring)>& isFree) {
  std::vector<int> order;
  for (int i = 0; i < static_cast<int>(search.rings.size()); ++i) {
    if (isFree(i)) order.push_back(i);
  }
  // Stable, so rings with equal scores stay in order from top to bottom.
  SortStable(order, [&](int a, int b) { return search.scorer.RingScore(a) < search.scorer.RingScore(b); });
  return order;
}

// Builds the edits that make a level harder. Both ways of searching take their edits and counters
// from the same table of levers, except that OneAfterAnother sends obstacles through AddObstacles.
// The fever stretches are found once, at construction, so later edits do not change which rings
// are protected.
class Hardening {
 public:
  using Edit = LevelAssist::Edit;

  Hardening(LevelAssist::Search& trying, const std::vector<RingData>& original,
            const VTL_DynamicDifficultyConfig& config, const LevelDataSettings& registry, LevelAssist::Result& sum)
      : search_(trying),
        source_(original),
        settings_(registry),
        result_(sum),
        halfBall_(registry.Generator().ballWidth * 0.5f),
        inFeverRun_(LevelAssist::FeverRuns(trying.rings)),
        variants_(LevelAssist::DangerVariants(registry)),
        isAllowed_([most = config.challengeMaxScore](const LevelAssist::Scorer& scorer) {
          // Also limits the average score, so an edit that brings the fail rate closer to the
          // target is still refused if the level as a whole gets too hard.
          return scorer.Beatable() && scorer.Score() <= most;
        }) {}

  void OneAfterAnother(const std::vector<std::string>& levers) {
    for (const std::string& name : levers) {
      if (search_.Reached()) return;
      if (name == "obstacles") {
        const auto isFree = [this](int ring) { return IsFreeForObstacle(ring); };
        // Obstacles get a single pass, while the other levers repeat until a pass keeps nothing.
        result_.obstacles += LevelAssist::AddObstacles(search_, settings_, isFree, isAllowed_);
        continue;
      }
      const Lever* const lever = Find(name);
      if (!lever) continue;
      const auto pass = [&] {
        // Sorts again for each pass, because the edits of the last pass may have made calm rings
        // hard.
        return search_.Each(CalmOrder(), [&](int ring) { return (this->*lever->edit)(ring); }, isAllowed_);
      };
      result_.*lever->count += search_.Repeat(pass);
    }
  }

  void BestFirst(const std::vector<std::string>& levers) {
    const auto candidates = [this](const std::string& name) -> LevelAssist::Candidates {
      const Lever* const lever = Find(name);
      if (!lever) return nullptr;
      const auto list = [this, lever] {
        std::vector<LevelAssist::Candidate> edits;
        // Captures the lever's pointer by value. It points into a static table, so it stays valid
        // after this function returns.
        for (const int ring : CalmOrder()) edits.push_back({ring, [=, this] { return (this->*lever->edit)(ring); }});
        return edits;
      };
      return LevelAssist::Rounds(lever->rounds, list, result_.*lever->count);
    };
    // No ring is near death ring -1, so the bonus of 1 is never used to favour one.
    LevelAssist::Balance(search_, levers, candidates, -1, 1, isAllowed_, result_);
  }

 private:
  // Ties a name from the configuration to the method that builds the edit and to the counter for
  // kept edits. Names without an entry, such as fever, give null in Find and are passed over.
  struct Lever {
    const char* name;
    Edit (Hardening::*edit)(int ring);
    int LevelAssist::Result::* count;
    int rounds;
  };
  static const Lever* Find(const std::string& name) {
    static constexpr Lever levers[] = {
        {"spikes", &Hardening::Spike, &LevelAssist::Result::spikes, LevelAssist::Search::MaxPasses},
        {"edgespikes", &Hardening::EdgeSpike, &LevelAssist::Result::edgeSpikes, LevelAssist::Search::MaxPasses},
        {"gap", &Hardening::Narrower, &LevelAssist::Result::gaps, LevelAssist::Search::MaxPasses},
        {"obstacles", &Hardening::Obstacle, &LevelAssist::Result::obstacles, 1},
    };
    const Lever* const found =
        std::find_if(std::begin(levers), std::end(levers), [&](const Lever& lever) { return lever.name == name; });
    return found == std::end(levers) ? nullptr : found;
  }

  const RingData& Ring(int index) const { return search_.rings[static_cast<std::size_t>(index)]; }

  // False for the first and the last ring, for rings in a fever stretch, and for ready-made rings.
  bool IsFree(int ring) const {
    // Leaving out both ends also makes it valid for the edits to read the rings at `ring - 1` and
    // `ring + 1`.
    const int last = static_cast<int>(search_.rings.size()) - 1;
    return ring > 0 && ring < last && !inFeverRun_[static_cast<std::size_t>(ring)] && !Ring(ring).prefab;
  }
  std::vector<int> CalmOrder() const {
    return game::CalmOrder(search_, [this](int ring) { return IsFree(ring); });
  }

  // True if the ring has a deadly piece that the source level does not have with the same start
  // and the same arc. A piece that grew from 20 to 30 degrees counts as new too.
  bool HasNewRed(int ring) const {
    const std::vector<SegmentData>& old = source_[static_cast<std::size_t>(ring)].segments;
    const auto isNew = [&](const SegmentData& red) {
      return red.type == SegmentType::Fail && std::none_of(old.begin(), old.end(), [&](const SegmentData& piece) {
               return piece.type == SegmentType::Fail && Touch(piece.start, red.start) &&
                      std::abs(piece.arc - red.arc) < 0.01f;
             });
    };
    const std::vector<SegmentData>& pieces = Ring(ring).segments;
    return std::any_of(pieces.begin(), pieces.end(), isNew);
  }

  // An obstacle replaces the whole ring and would wipe out red added there earlier. Red on the
  // ring below was cut with this ring's shape as input, so this ring must then stay as it is.
  // IsFree comes first, since it guarantees that `ring + 1` exists.
  bool IsFreeForObstacle(int ring) const { return IsFree(ring) && !HasNewRed(ring) && !HasNewRed(ring + 1); }

  Edit Slice(int ring, bool atEdge) const {
    if (!IsFree(ring)) return {};
    return LevelAssist::Slice(Ring(ring), Ring(ring - 1), halfBall_, settings_, atEdge);
  }
  Edit Spike(int ring) { return Slice(ring, false); }
  Edit EdgeSpike(int ring) { return Slice(ring, true); }
  Edit Narrower(int ring) {
    if (!IsFree(ring)) return {};
    // A negative step narrows the gap. The fairness test needs the finished edit, as it compares
    // the gap before and after with the red on the ring below.
    Edit edit = LevelAssist::ResizeGap(Ring(ring), GapStep, settings_, result_);
    const bool isUnfair = settings_.opensNoDanger && edit && TakesSafeWay(Ring(ring), *edit, Ring(ring + 1));
    return isUnfair ? Edit() : edit;
  }
  Edit Obstacle(int ring) {
    if (!IsFreeForObstacle(ring)) return {};
    return LevelAssist::Obstacle(search_.rings, ring, variants_);
  }

  LevelAssist::Search& search_;
  const std::vector<RingData>& source_;
  const LevelDataSettings& settings_;
  LevelAssist::Result& result_;
  float halfBall_;
  std::vector<bool> inFeverRun_;
  std::vector<const FeatureVariant*> variants_;
  LevelAssist::Test isAllowed_;
};
}  // namespace

// `source` is the level before any edit and must not be the vector that the search changes, or
// HasNewRed would find no difference.
void LevelAssist::Harden(Search& search, const std::vector<RingData>& source, const VTL_DynamicDifficultyConfig& config,
                         const LevelDataSettings& settings, Result& result, const std::string& order) {
  Hardening hardening(search, source, config, settings, result);
  const std::vector<std::string> levers = Levers(order);
  result.balanced ? hardening.BestFirst(levers) : hardening.OneAfterAnother(levers);
}

int LevelAssist::AddObstacles(Search& search, const LevelDataSettings& settings,
                              const std::function<bool(int ring)>& free, const Test& allowed) {
  const std::vector<const FeatureVariant*> variants = DangerVariants(settings);
  // Reads the rings when each one's turn comes, so the choice of an obstacle sees those kept
  // before it.
  const auto obstacle = [&](int ring) { return Obstacle(search.rings, ring, variants); };
  return search.Each(CalmOrder(search, free), obstacle, allowed);
}

}  // namespace game
