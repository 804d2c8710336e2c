// The part of LevelDataGenerator that lays out one ring: gaps, the turn of the ring, deadly pieces, segments.
#include <algorithm>
#include <array>
#include <numeric>

#include "game/common/helpers/Collections.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
// Both names come from PieceSet, so layout, gaps and pieces share one grid. Cells are counted from
// 0 to units - 1, and an angle is a cell number times unitArc.
constexpr int units = PieceSet::Units;
constexpr float unitArc = PieceSet::UnitArc;
// After this many random splits that don't fit, SplitSolid builds one step by step instead.
constexpr int SplitAttempts = 8;
constexpr float RotationTie = 5;  // degrees

enum class Cell { Gap, Safe, Fail };
// In C++ the remainder of a negative number is negative, so units is added before the second
// remainder. Wrap(-1) gives units - 1, and Wrap(units) gives 0.
int Wrap(int cell) { return (cell % units + units) % units; }

// Sorts by distance; equal distances are sorted by number.
template <class Distance>
void SortByDistance(std::vector<int>& numbers, Distance distance) {
  // std::sort may swap equal elements, so the number in the pair is what makes the order, and with
  // it the random choice made from it, the same on each run.
  std::sort(numbers.begin(), numbers.end(),
            [&](int a, int b) { return std::pair(distance(a), a) < std::pair(distance(b), b); });
}

// Gives each part the least length, then adds the rest in single cells to random parts.
std::vector<int> PlainSplit(int total, int parts, int least, Random& random) {
  // The parts add up to total only if total is at least parts * least. For 10 cells, 3 parts and a
  // least length of 2, it starts with 2, 2, 2 and hands out 4 more cells.
  std::vector<int> split(static_cast<std::size_t>(parts), least);
  for (int rest = total - parts * least; rest > 0; --rest) ++split[static_cast<std::size_t>(random.Below(parts))];
  return split;
}

// Returns the rotations with the smallest value in `miss`, and those up to RotationTie above it. Leaves out rotations
// at which the ball would fall through the ring.
std::vector<int> Closest(std::vector<int> rotations, const std::array<float, 360>& miss, const std::vector<Arc>& gaps,
                         const FallTest& fallsThrough) {
  const auto missOf = [&](int rotation) { return miss[static_cast<std::size_t>(rotation)]; };
  SortByDistance(rotations, missOf);
  std::vector<int> kept;
  for (const int rotation : rotations) {
    // The limit is measured from the first rotation that was kept, not from the smallest miss.
    // With misses 2, 4, 8 and 10, of which the first falls through, the limit is 4 + 5 = 9, so 4
    // and 8 stay. The loop may stop here because the misses are sorted.
    if (!kept.empty() && missOf(rotation) > missOf(kept.front()) + RotationTie) break;
    std::vector<Arc> turned = gaps;
    // The turned angles aren't wrapped: a gap from 300 at rotation 90 reaches the test as 390.
    for (Arc& gap : turned) gap = {gap.from + static_cast<float>(rotation), gap.to + static_cast<float>(rotation)};
    // An empty test lets every rotation pass. SearchTurn uses this for its last try.
    if (!fallsThrough || !fallsThrough(turned)) kept.push_back(rotation);
  }
  std::sort(kept.begin(), kept.end());
  return kept;
}
}  // namespace

struct LevelDataGenerator::Layout {
  // The empty braces set each cell to Gap, the enumerator with value 0. LayGaps relies on it,
  // since it fills in just the safe cells, so Gap must stay first in Cell.
  std::array<Cell, units> cells{};
  float mainGapCenter = 0;  // angle before the ring is turned

