#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/spare/MeshUtils.h"

namespace game {

// Makes a flat shape thick.
class ExtrudeSprite : public Component {
 public:
  Color extrudeColor;
  float frontDistance = -0.249f, backDistance = 0.249f;

  // Both ends are closed, whatever way the polygon runs. The front lies at or before 0, the back at or behind it.
  static PlainMesh CreateMesh(std::span<const Vec2> polygon, float frontDistance, float backDistance);
};

}  // namespace game
