/*
 * Turns a table of borders in degrees into rounded outlines on the map. The constructor first
 * collects the points where borders meet, then cuts the rings there and shapes each stretch by
 * itself, so that two neighbours get the same points along their border. After that it drops small
 * lands, measures the bounding box and enlarges tiny countries. Of builds one set for each detail
 * and keeps it. The finished outlines do not change, so Find can hand out pointers into them.
 */
#include "game/world/map/WorldV3Outlines.h"

#include <numbers>

#include "game/common/helpers/Table.h"
#include "game/world/map/Triangulator.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {
using namespace base;
using Ring = WorldV3Outlines::Ring;

namespace {
constexpr float smallest = 1.5f;  // units across; smaller land is left out

struct Row {
  std::string code;
  std::vector<std::vector<float>> rings;  // alternating longitude and latitude
  static const Record& Fields();
};
RECORD_FIELDS(Row, code, rings)

struct Rows {
  std::vector<Row> outlines;
  static const Record& Fields();
};
RECORD_FIELDS(Rows, outlines)

// ---- shared borders ----

std::uint64_t KeyOf(Vec2 point) {
  // Rounds to hundredths of a degree, so that 10.001 and 10.0 both become 1000 and count as one
  // point. The unsigned type matters for negative values: a sign extended to 64 bits would
  // overwrite the half that holds x.
  const auto part = [](float value) { return static_cast<std::uint32_t>(RoundToInt(value * 100.0)); };
  return std::uint64_t{part(point.x)} << 32 | part(point.y);
}

// Fixed points: where more than two borders meet, or a coast begins.
class Corners {
 public:
  // Links are stored in both directions because neighbours may run along their border in opposite
  // directions. Join ignores known links, so a point in the middle of a shared border still has
  // just two.
  void Add(const Ring& ring) {
    for (std::size_t i = 0; i < ring.size(); ++i) {
      const std::uint64_t here = KeyOf(ring[i]), next = KeyOf(ring[(i + 1) % ring.size()]);
      Join(here, next);
      Join(next, here);
    }
  }
  bool Has(Vec2 point) const {
    const auto found = beside_.find(KeyOf(point));
    // A point along a plain border or coast has two different neighbours. Where the border of two
    // countries reaches the sea there are three: one on each coast and one on the border.
    return found != beside_.end() && found->second.size() != 2;
  }

 private:
  void Join(std::uint64_t from, std::uint64_t to) {
    std::vector<std::uint64_t>& known = beside_[from];
    if (std::find(known.begin(), known.end(), to) == known.end()) known.push_back(to);
  }
  std::unordered_map<std::uint64_t, std::vector<std::uint64_t>> beside_;
};

// ---- simplified and rounded lines ----

float Area(const Ring& ring) { return Triangulator(ring).Area(); }

// Measures to the segment, not to the endless line. For the point (5, 4) and the segment from (0,
// 0) to (2, 0), `part` is 10 / 4, clamped to 1, so the distance is taken from (2, 0) and is 5.
// `length` is squared; if it is zero, the distance is that to `a`.
float DistanceToLine(Vec2 point, Vec2 a, Vec2 b) {
  const Vec2 along = b - a, way = point - a;
  const float length = along.x * along.x + along.y * along.y;
  const float part = length > 0 ? std::clamp((way.x * along.x + way.y * along.y) / length, 0.0f, 1.0f) : 0;
  return (way - along * part).Length();
}

// Adds the necessary points between `first` and `last`, and `last` itself.
void AddSimplified(const Ring& line, std::size_t first, std::size_t last, float tolerance, Ring& to) {
  std::size_t furthest = first;
  float most = tolerance;
  for (std::size_t i = first + 1; i < last; ++i) {
    const float distance = DistanceToLine(line[i], line[first], line[last]);
    if (distance > most) {
      most = distance;
      furthest = i;
    }
  }
  // `first` is already in the result, so adding just the last point keeps the two halves from
  // repeating the point they share.
  if (furthest == first) return to.push_back(line[last]);
  AddSimplified(line, first, furthest, tolerance, to);
  AddSimplified(line, furthest, last, tolerance, to);
}

Ring Simplified(const Ring& line, float tolerance) {
  Ring result = {line.front()};
  AddSimplified(line, 0, line.size() - 1, tolerance, result);
  return result;
}

// Rounds every corner, but keeps the first and last point.
Ring Rounded(const Ring& line) {
  // Replaces each inner point by two, a quarter of the way towards its neighbours: (0, 0), (4, 0),
  // (4, 4) becomes (0, 0), (3, 0), (4, 1), (4, 4).
  Ring result = {line.front()};
  for (std::size_t i = 1; i + 1 < line.size(); ++i) {
    const Vec2 before = line[i - 1], here = line[i], after = line[i + 1];
    result.push_back(here + (before - here) * 0.25f);
    result.push_back(here + (after - here) * 0.25f);
  }
  result.push_back(line.back());
  return result;
}

class Shaper {
 public:
  Shaper(const Corners& corners, float tolerance) : corners_(corners), tolerance_(tolerance) {}

