// The part of LevelAssist that makes levels easier.
#include <algorithm>
#include <numeric>
#include <tuple>

#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
constexpr float GapStep = 15;

// Compares degrees of deadly pieces.
bool IsMore(float redBelow, float before) {
  constexpr float tolerance = 0.5f;
  return redBelow > before + tolerance;
}

// Compares each pair of neighbours, because turning a ring changes both what lies under its own
// gaps and what the ring above opens onto.
bool OpensDanger(const std::vector<RingData>& rings, const std::vector<RingData>& before) {
  for (std::size_t i = 1; i < rings.size(); ++i) {
    if (IsMore(RedBelow(rings[i - 1], rings[i]), RedBelow(before[i - 1], before[i]))) return true;
  }
  return false;
}

// Builds the edits that make a level easier and passes them to the search, either lever by lever
// or all kinds in competition. The builders only propose: an empty Edit means that the ring has
// nothing to offer, and the search skips it. Streams and candidates capture `this`, so they must
// not outlive the object.
class Easing {
 public:
  using Edit = LevelAssist::Edit;
  using Candidate = LevelAssist::Candidate;

  Easing(LevelAssist::Search& trying, LevelData& edited, int death, const VTL_DynamicDifficultyConfig& tuning,
         const LevelDataSettings& registry, const BallModel& ball, const DifficultyEstimator& estimator,
         LevelAssist::Result& sum)
      : search_(trying),
        level_(edited),
        deathRing_(death),
        config_(tuning),
        settings_(registry),
        result_(sum),
        generator_(registry.Generator(), ball, estimator) {}

  // Works through the levers in the configured order and starts the next one only while the target
  // is not reached, so later levers may never be used.
  void OneAfterAnother(const std::vector<std::string>& levers) {
    for (const std::string& lever : levers) {
      if (search_.Reached()) return;
      if (lever == "obstacles") {
        result_.obstacles += search_.Each(DangerOrder(), [this](int ring) { return Plain(ring); }, isAllowed);
      } else if (lever == "edgespikes") {
        const LevelAssist::Candidates edges = Edges();
        // The loop needs no stop of its own for the target: TryReplace turns down each edit once
        // it is reached.
        while (const std::optional<Candidate> edge = edges()) {
          result_.edgeSpikes += search_.TryReplace(edge->ring, edge->build(), isAllowed) ? 1 : 0;
        }
      } else if (lever == "gap") {
        // Each pass widens a ring by one GapStep at most, so wide changes need several passes. The
        // order is worked out anew for each pass, since kept edits change the scores.
        result_.gaps += search_.Repeat(
            [this] { return search_.Each(NeedOrder(), [this](int ring) { return Wider(ring); }, isAllowed); });
      } else if (lever == "spikes") {
        result_.spikes += search_.Each(NeedOrder(), [this](int ring) { return Harmless(ring); }, isAllowed);
      } else if (lever == "fever") {
        AddFever();
      }
    }
  }

  // Lets single-ring edits of all levers compete by their gain. Fever turns several rings at once
  // and does not fit into that queue, so it comes last, wherever the configuration names it, and
  // only if the target is still not reached.
  void BestFirst(const std::vector<std::string>& levers) {
    const auto candidates = [this](const std::string& lever) -> LevelAssist::Candidates {
      if (lever == "obstacles") return Once([this] { return Of(DangerOrder(), &Easing::Plain); });
      if (lever == "edgespikes") return Edges();
      if (lever == "spikes") return Once([this] { return Of(NeedOrder(), &Easing::Harmless); });
      // Balance treats an empty stream as finished, so fever is passed over here.
      if (lever != "gap") return nullptr;
      return LevelAssist::Rounds(
          LevelAssist::Search::MaxPasses, [this] { return Of(NeedOrder(), &Easing::Wider); }, result_.gaps);
    };
    LevelAssist::Balance(search_, levers, candidates, deathRing_, config_.deathRingBonus, isAllowed, result_);
    const bool hasFever = std::find(levers.begin(), levers.end(), "fever") != levers.end();
    if (!search_.Reached() && hasFever) AddFever();
  }

 private:
  static bool isAllowed(const LevelAssist::Scorer& scorer) { return scorer.Beatable(); }
  const RingData& Ring(int index) const { return level_.rings[static_cast<std::size_t>(index)]; }

  // Tells rings that hold an obstacle lever's kind of danger; red pieces are looked at separately
  // in MayLoseDanger.
  bool IsDanger(const RingData& ring) const { return LevelAssist::IsDanger(ring, settings_.Generator()); }

