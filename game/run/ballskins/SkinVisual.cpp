/*
 * Puts one material on all listed renderers and skips references that are null.
 */
#include "game/run/ballskins/SkinVisual.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

namespace game {

void SkinVisual::SetGameMaterial(Ref<Material> material) {
  for (const Ref<Renderer>& visual : visuals) {
    if (visual) visual->SetMaterial(material);
  }
}

}  // namespace game