  // Converts a ring from degrees to the map.
  Ring Shape(const Ring& ring) const {
    std::vector<std::size_t> cuts;
    for (std::size_t i = 0; i < ring.size(); ++i) {
      if (corners_.Has(ring[i])) cuts.push_back(i);
    }
    if (cuts.empty()) return ShapeIsland(ring);
    Ring result;
    for (std::size_t i = 0; i < cuts.size(); ++i) {
      const std::size_t first = cuts[i], next = cuts[(i + 1) % cuts.size()];
      // Steps from one cut to the next, past the end of the ring if needed: in a ring of 10, from
      // 8 to 2 gives 4. Subtracting 1 before the remainder and adding it afterwards makes a single
      // cut give 10, the full round, instead of 0.
      const std::size_t length = (next + ring.size() - first - 1) % ring.size() + 1;
      Ring line;
      for (std::size_t step = 0; step <= length; ++step) {
        line.push_back(WorldV3Outlines::OnMap(ring[(first + step) % ring.size()]));
      }
      line = ShapeLine(std::move(line));
      // The last point is left out because the next line begins with it.
      result.insert(result.end(), line.begin(), line.end() - 1);
    }
    // Two corners joined by straight lines leave only two points, which enclose nothing; such a
    // ring keeps its original points.
    return result.size() >= 3 ? result : Converted(ring);
  }

 private:
  static Ring Converted(const Ring& ring) {
    Ring result;
    for (const Vec2 point : ring) result.push_back(WorldV3Outlines::OnMap(point));
    return result;
  }
  // Gives the same line for both neighbours, whatever its direction.
  Ring ShapeLine(Ring line) const {
    // Simplifying can depend on the direction, so the line is first put into a fixed order, from
    // the end with the smaller x, or the smaller y if x is equal. A loop has equal ends, so the
    // points next to them decide. Afterwards the line is turned back to fit its ring.
    const auto isBefore = [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; };
    const bool isLoop = line.front() == line.back();
    const bool turns = isLoop ? isBefore(line[line.size() - 2], line[1]) : isBefore(line.back(), line.front());
    if (turns) std::reverse(line.begin(), line.end());
    line = isLoop ? SimplifiedLoop(line) : Simplified(line, tolerance_);
    // Rounding twice makes four points of each inner one; the finer second pass removes those that
    // hardly bend the line. Both steps keep the ends, so the lines still meet at the corners.
    line = Simplified(Rounded(Rounded(line)), tolerance_ * 0.7f);
    if (turns) std::reverse(line.begin(), line.end());
    return line;
  }
  // Splits the loop at the point furthest from its start. That point is kept even if the whole
  // loop lies within the tolerance, so the result does not shrink to a single place.
  Ring SimplifiedLoop(const Ring& line) const {
    std::size_t furthest = line.size() / 2;
    for (std::size_t i = 0; i < line.size(); ++i) {
      if ((line[i] - line[0]).Length() > (line[furthest] - line[0]).Length()) furthest = i;
    }
    Ring result = {line.front()};
    AddSimplified(line, 0, furthest, tolerance_, result);
    AddSimplified(line, furthest, line.size() - 1, tolerance_, result);
    return result;
  }
  Ring ShapeIsland(const Ring& ring) const {
    Ring line = Converted(ring);
    line.push_back(line.front());
    // The closed line repeats its first point, so more than 4 means at least four different
    // points. Otherwise the full shape is kept.
    if (Ring simple = SimplifiedLoop(line); simple.size() > 4) line = std::move(simple);
    for (int i = 0; i < 2; ++i) {  // begins in the middle of a side, so that all corners are rounded
      // Rounded keeps the ends, so they must not be corners. With M in the middle of AB, the line
      // A B C A becomes M B C A M, and A is rounded like the rest.
      line.back() = (line[0] + line[1]) * 0.5f;
      line.insert(line.begin(), line.back());
      std::swap(line[0], line[1]);
      std::rotate(line.begin(), line.begin() + 1, line.end() - 1);
      line = Rounded(line);
    }
    constexpr std::size_t round = 12;  // points; fewer would leave visible corners
    if (Ring simple = Simplified(line, tolerance_ * 0.7f); simple.size() > round) line = std::move(simple);
    // Rings are stored without the repeated first point; Contains joins the last point to the
    // first itself.
    line.pop_back();
    return line;
  }

