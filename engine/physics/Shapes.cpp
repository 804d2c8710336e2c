#include "engine/physics/Shapes.h"

namespace engine {
using base::Cross;
using base::Dot;
using base::Vec3;

namespace {
struct Nearest {  // the nearest points of a line and a facet, and their squared distance
  Vec3 mine;
  Vec3 other;
  float square;
  Nearest(Vec3 a, Vec3 b) : mine(a), other(b), square(Dot(a - b, a - b)) {}
};

void Take(Nearest& best, const Nearest& candidate) {
  if (candidate.square < best.square) best = candidate;
}

Vec3 NearestOfTriangle(Vec3 point, const Facet& facet) {
  const Vec3 ab = facet.b - facet.a, ac = facet.c - facet.a;
  const Vec3 fromA = point - facet.a, fromB = point - facet.b, fromC = point - facet.c;
  const float bA = Dot(ab, fromA), cA = Dot(ac, fromA);
  if (bA <= 0 && cA <= 0) return facet.a;
  const float bB = Dot(ab, fromB), cB = Dot(ac, fromB);
  if (bB >= 0 && cB <= bB) return facet.b;
  const float bC = Dot(ab, fromC), cC = Dot(ac, fromC);
  if (cC >= 0 && bC <= cC) return facet.c;
  const float overAB = bA * cB - bB * cA;
  if (overAB <= 0 && bA >= 0 && bB <= 0) return facet.a + ab * (bA / (bA - bB));
  const float overAC = bC * cA - bA * cC;
  if (overAC <= 0 && cA >= 0 && cC <= 0) return facet.a + ac * (cA / (cA - cC));
  const float overBC = bB * cC - bC * cB;
  if (overBC <= 0 && cB >= bB && bC >= cC) {
    return facet.b + (facet.c - facet.b) * ((cB - bB) / ((cB - bB) + (bC - cC)));
  }
  const float whole = overAB + overAC + overBC;
  return facet.a + ab * (overAC / whole) + ac * (overAB / whole);
}

Nearest BetweenLines(Vec3 a, Vec3 aEnd, Vec3 b, Vec3 bEnd) {
  const Vec3 alongA = aEnd - a, alongB = bEnd - b, apart = a - b;
  const float lengthA = Dot(alongA, alongA), lengthB = Dot(alongB, alongB);
  const float awayA = Dot(alongA, apart), awayB = Dot(alongB, apart), both = Dot(alongA, alongB);
  const auto share = [](float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 0; };
  float onA = share(both * awayB - awayA * lengthB, lengthA * lengthB - both * both);
  const float onB = share(both * onA + awayB, lengthB);
  onA = share(both * onB - awayA, lengthA);
  return {a + alongA * onA, b + alongB * onB};
}

Nearest BetweenLineAndTriangle(const Capsule& line, const Facet& facet) {
  Nearest best(line.from, NearestOfTriangle(line.from, facet));
  if (line.from == line.to) return best;
  Take(best, {line.to, NearestOfTriangle(line.to, facet)});
  Take(best, BetweenLines(line.from, line.to, facet.a, facet.b));
  Take(best, BetweenLines(line.from, line.to, facet.b, facet.c));
  Take(best, BetweenLines(line.from, line.to, facet.c, facet.a));
  const float before = Dot(line.from - facet.a, facet.normal), after = Dot(line.to - facet.a, facet.normal);
  if (before * after < 0) {  // the line crosses the plane, perhaps inside the triangle
    const Vec3 through = line.from + (line.to - line.from) * (before / (before - after));
    Take(best, {through, NearestOfTriangle(through, facet)});
  }
  return best;
}

// If the line crosses the facet, the nearest points give no direction.
Gap Crossing(const Capsule& capsule, const Facet& facet, Vec3 point) {
  if (facet.IsRound()) return {-capsule.radius - facet.radius, point, Vec3::Up};
  const float deepest = std::min(Dot(capsule.from - facet.a, facet.normal), Dot(capsule.to - facet.a, facet.normal));
  return {std::min(deepest, 0.0f) - capsule.radius, point, facet.normal};
}

// The share of `way` after which the capsule touches the facet; above `longest` if it does not. Both are convex, so
// they cannot touch before the gap between their nearest points has closed.
float TimeOfTouch(const Capsule& capsule, Vec3 way, const Facet& facet, float longest, Gap& gap) {
  constexpr float never = 2;
  float time = 0;
  for (int round = 0; round < 32; ++round) {
    gap = Between(capsule + way * time, facet);
    if (!IsAgainst(way, gap.normal)) return never;
    if (gap.distance <= Skin) return time;
    time -= (gap.distance - Skin / 2) / Dot(way, gap.normal);
    if (time >= longest) return never;
  }
  return never;
}
}  // namespace

Bounds Capsule::Around() const {
  Bounds bounds{from, from};
  bounds.Add(to);
  return bounds.Grown(radius);
}

Facet Facet::Triangle(Vec3 a, Vec3 b, Vec3 c) {
  const Vec3 across = Cross(b - a, c - a);
  const float area = std::sqrt(Dot(across, across));
  if (area == 0) return {a, b, c, {}};
  return {a, b, c, {across.x / area, across.y / area, across.z / area}};  // exactly 1 long for a level triangle
}
Facet Facet::Round(const Capsule& capsule) { return {capsule.from, capsule.to, capsule.to, {}, capsule.radius}; }

Bounds Facet::Around() const {
  Bounds bounds{a, a};
  bounds.Add(b);
  bounds.Add(c);
  return bounds.Grown(radius);
}

Gap Between(const Capsule& capsule, const Facet& facet) {
  const Nearest nearest = facet.IsRound() ? BetweenLines(capsule.from, capsule.to, facet.a, facet.b)
                                          : BetweenLineAndTriangle(capsule, facet);
  const float distance = std::sqrt(nearest.square);
  if (distance < 1e-5f) return Crossing(capsule, facet, nearest.other);
  Vec3 normal = (nearest.mine - nearest.other) * (1 / distance);
  // The seam between two triangles of one surface is not an edge: it must not push anything sideways.
  if (Dot(normal, facet.normal) > 0.998f) normal = facet.normal;
  return {distance - capsule.radius - facet.radius, nearest.other + normal * facet.radius, normal};
}

bool IsInFront(const Capsule& capsule, const Facet& facet) {
  return facet.IsRound() || Dot(capsule.Center() - facet.a, facet.normal) >= 0;
}

// True if the nearest faces above and below `point` both show their backs.
bool IsInside(Vec3 point, const std::vector<Facet>& closedSurface) {
  float above = Bounds::Far, below = -Bounds::Far;
  bool roof = false, floor = false;
  for (const Facet& facet : closedSurface) {
    if (std::abs(facet.normal.y) < 1e-4f) continue;
    const float height = Dot(facet.a - point, facet.normal) / facet.normal.y;
    const Nearest nearest(point + Vec3{0, height, 0}, NearestOfTriangle(point + Vec3{0, height, 0}, facet));
    if (nearest.square > Skin * Skin) continue;
    if (height >= 0 && height < above) {
      above = height;
      roof = facet.normal.y > 0;
    } else if (height < 0 && height > below) {
      below = height;
      floor = facet.normal.y < 0;
    }
  }
  return roof && floor;
}

bool IsAgainst(Vec3 way, Vec3 normal) { return Dot(way, normal) < -1e-4f * std::sqrt(Dot(way, way)); }

bool Sweep(const Capsule& capsule, Vec3 way, const Facet& facet, Impact& first) {
  if (!facet.IsRound() && !IsAgainst(way, facet.normal)) return false;
  Gap gap;
  const float time = TimeOfTouch(capsule, way, facet, first.time, gap);
  if (time >= first.time || !IsInFront(capsule + way * time, facet)) return false;
  first = {time, gap.point, gap.normal};
  return true;
}

bool Passes(const Capsule& capsule, Vec3 way, const Facet& facet) {
  Gap gap = Between(capsule, facet);
  return gap.distance <= 0 || TimeOfTouch(capsule, way, facet, 1, gap) <= 1;
}

}  // namespace engine
