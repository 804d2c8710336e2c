#include "engine/render/TilePicture.h"

#include <functional>
#include <numeric>

#include "engine/render/Gl.h"
#include "engine/ui/DistanceField.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
using base::Color;
using base::Mix;
using base::Vec2;

namespace {
constexpr float designed = 864;  // size of the picture, in pixels, for which all lengths here are given
constexpr float thickness = 46;  // thickness of the tile
using Bytes = std::vector<unsigned char>;

float Step(float from, float to, float value) {
  const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// Returns how much of each pixel the rings cover, measured along four lines through the pixel.
Bytes Cover(std::span<const TilePicture::Ring> rings, int pixels) {
  constexpr int lines = 4;
  std::vector<float> covered(static_cast<std::size_t>(pixels * pixels));
  std::vector<float> crossings;
  for (int line = 0; line < pixels * lines; ++line) {
    const float y = static_cast<float>(pixels) - (static_cast<float>(line) + 0.5f) / lines;
    crossings.clear();
    for (const TilePicture::Ring& ring : rings) {
      for (std::size_t i = 0; i < ring.size(); ++i) {
        const Vec2 a = ring[i], b = ring[(i + 1) % ring.size()];
        if ((a.y > y) != (b.y > y)) crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
      }
    }
    std::ranges::sort(crossings);
    float* row = &covered[static_cast<std::size_t>(line / lines * pixels)];
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
      const float from = std::max(crossings[i], 0.0f), to = std::min(crossings[i + 1], static_cast<float>(pixels));
      for (int x = static_cast<int>(from); static_cast<float>(x) < to; ++x) {
        const auto left = static_cast<float>(x);
        row[x] += std::max(std::min(to, left + 1) - std::max(from, left), 0.0f) / lines;
      }
    }
  }
  Bytes bytes(covered.size());
  std::ranges::transform(covered, bytes.begin(),
                         [](float part) { return static_cast<unsigned char>(std::min(part, 1.0f) * 255 + 0.5f); });
  return bytes;
}

std::vector<float> Distances(const Bytes& covered, int pixels, float reach = designed) {
  return DistancesTo({covered.data(), pixels, pixels, 1, pixels}, 0, reach);
}

// Moves the outline outwards by `by` pixels.
Bytes Grown(const Bytes& covered, int pixels, float by) {
  const std::vector<float> distances = Distances(covered, pixels, std::abs(by) + 1);
  Bytes grown(covered.size());
  std::ranges::transform(distances, grown.begin(), [by](float distance) {
    return static_cast<unsigned char>(std::clamp(by - distance + 0.5f, 0.0f, 1.0f) * 255 + 0.5f);
  });
  return grown;
}

// Removes narrow bays and thin capes. Keeps the shape if it would lose a tenth of its area.
Bytes Rounded(const Bytes& covered, int pixels, float scale) {
  const Bytes closed = Grown(Grown(covered, pixels, 9 * scale), pixels, -18 * scale);
  Bytes rounded = Grown(closed, pixels, 9 * scale);
  const auto area = [](const Bytes& bytes) { return std::accumulate(bytes.begin(), bytes.end(), 0.0); };
  return area(rounded) > 0.9 * area(covered) ? rounded : covered;
}

// Scales distances to a picture twice as wide and high. They are smooth enough to interpolate.
std::vector<float> Doubled(const std::vector<float>& distances, int half, int pixels) {
  std::vector<float> doubled;
  doubled.reserve(static_cast<std::size_t>(pixels * pixels));
  const auto nearest = [half](int pixel) { return std::min(pixel / 2, half - 1); };
  const auto beside = [half](int pixel) { return std::clamp(pixel / 2 + (pixel % 2 ? 1 : -1), 0, half - 1); };
  for (int y = 0; y < pixels; ++y) {
    const float *row = &distances[static_cast<std::size_t>(nearest(y) * half)],
                *other = &distances[static_cast<std::size_t>(beside(y) * half)];
    for (int x = 0; x < pixels; ++x) {
      const int a = nearest(x), b = beside(x);
      doubled.push_back(2 * Mix(Mix(row[a], row[b], 0.25f), Mix(other[a], other[b], 0.25f), 0.25f));
    }
  }
  return doubled;
}
}  // namespace

