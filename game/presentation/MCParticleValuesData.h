#pragma once
#include "game/Game.h"

namespace game {

// How much lighter and darker than the ball its charging particles are, in steps of 1/255.
struct MCParticleValuesData {
  int lighten = 0;
  int darken = 0;

  Color GetChargingStartColor(Color color) const { return Shifted(color, static_cast<float>(lighten) / 255); }
  Color GetChargingEndColor(Color color) const { return Shifted(color, -static_cast<float>(darken) / 255); }

 private:
  static Color Shifted(Color color, float by) {
    const auto part = [by](float value) { return std::clamp(value + by, 0.0f, 1.0f); };
    return {part(color.r), part(color.g), part(color.b), color.a};
  }
};

}  // namespace game
