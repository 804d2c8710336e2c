#include "engine/render/RingShadows.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

// Rows are sorted from the highest ring down.
int RingShadows::RowAt(float height) {
  const auto end = heights_.begin() + count_;
  const auto found = std::find_if(heights_.begin(), end, [height](float known) { return known < height + 1; });
  const auto row = found - heights_.begin();
  if (found != end && *found > height - 1) return static_cast<int>(row);
  if (count_ == MaxRings) return -1;
  std::move_backward(found, end, end + 1);
  std::move_backward(solid_.begin() + row, solid_.begin() + count_, solid_.begin() + count_ + 1);
  *found = height;
  solid_[static_cast<std::size_t>(row)].fill(0);
  ++count_;
  return static_cast<int>(row);
}

int RingShadows::Above(float height) const {
  const auto end = heights_.begin() + count_;
  const auto first = std::find_if(heights_.begin(), end, [height](float known) { return known < height + 1; });
  return static_cast<int>(first - heights_.begin()) - 1;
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

// For each place of a row, its angle, counted in steps of equal angles. The places divide the outline of a square
// evenly, so that shaders need no arc tangent.
static const std::array<float, RingShadows::Steps>& Places() {
  static const auto all = [] {
    std::array<float, RingShadows::Steps> places{};
    for (int i = 0; i < RingShadows::Steps; ++i) {
      const float way = (static_cast<float>(i) + 0.5f) * 4 / RingShadows::Steps;
      const float x = std::abs(way - 2) - 1, y = way < 2 ? 1 - std::abs(way - 1) : std::abs(way - 3) - 1;
      const float turn = std::atan2(y, x) / (2 * std::numbers::pi_v<float>);
      places[static_cast<std::size_t>(i)] =
          (turn < 0 ? turn + 1 : turn) * RingShadows::Steps + RingShadows::Steps - 0.5f;
    }
    return places;
  }();
  return all;
}

void RingShadows::Finish() {
  std::fill(heights_.begin() + count_, heights_.end(), -1e6f);
  for (int ring = 0; ring < count_; ++ring) {
    Row& row = solid_[static_cast<std::size_t>(ring)];
    std::array<float, Steps> soft{};
    for (int step = 0; step < Steps; ++step) {
      int sum = 0;
      for (int aside = -3; aside <= 3; ++aside) {
        sum += (4 - std::abs(aside)) * row[static_cast<std::size_t>((step + aside + Steps) % Steps)];
      }
      soft[static_cast<std::size_t>(step)] = static_cast<float>(sum) / 16;
    }
    std::transform(Places().begin(), Places().end(), row.begin(), [&soft](float place) {
      const auto before = static_cast<std::size_t>(place);
      const float part = place - static_cast<float>(before);
      return static_cast<std::uint8_t>(base::Mix(soft[before % Steps], soft[(before + 1) % Steps], part) + 0.5f);
    });
  }
}

}  // namespace engine
