#pragma once
#include "base/Maths.h"
#include "engine/scene/Transform.h"

// The paths on which code has moved objects between two steps. The tower is round, so most paths are arcs.
namespace engine {

// The path of a body: round the world's Y axis.
class Arc {
 public:
  Arc(base::Vec3 from, base::Vec3 to);
  float Length() const;
  base::Vec3 Next(base::Vec3 place, float share) const;  // moves `place` by this share of the path

 private:
  float radius_;
  float outward_;
  float degrees_ = 0;
  base::Vec3 across_;  // the movement, if the path begins or ends at the axis
};

// The path of a collider: a rotation about an upright axis, plus any remaining movement.
class Movement {
 public:
  Movement(const Matrix& from, const Matrix& to);
  Matrix PoseAt(float share) const;
  // Returns how far a point of the collider has moved in a part of the path. `point`: its place at the end of this
  // part. `share`: the length of this part, as a fraction of the path.
  base::Vec3 LastWay(base::Vec3 point, float share) const;
  float Length(base::Vec3 point) const;

 private:
  Matrix from_;
  Matrix straight_;  // the final pose without the rotation
  base::Vec3 center_;
  float degrees_;
};

}  // namespace engine
