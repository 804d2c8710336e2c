#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// On the mesh of a skin: what of it wears the ball's material.
class SkinVisual : public Component {
 public:
  std::vector<Ref<Renderer>> m_Visuals;

  void SetGameMaterial(Ref<Material> material);
};

}  // namespace game
