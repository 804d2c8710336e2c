#include "spare/world/WorldV3LandmarkView.h"

#include <algorithm>
#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

namespace game {

void WorldV3LandmarkView::Initialize() {
  for (const Ref<Renderer>& renderer : meshRenderers) {
    if (renderer) OriginalOf(renderer);
  }
}

void WorldV3LandmarkView::SetColored(bool isColored) {
  if (std::exchange(isColored_, isColored) == isColored) return;
  for (const Ref<Renderer>& renderer : meshRenderers) {
    if (!renderer) continue;
    const std::vector<Ref<Material>>& originals = OriginalOf(renderer).materials;
    for (std::size_t part = 0; part < originals.size(); ++part) {
      renderer->SetMaterial(isColored ? originals[part] : lockedMaterial, static_cast<int>(part));
    }
  }
}

const WorldV3LandmarkView::Original& WorldV3LandmarkView::OriginalOf(const Ref<Renderer>& renderer) {
  const auto known = std::ranges::find(originalMaterials_, renderer, &Original::renderer);
  if (known != originalMaterials_.end()) return *known;
  Original& original = originalMaterials_.emplace_back(renderer);
  for (int part = 0; part < renderer->MaterialCount(); ++part) {
    original.materials.push_back(renderer->SharedMaterial(part));
  }
  return original;
}

}  // namespace game
