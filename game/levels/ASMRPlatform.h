#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// On the rings of bonus levels: takes the colour that the level's theme has for it.
class ASMRPlatform : public Component {
 public:
  std::vector<Ref<Renderer>> meshes;  // empty: all of the ring that have the material already

  void SetMaterial(Ref<Material> material, Color color);
};

}  // namespace game
