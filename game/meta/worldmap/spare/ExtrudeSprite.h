#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/spare/MeshUtils.h"

namespace game {

// Extrudes a flat shape.
class ExtrudeSprite : public Component {
 public:
  Color extrudeColor;
  float frontDistance = -0.249f, backDistance = 0.249f;

  // Closes both ends, for any direction of the polygon. The front is at or before 0, the back at or behind it.
  static PlainMesh CreateMesh(std::span<const Vec2> polygon, float frontDistance, float backDistance);
};

}  // namespace game
