/*
 * Builds levels in three passes: plan a target for each ring, generate the rings from top to
 * bottom, then roll special features over the finished row. PlanLevel sets difficulties and fever
 * stretches, PlaceOf describes the neighbours of a ring, and GenerateRingNear tries rings until
 * one is reachable and close to its target. The validator carries the state from ring to ring, so
 * rings must be accepted in order from the top. RegenerateRing takes the same path for a single
 * ring, with a plan read back from the existing level.
 */
#include "game/levels/making/LevelDataGenerator.h"

#include <algorithm>

#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
// How much easier the next attempt is after a ring that the ball cannot get through.
constexpr float DifficultyStep = 0.1f;
constexpr int MaxPassesInRow = 1;

int SeedFrom(int seed, int add) {
  // Unsigned arithmetic wraps around on overflow, where signed arithmetic would be undefined. Seed
  // 2 with 7 added gives 69.
  return static_cast<int>(static_cast<std::uint32_t>(seed) * 31u + static_cast<std::uint32_t>(add));
}

bool IsFever(const std::vector<RingTarget>& targets, int index) {
  // Indexes outside the level give false, so callers may ask about the neighbours of the first and
  // last ring.
  return index >= 0 && index < static_cast<int>(targets.size()) && targets[static_cast<std::size_t>(index)].fever;
}

// Clears marks in runs of fewer than `least` marks.
void DropShortRuns(std::vector<bool>& marks, int least) {
  // With `least` 3, the marks 1 1 0 1 1 1 become 0 0 0 1 1 1. At an unmarked ring the run has
  // length 0 and nothing is cleared.
  for (std::size_t from = 0; from < marks.size();) {
    std::size_t end = from;
    while (end < marks.size() && marks[end]) ++end;
    if (static_cast<int>(end - from) < least)
      std::fill_n(marks.begin() + static_cast<std::ptrdiff_t>(from), end - from, false);
    from = end + 1;
  }
}

// Where the ball falls if the player does not steer.
struct Fall {
  std::optional<float> angle;
  bool passed = false;  // true if the ball has not touched the ring
};

// Follows the ball over one ring. Without gaps the angle becomes unknown, and the next ring with
// gaps starts afresh from its widest gap.
Fall FallOnto(const std::vector<Arc>& gaps, std::optional<float> angle, float ballWidth) {
  if (gaps.empty()) return {};
  for (const Arc& gap : gaps) {
    // The whole ball must fit: with a gap of 40 degrees and a ball of 10, its centre may be up to
    // 15 degrees off the gap's centre. A gap narrower than the ball gives a negative limit and
    // never lets it pass.
    if (angle && std::abs(AngleBetween(*angle - gap.Center())) <= (gap.Width() - ballWidth) / 2) return {angle, true};
  }
  const auto narrower = [](const Arc& a, const Arc& b) { return a.Width() < b.Width(); };
  const float from = angle ? *angle : std::max_element(gaps.begin(), gaps.end(), narrower)->Center();
  const auto nearer = [from](const Arc& a, const Arc& b) {
    return std::abs(AngleBetween(a.Center() - from)) < std::abs(AngleBetween(b.Center() - from));
  };
  // The ball has landed, so it is taken to leave through the middle of the nearest gap.
  return {std::min_element(gaps.begin(), gaps.end(), nearer)->Center(), false};
}

// Returns true if the ball would fall through rings outside the planned fever stretches, and this would lengthen such a
// stretch, or lead through too many rings in a row. Checks the rings from `first` on.
bool HasUnplannedPass(const std::vector<bool>& passed, int first, const std::vector<RingTarget>& targets) {
  int inRow = 0;
  for (int i = 0; i < static_cast<int>(passed.size()); ++i) {
    const bool counts = passed[static_cast<std::size_t>(i)] && !IsFever(targets, i);
    inRow = counts ? inRow + 1 : 0;
    // Rings before `first` add to the run but are not reported. If rings 4 and 5 are both passed
    // outside fever and `first` is 5, the run is 2 at ring 5 and the result is true.
    if (!counts || i < first) continue;
    if (inRow > MaxPassesInRow || IsFever(targets, i - 1) || IsFever(targets, i + 1)) return true;
  }
  return false;
}

