#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Calculations with colours.
class ColorUtils {
 public:
  using Bytes = std::array<std::uint8_t, 4>;  // red, green, blue, alpha

  // Mixes the colours: 0 returns the base colour, 1 the target colour. The result is opaque.
  static Bytes GetProportionalColor(Color baseColor, Color targetColor, float proportion);
  static Bytes GetProportionalAlpha(Color baseColor, float proportion);
  // `input` has three numbers, or four with an alpha value.
  static Color FromArray(const std::vector<float>& input, float defaultAlpha);
  // Sets the alpha value of the picture.
  static void SetImageTransparency(Ref<Picture> targetImage, float transparency);
};

}  // namespace game
