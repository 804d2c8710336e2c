#include "engine/physics/Casts.h"

#include "engine/physics/Shapes.h"
#include "engine/physics/Space.h"

namespace engine {
using base::Vec3;

// Tests only `target` if it is not null.
static Hit Cast(Vec3 from, float radius, Vec3 direction, float distance, Layer layer, const Collider* target) {
  static std::vector<Facet>& facets = *new std::vector<Facet>;  // keeps its memory
  const Capsule ball{from, from, radius};
  const Vec3 way = direction.Normalized() * distance;
  Bounds region = ball.Around();
  const Bounds end = (ball + way).Around();
  region.Add(end.low);
  region.Add(end.high);

  Space::Refresh();
  Impact impact;
  Hit hit;
  for (const Space::Item& item : Space::Items()) {
    if (!item.bounds.Overlaps(region) || item.collider->IsTrigger()) continue;
    if (target && target != &*item.collider) continue;
    if (layer != Layer::Any && item.collider->Object().Layer() != layer) continue;
    facets.clear();
    Space::AddFacets(item, region, facets);
    const auto isInside = [&](const Facet& facet) { return Between(ball, facet).distance < 0; };
    if (std::any_of(facets.begin(), facets.end(), isInside)) continue;
    for (const Facet& facet : facets) {
      if (Sweep(ball, way, facet, impact)) {
        hit = {*item.collider, impact.time * distance, impact.point, impact.normal};
      }
    }
  }
  return hit;
}

Hit CastRay(Vec3 from, Vec3 direction, float distance, Layer layer) {
  return Cast(from, 0, direction, distance, layer, nullptr);
}
Hit CastRay(Vec3 from, Vec3 direction, float distance, const Collider& target) {
  return Cast(from, 0, direction, distance, Layer::Any, &target);
}
Hit CastSphere(Vec3 from, float radius, Vec3 direction, float distance, Layer layer) {
  return Cast(from, radius, direction, distance, layer, nullptr);
}

}  // namespace engine
