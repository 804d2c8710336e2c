#pragma once
#include <span>
#include <vector>

#include "game/Game.h"

namespace game {

// The curves that the ball's trail is made of. Paths begin with their oldest point, curves with their newest.
class TrailCurveUtility {
 public:
  // Follows a target on its way round an upright axis: not at all while it is nearer than the dead zone, and never much
  // further behind than the greatest offset. Both are distances along the circle; angles are degrees from +X toward +Z.
  static Vec3 FollowOrbit(float& angle, float& angularVelocity, Vec3 target, Vec3 center, float deadZone,
                          float smoothTime, float maxOffset, float seconds);
  static float AngleAround(Vec3 center, Vec3 point);

  // Takes off the corners: each point becomes the middle of the path around it, as far as the radius along the path.
  // The ends stay where they are.
  static void SmoothPath(std::span<const Vec3> path, float radius, std::vector<Vec3>& smoothed);

  // A curve through all points, in steps of about this length, that is cut off at the greatest length from its newest
  // end; 0 leaves it whole.
  static void RenderCurve(std::span<const Vec3> path, float step, float greatestLength, std::vector<Vec3>& curve);

  // How a curve through four points leaves the second and arrives at the third.
  struct Tangents {
    Vec3 start, end;
  };
  static Tangents GetTangents(Vec3 before, Vec3 from, Vec3 to, Vec3 after);
  static Vec3 Evaluate(Vec3 from, Vec3 to, const Tangents& tangents, float t);
  static void AnchorHead(std::span<Vec3> points, Vec3 origin);  // moves all of them, the first one to there
};

}  // namespace game
