#include "engine/render/RingShadows.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

int RingShadows::RowAt(float height) {
  for (int row = 0; row < count_; ++row) {
    if (std::abs(heights_[static_cast<std::size_t>(row)] - height) < 1) return row;
  }
  if (count_ == MaxRings) return -1;
  heights_[static_cast<std::size_t>(count_)] = height;
  solid_[static_cast<std::size_t>(count_)].fill(0);
  return count_++;
}

void RingShadows::Add(const Matrix& place, const Mesh::Arc& arc) {
  const bool onAxis = std::abs(place.origin.x) + std::abs(place.origin.z) < 0.5f;
  const bool upright = std::abs(place.y.x) + std::abs(place.y.z) < 0.05f;
  if (!onAxis || !upright) return;
  const int row = RowAt(place.origin.y + arc.top * place.y.y);
  if (row < 0) return;
  const float start = std::atan2(-place.x.z, place.x.x) / (2 * std::numbers::pi_v<float>)*Steps;
  const int first = static_cast<int>(std::ceil(start - 0.5f));
  const int last = static_cast<int>(std::floor(start + arc.angle / 360 * Steps - 0.5f));
  for (int step = first; step <= last; ++step) {
    solid_[static_cast<std::size_t>(row)][static_cast<std::size_t>((step + Steps) % Steps)] = 255;
  }
}

void RingShadows::Finish() {
  std::fill(heights_.begin() + count_, heights_.end(), -1e6f);
  for (int ring = 0; ring < count_; ++ring) {
    Row& row = solid_[static_cast<std::size_t>(ring)];
    const Row sharp = row;
    for (int step = 0; step < Steps; ++step) {
      int sum = 0;
      for (int aside = -3; aside <= 3; ++aside) {
        sum += (4 - std::abs(aside)) * sharp[static_cast<std::size_t>((step + aside + Steps) % Steps)];
      }
      row[static_cast<std::size_t>(step)] = static_cast<std::uint8_t>(sum / 16);
    }
  }
}

}  // namespace engine
