#include "game/run/tower/ColorSchemeAsset.h"

#include "engine/render/Material.h"

namespace game {

void ColorSchemeAsset::ColorPreset::Capture(const Material& material) {
  Main = material.Color("_ColorMain");
  Mid = material.Color("_MidColor");
  Specular = material.Color("_SpecColor");
}

}  // namespace game
