#pragma once
#include <map>
#include <vector>

#include "game/Game.h"

namespace game {

// What a country is known for. It has its colours as soon as the country is the player's.
class WorldV3LandmarkView : public Component {
 public:
  std::vector<Ref<Renderer>> meshRenderers;  // placed by the author
  Ref<Material> lockedMaterial;              // of all parts, until then

  void SetColored(bool isColored);

 private:
  std::map<const Renderer*, std::vector<Ref<Material>>> originalMaterials_;
  bool isColored_ = true;
};

}  // namespace game
