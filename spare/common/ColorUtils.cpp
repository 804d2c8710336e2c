/*
 * Mixes colours as floats and converts them to bytes, and reads or changes the alpha value of
 * colours and pictures.
 */
#include "spare/common/ColorUtils.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/ui/Picture.h"

namespace game {

// Rounds, then clamps, so channels outside 0 to 1 cannot wrap around: 1.2 gives 306, which becomes
// 255.
static std::uint8_t ToByte(float channel) {
  return static_cast<std::uint8_t>(std::clamp(std::nearbyint(channel * 255), 0.0f, 255.0f));
}

ColorUtils::Bytes ColorUtils::GetProportionalColor(Color baseColor, Color targetColor, float proportion) {
  const auto between = [&](float Color::* channel) {
    // Going from 0.2 to 0.6 at proportion 0.5 gives 0.4, which is byte 102.
    return ToByte(baseColor.*channel + (targetColor.*channel - baseColor.*channel) * proportion);
  };
  return {between(&Color::r), between(&Color::g), between(&Color::b), 255};
}

ColorUtils::Bytes ColorUtils::GetProportionalAlpha(Color baseColor, float proportion) {
  return {ToByte(baseColor.r), ToByte(baseColor.g), ToByte(baseColor.b), ToByte(baseColor.a * proportion)};
}

Color ColorUtils::FromArray(const std::vector<float>& input, float defaultAlpha) {
  if (input.size() < 3) throw std::invalid_argument("A colour has at least three numbers.");
  // Only a list of exactly four numbers supplies its own alpha.
  return {input[0], input[1], input[2], input.size() == 4 ? input[3] : defaultAlpha};
}

void ColorUtils::SetImageTransparency(Ref<Picture> targetImage, float transparency) {
  if (targetImage) targetImage->SetColor(targetImage->Color().WithAlpha(transparency));
}

}  // namespace game