float TilePicture::Shape::At(int x, int y) const {
  const int last = pixels - 1;
  if (x < 0 || y < 0 || x > last || y > last) return -designed;
  return inside[static_cast<std::size_t>(y * pixels + x)];
}

float TilePicture::Shape::Covered(int x, int y) const { return std::clamp(At(x, y) + 0.5f, 0.0f, 1.0f); }

TilePicture::TilePicture(std::span<const Ring> rings, int pixels) {
  auto shape = std::make_shared<Shape>();
  shape->pixels = pixels;
  const int half = (pixels + 1) / 2;
  std::vector<Ring> halves(rings.begin(), rings.end());
  for (Ring& ring : halves) {
    for (Vec2& point : ring) point = point * 0.5f;
  }
  const Bytes covered = Rounded(Cover(halves, half), half, static_cast<float>(half) / designed);
  shape->inside = Doubled(Distances(covered, half), half, pixels);
  for (float& distance : shape->inside) distance = -distance;
  shape_ = std::move(shape);
}

std::vector<float> TilePicture::Alpha() const {
  std::vector<float> alpha;
  alpha.reserve(shape_->inside.size());
  for (int y = shape_->pixels - 1; y >= 0; --y) {
    for (int x = 0; x < shape_->pixels; ++x) alpha.push_back(shape_->Covered(x, y));
  }
  return alpha;
}

class TilePicture::Painting {
 public:
  Painting(const Shape& shape, const Colors& colors)
      : shape_(shape), colors_(colors), scale_(static_cast<float>(shape.pixels) / designed) {}