  Edit Plain(int ring) {
    if (!IsDanger(Ring(ring)) || !MayLoseDanger(ring)) return {};
    return UnlessItOpensDanger(ring, LevelAssist::PlainRing(generator_, level_, ring, search_.scorer));
  }
  Edit Wider(int ring) {
    return UnlessItOpensDanger(ring, LevelAssist::ResizeGap(Ring(ring), GapStep, settings_, result_));
  }
  // Drops an edit that puts more deadly degrees under the ring's gaps than there were. Red that
  // already lay there is accepted, and the last ring has nothing below it to compare.
  Edit UnlessItOpensDanger(int ring, Edit edit) const {
    const bool isLast = ring + 1 == static_cast<int>(level_.rings.size());
    if (!edit || !settings_.opensNoDanger || isLast) return edit;
    const RingData& below = Ring(ring + 1);
    if (IsMore(RedBelow(*edit, below), RedBelow(Ring(ring), below))) return {};
    return edit;
  }
  Edit Harmless(int ring) { return MayLoseDanger(ring) ? LevelAssist::WithoutRed(Ring(ring), settings_) : Edit(); }

  // Keeps at least one danger in the level: a level without any would feel too easy.
  bool MayLoseDanger(int ring) const {
    // Counts a ring as dangerous for its kind or for a single deadly piece. The ring to be edited
    // is left out by its address, which works because Ring returns a reference into the same
    // vector. If only rings 4 and 9 are dangerous, 4 may lose its danger, and after that 9 may
    // not.
    if (!settings_.keepsLastDanger) return true;
    const auto isDangerous = [&](const RingData& other) {
      return &other != &Ring(ring) &&
             (IsDanger(other) || std::ranges::count(other.segments, SegmentType::Fail, &SegmentData::type) > 0);
    };
    return std::ranges::any_of(level_.rings, isDangerous);
  }

  LevelAssist::Candidates Once(const std::function<std::vector<Candidate>()>& list) const {
    // The counter passed here has no effect: with a limit of one round, the stream ends before the
    // counter is compared.
    return LevelAssist::Rounds(1, list, result_.steps);
  }
  std::vector<Candidate> Of(const std::vector<int>& order, Edit (Easing::*edit)(int)) {
    std::vector<Candidate> list;
    // Stores how to build the edit, not the edit, so that each call of build() works on the ring
    // as it is then.
    for (const int ring : order) list.push_back({ring, [this, ring, edit] { return (this->*edit)(ring); }});
    return list;
  }
  // Goes through the deadly pieces beside gaps. Looks up the pieces of a ring only when its turn comes, since earlier
  // edits may have changed them.
  LevelAssist::Candidates Edges() {
    struct State {
      std::vector<int> order = {}, pieces = {};
      std::size_t ring = 0, piece = 0;  // the next ring, and its next piece
    };
    return [this, state = std::optional<State>()]() mutable -> std::optional<Candidate> {
      // Ranks the rings at the first request instead of when the stream is made, so the order uses
      // the scores of that moment.
      if (!state) state = State{.order = NeedOrder()};
      // A loop rather than a single test, because rings without deadly edge pieces have to be
      // skipped.
      while (state->piece == state->pieces.size()) {
        if (state->ring == state->order.size()) return {};
        state->pieces = LevelAssist::EdgePieces(Ring(state->order[state->ring++]), SegmentType::Fail);
        state->piece = 0;
      }
      // `ring` in the state already points to the next ring, so the current one is at the index
      // before it.
      const int ring = state->order[state->ring - 1], piece = state->pieces[state->piece++];
      return Candidate{ring, [=, this] {
                         return MayLoseDanger(ring) ? LevelAssist::EdgeToSafe(Ring(ring), piece, settings_) : Edit();
                       }};
    };
  }

  // Without a known death ring, all rings are at distance 0 and the order depends on the score
  // alone.
  int FromDeath(int ring) const { return deathRing_ < 0 ? 0 : std::abs(ring - deathRing_); }

  template <class IsWanted, class DeathClass>
  std::vector<int> Order(IsWanted isWanted, DeathClass deathClass) const {
    std::vector<int> order;
    for (int i = 0; i < static_cast<int>(level_.rings.size()); ++i) {
      if (isWanted(Ring(i))) order.push_back(i);
    }
    // The negative score puts harder rings first, and the index settles ties, so the order is the
    // same on each run.
    const auto rank = [&](int ring) { return std::tuple(deathClass(ring), -search_.scorer.RingScore(ring), ring); };
    std::sort(order.begin(), order.end(), [&](int a, int b) { return rank(a) < rank(b); });
    return order;
  }
  // Returns first the ring where the player died, then its neighbours, then all other rings from hard to easy.
  std::vector<int> NeedOrder() const {
    return Order([](const RingData& ring) { return !ring.prefab; },
                 [&](int ring) { return deathRing_ < 0 ? 2 : std::min(FromDeath(ring), 2); });
  }
  // Unlike NeedOrder, this uses the full distance. After a death on ring 5, a danger on ring 7
  // comes before one on ring 9, even if the latter is harder.
  std::vector<int> DangerOrder() const {
    return Order([&](const RingData& ring) { return IsDanger(ring); }, [&](int ring) { return FromDeath(ring); });
  }

