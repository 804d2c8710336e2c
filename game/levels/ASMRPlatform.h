#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Gives rings of bonus levels the colour of the level's theme.
class ASMRPlatform : public Component {
 public:
  // If empty, SetMaterial changes all renderers of the ring that already use its `material`.
  std::vector<Ref<Renderer>> meshes;

  void SetMaterial(Ref<Material> material, Color color);
};

}  // namespace game
