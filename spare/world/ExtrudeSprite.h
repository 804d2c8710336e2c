#pragma once
#include "game/common/Game.h"
#include "spare/world/MeshUtils.h"

namespace game {

// Makes a solid body from a flat shape. The component itself does nothing: call CreateMesh.
class ExtrudeSprite : public Component {
 public:
  Color extrudeColor;
  float frontDistance = -0.249f, backDistance = 0.249f;

  // Returns a closed body between the two distances. The polygon may be clockwise or counter-clockwise. A
  // `frontDistance` above 0 and a `backDistance` below 0 count as 0.
  static PlainMesh CreateMesh(std::span<const Vec2> polygon, float frontDistance, float backDistance);
};

}  // namespace game