  // Boosts hang below the gaps of rings, so each boost turns with the ring above it.
  void AddFever() {
    // Boosts must be matched with the rings as they stood before the turn. Each boost then turns
    // by the difference in rotation, which is 0 for rings outside the fever stretch.
    const std::vector<RingData> before = level_.rings;
    if (LevelAssist::AddFever(level_.rings, search_.scorer, config_, settings_.opensNoDanger) == 0) return;
    ++result_.fever;
    for (BoostData& boost : level_.boosts) {
      const std::size_t ring = boost.RingAbove(before);
      boost.TurnAroundTower(level_.rings[ring].rotation - before[ring].rotation);
    }
  }

  LevelAssist::Search& search_;
  LevelData& level_;
  int deathRing_;
  const VTL_DynamicDifficultyConfig& config_;
  const LevelDataSettings& settings_;
  LevelAssist::Result& result_;
  LevelDataGenerator generator_;
};
}  // namespace

void LevelAssist::Ease(Search& search, LevelData& level, int deathRing, const VTL_DynamicDifficultyConfig& config,
                       const LevelDataSettings& settings, const BallModel& ball, const DifficultyEstimator& estimator,
                       Result& result) {
  Easing easing(search, level, deathRing, config, settings, ball, estimator, result);
  const std::vector<std::string> levers = Levers(config.easyOrder);
  // `balanced` has to be set in the result before this call, as Apply does.
  result.balanced ? easing.BestFirst(levers) : easing.OneAfterAnother(levers);
}

// Lines up a fever stretch and keeps it only if the level stays beatable, the fail rate does not
// rise and, if wanted, no gap opens onto more red. Otherwise it puts back the rings and their
// scores. `rings` must be the vector that the scorer reads, or Update would score something else.
// Returns the number of stretches added, 0 or 1.
int LevelAssist::AddFever(std::vector<RingData>& rings, Scorer& scorer, const VTL_DynamicDifficultyConfig& config,
                          bool opensNoDanger) {
  const std::vector<RingData> before = rings;
  const float failRate = scorer.FailRate();
  if (AddFeverWindow(rings, config) < 0) return 0;
  const int last = static_cast<int>(before.size()) - 1;
  scorer.Update(0, last);
  const bool isHelp = scorer.Beatable() && scorer.FailRate() <= failRate;
  if (isHelp && (!opensNoDanger || !OpensDanger(rings, before))) return 1;
  rings = before;
  scorer.Update(0, last);
  return 0;
}

// Picks `length` neighbouring rings and turns them until their main gaps line up. The first and
// the last ring of the level stay out: with 20 rings and a length of 4, the stretch starts between
// 1 and 15 and ends at 18 at the latest. Returns the index of its first ring, or -1, with the
// rings unchanged, if no place fits.
int LevelAssist::AddFeverWindow(std::vector<RingData>& rings, const VTL_DynamicDifficultyConfig& config) {
  const int length = config.feverRings, count = static_cast<int>(rings.size()), last = count - length - 1;
  if (length <= 1 || last < 1) return -1;
  // Each ring needs a gap, since the turn is worked out from the centre of its main gap.
  const auto isFree = [&](int first) {
    return std::all_of(rings.begin() + first, rings.begin() + first + length,
                       [](const RingData& ring) { return !ring.prefab && !ring.GetGaps().empty(); });
  };
  const int wanted = std::clamp(RoundToInt(config.feverWindowAt * static_cast<float>(count)), 1, last);
  // Looks from the wanted place down the tower first, and goes back up only if nothing is free
  // there.
  int first = wanted;
  while (first <= last && !isFree(first)) ++first;
  if (first > last) {
    first = wanted - 1;
    while (first >= 1 && !isFree(first)) --first;
    if (first < 1) return -1;
  }
  const float centre = MainGapCenter(rings[static_cast<std::size_t>(first)]);
  for (int i = first + 1; i < first + length; ++i) {
    RingData& ring = rings[static_cast<std::size_t>(i)];
    // The first ring stays and the others follow it. If its gap is centred at 90 degrees, a ring
    // with its gap at 60 turns by 30.
    ring.rotation = WrapAngle(ring.rotation + AngleBetween(centre - MainGapCenter(ring)));
  }
  return first;
}

}  // namespace game
