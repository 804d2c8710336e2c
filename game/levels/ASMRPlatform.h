#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Gives rings of bonus levels the colour of the level's theme.
class ASMRPlatform : public Component {
 public:
  // The renderers that get the colour. If empty, SetMaterial adds all renderers of the ring that use the given
  // material.
  std::vector<Ref<Renderer>> meshes;

  void SetMaterial(Ref<Material> material, Color color);
};

}  // namespace game
