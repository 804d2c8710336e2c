#pragma once
#include "base/Maths.h"
#include "engine/scene/Transform.h"

// The ways on which code moves things between two steps. The tower is round, so most of them are arcs.
namespace engine {

// Of a body: round the world's Y axis.
class Arc {
 public:
  Arc(base::Vec3 from, base::Vec3 to);
  float Length() const;
  base::Vec3 Next(base::Vec3 place, float share) const;  // from any place, by a share of the way

 private:
  float radius_;
  float outward_;
  float degrees_ = 0;
  base::Vec3 across_;  // when it leads through the axis
};

// Of a collider: a turn about some upright axis, and what else there is.
class Movement {
 public:
  Movement(const Matrix& from, const Matrix& to);
  Matrix PoseAt(float share) const;
  base::Vec3 LastWay(base::Vec3 point, float share) const;  // of a point that moves along, up to its end
  float Length(base::Vec3 point) const;

 private:
  Matrix from_;
  Matrix straight_;  // the end, without the turn
  base::Vec3 center_;
  float degrees_;
};

}  // namespace engine
