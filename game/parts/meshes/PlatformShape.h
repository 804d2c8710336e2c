#pragma once
#include <string>
#include <vector>

#include "base/Curve.h"
#include "game/common/Game.h"

namespace game {

enum class MeshDetailSide { Top = 0, Front = 1 };

// Small details in rows on a segment.
struct PlatformShapeDetailInfo {
  Ref<Mesh> baseMesh;
  Vec3 baseScale = {1, 1, 1};
  MeshDetailSide side = MeshDetailSide::Top;
  Curve scaleOverDepth = Curve::Linear(0, 0.5f, 1, 1);  // scale from the inner row to the outer row
  float angleSpacing = 15;
  float depthSpacing = 0.3f;
  float anglePadding = 5;  // free angle at both ends
  float depthPadding = 0.5f;
};

// The look of ring segments, for all angles. Created once, lives as long as the game.
struct PlatformShape {
  std::string name;
  // A small body, such as a cube with round edges. Its eight corners keep their shape and move apart to the size of the
  // segment; flat surfaces and straight edges connect them.
  Ref<Mesh> baseMeshv2;
  float baseMeshScale = 1;
  float height = 3;
  float depth = 2;         // from the inner to the outer edge
  float circleRadius = 5;  // radius of the middle between the two edges
  // Length of the parts into which the stretched surface is divided.
  float divideHeight = 0.2f, divideWidth = 0.2f, divideDepth = 0.2f;
  float collisionMaxSegmentAngle = 15;
  bool closedCollision = false;  // false: the ball can touch only the top, and only from above
  bool generateSurfaceUvSubmeshes = false;
  std::vector<PlatformShapeDetailInfo> details;
  bool bend = true;
  bool flattenNormals = true;
  float quadrantBoundsExpandMargin = 0.001f;
  float gap = 0;  // distance between two neighbouring segments, the same from the inner to the outer edge
};

}  // namespace game
