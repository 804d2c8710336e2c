/*
 * Colours renderers through overrides on each one, deriving a darker main and a brighter middle
 * shade from one colour.
 */
#include "game/levels/ASMRPlatform.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"

namespace game {

// Alpha is scaled as well, so an opaque colour at 0.55 gets alpha 0.55.
static Color Scaled(Color color, float factor) {
  return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}

void ASMRPlatform::SetMaterial(Ref<Material> material, Color color) {
  if (meshes.empty()) {
    meshes = Object().FindAllBelow<Renderer>();
    // The matches stay in the list, so a later call with another material reaches the same
    // renderers.
    std::erase_if(meshes, [&](const Ref<Renderer>& mesh) { return mesh->SharedMaterial() != material; });
  }
  for (const Ref<Renderer>& mesh : meshes) {
    if (!mesh) continue;
    if (material) mesh->SetMaterial(material);
    mesh->overrides.SetColor("_ColorMain", Scaled(color, 0.55f));
    mesh->overrides.SetColor("_MidColor", Scaled(color, 1.5f));
    mesh->overrides.SetColor("_SpecColor", color);
  }
}

}  // namespace game