// Returns the direction in which the fever stretch around a ring turns. Finds it by comparing the other rings of the
// stretch.
int WindowDirection(const LevelData& level, const std::vector<bool>& marks, int index) {
  const auto step = [&](int lower) {
    return FeverStep(level.rings[static_cast<std::size_t>(lower - 1)], level.rings[static_cast<std::size_t>(lower)]);
  };
  // Pairs that contain the ring itself are left out, because it may be about to be replaced. For
  // index 5 this loop compares rings 3 and 4, then 2 and 3; the next loop starts with 6 and 7. A
  // step of 0 shows no direction, so the search goes on.
  for (int i = index - 1; i >= 1 && marks[static_cast<std::size_t>(i)]; --i) {
    if (const int direction = step(i)) return direction;
  }
  for (int i = index + 2; i < static_cast<int>(marks.size()) && marks[static_cast<std::size_t>(i)]; ++i) {
    if (const int direction = step(i)) return direction;
  }
  return 1;
}
}  // namespace

// Settings are held by reference and must outlive the generator; the ball model and the estimator
// are copied.
LevelDataGenerator::LevelDataGenerator(const LevelDataGeneratorSettings& tuning, const BallModel& model,
                                       const DifficultyEstimator& judge)
    : settings_(tuning),
      ball_(model),
      estimator_(judge),
      gapPieces_(tuning.AllowedArcs(PieceKind::Gap), 12),
      normalPieces_(tuning.AllowedArcs(PieceKind::Normal), PieceSet::MaxSegmentUnits),
      spikePieces_(tuning.AllowedArcs(PieceKind::Spike), PieceSet::MaxSegmentUnits) {}

// ---- the plan ----

LevelDataGenerator::Fever LevelDataGenerator::FeverOf(const LevelRequest& request) const {
  Fever fever{settings_.feverWindows, settings_.feverLength, settings_.feverDifficulty, 0};
  if (request.overrideFever) fever = {request.feverWindows, request.feverLength, request.feverDifficulty, 0};
  fever.length = std::max(fever.length, 3);
  // The turn is read after the override, so it fits the difficulty that is really used. Its sign
  // is chosen later, for each stretch.
  fever.turn = std::max(0.0f, settings_.feverTurn.At(fever.difficulty));
  return fever;
}

// The order matters: fever lowers difficulties first, so its rings count as they will be when hard
// rings are counted for relief. The finish factor comes last and can add to a relief.
std::vector<RingTarget> LevelDataGenerator::PlanLevel(const LevelRequest& request,
                                                      const std::function<bool(int)>& locked) const {
  const int count = std::max(request.ringCount, 0);
  std::vector<RingTarget> targets;
  for (int i = 0; i < count; ++i) targets.push_back({.difficulty = request.DifficultyAt(i), .first = i == 0});

  const Fever fever = FeverOf(request);
  // Splits the level into equal strides with one stretch in each. For 25 rings, length 4 and 3
  // windows, span is 22 and stride 7, so strides begin at rings 2, 9 and 16. A level too short for
  // a stretch gets 0 windows, and the test below avoids dividing by zero.
  const int span = count - 3, windows = std::min(fever.windows, span / (fever.length + 1));
  const int stride = windows > 0 ? span / windows : 0;
  Random random(SeedFrom(request.seed, 7));
  for (int window = 0; window < windows; ++window) {
    const int first = window * stride + 2;
    // In that example the start is 0 to 2 rings after `first`, so the first stretch ends at ring 7
    // at the latest and ring 8 stays free before the next stride. The draw comes before the locked
    // rings are looked at, so they do not shift the draws of later windows.
    int start = random.Below(stride - fever.length) + first;
    if (locked) {
      std::optional<int> nearest;
      for (int i = first; i < first + stride - fever.length; ++i) {
        bool free = true;
        // Includes one ring on each side, so a stretch does not touch a locked ring. For start 4
        // and length 3, rings 3 to 7 must be free.
        for (int ring = i - 1; ring <= i + fever.length; ++ring) free = free && !locked(ring);
        if (free && (!nearest || std::abs(i - start) < std::abs(*nearest - start))) nearest = i;
      }
      // No room in this stride: the level gets one stretch fewer.
      if (!nearest) continue;
      start = *nearest;
    }
    // Depends only on the seed and the start, and is drawn once so that the whole stretch turns
    // the same way.
    const float direction = Random(SeedFrom(request.seed, start + 11)).Below(2) == 1 ? 1 : -1;
    for (int i = start; i < start + fever.length; ++i) {
      RingTarget& target = targets[static_cast<std::size_t>(i)];
      target.fever = true;
      target.feverTurn = direction * fever.turn;
      target.difficulty = std::min(target.difficulty, fever.difficulty);
    }
  }

  int hardInRow = 0;
  for (RingTarget& target : targets) {
    // With reliefAfter 2, a third ring after two hard ones is made easier and the count starts
    // again. Values below 1 turn relief off.
    if (settings_.reliefAfter >= 1 && hardInRow >= settings_.reliefAfter) {
      target.difficulty *= settings_.reliefFactor;
      hardInRow = 0;
    } else {
      hardInRow = target.difficulty >= settings_.hardThreshold ? hardInRow + 1 : 0;
    }
  }
  if (count > 1) targets.back().difficulty *= settings_.finishFactor;
  return targets;
}

