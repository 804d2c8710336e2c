#pragma once
#include <vector>

#include "base/Maths.h"

namespace base {

// Colours over time, such as the life of a particle. Colour and alpha have separate keys. Between two keys the gradient
// blends; before the first and after the last key it is constant. Without keys it is white and opaque.
class Gradient {
 public:
  struct ColorKey {
    float time;
    Color color;  // its alpha is ignored
  };
  struct AlphaKey {
    float time;
    float alpha;
  };

  Gradient() = default;
  Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas = {});

  Color At(float time) const;

 private:
  std::vector<ColorKey> colors_;  // sorted by time
  std::vector<AlphaKey> alphas_;
};

}  // namespace base
