#pragma once
#include <vector>

#include "engine/render/Material.h"
#include "game/Game.h"

namespace game {

// On the mesh of a skin: what of it wears the ball's material.
class SkinVisual : public Component {
 public:
  std::vector<Ref<Renderer>> m_Visuals;

  Ref<Material> m_BaseMaterial;  // for screens that only show it

  void SetGameMaterial(Ref<Material> material);
  void SetBaseMaterial() { SetGameMaterial(m_BaseMaterial); }
};

}  // namespace game
