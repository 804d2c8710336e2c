#include "engine/ui/Picture.h"

#include <algorithm>
#include <utility>

#include "engine/tween/Motion.h"

namespace engine {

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

void Picture::Paint(Brush& brush, base::Vec2 size) {
  if (fill_ <= 0 || color_.a <= 0) return;
  const base::Vec2 to{size.x * fill_, size.y};
  if (sprite_) {
    brush.Picture({}, to, *sprite_, {.color = color_, .to = {fill_, 1}, .tints = tints_, .rounding = rounding_});
  } else {
    brush.Box({}, to, {.top = color_, .bottom = color_, .rounding = rounding_});
  }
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
