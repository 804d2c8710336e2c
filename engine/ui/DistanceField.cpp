#include "engine/ui/DistanceField.h"

#include <cmath>

namespace engine {

namespace {
constexpr int NONE = -1;

// Finds the nearest pixel of the outline for every pixel, and measures from the outline inside that one.
class Field {
 public:
  Field(const Coverage& shape, int margin);
  std::vector<float> Measure();

 private:
  std::size_t At(int x, int y) const { return static_cast<std::size_t>(y * width_ + x); }
  int Covered(int x, int y) const { return x < 0 || y < 0 || x >= width_ || y >= height_ ? 0 : covered_[At(x, y)]; }
  bool IsOutline(int x, int y) const;
  void SearchColumn(int x);
  void SearchRow(int y);
  float DistanceTo(int root, int x, int y) const;

  int width_, height_;
  std::vector<unsigned char> covered_;
  std::vector<int> roots_;  // the nearest pixel of the outline, first in the same column, then anywhere
  struct Parabola {         // of squared distances along a row, lowest from `start` on
    int x = 0;
    float bottom = 0, start = 0;
  };
  std::vector<Parabola> lowest_;
  std::vector<int> row_;
};

Field::Field(const Coverage& shape, int margin)
    : width_(shape.width + 2 * margin), height_(shape.height + 2 * margin), covered_(At(0, height_)) {
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      covered_[At(x + margin, y + margin)] = shape.first[y * shape.pitch + x * shape.step];
    }
  }
  roots_.assign(covered_.size(), NONE);
}

bool Field::IsOutline(int x, int y) const {
  const int covered = Covered(x, y);
  if (covered < 255) return covered > 0;
  return !Covered(x - 1, y) || !Covered(x + 1, y) || !Covered(x, y - 1) || !Covered(x, y + 1);
}

void Field::SearchColumn(int x) {
  int last = NONE;
  for (int y = 0; y < height_; ++y) {
    if (IsOutline(x, y)) last = y;
    roots_[At(x, y)] = last;
  }
  last = NONE;
  for (int y = height_ - 1; y >= 0; --y) {
    int& root = roots_[At(x, y)];
    if (root == y) last = y;
    if (last != NONE && (root == NONE || last - y < y - root)) root = last;
  }
}

void Field::SearchRow(int y) {
  lowest_.clear();
  for (int x = 0; x < width_; ++x) {
    const int root = roots_[At(x, y)];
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
    const int column = lowest_[parabola].x;
    row_[static_cast<std::size_t>(x)] = static_cast<int>(At(column, roots_[At(column, y)]));
  }
  std::copy(row_.begin(), row_.end(), roots_.begin() + static_cast<std::ptrdiff_t>(At(0, y)));
}

// The outline cuts its pixels where their coverage says.
float Field::DistanceTo(int root, int x, int y) const {
  const float cut = 0.5f - static_cast<float>(covered_[static_cast<std::size_t>(root)]) / 255;
  const auto across = static_cast<float>(root % width_ - x), up = static_cast<float>(root / width_ - y);
  const float away = std::sqrt(across * across + up * up);
  return covered_[At(x, y)] >= 128 ? away - cut : away + cut;
}

std::vector<float> Field::Measure() {
  for (int x = 0; x < width_; ++x) SearchColumn(x);
  for (int y = 0; y < height_; ++y) SearchRow(y);
  std::vector<float> distances(covered_.size(), static_cast<float>(width_ + height_));
  for (int y = 0; y < height_; ++y) {
    for (int x = 0; x < width_; ++x) {
      const int root = roots_[At(x, y)];
      if (root == NONE) continue;
      float distance = DistanceTo(root, x, y);
      // What is nearest to a neighbour may be a little nearer, after the cut.
      const int others[] = {roots_[At(std::max(x - 1, 0), y)], roots_[At(std::min(x + 1, width_ - 1), y)],
                            roots_[At(x, std::max(y - 1, 0))], roots_[At(x, std::min(y + 1, height_ - 1))]};
      for (const int other : others) {
        if (other != root) distance = std::min(distance, DistanceTo(other, x, y));
      }
      distances[At(x, y)] = covered_[At(x, y)] >= 128 ? -distance : distance;
    }
  }
  return distances;
}
}  // namespace

std::vector<float> DistancesTo(const Coverage& shape, int margin) { return Field(shape, margin).Measure(); }

}  // namespace engine
