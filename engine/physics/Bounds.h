#pragma once
#include <limits>

#include "base/Maths.h"

namespace engine {

// A box along the world's axes. Empty until the first Add.
struct Bounds {
  static constexpr float Far = std::numeric_limits<float>::max();
  base::Vec3 low = {Far, Far, Far};
  base::Vec3 high = {-Far, -Far, -Far};

  base::Vec3 Center() const { return (low + high) * 0.5f; }
  base::Vec3 Size() const { return high - low; }
  void Add(base::Vec3 point);
  Bounds Grown(float by) const;
  bool Overlaps(const Bounds& other) const {
    return low.x <= other.high.x && high.x >= other.low.x && low.y <= other.high.y && high.y >= other.low.y &&
           low.z <= other.high.z && high.z >= other.low.z;
  }
};

}  // namespace engine
