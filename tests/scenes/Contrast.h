#pragma once
#include <algorithm>
#include <cmath>

#include "base/Maths.h"
#include "engine/render/FeverSky.h"

// Converts one channel of a screen colour (sRGB) to linear light.
inline float Linear(float part) { return part <= 0.04f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f); }

// Returns the contrast ratio: how many times brighter the first colour looks than the second one.
inline float Contrast(base::Color bright, base::Color dark) {
  const auto brightness = [](base::Color color) {
    return 0.2126f * Linear(color.r) + 0.7152f * Linear(color.g) + 0.0722f * Linear(color.b) + 0.05f;
  };
  return brightness(bright) / brightness(dark);
}

// Returns how different two colours look: their distance in the colour space OKLab, from 0 to 100 (black beside white).
inline float Difference(base::Color first, base::Color second) {
  const auto toLab = [](base::Color color) {
    const float r = Linear(color.r), g = Linear(color.g), b = Linear(color.b);
    const float l = std::cbrt(0.4122215f * r + 0.5363325f * g + 0.0514460f * b);
    const float m = std::cbrt(0.2119035f * r + 0.6806995f * g + 0.1073970f * b);
    const float s = std::cbrt(0.0883025f * r + 0.2817188f * g + 0.6299787f * b);
    return base::Vec3{0.2104543f * l + 0.7936178f * m - 0.0040720f * s,
                      1.9779985f * l - 2.4285922f * m + 0.4505937f * s,
                      0.0259040f * l + 0.7827718f * m - 0.8086758f * s};
  };
  return 100 * (toLab(first) - toLab(second)).Length();
}

// Returns the least Difference that players see, whatever kind of colour blindness they have.
inline float DifferenceForEverybody(base::Color first, base::Color second) {
  using base::Vec3;
  constexpr Vec3 kinds[][3] = {
      // how red, green and blue light look to a player without the cones for red, green, blue
      {{0.152286f, 1.052583f, -0.204868f}, {0.114503f, 0.786281f, 0.099216f}, {-0.003882f, -0.048116f, 1.051998f}},
      {{0.367322f, 0.860646f, -0.227968f}, {0.280085f, 0.672501f, 0.047413f}, {-0.011820f, 0.042940f, 0.968881f}},
      {{1.255528f, -0.076749f, -0.178779f}, {-0.078411f, 0.930809f, 0.147602f}, {0.004733f, 0.691367f, 0.303900f}}};
  float least = Difference(first, second);
  for (const auto& kind : kinds) {
    const auto see = [&kind](base::Color color) {
      const Vec3 light{Linear(color.r), Linear(color.g), Linear(color.b)};
      const auto part = [&light](const Vec3& row) {
        const float seen = std::clamp(Dot(row, light), 0.0f, 1.0f);
        return seen <= 0.0031f ? 12.92f * seen : 1.055f * std::pow(seen, 1 / 2.4f) - 0.055f;
      };
      return base::Color{part(kind[0]), part(kind[1]), part(kind[2])};
    };
    least = std::min(least, Difference(see(first), see(second)));
  }
  return least;
}

constexpr float leastDifferenceOfRings = 7.5f;  // below this, players no longer see where a gap is
// Returns the least difference of a ring from its column, from the lower sky, also in fever, and from the clouds there,
// into which deep rings fade (sky.frag).
inline float DifferenceOfRing(base::Color ring, base::Color column, base::Color lowerSky) {
  float least = Difference(ring, column);
  for (const base::Color sky : {lowerSky, engine::FeverSky::Bottom}) {
    least = std::min({least, Difference(ring, sky), Difference(ring, Mix(sky, base::Color::White, 0.5f))});
  }
  return least;
}