  const Corners& corners_;
  float tolerance_;
};

// Scales a tiny country around its middle until its longer side is 1.5: 0.5 by 0.2 becomes 1.5 by
// 0.6. The box goes through the same scaling, so it still fits the land.
void Grow(WorldV3Outlines::Outline& outline) {
  const Vec2 size = outline.to - outline.from;
  const float longest = std::max(size.x, size.y);
  if (longest >= smallest) return;
  const Vec2 middle = (outline.from + outline.to) * 0.5f;
  const auto grow = [&](Vec2& point) { point = middle + (point - middle) * (smallest / longest); };
  for (Ring& land : outline.lands) std::for_each(land.begin(), land.end(), grow);
  grow(outline.from);
  grow(outline.to);
}

std::vector<Ring> ReadRings(const Row& row) {
  std::vector<Ring> rings;
  for (const std::vector<float>& numbers : row.rings) {
    Ring ring;
    // A single number left at the end is ignored, as it makes no point.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) ring.push_back({numbers[i], numbers[i + 1]});
    if (ring.size() >= 3) rings.push_back(std::move(ring));
  }
  return rings;
}
}  // namespace

// Projects longitude and latitude to the map. The projection is a compromise between true sizes and true directions.
Vec2 WorldV3Outlines::OnMap(Vec2 place) {
  constexpr float degree = std::numbers::pi_v<float> / 180;
  // This is the Miller projection, converted back to degrees. The factors 1.25 and 0.4 keep north
  // and east equally scaled at the equator. Latitude 60 becomes about 68.6, or 206 units, and the
  // poles stay finite.
  const float north = 1.25f * std::log(std::tan(45 * degree + 0.4f * place.y * degree)) / degree;
  return Vec2{place.x, north} * UnitsPerDegree;
}

const WorldV3Outlines& WorldV3Outlines::Of(Detail detail) {
  // Static locals are built once, even if several threads ask together, and Near only when first
  // requested. They are never deleted, so references stay valid until the program ends.
  static const WorldV3Outlines& far = *new WorldV3Outlines(Detail::Far);
  if (detail == Detail::Far) return far;
  static const WorldV3Outlines& near = *new WorldV3Outlines(Detail::Near);
  return near;
}

WorldV3Outlines::WorldV3Outlines(Detail detail) {
  static const Rows& rows = ReadTable<Rows>("tables/world/outlines.json");
  const float tolerance = detail == Detail::Far ? 0.5f : 0.1f, leastArea = detail == Detail::Far ? 3 : 0.5f;
  Corners countries, states;
  // Codes longer than two characters are states. Their corners are kept apart, or state borders
  // would cut the outline of their country into extra pieces.
  const auto cornersOf = [&](const Row& row) -> Corners& { return row.code.size() > 2 ? states : countries; };
  // All corners must be known before the first ring is shaped; otherwise two neighbours could cut
  // their shared border at different points.
  for (const Row& row : rows.outlines) {
    for (const Ring& ring : ReadRings(row)) cornersOf(row).Add(ring);
  }
  for (const Row& row : rows.outlines) {
    Outline outline;
    outline.country = WorldV3Atlas::Find(row.code);
    if (!outline.country) continue;
    const Shaper shaper(cornersOf(row), tolerance);
    for (const Ring& ring : ReadRings(row)) outline.lands.push_back(shaper.Shape(ring));
    if (outline.lands.empty()) continue;
    // Small lands can then be dropped from the end, while the first always stays. MainLands also
    // relies on this order.
    std::ranges::sort(outline.lands, std::greater(), Area);
    while (outline.lands.size() > 1 && Area(outline.lands.back()) < leastArea) outline.lands.pop_back();
    // Starts at a point of the land, so that the box does not stretch to a place outside it.
    outline.from = outline.to = outline.lands[0][0];
    for (const Ring& land : outline.lands) {
      for (const Vec2 point : land) {
        outline.from = {std::min(outline.from.x, point.x), std::min(outline.from.y, point.y)};
        outline.to = {std::max(outline.to.x, point.x), std::max(outline.to.y, point.y)};
      }
    }
    Grow(outline);
    all_.push_back(std::move(outline));
  }
}

