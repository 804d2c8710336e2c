#include "engine/ui/Picture.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/tween/Motion.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
using base::Vec2;

void Picture::SetSprite(const std::string& name) {
  sprite_ = Sprite::Named(name);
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
void Picture::SetGlows(bool glows) {
  glows_ = glows;
  Repaint();
}
void Picture::SetTint(base::Color color) {
  if (!std::exchange(tints_, true)) Repaint();
  SetColor(color);
}

void Picture::SetMoulded(bool moulded) {
  moulded_ = moulded;
  Repaint();
}
void Picture::SetPaper(float edge) {
  paper_ = edge;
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

std::string Picture::SpriteName() const { return sprite_ ? SpriteAtlas::Shared().NameOf(*sprite_) : ""; }
Vec2 Picture::SpriteSize() const { return sprite_ ? sprite_->size : Vec2(); }
void Picture::SetLook(const Picture& other) {
  sprite_ = other.sprite_;
  color_ = other.color_;
  rounding_ = other.rounding_;
  border_ = other.border_;
  tints_ = other.tints_;
  glows_ = other.glows_;
  Repaint();
}

// ---- painting ----

// `from` and `to` are fractions of the picture.
void Picture::PaintPart(Brush& brush, Vec2 size, Vec2 from, Vec2 to) const {
  const Vec2 start{size.x * from.x, size.y * from.y}, end{size.x * to.x, size.y * to.y};
  const float sweep = filling_ == Filling::Clockwise ? fill_ : 1;
  if (sprite_) {
    brush.Picture(start, end, *sprite_,
                  {.color = color_,
                   .from = from,
                   .to = to,
                   .tints = tints_,
                   .rounding = rounding_,
                   .sweep = sweep,
                   .glows = glows_});
  } else if (const Sprite* white = glows_ ? Sprite::Named("sprites/disc") : nullptr) {  // a plain area cannot glow
    brush.Picture(start, end, *white,
                  {.color = color_,
                   .from = {0.4f, 0.4f},
                   .to = {0.6f, 0.6f},
                   .tints = true,
                   .rounding = rounding_,
                   .sweep = sweep,
                   .glows = true});
  } else {
    brush.Box(start, end,
              {.top = moulded_ ? Mix(color_, base::Color::White.WithAlpha(color_.a), 0.3f) : color_,
               .bottom = color_,
               .rounding = rounding_,
               .light = moulded_ ? 0.5f : 0,
               .shade = moulded_ ? 0.15f : 0,
               .sweep = sweep});
  }
}

void Picture::PaintStretched(Brush& brush, Vec2 size) const {
  const float own = std::min({border_, sprite_->size.x / 2, sprite_->size.y / 2});
  const float border = std::min({own, size.x / 2, size.y / 2});   // narrower if the area is small
  const Vec2 edge{own / sprite_->size.x, own / sprite_->size.y};  // the border as a share of the picture's size
  const std::array<float, 4> x{0, border, size.x - border, size.x}, y{0, border, size.y - border, size.y};
  const std::array<float, 4> u{0, edge.x, 1 - edge.x, 1}, v{0, edge.y, 1 - edge.y, 1};
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t j = 0; j < 3; ++j) {
      brush.Picture(
          {x[i], y[j]}, {x[i + 1], y[j + 1]}, *sprite_,
          {.color = color_, .from = {u[i], v[j]}, .to = {u[i + 1], v[j + 1]}, .tints = tints_, .glows = glows_});
    }
  }
}

void Picture::PaintPaper(Brush& brush, Vec2 size) const {
  const Vec2 edge{paper_, paper_}, below{0, paper_};
  const float rounding = rounding_ + paper_;
  const base::Color shadow = base::Color::Hex("2A1B5E").WithAlpha(0.35f * color_.a);
  brush.Box(edge * -1 - below, size + edge - below,
            {.top = shadow, .bottom = shadow, .rounding = rounding, .softness = 1.5f * paper_});
  const base::Color paper = base::Color::White.WithAlpha(color_.a);
  brush.Box(edge * -1, size + edge, {.top = paper, .bottom = paper, .rounding = rounding});
}

void Picture::Paint(Brush& brush, Vec2 size) {
  if (fill_ <= 0 || color_.a <= 0) return;
  if (paper_ > 0) PaintPaper(brush, size);
  if (sprite_ && border_ > 0) return PaintStretched(brush, size);
  PaintPart(brush, size, {}, {filling_ == Filling::Right ? fill_ : 1, filling_ == Filling::Up ? fill_ : 1});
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
