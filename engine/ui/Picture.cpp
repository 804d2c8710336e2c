#include "engine/ui/Picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/tween/Motion.h"

namespace engine {
using base::Vec2;

void Picture::SetSprite(const std::string& name) {
  sprite_ = name.empty() ? nullptr : Sprite::Named(name);
  Repaint();
}
void Picture::SetColor(base::Color color) {
  if (std::exchange(color_, color) != color) Repaint();
}
void Picture::SetRounding(float radius) {
  rounding_ = radius;
  Repaint();
}
void Picture::SetFill(float share) {
  share = std::clamp(share, 0.0f, 1.0f);
  if (std::exchange(fill_, share) != share) Repaint();
}
void Picture::SetTints(bool tints) {
  tints_ = tints;
  Repaint();
}

void Picture::SetKeepsShape(bool keeps) {
  keepsShape_ = keeps;
  Repaint();
}
void Picture::SetBorder(float pixels) {
  border_ = pixels;
  Repaint();
}
void Picture::SetFilling(Filling filling) {
  filling_ = filling;
  Repaint();
}

// ---- painting ----

// From and to as fractions of the picture.
void Picture::PaintPart(Brush& brush, Vec2 size, Vec2 from, Vec2 to) const {
  Vec2 corner;
  if (sprite_ && keepsShape_) {
    const Vec2 room = size;
    size = sprite_->size * std::min(room.x / sprite_->size.x, room.y / sprite_->size.y);
    corner = (room - size) * 0.5f;
  }
  const Vec2 start = corner + Vec2{size.x * from.x, size.y * from.y}, end = corner + Vec2{size.x * to.x, size.y * to.y};
  const float rounding = filling_ == Filling::Clockwise && fill_ < 1 ? 0 : rounding_;
  if (sprite_) {
    brush.Picture(start, end, *sprite_,
                  {.color = color_, .from = from, .to = to, .tints = tints_, .rounding = rounding});
  } else {
    brush.Box(start, end, {.top = color_, .bottom = color_, .rounding = rounding});
  }
}

// Whole quarters, and the one in which the hand stands in thin rows.
void Picture::PaintRound(Brush& brush, Vec2 size) const {
  constexpr int rows = 32;
  constexpr float right = 1.5707963f;
  for (int quarter = 0; quarter < 4; ++quarter) {
    const float angle = std::clamp(fill_ * 4 - static_cast<float>(quarter), 0.0f, 1.0f) * right;
    const bool isRight = quarter < 2, isUpper = quarter == 0 || quarter == 3, fromMiddle = quarter % 2 == 0;
    const auto paint = [&](float inner, float outer, float low, float high) {  // 0 is the middle, 1 an edge
      const float x = isRight ? 0.5f : -0.5f, y = isUpper ? 0.5f : -0.5f;
      const Vec2 a{0.5f + x * inner, 0.5f + y * low}, b{0.5f + x * outer, 0.5f + y * high};
      PaintPart(brush, size, {std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
    };
    if (angle <= 0) return;
    if (angle >= right) {
      paint(0, 1, 0, 1);
      continue;
    }
    for (int row = 0; row < rows; ++row) {
      const float low = static_cast<float>(row) / rows, high = low + 1.0f / rows, middle = (low + high) / 2;
      const float hand = middle * size.y / size.x * std::tan(fromMiddle ? angle : right - angle);
      if (fromMiddle) paint(0, std::min(hand, 1.0f), low, high);
      if (!fromMiddle && hand < 1) paint(hand, 1, low, high);
    }
  }
}

void Picture::PaintStretched(Brush& brush, Vec2 size) const {
  const Vec2 edge{border_ / sprite_->size.x, border_ / sprite_->size.y};  // of the picture
  const std::array<float, 4> x{0, border_, size.x - border_, size.x}, y{0, border_, size.y - border_, size.y};
  const std::array<float, 4> u{0, edge.x, 1 - edge.x, 1}, v{0, edge.y, 1 - edge.y, 1};
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t j = 0; j < 3; ++j) {
      brush.Picture({x[i], y[j]}, {x[i + 1], y[j + 1]}, *sprite_,
                    {.color = color_, .from = {u[i], v[j]}, .to = {u[i + 1], v[j + 1]}, .tints = tints_});
    }
  }
}

void Picture::Paint(Brush& brush, Vec2 size) {
  if (fill_ <= 0 || color_.a <= 0) return;
  if (sprite_ && border_ > 0) return PaintStretched(brush, size);
  if (fill_ < 1 && filling_ == Filling::Clockwise) return PaintRound(brush, size);
  PaintPart(brush, size, {}, filling_ == Filling::Up ? Vec2{1, fill_} : Vec2{fill_, 1});
}

Tween Picture::ColorTo(base::Color color, float seconds) {
  return TweenTo(*this, &Picture::Color, &Picture::SetColor, color, seconds);
}
Tween Picture::FillTo(float share, float seconds) {
  return TweenTo(*this, &Picture::Fill, &Picture::SetFill, share, seconds);
}

void Drawing::SetPainter(Painter painter) {
  painter_ = std::move(painter);
  Repaint();
}

}  // namespace engine