const WorldV3Outlines::Outline* WorldV3Outlines::Find(const WorldV3CountryModel& country) const {
  // Compares addresses, so a copy of a country is not found.
  const auto found = std::ranges::find(all_, &country, &Outline::country);
  return found != all_.end() ? &*found : nullptr;
}

bool WorldV3Outlines::Outline::Contains(Vec2 point) const {
  if (point.x < from.x || point.y < from.y || point.x > to.x || point.y > to.y) return false;
  return std::ranges::any_of(lands, [point](const Ring& land) {
    // Counts the sides to the right of the point; an odd number means inside. In a square from (0,
    // 0) to (4, 4), the point (1, 2) has only the side at x = 4 to its right.
    bool isInside = false;
    for (std::size_t i = 0; i < land.size(); ++i) {
      const Vec2 a = land[i], b = land[(i + 1) % land.size()];
      // Skips sides that do not cross the point's height. This includes level ones, which would
      // divide by zero below.
      if ((a.y > point.y) == (b.y > point.y)) continue;
      if (point.x < a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x)) isInside = !isInside;
    }
    return isInside;
  });
}

// A new box runs from plus to minus infinity, so the first point sets both ends. Without a point,
// its size and middle are of no use.
void WorldV3Outlines::Box::Add(Vec2 point) {
  from = {std::min(from.x, point.x), std::min(from.y, point.y)};
  to = {std::max(to.x, point.x), std::max(to.y, point.y)};
}
void WorldV3Outlines::Box::Add(const Ring& land) {
  for (const Vec2 point : land) Add(point);
}

// Returns the lands without far islands, which would make the rest tiny.
std::vector<Ring> WorldV3Outlines::Outline::MainLands() const {
  if (lands.empty()) return {};
  Box main;
  main.Add(lands.front());
  const float near = 0.1f * std::max(main.Size().x, main.Size().y);
  constexpr float most = 0.62f;           // fraction of all land
  constexpr float smallestPart = 0.003f;  // fraction of the mainland
  constexpr float thin = 0.1f;            // fraction of land in the whole area; below it, the islands would be specks
  std::vector<Ring> result;
  float kept = 0, all = 0;
  for (const Ring& land : lands) {
    Box box;
    box.Add(land);
    const float area = std::abs(Triangulator(land).Area());
    all += area;
    // The gap between the two boxes, zero along an axis where they overlap. If the mainland ends
    // at x = 10 and the island begins at 14, the gap is 4 across. It is measured from the
    // mainland, so a chain of islands does not extend the reach.
    const Vec2 gap = {std::max({box.from.x - main.to.x, main.from.x - box.to.x, 0.0f}),
                      std::max({box.from.y - main.to.y, main.from.y - box.to.y, 0.0f})};
    if (gap.Length() > near || area < smallestPart * std::abs(Triangulator(lands.front()).Area())) continue;
    kept += area;
    result.push_back(land);
  }
  const Vec2 size = to - from;
  // All lands return only if both tests pass. With 900 units of land, 500 of them kept, in a box
  // of 5000, 500 is below 558 and 900 above 500, so the islands stay. In a box of 20000 the land
  // is too thin, and only the near part returns.
  return kept < most * all && all > thin * size.x * size.y ? lands : result;
}
WorldV3Outlines::Box WorldV3Outlines::Outline::MainBox() const {
  Box box;
  for (const Ring& land : MainLands()) box.Add(land);
  return box;
}

}  // namespace game
