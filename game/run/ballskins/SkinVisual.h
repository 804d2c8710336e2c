#pragma once
#include <vector>

#include "engine/render/Material.h"
#include "game/common/Game.h"

namespace game {

// Names the parts of a skin's mesh that use the ball's material.
class SkinVisual : public Component {
 public:
  std::vector<Ref<Renderer>> visuals;
  const std::vector<Ref<Renderer>>& Renderers() const { return visuals; }

  Ref<Material> baseMaterial;  // for SetBaseMaterial, on screens outside of a level

  void SetGameMaterial(Ref<Material> material);

  // ---- for callers outside this game ----
  void SetBaseMaterial() { SetGameMaterial(baseMaterial); }
};

}  // namespace game
