#include "engine/render/Splats.h"

#include <numbers>
#include <vector>

#include "base/Maths.h"
#include "base/Random.h"

namespace engine {
using base::Random;
using base::Vec2;

namespace {
struct Blob {
  Vec2 center;
  float radius;
  float blend;  // how softly it merges with other blobs
};

Vec2 Toward(float angle, float length) { return {std::cos(angle) * length, std::sin(angle) * length}; }

float Join(float a, float b, float blend) {
  const float near = std::max(blend - std::abs(a - b), 0.0f) / blend;
  return std::min(a, b) - near * near * blend / 4;
}

// Creates a body with some bumps, and round fingers, some with a separate drop.
std::vector<Blob> MakeBlobs(Random& random) {
  constexpr float turn = 2 * std::numbers::pi_v<float>;
  std::vector<Blob> blobs = {{{}, 0.30f, 0.12f}};
  for (int i = 0; i < 3; ++i) {
    const Vec2 center = Toward(random.Between(0.0f, turn), random.Between(0.10f, 0.24f));
    blobs.push_back({center, random.Between(0.24f, 0.34f), 0.12f});
  }
  const int fingers = random.Between(6, 10);
  const float start = random.Between(0.0f, turn);
  for (int i = 0; i < fingers; ++i) {
    const float angle =
        start + (static_cast<float>(i) + random.Between(-0.38f, 0.38f)) * turn / static_cast<float>(fingers);
    const bool isLong = random.Real() < 0.35;
    const float length = isLong ? random.Between(0.62f, 0.78f) : random.Between(0.40f, 0.56f);
    const float radius = random.Between(0.07f, 0.13f);
    blobs.push_back({Toward(angle, length * 0.72f), radius * 0.62f, 0.16f});
    if (isLong) blobs.push_back({Toward(angle, length * 0.86f), radius * 0.5f, 0.12f});
    blobs.push_back({Toward(angle, length), radius, 0.07f});
    if (isLong && random.Real() < 0.7) {
      const Vec2 drop = Toward(angle + random.Between(-0.2f, 0.2f), length + random.Between(0.16f, 0.2f));
      blobs.push_back({drop, random.Between(0.03f, 0.055f), 0.001f});
    }
  }
  return blobs;
}
}  // namespace

std::string Splats::Make(int index) {
  constexpr int seeds[Count] = {22, 20, 39, 33, 35, 47};  // chosen from the first fifty by their look
  Random random(seeds[index]);
  const std::vector<Blob> blobs = MakeBlobs(random);
  std::string field;
  for (int y = 0; y < Size; ++y) {
    for (int x = 0; x < Size; ++x) {
      const Vec2 at{(static_cast<float>(x) + 0.5f) * 2 / Size - 1, (static_cast<float>(y) + 0.5f) * 2 / Size - 1};
      float distance = 10;
      for (const Blob& blob : blobs) distance = Join(distance, (at - blob.center).Length() - blob.radius, blob.blend);
      field += static_cast<char>(static_cast<unsigned char>(std::clamp((0.5f - distance * 1.6f) * 255, 0.0f, 255.0f)));
    }
  }
  return field;
}

}  // namespace engine
