#include "engine/physics/Bounds.h"

namespace engine {
using base::Vec3;

void Bounds::Add(Vec3 point) {
  low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
  high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
}

Bounds Bounds::Grown(float by) const { return {low - Vec3{by, by, by}, high + Vec3{by, by, by}}; }

}  // namespace engine