std::vector<RingTarget> LevelDataGenerator::PlanAsBuilt(const LevelData& level, const LevelRequest& request) const {
  const std::size_t count = level.rings.size();
  std::vector<RingTarget> targets = PlanLevel(request);
  // The level may have more or fewer rings than the request. Added entries get the request's base
  // difficulty.
  targets.resize(count, {.difficulty = request.difficulty});

  const Fever fever = FeverOf(request);
  std::vector<bool> marks(count);
  for (std::size_t i = 0; i < count; ++i) marks[i] = level.rings[i].fever;
  // No ring is flagged, so stretches are recognised by their shape: each ring aligned with the one
  // above is marked. Short runs are then dropped, since a few rings can line up by chance.
  if (std::find(marks.begin(), marks.end(), true) == marks.end()) {
    for (std::size_t i = 1; i < count; ++i) marks[i] = Aligned(level.rings[i - 1], level.rings[i]);
  }
  DropShortRuns(marks, fever.length);

  for (std::size_t i = 0; i < count; ++i) {
    // Replaces the planned stretches with those found in the level; the difficulties stay as
    // planned.
    targets[i].fever = marks[i];
    targets[i].feverTurn =
        marks[i] ? fever.turn * static_cast<float>(WindowDirection(level, marks, static_cast<int>(i))) : 0;
  }
  return targets;
}

// ---- the rings around a new ring ----

FallTest LevelDataGenerator::UnplannedFall(const Rings& rings, int index,
                                           const std::vector<RingTarget>& targets) const {
  // Falling through is wanted here, so there is nothing to test.
  if (IsFever(targets, index)) return nullptr;
  Fall fall{settings_.startGapAngle};
  std::vector<bool> passed;
  for (int i = 0; i < index; ++i) {
    fall = FallOnto(RingGaps(rings[static_cast<std::size_t>(i)]), fall.angle, ball_.width);
    passed.push_back(fall.passed);
  }
  std::vector<std::vector<Arc>> below;
  // Stops at the first ring that does not exist yet, since the ball's path is unknown from there
  // on.
  for (std::size_t i = static_cast<std::size_t>(index) + 1; i < rings.size() && rings[i]; ++i) {
    below.push_back(RingGaps(rings[i]));
  }
  // The path above is worked out once and copied, so each trial follows only the new ring and
  // those below. `targets` is held by address and must outlive the returned function.
  return [fall, passed, below, index, &targets, width = ball_.width](const std::vector<Arc>& gaps) {
    std::vector<bool> all = passed;
    Fall now = FallOnto(gaps, fall.angle, width);
    all.push_back(now.passed);
    for (const std::vector<Arc>& ring : below) {
      now = FallOnto(ring, now.angle, width);
      all.push_back(now.passed);
    }
    return HasUnplannedPass(all, index, targets);
  };
}

