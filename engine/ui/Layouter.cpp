#include "engine/ui/Layouter.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Picture.h"

namespace engine {
using base::Vec2;

Vec2 FromCanvas(const Plane& plane, Vec2 point) {
  const Vec2 away = point - plane.origin;
  const float area = plane.x.x * plane.y.y - plane.x.y * plane.y.x;
  if (area == 0) return {-1e9f, -1e9f};
  return {(away.x * plane.y.y - away.y * plane.y.x) / area, (away.y * plane.x.x - away.x * plane.x.y) / area};
}

// Logs exceptions of an element, so that the other elements are still shown.
template <class Action>
static void Guard(const Element& element, Action action) {
  try {
    action();
  } catch (...) {
    base::LogException(element.LogName());
  }
}

Layouter& Layouter::Shared() {
  static Layouter& shared = *new Layouter;  // elements may be destroyed after main has ended
  return shared;
}

bool Layouter::Inside::Contains(Vec2 point) const {
  if (point.x < maskFrom.x || point.y < maskFrom.y || point.x > maskTo.x || point.y > maskTo.y) return false;
  const Vec2 own = FromCanvas(plane, point);
  return own.x >= 0 && own.y >= 0 && own.x <= size.x && own.y <= size.y;
}

void Layouter::Update() {
  const Vec2 screen = Canvas::ScreenSize();
  const Device::Insets insets = Device::SafeInsets();
  if (screen != screen_ || insets != insets_) changed_ = true;
  screen_ = screen;
  insets_ = insets;
  if (treeChanged_ || HasNewOrder()) Rebuild();
  if (!changed_ && !HasMoved()) return;

  changed_ = false;
  for (Spot& spot : spots_) LayOut(spot);
  std::swap(poses_, formerPoses_);
  poses_.clear();
  placed_.clear();
  for (const Item& item : items_) Place(item);
  const float seconds = std::max(static_cast<float>(Clock::ForegroundTime() - askedAt_), 1.0f / 60);
  const auto isNear = [seconds](const Pose& now, const Pose& before) { return now.IsNear(before, seconds); };
  calm_ = calm_ && std::ranges::equal(poses_, formerPoses_, isNear);
}

// True if the element has hardly moved. Scaling or slowly rotating in place does not count as movement, however large
// the element is.
bool Layouter::Pose::IsNear(const Pose& before, float seconds) const {
  const float far = 180 * seconds, fast = 0.8f * seconds;  // canvas units, radians
  if (element != before.element || (middle - before.middle).Length() >= far) return false;
  const float turn = std::abs(right.x * before.right.y - right.y * before.right.x);
  return (corner - before.corner).Length() < far || turn <= fast * right.Length() * before.right.Length();
}

bool Layouter::WasCalm() {
  constexpr double longest = 0.5;  // seconds; a countdown is painted once per second, a filling bar in each frame
  const double now = Clock::ForegroundTime();
  if (now - std::exchange(askedAt_, now) > longest) formerPainted_.clear();
  const auto isBusy = [this](int element) {
    return std::ranges::find(formerPainted_, element) != formerPainted_.end();
  };
  const bool wasCalm = std::exchange(calm_, true) && std::ranges::none_of(painted_, isBusy);
  std::swap(painted_, formerPainted_);
  painted_.clear();
  return wasCalm;
}

bool Layouter::HidesWorld() const {
  return shapes_.HidesWorld(placed_.data(), static_cast<int>(placed_.size()), screen_);
}
float Layouter::HiddenFoot() const {
  return shapes_.HiddenFoot(placed_.data(), static_cast<int>(placed_.size()), screen_) / screen_.y;
}
void Layouter::Draw() { shapes_.Draw(placed_.data(), static_cast<int>(placed_.size()), screen_); }

// ---- which areas exist ----

bool Layouter::HasNewOrder() const {
  return std::ranges::any_of(spots_, [](const Spot& spot) {
    if (spot.place->Children().size() != spot.children) return true;
    if (!spot.parent) return false;
    const auto& siblings = spot.parent->Children();
    return spot.index >= siblings.size() || siblings[spot.index] != spot.place;
  });
}

void Layouter::Rebuild() {
  changed_ = true;
  for (const base::Ref<Element>& element : homeless_) {
    if (element && element->IsAwake()) element->Area();
  }
  homeless_.clear();
  treeChanged_ = false;
  spots_.clear();
  items_.clear();
  if (canvases_.empty()) canvases_ = All<Canvas>();
  for (const base::Ref<Canvas>& canvas : canvases_) {
    const base::Ref<Transform> above = canvas->Place().Parent();
    if (!above || !above->FindAbove<Canvas>()) AddSpots(canvas->Place(), -1, 0);
  }
  for (std::size_t i = 1; i < items_.size(); ++i) {  // mostly in order already
    const Item item = items_[i];
    std::size_t to = i;
    for (; to > 0 && items_[to - 1].order > item.order; --to) items_[to] = items_[to - 1];
    items_[to] = item;
  }
}

void Layouter::AddSpots(Transform& place, int outer, int order) {
  const base::Ref<Canvas> canvas = place.Get<Canvas>();
  if (canvas && !canvas->IsAwake()) return;  // a disabled canvas shows nothing
  if (canvas) order = canvas->Order().value_or(order);

  const auto number = static_cast<int>(spots_.size());
  const Transform* parent = outer < 0 ? nullptr : place.Parent().Get();
  Spot spot{.place = &place, .parent = parent, .children = place.Children().size(), .outer = outer};
  while (parent && parent->Children()[spot.index] != &place) ++spot.index;
  if (const base::Ref<Rect> area = place.Get<Rect>()) {
    spot.area = area.Get();
    for (Element* element : spot.area->elements_) {
      if (auto* group = dynamic_cast<Group*>(element)) spot.group = group;
      spot.masks = spot.masks || dynamic_cast<Mask*>(element);
      items_.push_back({element, number, order});
    }
  }
  spots_.push_back(spot);
  for (Transform* child : place.Children()) {
    if (child->Object().IsActiveInScene()) AddSpots(*child, number, order);
  }
}

// ---- positions ----

bool Layouter::HasMoved() const {
  return std::ranges::any_of(
      spots_, [](const Spot& spot) { return spot.area && spot.place->Version() != spot.area->version_; });
}

void Layouter::LayOut(Spot& spot) {
  Inside& inside = spot.inside;
  inside = spot.outer < 0 ? Inside{.size = screen_} : spots_[static_cast<std::size_t>(spot.outer)].inside;
  if (!spot.area) return;

  if (spot.outer < 0) {
    spot.area->LayOutOnScreen();
  } else {
    spot.area->LayOut(inside.plane, inside.size);
  }
  inside.plane = spot.area->plane_;
  inside.size = spot.area->size_;
  if (spot.group) {
    inside.alpha *= spot.group->Alpha();
    inside.interactable = (inside.interactable || spot.group->StaysInteractable()) && spot.group->IsInteractable();
    inside.touchable = inside.touchable && spot.group->BlocksTouches();
  }
  if (spot.masks) {
    const Vec2 a = inside.plane.origin, b = inside.plane * inside.size;
    inside.maskFrom = {std::max(inside.maskFrom.x, std::min(a.x, b.x)),
                       std::max(inside.maskFrom.y, std::min(a.y, b.y))};
    inside.maskTo = {std::min(inside.maskTo.x, std::max(a.x, b.x)), std::min(inside.maskTo.y, std::max(a.y, b.y))};
  }
  for (Element* element : spot.area->elements_) Guard(*element, [&] { element->Arranges(inside.size); });
}

// True for elements that may change all the time, such as glowing texts and animated balls. A partly filled picture is
// a bar, and no animation.
static bool MayPaintForEver(const Element& element) {
  const auto* const picture = dynamic_cast<const Picture*>(&element);
  return dynamic_cast<const Label*>(&element) || (picture && picture->Fill() == 1);
}

void Layouter::Place(const Item& item) {
  Element& element = *item.element;
  const Inside& around = Around(item);
  if (around.alpha <= 0 || !element.Paints()) return;
  if (!element.isPainted_ || element.paintedSize_ != around.size) {
    element.isPainted_ = true;
    element.paintedSize_ = around.size;
    if (!MayPaintForEver(element)) painted_.push_back(element.number_);
    Guard(element, [&] { element.Paint(shapes_.Begin(element.number_), around.size); });
  }
  placed_.push_back({element.number_, around.plane, around.alpha, around.maskFrom, around.maskTo});
  const Plane& plane = around.plane;
  poses_.push_back({element.number_, plane * (around.size * 0.5f), plane.origin, plane.x});
}

}  // namespace engine
