#include "engine/ui/DistanceField.h"

#include <cmath>

namespace engine {

namespace {
constexpr int NONE = -1;

// Finds the nearest outline pixel for every pixel, and measures the distance to the outline within it.
class Field {
 public:
  Field(const Coverage& shape, int margin);
  std::vector<float> Measure(float reach);

 private:
  std::size_t At(int x, int y) const { return static_cast<std::size_t>(y * width_ + x); }
  int Covered(int x, int y) const { return x < 0 || y < 0 || x >= width_ || y >= height_ ? 0 : covered_[At(x, y)]; }
  bool IsOutline(int x, int y) const;
  void SearchColumns();
  void SearchRow(int y);
  struct Root {  // a pixel on the outline; its coverage tells where the outline runs
    int x = NONE, y = NONE;
    float cut = 0;
    float Away(int fromX, int fromY) const;
  };

  int width_, height_;
  std::vector<unsigned char> covered_;
  std::vector<Root> roots_;  // the nearest outline pixel: first within the column, then overall
  struct Parabola {          // squared distances along a row; the lowest parabola from `start` on
    int x = 0;
    float bottom = 0, start = 0;
  };
  std::vector<Parabola> lowest_;
  std::vector<Root> row_;
};

Field::Field(const Coverage& shape, int margin)
    : width_(shape.width + 2 * margin), height_(shape.height + 2 * margin), covered_(At(0, height_)) {
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      covered_[At(x + margin, y + margin)] = shape.first[y * shape.pitch + x * shape.step];
    }
  }
  roots_.resize(covered_.size());
}

bool Field::IsOutline(int x, int y) const {
  const int covered = Covered(x, y);
  if (covered < 255) return covered > 0;
  return !Covered(x - 1, y) || !Covered(x + 1, y) || !Covered(x, y - 1) || !Covered(x, y + 1);
}

// All columns at once, row by row: first from above, then from below.
void Field::SearchColumns() {
  for (int y = 0; y < height_; ++y) {
    for (int x = 0; x < width_; ++x) {
      if (IsOutline(x, y)) {
        roots_[At(x, y)] = {x, y, 0.5f - static_cast<float>(covered_[At(x, y)]) / 255};
      } else if (y > 0) {
        roots_[At(x, y)] = roots_[At(x, y - 1)];
      }
    }
  }
  for (int y = height_ - 2; y >= 0; --y) {
    for (int x = 0; x < width_; ++x) {
      Root& root = roots_[At(x, y)];
      const Root& below = roots_[At(x, y + 1)];
      if (below.y > y && (root.y == NONE || below.y - y < y - root.y)) root = below;
    }
  }
}

void Field::SearchRow(int y) {
  lowest_.clear();
  for (int x = 0; x < width_; ++x) {
    const int root = roots_[At(x, y)].y;
    if (root == NONE) continue;
    const auto away = static_cast<float>(root - y), place = static_cast<float>(x);
    Parabola next{x, away * away, 0};
    while (!lowest_.empty()) {
      const Parabola& last = lowest_.back();
      const auto lastPlace = static_cast<float>(last.x);
      next.start = (next.bottom + place * place - last.bottom - lastPlace * lastPlace) / (2 * (place - lastPlace));
      if (next.start > last.start) break;
      lowest_.pop_back();
    }
    if (lowest_.empty()) next.start = -1;
    lowest_.push_back(next);
  }
  if (lowest_.empty()) return;
  row_.resize(static_cast<std::size_t>(width_));
  std::size_t parabola = 0;
  for (int x = 0; x < width_; ++x) {
    while (parabola + 1 < lowest_.size() && lowest_[parabola + 1].start < static_cast<float>(x)) ++parabola;
    row_[static_cast<std::size_t>(x)] = roots_[At(lowest_[parabola].x, y)];
  }
  std::copy(row_.begin(), row_.end(), roots_.begin() + static_cast<std::ptrdiff_t>(At(0, y)));
}

float Field::Root::Away(int fromX, int fromY) const {
  const auto across = static_cast<float>(x - fromX), up = static_cast<float>(y - fromY);
  return std::sqrt(across * across + up * up);
}

std::vector<float> Field::Measure(float reach) {
  SearchColumns();
  for (int y = 0; y < height_; ++y) SearchRow(y);
  std::vector<float> distances(covered_.size(), static_cast<float>(width_ + height_));
  for (int y = 0; y < height_; ++y) {
    for (int x = 0; x < width_; ++x) {
      const Root& root = roots_[At(x, y)];
      if (root.x == NONE) continue;
      const float side = covered_[At(x, y)] >= 128 ? -1 : 1;
      float distance = root.Away(x, y);
      if (distance <= reach + 1) {
        distance += side * root.cut;
        // The outline pixel of a neighbour may be slightly nearer.
        for (const std::size_t beside : {At(std::max(x - 1, 0), y), At(std::min(x + 1, width_ - 1), y),
                                         At(x, std::max(y - 1, 0)), At(x, std::min(y + 1, height_ - 1))}) {
          distance = std::min(distance, roots_[beside].Away(x, y) + side * roots_[beside].cut);
        }
      }
      distances[At(x, y)] = side * distance;
    }
  }
  return distances;
}
}  // namespace

std::vector<float> DistancesTo(const Coverage& shape, int margin, float reach) {
  return Field(shape, margin).Measure(reach);
}

}  // namespace engine
