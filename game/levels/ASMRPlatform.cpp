#include "game/levels/ASMRPlatform.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

namespace game {

static Color Scaled(Color color, float factor) {
  return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}

void ASMRPlatform::SetMaterial(Ref<Material> material, Color color) {
  for (const Ref<Renderer>& mesh : meshes) {
    if (!mesh) continue;
    if (material) mesh->SetMaterial(material);
    mesh->overrides.SetColor("_ColorMain", Scaled(color, 0.55f));
    mesh->overrides.SetColor("_MidColor", Scaled(color, 1.5f));
    mesh->overrides.SetColor("_SpecColor", color);
  }
}

}  // namespace game
