#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "game/Game.h"

namespace game {

// Reckons with colours.
class ColorUtils {
 public:
  using Bytes = std::array<std::uint8_t, 4>;  // red, green, blue, alpha

  // 0 is the base, 1 the target; opaque.
  static Bytes GetProportionalColor(Color baseColor, Color targetColor, float proportion);
  static Bytes GetProportionalAlpha(Color baseColor, float proportion);
  static Color FromArray(const std::vector<float>& input, float defaultAlpha);     // of 3 numbers, or 4 with an alpha
  static void SetImageTransparency(Ref<Picture> targetImage, float transparency);  // its alpha
};

}  // namespace game
