#pragma once
#include <span>
#include <vector>

#include "game/Game.h"

namespace game {

// Calculates the curves of the ball's trail. Paths begin with their oldest point, curves with their newest.
class TrailCurveUtility {
 public:
  // Follows a target around an upright axis. Does not move within the dead zone, and never stays further behind than
  // the greatest offset. Both are distances along the circle; angles are degrees from +X toward +Z.
  static Vec3 FollowOrbit(float& angle, float& angularVelocity, Vec3 target, Vec3 center, float deadZone,
                          float smoothTime, float maxOffset, float seconds);
  static float AngleAround(Vec3 center, Vec3 point);

  // Rounds the corners: each point becomes the average of the path around it, within the radius along the path. The
  // ends stay in place.
  static void SmoothPath(std::span<const Vec3> path, float radius, std::vector<Vec3>& smoothed);

  // A curve through all points, in steps of about this length. It is cut at the greatest length from its newest end; 0
  // keeps it whole.
  static void RenderCurve(std::span<const Vec3> path, float step, float greatestLength, std::vector<Vec3>& curve);

  // Tangents of a curve through four points, at the second and the third.
  struct Tangents {
    Vec3 start, end;
  };
  static Tangents GetTangents(Vec3 before, Vec3 from, Vec3 to, Vec3 after);
  static Vec3 Evaluate(Vec3 from, Vec3 to, const Tangents& tangents, float t);
  static void AnchorHead(std::span<Vec3> points, Vec3 origin);  // moves all points, so that the first is at `origin`
};

}  // namespace game
