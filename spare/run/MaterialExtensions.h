#pragma once
#include <string>

#include "engine/render/Material.h"
#include "game/common/Game.h"

namespace game {

struct MaterialExtensions {
  // Does nothing if the material is null or does not have the property.
  static void SetColorSafe(const Ref<Material>& material, const std::string& property, Color color) {
    if (material && material->Has(property)) material->SetColor(property, color);
  }
};

}  // namespace game
