#include "engine/ui/Interface.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layouter.h"

namespace engine {
using base::Vec2;

namespace {
constexpr float longMove = 24;  // canvas units after which a list takes the finger from its rows

Layouter& All() {
  static Layouter& all = *new Layouter;
  return all;
}

struct State {
  base::Ref<Element> pressed;
  Vec2 start, last;  // on the canvas
  bool mayChangeHands = false;
  bool takesTouches = true;
} now;

float Unit() { return Canvas::ScreenSize().x / std::max(Device::ScreenSize().x, 1.0f); }
Vec2 PointerOnCanvas() { return Pointer::Position() * Unit(); }

bool Contains(const Layouter::Area& area, Vec2 point) {
  if (point.x < area.maskFrom.x || point.y < area.maskFrom.y || point.x > area.maskTo.x || point.y > area.maskTo.y) {
    return false;
  }
  const Vec2 inside = area.element->Area().FromCanvas(point);
  return inside.x >= 0 && inside.y >= 0 && inside.x <= area.size.x && inside.y <= area.size.y;
}

const Layouter::Area* AreaAt(Vec2 point) {
  const auto& areas = All().Areas();
  for (std::size_t i = areas.size(); i-- > 0;) {
    if (areas[i].takesTouches && areas[i].element && areas[i].element->IsAwake() && Contains(areas[i], point)) {
      return &areas[i];
    }
  }
  return nullptr;
}

template <class Action>
void Tell(const base::Ref<Element>& element, Action action) {
  if (!element) return;
  const std::string name = element->LogName();
  try {
    action(*element);
  } catch (...) {
    base::LogException(name);
  }
}

void Press(Vec2 point) {
  const Layouter::Area* area = AreaAt(point);
  now.pressed = area && area->interactable ? area->element : nullptr;
  now.start = now.last = point;
  now.mayChangeHands = true;
  Tell(now.pressed, [&](Element& element) { element.OnPress(element.Area().FromCanvas(point)); });
}

// A long movement belongs to the list around what was pressed.
void ChangeHands(Vec2 point) {
  if (!now.mayChangeHands || !now.pressed || (point - now.start).Length() < longMove) return;
  now.mayChangeHands = false;
  const base::Ref<Element> taker = Layouter::DragTakerAbove(*now.pressed);
  if (!taker || taker == now.pressed) return;
  Tell(now.pressed, [](Element& before) { before.OnTouchCancelled(); });
  now.pressed = taker;
  Tell(taker, [&](Element& element) { element.OnPress(element.Area().FromCanvas(point)); });
}

void Drag(Vec2 point) {
  ChangeHands(point);
  const Vec2 moved = point - now.last;
  now.last = point;
  if (moved == Vec2()) return;
  Tell(now.pressed, [&](Element& element) { element.OnDrag(element.Area().FromCanvas(point), moved); });
}

void Release(Vec2 point, bool cancelled) {
  const base::Ref<Element> pressed = now.pressed;
  now.pressed = nullptr;
  const Layouter::Area* area = AreaAt(point);
  const bool inside = area && area->element == pressed;
  Tell(pressed, [&](Element& element) {
    if (cancelled || !element.IsAwake()) return element.OnTouchCancelled();
    element.OnRelease(element.Area().FromCanvas(point), inside);
  });
}
}  // namespace

void Interface::HandleTouches() {
  if (!now.takesTouches) return;
  const Vec2 point = PointerOnCanvas();
  if (Pointer::WasPressed()) Press(point);
  if (now.pressed && Pointer::IsHeld()) Drag(point);
  if (Pointer::WasReleased()) Release(point, Pointer::WasCancelled());
}

void Interface::SetTakesTouches(bool takes) {
  now.takesTouches = takes;
  if (!takes && now.pressed) Release(now.last, true);
}

void Interface::LayOut() { All().LayOutAll(); }
void Interface::Draw() { All().Draw(); }

bool Pointer::IsOverUi() { return AreaAt(PointerOnCanvas()) != nullptr; }

// ---- for driven runs ----

static bool IsBelow(const Element& element, const Element& other) {
  for (base::Ref<Transform> place = element.Place(); place; place = place->Parent()) {
    if (place.Get() == &other.Place()) return true;
  }
  return false;
}

std::vector<Interface::Seen> Interface::WhatIsSeen() {
  std::vector<Seen> all;
  const auto& areas = All().Areas();
  const Vec2 screen = Canvas::ScreenSize();
  for (std::size_t i = areas.size(); i-- > 0;) {
    const Layouter::Area& area = areas[i];
    if (!area.element || !area.element->IsAwake() || area.alpha < 0.05f) continue;
    const std::string text = area.element->SeenText();
    if (!area.takesTouches && text.empty()) continue;
    const Vec2 middle = area.element->Area().Center();
    if (middle.x < 0 || middle.y < 0 || middle.x > screen.x || middle.y > screen.y || !Contains(area, middle)) continue;
    const Layouter::Area* top = AreaAt(middle);
    const std::size_t topIndex = top ? static_cast<std::size_t>(top - areas.data()) : 0;
    if (top && topIndex > i && !IsBelow(*area.element, *top->element) && !IsBelow(*top->element, *area.element))
      continue;

    const Vec2 a = area.plane.origin * (1 / Unit()), b = area.plane * area.size * (1 / Unit());
    all.push_back({area.element->Object().Name(),
                   text,
                   {std::min(a.x, b.x), std::min(a.y, b.y)},
                   {std::max(a.x, b.x), std::max(a.y, b.y)},
                   area.takesTouches && area.interactable && top && top->element == area.element});
  }
  return all;
}

}  // namespace engine
