/*
 * Reduces a picture's opacity to one edge row and one centre row per column. The constructor does
 * all the searching, and the lookups only read its results. The edge must be found before its gaps
 * are closed, while the centres come straight from the opacity. A share of the country is first
 * mapped between its left and right ends, then turned into a column.
 */
#include "game/world/country/WorldV3CountryTextureModel.h"

namespace game {
namespace {
constexpr std::size_t Index(int place) { return static_cast<std::size_t>(place); }
}  // namespace

WorldV3CountryTextureModel::WorldV3CountryTextureModel(int width, int height, std::vector<float> alpha,
                                                       Direction direction)
    : width_(width), height_(height) {
  // Missing values become 0, which counts as empty, so the index arithmetic below stays within the
  // vector.
  alpha.resize(Index(width * height));
  FindEdge(alpha, direction);
  FillGaps();
  FindCenters(alpha);
}

void WorldV3CountryTextureModel::FindEdge(const std::vector<float>& alpha, Direction direction) {
  points_.assign(Index(width_), -1);
  int first = -1, last = -1;
  for (int x = 0; x < width_; ++x) {
    for (int step = 0; step < height_ && points_[Index(x)] < 0; ++step) {
      // Row 0 is the lowest: Down searches upwards from it and finds the lower edge, Up starts at
      // the top row.
      const int row = direction == Direction::Down ? step : height_ - 1 - step;
      if (alpha[Index(x + row * width_)] > 0) points_[Index(x)] = static_cast<float>(row);
    }
    if (points_[Index(x)] <= 0) continue;
    if (first < 0) first = x;
    last = x;
  }
  // In a picture 200 wide, columns 20 to 179 give 0.1 and 0.895. If no column qualifies, the
  // offsets stay 0 and 1.
  if (first >= 0)
    visualOffsets_ = base::Vec2{static_cast<float>(first), static_cast<float>(last)} * (1 / static_cast<float>(width_));
}

// Empty columns take the edge of the nearest filled column, preferably to the left.
void WorldV3CountryTextureModel::FillGaps() {
  const auto at = [this](int x) { return x >= 0 && x < width_ ? points_[Index(x)] : -1; };
  // Works in place from left to right, so a column filled here serves the next one: -1 -1 5 -1 -1
  // 9 becomes 5 5 5 5 5 9.
  for (int x = 0; x < width_; ++x) {
    for (int distance = 1; distance < width_ && points_[Index(x)] < 0; ++distance) {
      if (at(x - distance) > 0) {
        points_[Index(x)] = at(x - distance);
      } else if (at(x + distance) > 0) {
        points_[Index(x)] = at(x + distance);
      }
    }
  }
}

void WorldV3CountryTextureModel::FindCenters(const std::vector<float>& alpha) {
  const int middle = static_cast<int>(std::nearbyint(height_ * 0.5));
  centers_.assign(Index(width_), static_cast<float>(middle));
  for (int x = 0; x < width_; ++x) {
    // Searches outwards in pairs and ends when either row would leave the picture; the column then
    // keeps the middle row. If both rows are filled, the upper one wins.
    for (int distance = 0; middle - distance >= 0 && middle + distance < height_; ++distance) {
      const int up = middle + distance, down = middle - distance;
      if (alpha[Index(x + up * width_)] <= 0.1f && alpha[Index(x + down * width_)] <= 0.1f) continue;
      centers_[Index(x)] = static_cast<float>(alpha[Index(x + up * width_)] > 0.1f ? up : down);
      break;
    }
  }
}

float WorldV3CountryTextureModel::GetPointAtFraction(float progress) const {
  if (points_.empty()) return -1;
  const double last = static_cast<double>(points_.size() - 1);
  // Clamping the rounded index lets a progress slightly outside 0 to 1 use the first or last
  // column.
  return points_[static_cast<std::size_t>(std::clamp(std::nearbyint(last * progress), 0.0, last))];
}

base::Vec2 WorldV3CountryTextureModel::EdgeAt(float share) const {
  // With ends at 0.1 and 0.9, a share of 0.25 lies at 0.3 of the picture.
  const float across = base::Mix(visualOffsets_.x, visualOffsets_.y, share);
  return {across, GetPointAtFraction(across) / static_cast<float>(height_)};
}

}  // namespace game
