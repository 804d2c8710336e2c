#include "game/levels/LevelDataValidator.h"

#include <algorithm>
#include <cmath>

#include "game/levels/LevelData.h"

namespace game {

namespace {
constexpr int bins = 360;

struct Surface {
  AngleSet solid;
  AngleSet deadly;
};

// Adds the degrees whose middle lies on the segment.
void Cover(AngleSet& set, float from, float arc) {
  arc = std::min(arc, static_cast<float>(bins));
  const int first = static_cast<int>(std::ceil(from - 0.5f)), end = static_cast<int>(std::ceil(from + arc - 0.5f));
  if (end - first >= bins) {
    set.set();
    return;
  }
  for (int bin = first; bin < end; ++bin) set.set(static_cast<std::size_t>(bin % bins));
}

Surface GetSurface(const RingData& ring) {
  Surface surface;
  for (const SegmentData& segment : ring.segments) {
    const float from = WrapAngle(segment.start + ring.rotation);
    Cover(surface.solid, from, segment.arc);
    if (segment.type == SegmentType::Fail) Cover(surface.deadly, from, segment.arc);
  }
  return surface;
}

AngleSet Turned(const AngleSet& set, int degrees) {
  const std::size_t by = static_cast<std::size_t>(degrees % bins);
  return set << by | set >> (bins - by);
}

// Adds all angles within `radius` degrees of the set.
AngleSet Spread(const AngleSet& set, int radius) {
  if (radius < 0 || set.none()) return {};
  if (radius >= bins / 2) return AngleSet().set();
  AngleSet wide = set;
  for (int reached = 0; reached < 2 * radius;) {  // the width doubles in each step
    const int by = std::min(reached + 1, 2 * radius - reached);
    wide |= Turned(wide, by);
    reached += by;
  }
  return Turned(wide, bins - radius);
}
AngleSet Spread(const AngleSet& set, float degrees) {
  return Spread(set, static_cast<int>(std::floor(std::clamp(degrees, -1.0f, 180.0f))));
}

int ClosestDistance(AngleSet from, const AngleSet& to) {
  for (int distance = 0; distance <= bins / 2; ++distance) {
    if ((from & to).any()) return distance;
    from = Spread(from, 1);
  }
  return -1;
}

int NarrowestGap(const AngleSet& solid) {
  if (solid.none()) return bins;
  std::size_t start = 0;
  while (!solid[start]) ++start;
  int narrowest = 0, gap = 0;
  for (std::size_t i = 1; i <= bins; ++i) {
    if (!solid[(start + i) % bins]) {
      ++gap;
    } else if (gap > 0) {
      narrowest = narrowest == 0 ? gap : std::min(narrowest, gap);
      gap = 0;
    }
  }
  return narrowest;
}
}  // namespace

RingCheck LevelDataValidator::CheckRing(const RingData& ring) const {
  RingCheck check;
  if (ring.prefab) {
    check.reachable = check.opaque = true;
    check.prefab = ring.prefab;
    check.exits.set();
    check.nextArrivals.set();
    return check;
  }

  const Surface surface = GetSurface(ring);
  const int halfBall = RoundToInt(ball_.width * 0.5f);
  const AngleSet passable = ~Spread(surface.solid, halfBall);
  // Positions of the ball's middle at which the ball touches a deadly piece.
  const AngleSet touchesDeadly = Spread(surface.deadly, halfBall);
  const AngleSet landing = ~passable & ~touchesDeadly;

  AngleSet bounces = arrivals_ & landing;
  for (AngleSet before; before != bounces;) {
    before = bounces;
    bounces |= Spread(bounces, ball_.BounceTurn()) & landing;
  }
  check.exits = (arrivals_ | Spread(bounces, ball_.BounceTurn())) & passable;
  check.reachable = check.exits.any();
  check.turnNeeded = static_cast<float>(ClosestDistance(previousExits_.value_or(arrivals_), check.exits));
  check.gapSlack = static_cast<float>(NarrowestGap(surface.solid)) - ball_.width;
  check.exitArc = static_cast<float>(check.exits.count());
  check.trapUnderGap = previousExits_ && (*previousExits_ & touchesDeadly).any();
  if (surface.solid.any()) {
    check.redShare = static_cast<float>(surface.deadly.count()) / static_cast<float>(surface.solid.count());
  }
  check.nextArrivals = Spread(check.exits, ball_.FallTurn(ring.spacing));
  return check;
}

void LevelDataValidator::Accept(const RingCheck& check) {
  arrivals_ = check.nextArrivals;
  previousExits_ = check.exits;
}

bool LevelDataValidator::NextReachable(const RingCheck& candidate, const RingData& below) const {
  LevelDataValidator next(ball_);
  next.Accept(candidate);
  return next.CheckRing(below).reachable;
}

LevelCheck LevelDataValidator::Check(const LevelData& level, const BallModel& ball) {
  LevelCheck result;
  LevelDataValidator validator(ball);
  for (const RingData& ring : level.rings) {
    const RingCheck check = validator.CheckRing(ring);
    if (!check.reachable && result.firstFailingRing < 0) {
      result.firstFailingRing = static_cast<int>(result.rings.size());
    }
    validator.Accept(check);
    result.rings.push_back(check);
  }
  result.beatable = result.firstFailingRing < 0;
  return result;
}

}  // namespace game
