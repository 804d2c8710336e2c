#include "game/run/effects/MCParticleValuesData.h"

#include <algorithm>

namespace game {

static Color Lightened(Color color, int steps) {
  const auto part = [&](float value) { return std::clamp(value + static_cast<float>(steps) / 255, 0.0f, 1.0f); };
  return {part(color.r), part(color.g), part(color.b), color.a};
}

// Increases the saturation: lowers all parts but the greatest one. Keeps hue and brightness.
static Color Saturated(Color color, float more) {
  const float most = std::max({color.r, color.g, color.b}), least = std::min({color.r, color.g, color.b});
  if (most <= least) {  // grey becomes red
    const float rest = most * (1 - std::clamp(more, 0.0f, 1.0f));
    return {most, rest, rest, color.a};
  }
  const float saturation = (most - least) / most;
  const float factor = std::clamp(saturation + more, 0.0f, 1.0f) / saturation;
  const auto part = [&](float value) { return most - (most - value) * factor; };
  return {part(color.r), part(color.g), part(color.b), color.a};
}

Color MCParticleValuesData::GetChargingStartColor(Color specular) const {
  return Lightened(specular, chargingStartColorLighten);
}
Color MCParticleValuesData::GetChargingEndColor(Color mid) const {
  return Saturated(Lightened(mid, -psFeverChargingStartColorDarkenEndValue),
                   static_cast<float>(psFeverChargingStartColorSaturateEndValue) / 100);
}

}  // namespace game
