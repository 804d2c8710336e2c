#pragma once
#include <span>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Calculates the curves of the ball's trail. Paths begin with their oldest point, curves begin with their newest point.
class TrailCurveUtility {
 public:
  // Moves a point after a target, on the circle through the target round the upright axis at `center`. The point keeps
  // its angle while its distance from the target is at most `deadZone`. The distance never exceeds `maxOffset`. Angles
  // are in degrees from +X toward +Z.
  static Vec3 FollowOrbit(float& angle, float& angularVelocity, Vec3 target, Vec3 center, float deadZone,
                          float smoothTime, float maxOffset, float seconds);
  static float AngleAround(Vec3 center, Vec3 point);

  // Rounds the corners: replaces each point by the average of the path around it, up to `radius` in both directions.
  // The two ends keep their places.
  static void SmoothPath(std::span<const Vec3> path, float radius, std::vector<Vec3>& smoothed);

  // Creates a smooth curve through all points of the path. `step` is about the greatest distance between two points of
  // the curve. Cuts the curve at `greatestLength` from its newest end; 0 keeps it whole.
  static void RenderCurve(std::span<const Vec3> path, float step, float greatestLength, std::vector<Vec3>& curve);

  // Tangents of a curve through four points, at the second and the third point.
  struct Tangents {
    Vec3 start, end;
  };
  static Tangents GetTangents(Vec3 before, Vec3 from, Vec3 to, Vec3 after);
  static Vec3 Evaluate(Vec3 from, Vec3 to, const Tangents& tangents, float t);
  static void AnchorHead(std::span<Vec3> points, Vec3 origin);  // moves all points so that the first one is at `origin`
};

}  // namespace game