// A ready-made neighbour is left out of `above`, and a previous direction needs two plain rings in
// a row.
RingPlace LevelDataGenerator::PlaceOf(const Rings& rings, int index, const std::vector<RingTarget>& targets) const {
  const auto at = [&](int i) { return rings[static_cast<std::size_t>(i)]; };
  const auto isPlain = [](const RingData* ring) { return ring && !ring->prefab; };
  RingPlace place;
  if (index >= 1 && isPlain(at(index - 1))) place.above = at(index - 1);
  if (index >= 2 && isPlain(at(index - 1)) && isPlain(at(index - 2))) {
    const RingData& above = *at(index - 1);
    place.previousDirection = CentreTurn(above.GetGaps(), above.rotation, WorldGaps(*at(index - 2))).direction;
  }
  place.unplannedFall = UnplannedFall(rings, index, targets);
  // Applies only to the ring just above a fever stretch. The second test also ensures that index +
  // 1 is inside the level before it is read.
  if (!IsFever(targets, index) && IsFever(targets, index + 1) && !RingGaps(at(index + 1)).empty()) {
    place.windowBelow = at(index + 1);
    place.windowStep = targets[static_cast<std::size_t>(index) + 1].feverTurn;
  }
  return place;
}

// ---- rings ----

LevelDataGenerator::CheckedRing LevelDataGenerator::GenerateRingNear(const RingTarget& target, const RingPlace& place,
                                                                     bool spikes, float spacing, Random& random,
                                                                     const LevelDataValidator& validator) const {
  const float turnOffset = settings_.turnVariety * static_cast<float>(2 * random.Real() - 1);
  int direction = place.previousDirection;
  // With a previous direction of 1 and a chance of 0.7, a draw of 0.8 turns it to -1. Direction 0
  // stays 0 and uses no draw.
  if (direction != 0 && random.Real() >= static_cast<double>(settings_.sameDirection.At(target.difficulty))) {
    direction = -direction;
  }
  const float mostTurn = place.above ? ball_.FallTurn(place.above->spacing) : 0;
  RingContext context{.previousRing = place.above,
                      .turnOffset = turnOffset,
                      .turnDirection = direction,
                      .unplannedFall = place.unplannedFall,
                      .windowBelow = place.windowBelow,
                      .windowStep = place.windowStep,
                      .random = random,
                      .aligned = target.fever,
                      .feverTurn = std::clamp(target.feverTurn, -mostTurn, mostTurn),
                      .spikes = spikes,
                      .first = target.first};
  const auto make = [&](float difficulty) {
    context.targetDifficulty = difficulty;
    CheckedRing made{GenerateRing(context), {}};
    // Set before the check, so that the validator sees the ring with its final spacing.
    made.ring.spacing = spacing;
    made.check = validator.CheckRing(made.ring);
    return made;
  };

  const int attempts = std::max(1, settings_.maxRerolls);
  // GenerateRing cannot turn such a ring to avoid an unplanned fall, so the loop below rejects it.
  const bool turnIsFixed = target.first || place.windowBelow;
  std::optional<CheckedRing> best;
  float bestError = 0;
  float difficulty = target.difficulty;
  for (int i = 0; i < attempts; ++i) {
    CheckedRing made = make(difficulty);
    if (turnIsFixed && place.unplannedFall && place.unplannedFall(WorldGaps(made.ring))) continue;
    if (!made.check.reachable) {
      difficulty = std::max(0.0f, difficulty - DifficultyStep);
      continue;
    }
    const float error = estimator_.ScoreRing(made.check) - target.difficulty;
    // Keeps the closest ring so far, in case no attempt comes within the tolerance.
    if (!best || std::abs(error) < bestError) {
      best = std::move(made);
      bestError = std::abs(error);
    }
    if (std::abs(error) <= settings_.scoreTolerance) break;
    // Corrects the aim by the miss. For target 0.5, a first ring that scores 0.7 misses by 0.2, so
    // the next attempt aims at 0.3. The error is still measured from the target, not from the aim.
    difficulty = std::clamp(difficulty - error, 0.0f, 1.0f);
  }
  if (best) return *std::move(best);

  // Every attempt was rejected. Drops the fever conditions and asks for the easiest ring, giving
  // up the wanted difficulty to get one that can be reached. After the last attempt the ring is
  // returned as it is, so `check` tells whether it is reachable.
  context.windowBelow = nullptr;
  context.windowStep = context.feverTurn = 0;
  context.aligned = false;
  CheckedRing plain = make(0);
  for (int i = 1; i < attempts && !plain.check.reachable; ++i) plain = make(0);
  return plain;
}