  // Takes numbers below 0 or past the end, so callers can ask for the neighbours of the first and
  // last cell.
  Cell& At(int cell) { return cells[static_cast<std::size_t>(Wrap(cell))]; }
  Cell At(int cell) const { return cells[static_cast<std::size_t>(Wrap(cell))]; }
  // Counts cells of one kind from `from` on, with step 1 or -1, across the end of the array if
  // need be. It gives 0 if the first cell is of another kind, and the limit of units stops it on a
  // ring of a single kind.
  int Run(Cell kind, int from, int step) const {
    int length = 0;
    while (length < units && At(from + length * step) == kind) ++length;
    return length;
  }
  std::vector<Arc> Gaps() const {  // the first cell is never a gap
    std::vector<Arc> gaps;
    for (int cell = 0; cell < units; ++cell) {
      if (At(cell) != Cell::Gap) continue;
      // Run could go on past the last cell, but the safe first cell stops it there, so `to` is
      // always greater than `from`.
      const int length = Run(Cell::Gap, cell, 1);
      gaps.push_back({unitArc * static_cast<float>(cell), unitArc * static_cast<float>(cell + length)});
      // This lands on the cell after the gap, and the loop then steps over it, which loses nothing
      // since that cell isn't a gap. A gap in cells 3 and 4 sets cell to 5, and the search goes on
      // at 6.
      cell += length;
    }
    return gaps;
  }
};

// The order matters: the rotation needs the centre of the main gap, the deadly pieces need the
// rotation to know what lies under the gaps above, and the segments are cut from the finished
// cells.
RingData LevelDataGenerator::GenerateRing(const RingContext& context) const {
  Layout layout = LayGaps(context);
  RingData ring;
  ring.rotation = ChooseRotation(context, layout);
  if (context.spikes && !context.first) PaintRed(context, layout, ring.rotation);
  ring.segments = SegmentsOf(layout);
  return ring;
}

// ---- gaps ----

LevelDataGenerator::Layout LevelDataGenerator::LayGaps(const RingContext& context) const {
  const float wantedArc = settings_.gapArc.At(context.targetDifficulty);
  const int wantedCount = RoundToInt(settings_.gapCount.At(context.targetDifficulty));
  // Rounds up, so that the ball fits through. A width of 20 with cells of 15 degrees gives 1.33
  // and so 2 cells.
  const int smallest = static_cast<int>(std::ceil(ball_.width / unitArc));
  std::vector<int> sizes;
  for (const int size : gapPieces_.Lengths()) {
    if (size >= smallest) sizes.push_back(size);
  }
  if (sizes.empty()) sizes = {smallest};
  SortByDistance(sizes, [&](int size) { return std::abs(static_cast<float>(size) * unitArc - wantedArc); });

  // Stays in use if no size below works out: the size nearest to the wanted arc, with a single
  // gap.
  int gapSize = sizes.front(), gapCount = 1;
  for (const int size : sizes) {
    // Each gap needs at least one solid cell next to it, which limits the count. With 24 cells and
    // gaps of 3, up to 24 / 4 = 6 gaps are tried.
    std::vector<int> counts(static_cast<std::size_t>(units / (size + 1)));
    std::iota(counts.begin(), counts.end(), 1);
    SortByDistance(counts, [&](int count) { return std::abs(count - wantedCount); });
    // Size goes before count: the nearest size that works with some count wins, even if another
    // size would allow the wanted count.
    const auto works = std::find_if(counts.begin(), counts.end(),
                                    [&](int count) { return normalPieces_.CanSplit(units - size * count, count); });
    if (works == counts.end()) continue;
    gapSize = size;
    gapCount = *works;
    break;
  }

  Layout layout;
  const std::vector<int> solid = SplitSolid(units - gapSize * gapCount, gapCount, context.random);
  int cell = 0;
  for (const int part : solid) {
    // Solid parts and gaps take turns, beginning with a solid part. So the first cell is safe and
    // the last one belongs to a gap, on which Gaps and SegmentsOf rely.
    std::fill_n(layout.cells.begin() + cell, part, Cell::Safe);
    cell += part + gapSize;
  }
  // The main gap is the one after the first solid part. With a part of 5 cells, a gap of 2 and
  // cells of 15 degrees, its centre is at (5 + 1) * 15 = 90.
  layout.mainGapCenter = (static_cast<float>(solid.front()) + static_cast<float>(gapSize) / 2) * unitArc;
  return layout;
}

