#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Gives rings of bonus levels the colour of the level's theme.
class ASMRPlatform : public Component {
 public:
  std::vector<Ref<Renderer>> meshes;  // if empty, all renderers of the ring that use the material already

  void SetMaterial(Ref<Material> material, Color color);
};

}  // namespace game
