#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// A country's landmark. It is coloured once the player owns the country.
class WorldV3LandmarkView : public Component {
 public:
  std::vector<Ref<Renderer>> meshRenderers;  // set in the scene
  Ref<Material> lockedMaterial;              // for all parts until the player owns the country

  void Initialize();  // stores the original materials; optional, since SetColored also does
  void SetColored(bool isColored);

 private:
  struct Original {
    Ref<Renderer> renderer;
    std::vector<Ref<Material>> materials;
  };
  const Original& OriginalOf(const Ref<Renderer>& renderer);

  std::vector<Original> originalMaterials_;
  bool isColored_ = true;
};

}  // namespace game