RingData LevelDataGenerator::RegenerateRing(const LevelData& level, int index, const LevelRequest& request,
                                            Random& random) const {
  const std::vector<RingTarget> targets = PlanAsBuilt(level, request);
  const RingTarget& target = targets[static_cast<std::size_t>(index)];
  LevelDataValidator validator(ball_);
  Rings rings;
  for (const RingData& ring : level.rings) {
    // Only the rings above are accepted, in order, so the validator stands just before the ring to
    // replace. The old ring stays in `rings`, but PlaceOf looks only at its neighbours.
    if (static_cast<int>(rings.size()) < index) validator.Accept(validator.CheckRing(ring));
    rings.push_back(&ring);
  }
  const RingPlace place = PlaceOf(rings, index, targets);

  const std::size_t next = static_cast<std::size_t>(index) + 1;
  CheckedRing made;
  // The new ring must also lead on to the existing ring below. Each round has its own attempts
  // inside GenerateRingNear, so a high maxRerolls multiplies the work. If no round succeeds, the
  // last ring is used.
  for (int i = 0; i < std::max(1, settings_.maxRerolls); ++i) {
    made = GenerateRingNear(target, place, request.spikes, request.spacing, random, validator);
    if (next == rings.size() || validator.NextReachable(made.check, level.rings[next])) break;
  }
  made.ring.fever = target.fever;

  const std::vector<const FeatureRule*> rules = IncludedRules(request);
  if (rules.empty()) return made.ring;
  // Takes a fresh seed from `random`, so calling again with the same generator can give other
  // features.
  return RollFeatures(made.ring, level, index, targets, request, rules, random.Next());
}

// `keep` is called several times for an index and must give the same answer each time. Its rings
// must stay alive until this returns, because `rings` points to them.
LevelData LevelDataGenerator::Generate(const LevelRequest& request,
                                       const std::function<const RingData*(int)>& keep) const {
  const auto kept = [&](int index) { return keep ? keep(index) : nullptr; };
  std::vector<RingTarget> targets =
      keep ? PlanLevel(request, [&](int index) { return kept(index) != nullptr; }) : PlanLevel(request);
  const int count = static_cast<int>(targets.size());

  std::vector<bool> marks(targets.size());
  Rings rings(targets.size());
  for (int i = 0; i < count; ++i) {
    const std::size_t at = static_cast<std::size_t>(i);
    rings[at] = kept(i);
    marks[at] = rings[at] && rings[at]->fever;
  }
  // Fever flags on kept rings count only if enough of them are in a row; a leftover piece of a
  // stretch is ignored.
  DropShortRuns(marks, FeverOf(request).length);
  for (std::size_t i = 0; i < marks.size(); ++i) targets[i].fever = targets[i].fever || marks[i];

  // One generator serves all new rings in turn, so each ring depends on the draws before it.
  Random random(request.seed);
  LevelDataValidator validator(ball_);
  LevelData level;
  level.rings.reserve(targets.size());  // no reallocation: `rings` points to these elements
  const RingData* above = nullptr;      // the last ring that is not ready-made
  for (int i = 0; i < count; ++i) {
    const std::size_t at = static_cast<std::size_t>(i);
    if (rings[at]) {
      validator.Accept(validator.CheckRing(*rings[at]));
      level.rings.push_back(*rings[at]);
      if (!rings[at]->prefab) above = rings[at];
      continue;
    }
    RingPlace place = PlaceOf(rings, i, targets);
    // PlaceOf gives no ring above when that one is ready-made. If ring 4 is ready-made and ring 3
    // is not, ring 5 takes its turn from ring 3.
    place.above = above;
    CheckedRing made = GenerateRingNear(targets[at], place, request.spikes, request.spacing, random, validator);
    made.ring.fever = targets[at].fever;
    // The next ring is checked from this state, so this must happen before the loop goes on.
    validator.Accept(made.check);
    level.rings.push_back(std::move(made.ring));
    // From here on, PlaceOf for later rings sees this one.
    above = rings[at] = &level.rings.back();
  }

  const std::vector<const FeatureRule*> rules = IncludedRules(request);
  // Runs after all rings exist, because limits and distances are judged over the whole level.
  // Results are written back at once, so later rings take the features of earlier ones into
  // account.
  for (int i = 0; i < count && !rules.empty(); ++i) {
    if (kept(i)) continue;
    RingData& ring = level.rings[static_cast<std::size_t>(i)];
    ring = RollFeatures(ring, level, i, targets, request, rules, request.seed);
  }
  return level;
}

}  // namespace game
