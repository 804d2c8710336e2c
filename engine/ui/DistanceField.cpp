#include "engine/ui/DistanceField.h"

#include <cmath>

namespace engine {

namespace {
constexpr float FAR = 1e10f;

// Squared distances along one row or column, from the squared distances across it: the lower envelope of parabolas.
class Line {
 public:
  explicit Line(int longest)
      : values_(static_cast<std::size_t>(longest)),
        roots_(static_cast<std::size_t>(longest)),
        ends_(static_cast<std::size_t>(longest) + 1) {}

  void Transform(float* first, int count, int step) {
    for (int i = 0; i < count; ++i) values_[At(i)] = first[At(i * step)];
    int last = 0;
    roots_[0] = 0;
    ends_[0] = -FAR;
    ends_[1] = FAR;
    for (int i = 1; i < count; ++i) {
      if (values_[At(i)] >= FAR) continue;  // never nearer than any other
      float meets = Meet(roots_[At(last)], i);
      while (last > 0 && meets <= ends_[At(last)]) meets = Meet(roots_[At(--last)], i);
      if (meets <= ends_[At(last)]) --last;
      ++last;
      roots_[At(last)] = i;
      ends_[At(last)] = last == 0 ? -FAR : meets;
      ends_[At(last + 1)] = FAR;
    }
    for (int i = 0, root = 0; i < count; ++i) {
      while (ends_[At(root + 1)] < static_cast<float>(i)) ++root;
      const int away = i - roots_[At(root)];
      first[At(i * step)] = values_[At(roots_[At(root)])] + static_cast<float>(away * away);
    }
  }

 private:
  static std::size_t At(int i) { return static_cast<std::size_t>(i); }
  float Meet(int left, int right) const {
    const auto square = [](int i) { return static_cast<float>(i * i); };
    const float rise = values_[At(right)] + square(right) - values_[At(left)] - square(left);
    return rise / static_cast<float>(2 * (right - left));
  }

  std::vector<float> values_;
  std::vector<int> roots_;
  std::vector<float> ends_;
};
}  // namespace

std::vector<float> DistancesTo(const Coverage& shape, int margin) {
  const int width = shape.width + 2 * margin, height = shape.height + 2 * margin;
  const auto count = static_cast<std::size_t>(width * height);
  std::vector<float> outside(count, FAR), inside(count, 0);
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      const int covered = shape.first[y * shape.pitch + x * shape.step];
      if (covered == 0) continue;
      const auto pixel = static_cast<std::size_t>((y + margin) * width + x + margin);
      const float off = 0.5f - static_cast<float>(covered) / 255;  // an outline pixel is cut at this distance
      outside[pixel] = off > 0 ? off * off : 0;
      inside[pixel] = covered == 255 ? FAR : off < 0 ? off * off : 0;
    }
  }
  Line line(std::max(width, height));
  for (std::vector<float>* field : {&outside, &inside}) {
    for (int x = 0; x < width; ++x) line.Transform(field->data() + x, height, width);
    for (int y = 0; y < height; ++y) line.Transform(field->data() + y * width, width, 1);
  }
  for (std::size_t i = 0; i < count; ++i) outside[i] = std::sqrt(outside[i]) - std::sqrt(inside[i]);
  return outside;
}

}  // namespace engine