std::vector<int> LevelDataGenerator::SplitSolid(int total, int parts, Random& random) const {
  // If the pieces can't fill the parts exactly, any lengths from one cell up are taken.
  if (!normalPieces_.CanSplit(total, parts)) return PlainSplit(total, parts, 1, random);
  for (int i = 0; i < SplitAttempts; ++i) {
    const std::vector<int> split = PlainSplit(total, parts, normalPieces_.Lengths().front(), random);
    if (std::all_of(split.begin(), split.end(), [&](int part) { return normalPieces_.Fits(part); })) return split;
  }

  // Takes a length only if the remaining cells can still be split into the parts left. CanSplit
  // was true for the whole, and stays true after each step, so `possible` has an entry each time
  // and the last part fits too.
  std::vector<int> split;
  for (int left = parts - 1; left > 0; --left) {
    std::vector<int> possible;
    for (int length = 1; length <= total; ++length) {
      if (normalPieces_.Fits(length) && normalPieces_.CanSplit(total - length, left)) possible.push_back(length);
    }
    split.push_back(GetRandom(possible, random));
    total -= split.back();
  }
  split.push_back(total);
  return split;
}

// ---- rotation ----

float LevelDataGenerator::ChooseRotation(const RingContext& context, const Layout& layout) const {
  const float gap = layout.mainGapCenter;
  const auto whole = [](float angle) { return WrapAngle(static_cast<float>(RoundToInt(angle))); };
  if (context.first) {
    // Rounding inwards keeps the gap within the range. For a start angle of 90, a range of 20 and
    // a gap at 52.5, the rotations go from 18 to 57.
    const int last = static_cast<int>(std::floor(settings_.startGapAngle + settings_.startGapRange - gap));
    const int first = static_cast<int>(std::ceil(settings_.startGapAngle - settings_.startGapRange - gap));
    // A narrow range may hold no whole degree: with a range of 0, the same numbers give last 37
    // and first 38.
    if (last < first) return whole(settings_.startGapAngle - gap);
    return WrapAngle(static_cast<float>(context.random.Between(first, last + 1)));
  }
  // A gap stands at its own angle plus the rotation, so the rotation is the wanted place minus
  // `gap`. A window below goes before alignment with the ring above.
  if (context.windowBelow) return whole(MainGapCenter(*context.windowBelow) - context.windowStep - gap);
  if (context.aligned && context.previousRing) {
    return whole(MainGapCenter(*context.previousRing) - gap + context.feverTurn);
  }
  return SearchTurn(context, layout);
}

float LevelDataGenerator::SearchTurn(const RingContext& context, const Layout& layout) const {
  if (!context.previousRing) return static_cast<float>(context.random.Below(360));
  // The offset may be negative, but a distance can't be, so the wanted turn stops at 0.
  const float wanted = std::max(0.0f, settings_.turn.At(context.targetDifficulty) + context.turnOffset);
  const std::vector<Arc> gaps = layout.Gaps(), above = WorldGaps(*context.previousRing);

  std::array<float, 360> miss{};
  std::vector<int> all(360), allowed;
  std::iota(all.begin(), all.end(), 0);
  for (const int rotation : all) {
    const CentreTurnResult turn = CentreTurn(gaps, static_cast<float>(rotation), above);
    // The index is the rotation in whole degrees, the value how far its turn is from the wanted
    // one.
    miss[static_cast<std::size_t>(rotation)] = std::abs(turn.distance - wanted);
    if (context.turnDirection == 0 || turn.direction == context.turnDirection) allowed.push_back(rotation);
  }
  if (allowed.empty()) allowed = all;

  // The rules are loosened in turn: first direction and fall test hold, then just the fall test,
  // at last just the direction. The last call can't come back empty, as `allowed` has entries and
  // nothing is tested.
  std::vector<int> best = Closest(allowed, miss, gaps, context.unplannedFall);
  if (best.empty()) best = Closest(all, miss, gaps, context.unplannedFall);
  if (best.empty()) best = Closest(allowed, miss, gaps, nullptr);
  return static_cast<float>(GetRandom(best, context.random));
}

// ---- deadly pieces ----

