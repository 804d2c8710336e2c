#pragma once
#include <span>
#include <vector>

#include "game/Game.h"

namespace game {

// The curves that the ball's trail is made of. Paths begin with their oldest point.
class TrailCurveUtility {
 public:
  // Something that follows a target on its way round an upright axis: not at all while it is near, never far behind.
  struct Orbit {
    float deadZone = 0.2f;  // distances along the circle
    float maxOffset = 0.4f;
    float smoothTime = 0.04f;
    float angle = 0;  // degrees from +X toward +Z
    float angularVelocity = 0;
  };
  static Vec3 FollowOrbit(Orbit& orbit, Vec3 target, Vec3 center, float seconds);
  static float AngleAround(Vec3 center, Vec3 point);

  // Takes off the corners: each point becomes the middle of the path around it, as far as the radius along the path.
  // The ends stay where they are.
  static void SmoothPath(std::span<const Vec3> path, float radius, std::vector<Vec3>& smoothed);

  // A curve through all points, in steps of about this length, that is cut off at the greatest length from its newest
  // end; 0 leaves it whole.
  static void RenderCurve(std::span<const Vec3> path, float step, float greatestLength, std::vector<Vec3>& curve);
};

}  // namespace game
