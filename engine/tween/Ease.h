#pragma once

namespace base {
struct EnumNames;
}

namespace engine {

// How a change is distributed over time. In: starts slowly. Out: ends slowly. InOut: both.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
};
const base::EnumNames& NamesOf(Ease);

// Returns the progress of the change at time `t`: 0 at t = 0, and 1 at t = 1. `overshoot` is for the Back eases only.
float Evaluate(Ease ease, float t, float overshoot = 1.70158f);

}  // namespace engine
