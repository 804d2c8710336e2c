#pragma once
#include <string>

#include "engine/render/Material.h"
#include "game/Game.h"

namespace game {

struct MaterialExtensions {
  // Nothing happens without a material, or when it has no such property.
  static void SetColorSafe(const Ref<Material>& material, const std::string& property, Color color) {
    if (material && material->Has(property)) material->SetColor(property, color);
  }
};

}  // namespace game
