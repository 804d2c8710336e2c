#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// What a country is known for. It has its colours as soon as the country is the player's.
class WorldV3LandmarkView : public Component {
 public:
  std::vector<Ref<Renderer>> meshRenderers;  // placed by the author
  Ref<Material> lockedMaterial;              // of all parts, until then

  void Initialize();  // remembers their own materials; the first SetColored does it, too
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
