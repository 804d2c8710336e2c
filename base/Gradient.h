#pragma once
#include <vector>

#include "base/Maths.h"

namespace base {

// Colours along a line, such as the life of a particle. Colour and alpha have their own keys; between two keys it
// blends, beyond the first and last one it stays. Without keys it is white or opaque.
class Gradient {
 public:
  struct ColorKey {
    float time;
    Color color;  // its alpha does not count
  };
  struct AlphaKey {
    float time;
    float alpha;
  };

  Gradient() = default;
  Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas = {});

  Color At(float time) const;

 private:
  std::vector<ColorKey> colors_;  // by their time
  std::vector<AlphaKey> alphas_;
};

}  // namespace base
