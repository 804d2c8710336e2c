#include "engine/ui/Rect.h"

#include <cmath>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Layouter.h"

namespace engine {
using base::Vec2;

void Rect::SetLayout(const Layout& layout) { layout_ = layout; }
void Rect::SetPosition(Vec2 position) { layout_.position = position; }
void Rect::SetSize(Vec2 size) { layout_.size = size; }

Vec2 Rect::Size() const {
  if (size_ != Vec2()) return size_;
  Layouter::LayOutAbove(*const_cast<Rect*>(this));  // asked before the first frame
  return size_;
}

Vec2 Rect::FromCanvas(Vec2 point) const {
  const Vec2 away = point - plane_.origin;
  const float area = plane_.x.x * plane_.y.y - plane_.x.y * plane_.y.x;
  if (area == 0) return {-1, -1};
  return {(away.x * plane_.y.y - away.y * plane_.y.x) / area, (away.y * plane_.x.x - away.x * plane_.x.y) / area};
}

GameObject& Rect::AddArea(std::string name, const Layout& layout) {
  GameObject& object = Object().AddChild(std::move(name));
  object.Add<Rect>().SetLayout(layout);
  return object;
}

void Rect::LayOut(const Plane& parent, Vec2 parentSize) {
  const Layout& l = layout_;
  const Vec2 from{l.from.x * parentSize.x, l.from.y * parentSize.y};
  const Vec2 span{(l.to.x - l.from.x) * parentSize.x, (l.to.y - l.from.y) * parentSize.y};
  size_ = span + l.size;
  const base::Vec3 moved = Place().LocalPosition(), scale = Place().Scale();
  const Vec2 pivot = from + Vec2{span.x * l.pivot.x, span.y * l.pivot.y} + l.position + Vec2{moved.x, moved.y};

  const base::Rotation turn = Place().LocalRotation();
  const base::Vec3 right = turn * base::Vec3::Right * scale.x, up = turn * base::Vec3::Up * scale.y;
  plane_.x = parent.x * right.x + parent.y * right.y;
  plane_.y = parent.x * up.x + parent.y * up.y;
  plane_.origin = parent * pivot - plane_.x * (l.pivot.x * size_.x) - plane_.y * (l.pivot.y * size_.y);
}

Tween Rect::MoveTo(Vec2 position, float seconds) {
  return TweenTo(*this, &Rect::Position, &Rect::SetPosition, position, seconds);
}
Tween Rect::SizeTo(Vec2 size, float seconds) {
  return TweenTo(*this, [](Rect& rect) { return rect.GetLayout().size; }, &Rect::SetSize, size, seconds);
}

Rect& Element::Area() const {
  if (!area_) area_ = Get<Rect>();
  if (!area_) area_ = Object().Add<Rect>();
  return *area_;
}

void Element::WokeUp() {
  if (const base::Ref<Rect> area = Get<Rect>()) {
    area_ = area;
    area->elements_.push_back(this);
  }
}
void Element::FellAsleep() {
  if (area_) std::erase(area_->elements_, this);
}

Element::~Element() {
  if (number_) Layouter::Forget(number_);
}

}  // namespace engine
