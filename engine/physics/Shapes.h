#pragma once
#include <vector>

#include "base/Maths.h"
#include "engine/physics/Bounds.h"

// The geometry of physics: balls and capsules that meet triangles and each other. All coordinates are in the world.
namespace engine {

// All points within `radius` of a line. A ball if both ends are equal.
struct Capsule {
  base::Vec3 from;
  base::Vec3 to;
  float radius = 0;
  base::Vec3 Center() const { return (from + to) * 0.5f; }
  Capsule operator+(base::Vec3 move) const { return {from + move, to + move, radius}; }
  Bounds Around() const;
};

// One piece of a solid surface: a triangle, solid from its front only, or a capsule from `a` to `b`.
struct Facet {
  base::Vec3 a;
  base::Vec3 b;
  base::Vec3 c;
  base::Vec3 normal;  // zero for a capsule
  float radius = 0;   // of a capsule

  static Facet Triangle(base::Vec3 a, base::Vec3 b, base::Vec3 c);  // clockwise as seen from its front
  static Facet Round(const Capsule& capsule);
  bool IsRound() const { return normal == base::Vec3(); }
  Bounds Around() const;
};

// The gap between a capsule and a facet.
struct Gap {
  float distance = 0;  // below 0: the depth of the overlap
  base::Vec3 point;    // the nearest point of the facet
  base::Vec3 normal;   // from that point to the capsule
};
Gap Between(const Capsule& capsule, const Facet& facet);
bool IsInFront(const Capsule& capsule, const Facet& facet);
bool IsInside(base::Vec3 point, const std::vector<Facet>& closedSurface);
// True if `way` leads into a surface with this normal, by more than rounding errors.
bool IsAgainst(base::Vec3 way, base::Vec3 normal);

// The first touch of a moving shape.
struct Impact {
  float time = 1;  // share of the way
  base::Vec3 point;
  base::Vec3 normal;
};

// Returns true, and sets `first`, if the capsule touches the facet on its way before the time in `first`. The capsule
// stops up to `Skin` before the surface. Triangles are met only from the front.
constexpr float Skin = 0.001f;
bool Sweep(const Capsule& capsule, base::Vec3 way, const Facet& facet, Impact& first);
// Returns true if the capsule touches the facet anywhere on its way. Unlike Sweep, also counts facets that the capsule
// overlaps at the start and moves away from, and triangles that are met from behind.
bool Passes(const Capsule& capsule, base::Vec3 way, const Facet& facet);

}  // namespace engine
