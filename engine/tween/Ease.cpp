#include "engine/tween/Ease.h"

#include <cmath>
#include <numbers>

#include "base/Record.h"

namespace engine {

ENUM_NAMES(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
           OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
           InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

namespace {
constexpr float pi = std::numbers::pi_v<float>;

float OutBounce(float t) {
  constexpr float steep = 7.5625f, width = 2.75f;
  if (t < 1 / width) return steep * t * t;
  if (t < 2 / width) return steep * (t - 1.5f / width) * (t - 1.5f / width) + 0.75f;
  if (t < 2.5f / width) return steep * (t - 2.25f / width) * (t - 2.25f / width) + 0.9375f;
  return steep * (t - 2.625f / width) * (t - 2.625f / width) + 0.984375f;
}

float InElastic(float t, float period) {
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

// The In form of an ease. The Out and InOut forms are derived from it.
float In(Ease ease, float t, float overshoot, float period) {
  switch (ease) {
    case Ease::InSine:
      return 1 - std::cos(t * pi / 2);
    case Ease::InQuad:
      return t * t;
    case Ease::InCubic:
      return t * t * t;
    case Ease::InQuart:
      return t * t * t * t;
    case Ease::InQuint:
      return t * t * t * t * t;
    case Ease::InExpo:
      return t > 0 ? std::exp2(10 * (t - 1)) : 0;
    case Ease::InCirc:
      return 1 - std::sqrt(1 - t * t);
    case Ease::InBack:
      return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::InElastic:
      return InElastic(t, period);
    case Ease::InBounce:
      return 1 - OutBounce(1 - t);
    default:
      return t;
  }
}
}  // namespace

float Evaluate(Ease ease, float t, float overshoot) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  const int place = static_cast<int>(ease) - 1;  // after Linear, the eases come in groups of three: In, Out, InOut
  const Ease in = static_cast<Ease>(place - place % 3 + 1);
  if (place % 3 == 0) return In(in, t, overshoot, 0.3f);
  if (place % 3 == 1) return 1 - In(in, 1 - t, overshoot, 0.3f);
  const float wider = overshoot * 1.525f;
  if (t < 0.5f) return In(in, 2 * t, wider, 0.45f) / 2;
  return 1 - In(in, 2 - 2 * t, wider, 0.45f) / 2;
}

}  // namespace engine
