#pragma once
#include <string>
#include <vector>

#include "base/Curve.h"
#include "game/Game.h"

namespace game {

enum class MeshDetailSide { Top = 0, Front = 1 };

// Small things that stand in rows on a segment.
struct PlatformShapeDetailInfo {
  Ref<Mesh> baseMesh;
  Vec3 baseScale = {1, 1, 1};
  MeshDetailSide side = MeshDetailSide::Top;
  Curve scaleOverDepth = Curve::Linear(0, 0.5f, 1, 1);  // from the inner to the outer row
  float angleSpacing = 15;
  float depthSpacing = 0.3f;
  float anglePadding = 5;  // free at each end
  float depthPadding = 0.5f;
};

// What a family of ring segments looks like, whatever the angle they cover. Authored once, lives as long as the game.
struct PlatformShape {
  std::string name;
  Ref<Mesh> baseMeshv2;  // a small body; its eight corners become those of the segment, and the rest is stretched
  float baseMeshScale = 1;
  float height = 3;
  float depth = 2;                                                    // from the inner to the outer edge
  float circleRadius = 5;                                             // of the middle between the two
  float divideHeight = 0.2f, divideWidth = 0.2f, divideDepth = 0.2f;  // length of a part of what is stretched
  float collisionMaxSegmentAngle = 15;
  bool closedCollision = false;  // false: only the top can be touched, and only from above
  bool generateSurfaceUvSubmeshes = false;
  std::vector<PlatformShapeDetailInfo> details;
  bool bend = true;
  bool flattenNormals = true;
  float quadrantBoundsExpandMargin = 0.001f;
  float gap = 0;  // between two segments that touch, equally wide from the inner to the outer edge
};

}  // namespace game
