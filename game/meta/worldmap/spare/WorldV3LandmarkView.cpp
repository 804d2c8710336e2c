#include "game/meta/worldmap/spare/WorldV3LandmarkView.h"

#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

namespace game {

void WorldV3LandmarkView::SetColored(bool isColored) {
  if (std::exchange(isColored_, isColored) == isColored) return;
  for (const Ref<Renderer>& renderer : meshRenderers) {
    std::vector<Ref<Material>>& originals = originalMaterials_[renderer.Get()];
    if (originals.empty()) {
      for (int part = 0; renderer->SharedMaterial(part); ++part) originals.push_back(renderer->SharedMaterial(part));
    }
    for (std::size_t part = 0; part < originals.size(); ++part) {
      renderer->SetMaterial(isColored ? originals[part] : lockedMaterial, static_cast<int>(part));
    }
  }
}

}  // namespace game
