#pragma once
#include <cmath>

#include "base/Maths.h"

// By what factor the first colour is brighter than the second one, as eyes see it.
inline float Contrast(base::Color bright, base::Color dark) {
  const auto brightness = [](base::Color color) {
    const auto linear = [](float part) {
      return part <= 0.04f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b) + 0.05f;
  };
  return brightness(bright) / brightness(dark);
}
