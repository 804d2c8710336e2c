#include "engine/ui/Rect.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layouter.h"

namespace engine {
using base::Vec2;

void Rect::SetLayout(const Layout& layout) {
  if (layout == layout_) return;
  layout_ = layout;
  Layouter::Shared().NoteChange();
}
void Rect::SetPosition(Vec2 position) {
  Layout layout = layout_;
  layout.position = position;
  SetLayout(layout);
}
void Rect::SetSize(Vec2 size) {
  Layout layout = layout_;
  layout.size = size;
  SetLayout(layout);
}

Vec2 Rect::Size() const {
  if (layout_.from == layout_.to) return layout_.size;  // whatever the parent's size is
  if (Layouter::Shared().IsOutdated() || !IsAwake()) const_cast<Rect*>(this)->Refresh();
  return size_;
}
Vec2 Rect::ToCanvas(Vec2 point) const {
  const_cast<Rect*>(this)->Refresh();
  return plane_ * point;
}
Vec2 Rect::FromCanvas(Vec2 point) const {
  const_cast<Rect*>(this)->Refresh();
  return engine::FromCanvas(plane_, point);
}

void Rect::Refresh() {
  base::Ref<Rect> outer;
  for (base::Ref<Transform> above = Place().Parent(); above && !outer; above = above->Parent())
    outer = above->Get<Rect>();
  const std::uint32_t before = version_;
  if (outer) {
    outer->Refresh();
    LayOut(outer->plane_, outer->size_);
  } else {
    LayOutOnScreen();
  }
  if (version_ != before) Layouter::Shared().NoteChange();  // everything inside it has moved, too
}

void Rect::Join(Element& element) {
  const auto later = std::ranges::find_if(elements_, [&](const Element* e) { return e->number_ > element.number_; });
  elements_.insert(later, &element);
}

void Rect::WokeUp() { Layouter::Shared().NoteNewTree(); }
void Rect::FellAsleep() { Layouter::Shared().NoteNewTree(); }

GameObject& Rect::AddArea(std::string name, const Layout& layout) {
  GameObject& object = Object().AddChild(std::move(name));
  object.Add<Rect>().SetLayout(layout);
  return object;
}

// Most transforms never change. So this updates the transform's part only after a change.
void Rect::Follow(const Transform& place) {
  if (std::exchange(version_, place.Version()) == place.Version()) return;
  const base::Vec3 moved = place.LocalPosition(), scale = place.Scale();
  const base::Vec3 right = place.LocalRotation() * base::Vec3::Right, up = place.LocalRotation() * base::Vec3::Up;
  own_ = {Vec2{right.x, right.y} * scale.x, Vec2{up.x, up.y} * scale.y, {moved.x, moved.y}};
}

void Rect::LayOut(const Plane& parent, Vec2 parentSize) {
  Follow(Place());
  const Layout& l = layout_;
  const Vec2 from{l.from.x * parentSize.x, l.from.y * parentSize.y};
  const Vec2 span{(l.to.x - l.from.x) * parentSize.x, (l.to.y - l.from.y) * parentSize.y};
  size_ = span + l.size;
  const Vec2 pivot = from + Vec2{span.x * l.pivot.x, span.y * l.pivot.y} + l.position + own_.origin;
  plane_.x = parent.x * own_.x.x + parent.y * own_.x.y;
  plane_.y = parent.x * own_.y.x + parent.y * own_.y.y;
  plane_.origin = parent * pivot - plane_.x * (l.pivot.x * size_.x) - plane_.y * (l.pivot.y * size_.y);
}

void Rect::LayOutOnScreen() {
  const base::Ref<Canvas> canvas = Get<Canvas>();
  const float scale = canvas ? canvas->Scale() : 1;
  LayOut({.x = {scale, 0}, .y = {0, scale}}, Canvas::ScreenSize() * (1 / scale));
}

Tween Rect::MoveTo(Vec2 position, float seconds) {
  return TweenTo(*this, &Rect::Position, &Rect::SetPosition, position, seconds);
}

Rect& Element::Area() const {
  if (!area_) {
    area_ = Get<Rect>();
    if (!area_) area_ = Object().Add<Rect>();
    if (IsAwake()) area_->Join(const_cast<Element&>(*this));
  }
  return *area_;
}

static int NextNumber() {
  static int last = 0;
  return ++last;
}
Element::Element() : number_(NextNumber()) {}
Element::~Element() { Layouter::Shared().Forget(number_); }

void Element::WokeUp() {
  if (!area_) area_ = Get<Rect>();
  if (area_) {
    area_->Join(*this);
  } else {
    Layouter::Shared().NoteHomeless(*this);  // the area must be created later
  }
  Layouter::Shared().NoteNewTree();
}
void Element::FellAsleep() {
  if (area_) std::erase(area_->elements_, this);
  Layouter::Shared().NoteNewTree();
}

void Element::Repaint() {
  isPainted_ = false;
  Layouter::Shared().NoteChange();
}

}  // namespace engine
