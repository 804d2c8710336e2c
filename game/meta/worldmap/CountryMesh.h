#pragma once
#include <span>
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// Meshes of countries, or of anything else that consists of lands: closed rings of points, in any direction. They lie
// in the plane of x and y and face the side where z is below 0. Destroy them when nobody draws them any more.
class CountryMesh {
 public:
  using Lands = std::span<const std::vector<Vec2>>;

  static Mesh& Flat(std::string name, Lands lands);
  // A slab: its first part is the face, its second part the sides, which reach `depth` away from the viewer.
  static Mesh& Raised(std::string name, Lands lands, float depth);
};

}  // namespace game