void LevelDataGenerator::PaintRed(const RingContext& context, Layout& layout, float rotation) const {
  const float difficulty = context.targetDifficulty;
  const std::vector<Arc> above = RingGaps(context.previousRing);
  const auto safeCells = std::count(layout.cells.begin(), layout.cells.end(), Cell::Safe);
  // Counted in cells: a share of 0.25 of 20 safe cells gives 5.
  int budget = RoundToInt(settings_.failShare.At(difficulty) * static_cast<float>(safeCells));
  // Drawn once for the ring, so either all cells under gaps may turn deadly or none.
  const bool trapAllowed = context.random.Real() < static_cast<double>(settings_.trapChance.At(difficulty));

  const auto isUnderGap = [&](int cell) {
    const float place = (static_cast<float>(cell) + 0.5f) * unitArc + rotation;
    return std::any_of(above.begin(), above.end(), [&](const Arc& gap) {
      // Two arcs overlap if their centres are closer than half the sum of their widths. For a gap
      // of 30 and a cell of 15 that is less than 22.5 degrees; arcs that just touch don't count.
      return std::abs(AngleBetween(place - gap.Center())) < (gap.Width() + unitArc) / 2;
    });
  };
  const auto isNextToGap = [&](int cell) {
    return layout.At(cell - 1) == Cell::Gap || layout.At(cell + 1) == Cell::Gap;
  };
  std::vector<bool> candidates(units);
  for (int cell = 0; cell < units; ++cell) {
    candidates[static_cast<std::size_t>(cell)] = layout.At(cell) == Cell::Safe &&
                                                 (difficulty >= settings_.failNextToGapFrom || !isNextToGap(cell)) &&
                                                 (trapAllowed || !isUnderGap(cell));
  }

  while (budget > 0) {
    std::vector<int> left;
    for (int cell = 0; cell < units; ++cell) {
      if (candidates[static_cast<std::size_t>(cell)]) left.push_back(cell);
    }
    if (left.empty()) break;
    const int cell = GetRandom(left, context.random);
    const int length = SpikeLength(layout, candidates, cell, budget, context.random);
    // Must happen even if the length is 0. Each round thus removes at least one candidate, and the
    // loop comes to an end.
    candidates[static_cast<std::size_t>(cell)] = false;
    for (int i = 0; i < length; ++i) {
      layout.At(cell + i) = Cell::Fail;
      candidates[static_cast<std::size_t>(Wrap(cell + i))] = false;
    }
    budget -= length;
  }
}

// Returns 0 if no deadly piece can begin at this cell.
int LevelDataGenerator::SpikeLength(const Layout& layout, const std::vector<bool>& candidates, int cell, int budget,
                                    Random& random) const {
  std::vector<int> fitting, within;
  for (const int length : spikePieces_.Lengths()) {
    bool free = true;
    for (int i = 0; i < length; ++i) free = free && candidates[static_cast<std::size_t>(Wrap(cell + i))];
    const int before = cell - 1, after = cell + length;
    // SegmentsOf later joins neighbouring cells of one kind and cuts them into pieces. So the safe
    // runs left on both sides must fit the normal pieces, and the new piece together with deadly
    // neighbours must fit the spike pieces.
    if (!free || !normalPieces_.Fits(layout.Run(Cell::Safe, before, -1)) ||
        !normalPieces_.Fits(layout.Run(Cell::Safe, after, 1)) ||
        !spikePieces_.Fits(length + layout.Run(Cell::Fail, before, -1) + layout.Run(Cell::Fail, after, 1))) {
      continue;
    }
    fitting.push_back(length);
    if (length <= budget) within.push_back(length);
  }
  if (!within.empty()) return GetRandom(within, random);
  // If nothing fits the budget, the first fitting length may go over it, up to twice. With a
  // budget of 1, a length of 2 is taken, which leaves -1 and ends the painting.
  return !fitting.empty() && fitting.front() <= 2 * budget ? fitting.front() : 0;
}

// ---- segments ----

std::vector<SegmentData> LevelDataGenerator::SegmentsOf(const Layout& layout) const {
  std::vector<SegmentData> segments;
  // Doesn't join the end of the array with its start, which is right as long as the last cell is a
  // gap.
  for (int cell = 0; cell < units;) {
    const Cell kind = layout.At(cell);
    int end = cell + 1;
    while (end < units && layout.At(end) == kind) ++end;
    if (kind != Cell::Gap) {
      const bool isSafe = kind == Cell::Safe;
      for (const int length : (isSafe ? normalPieces_ : spikePieces_).Cut(end - cell)) {
        segments.push_back({.start = static_cast<float>(cell) * unitArc,
                            .arc = static_cast<float>(length) * unitArc,
                            .type = isSafe ? SegmentType::Safe : SegmentType::Fail,
                            .style = ""});
        cell += length;
      }
    }
    cell = end;
  }
  return segments;
}

}  // namespace game
