#pragma once
#include <vector>

#include "engine/render/Material.h"
#include "game/Game.h"

namespace game {

// On the mesh of a skin: what of it wears the ball's material.
class SkinVisual : public Component {
 public:
  std::vector<Ref<Renderer>> visuals;
  const std::vector<Ref<Renderer>>& Renderers() const { return visuals; }

  Ref<Material> baseMaterial;  // for screens that only show it

  void SetGameMaterial(Ref<Material> material);
  void SetBaseMaterial() { SetGameMaterial(baseMaterial); }
};

}  // namespace game
