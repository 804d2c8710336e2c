/*
 * Turns a progress t into the share of the way from a start to an end value, using the author's
 * curve, a spring formula or an easing of the engine.
 */
#include "spare/common/RewardAnimation.h"

#include <array>
#include <numbers>

#include "engine/tween/Ease.h"

namespace game {

// Goes beyond the end value and returns to it.
static float Spring(float t) {
  // The swing fades out towards the end: the result is 0 for t = 0 and exactly 1 for t = 1.
  const float swing = std::sin(t * std::numbers::pi_v<float> * (0.2f + 2.5f * t * t * t));
  return (swing * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

float RewardCurve::At(float t) const {
  using enum Ease;
  // Must keep the order of RewardEase, whose number is the index. The entries for UseCurve and
  // Spring only fill their places.
  static constexpr std::array eases = {
      Linear,     InQuad,  OutQuad,   InOutQuad,  InCubic,    OutCubic,    InOutCubic, InQuart,   OutQuart,
      InOutQuart, InQuint, OutQuint,  InOutQuint, InSine,     OutSine,     InOutSine,  InExpo,    OutExpo,
      InOutExpo,  InCirc,  OutCirc,   InOutCirc,  Linear,     Linear,      InBounce,   OutBounce, InOutBounce,
      InBack,     OutBack, InOutBack, InElastic,  OutElastic, InOutElastic};
  const auto index = static_cast<std::size_t>(curveTypeIndex);
  float value = 0;
  if (curveTypeIndex == RewardEase::UseCurve) {
    // Only the curve is limited to 0 to 1; the other kinds may go beyond.
    value = std::clamp(curve.At(t), 0.0f, 1.0f);
  } else if (curveTypeIndex == RewardEase::Spring) {
    value = Spring(t);
  } else {
    value = Evaluate(index < eases.size() ? eases[index] : Linear, t);
  }
  // Reverses the value, not the time: 0.25 becomes 0.75.
  return reversed ? 1 - value : value;
}

}  // namespace game