  gl::Pixels Paint() {
    FindEnds();
    gl::Pixels pixels{shape_.pixels, shape_.pixels, {}};
    pixels.bytes.reserve(shape_.inside.size() * 4);
    for (int y = 0; y < shape_.pixels; ++y) {
      for (int x = 0; x < shape_.pixels; ++x) {
        const Color color = At(x, y);
        for (const float part : {color.r * color.a, color.g * color.a, color.b * color.a, color.a}) {
          pixels.bytes.push_back(
              static_cast<char>(static_cast<unsigned char>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f)));
        }
      }
    }
    return pixels;
  }

 private:
  void FindEnds() {
    from_ = shape_.pixels;
    for (int y = 0; y < shape_.pixels; ++y) {
      for (int x = 0; x < shape_.pixels; ++x) {
        if (shape_.At(x, y) <= 0) continue;
        from_ = std::min(from_, x);
        to_ = std::max(to_, x);
      }
    }
  }

  Color At(int x, int y) const {
    const float inside = shape_.At(x, y);
    const float face = std::clamp(inside + 0.5f, 0.0f, 1.0f);
    if (face >= 1) return Face(x, y, inside);
    Color color = Over(Side(x, y), Shadow(x, y));
    return face > 0 ? Over(Color::White.WithAlpha(face), color) : color;
  }
  static Color Over(Color upper, Color lower) {
    const float alpha = upper.a + lower.a * (1 - upper.a);
    return alpha > 0 ? Mix(lower, upper, upper.a / alpha).WithAlpha(alpha) : Color::Clear;
  }

  Color Shadow(int x, int y) const {
    if (!colors_.throwsShadow) return Color::Clear;
    const float depth = shape_.At(x - Length(14), y - Length(thickness + 34)) / scale_;
    return Color{0.07f, 0.05f, 0.3f, 0.55f * Step(-26, 20, depth)};
  }
  Color Side(int x, int y) const {
    const int most = Length(thickness);
    if (-shape_.At(x, y) > static_cast<float>(most) + 1) return Color::Clear;
    float alpha = 0;
    int depth = most;
    for (int below = 1; below <= most && alpha < 1; ++below) {
      const float covered = shape_.Covered(x, y - below);
      if (covered > alpha) depth = below;
      alpha = std::max(alpha, covered);
    }
    return Mix(colors_.side, colors_.foot, static_cast<float>(depth) / static_cast<float>(most)).WithAlpha(alpha);
  }
  Color Face(int x, int y, float inside) const {
    const float depth = inside / scale_;
    Color color = Mix(colors_.left, colors_.right, static_cast<float>(x - from_) / static_cast<float>(to_ - from_ + 1));
    color = Mix(color, colors_.dots, 0.55f * Dot(static_cast<float>(x) / scale_, static_cast<float>(y) / scale_));
    color = Mix(color, Color::White, 0.26f * Step(19, 21, depth));
    color = Mix(color, Color::Black, 0.07f * Step(3, 0, std::abs(depth - 20)));
    // The rim is round, and the light comes from the upper left.
    const Vec2 slope =
        Vec2{shape_.At(x + 2, y) - shape_.At(x - 2, y), shape_.At(x, y + 2) - shape_.At(x, y - 2)} * 0.25f;
    const float light = slope.x * 0.55f + slope.y * 0.83f, rim = Step(16, 5, depth);
    color = Mix(color, Color::White, 0.6f * rim * std::max(light, 0.0f));
    color = Mix(color, Color::Black, 0.22f * rim * std::max(-light, 0.0f));
    return Mix(Color::White, color, Step(5, 7, depth)).WithAlpha(1);
  }
  static float Dot(float x, float y) {
    const float column = x / 92, row = y / 78 + std::floor(column) * 0.37f;
    return Step(0.11f, 0.085f, Vec2{column - std::floor(column) - 0.5f, row - std::floor(row) - 0.5f}.Length());
  }
  int Length(float designedLength) const { return base::RoundToInt(designedLength * scale_); }

  const Shape& shape_;
  const Colors& colors_;
  float scale_;
  int from_ = 0, to_ = 0;  // columns of the land
};

void TilePicture::AddSprite(const std::string& name, const Colors& colors) const {
  SpriteAtlas::Shared().AddPainted(name, shape_->pixels,
                                   [shape = shape_, colors] { return Painting(*shape, colors).Paint(); });
}

// Paints a square in one colour, with the opacity that `alphaAt` returns.
static gl::Pixels Paint(int width, Color color, const std::function<float(int x, int y)>& alphaAt) {
  gl::Pixels pixels{width, width, {}};
  pixels.bytes.reserve(static_cast<std::size_t>(width * width * 4));
  for (int y = 0; y < width; ++y) {
    for (int x = 0; x < width; ++x) {
      const float alpha = alphaAt(x, y) * color.a;
      for (const float part : {color.r * alpha, color.g * alpha, color.b * alpha, alpha}) {
        pixels.bytes.push_back(static_cast<char>(static_cast<unsigned char>(part * 255 + 0.5f)));
      }
    }
  }
  return pixels;
}

void TilePicture::AddGlow(const std::string& name, Color color) const {
  SpriteAtlas::Shared().AddPainted(name, shape_->pixels, [shape = shape_, color] {
    const float scale = static_cast<float>(shape->pixels) / designed;
    const int foot = base::RoundToInt(thickness * scale);
    return Paint(shape->pixels, color, [&](int x, int y) {
      const float inside = std::max({shape->At(x, y), shape->At(x, y - foot / 2), shape->At(x, y - foot)});
      const float light = Step(-50, 0, inside / scale);
      return light * light;
    });
  });
}

void TilePicture::AddSilhouette(const std::string& name) const {
  SpriteAtlas::Shared().AddPainted(name, shape_->pixels, [shape = shape_] {
    return Paint(shape->pixels, Color::White, [&](int x, int y) { return shape->Covered(x, y); });
  });
}

}  // namespace engine
