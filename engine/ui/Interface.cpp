#include "engine/ui/Interface.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layouter.h"
#include "engine/ui/ScrollArea.h"

namespace engine {
using base::Vec2;

namespace {
using Elements = std::vector<base::Ref<Element>>;
constexpr float longMove = 24;                    // canvas units after which a list takes over the touch from its rows
enum class Asked { Nobody, Parents, Everybody };  // which elements were asked to take over the drag

struct State {
  base::Ref<Rect> under;  // the object that was pressed
  Elements pressed;       // elements of that object; empty if its group is not interactable
  Vec2 start, last;       // on the canvas
  Asked asked = Asked::Nobody;
  bool isTakenOver = false;  // one of them has taken over the drag
  bool takesTouches = true;
  bool isShown = true;
};
State& Now() {
  static State& now = *new State;
  return now;
}

float Unit() { return Canvas::ScreenSize().x / std::max(Device::ScreenSize().x, 1.0f); }

bool IsIn(const Component& inner, const Component& outer) {
  for (base::Ref<Transform> place = inner.Place(); place; place = place->Parent()) {
    if (place.Get() == &outer.Place()) return true;
  }
  return false;
}

// The topmost element at this point that takes touches.
const Layouter::Item* ItemAt(Vec2 point) {
  const Layouter& all = Layouter::Shared();
  for (std::size_t i = all.Items().size(); i-- > 0;) {
    const Layouter::Item& item = all.Items()[i];
    const Layouter::Inside& around = all.Around(item);
    if (around.touchable && item.element->TakesTouches() && around.Contains(point)) return &item;
  }
  return nullptr;
}

// The point of the element closest to the finger. Null if that point is further away than `furthest`, or covered by
// another element.
std::optional<Vec2> ClosestPoint(const Layouter::Item& item, Vec2 finger, Vec2 furthest) {
  const Layouter::Inside& around = Layouter::Shared().Around(item);
  const Vec2 own = FromCanvas(around.plane, finger);
  const Vec2 closest{std::clamp(own.x, 1.0f, std::max(around.size.x - 1, 1.0f)),
                     std::clamp(own.y, 1.0f, std::max(around.size.y - 1, 1.0f))};
  if (std::abs(own.x - closest.x) > furthest.x + 1 || std::abs(own.y - closest.y) > furthest.y + 1) return {};
  const Vec2 point = around.plane * closest;
  const Layouter::Item* const top = ItemAt(point);
  if (!top || &top->element->Area() != &item.element->Area()) return {};
  return point;
}

bool IsControl(const Layouter::Item& item) {
  return item.element->IsControl() && Layouter::Shared().Around(item).interactable;
}

// The element that the player means to touch: the touched element, or a small control close beside the finger on it.
const Layouter::Item* ItemMeantAt(Vec2 finger) {
  const Layouter& all = Layouter::Shared();
  const Layouter::Item* const touched = ItemAt(finger);
  if (!touched) return nullptr;
  const auto isOnTouched = [&](const Layouter::Item& item) {
    return &item.element->Area() == &touched->element->Area();
  };
  for (const Layouter::Item& item : all.Items()) {
    if (isOnTouched(item) && IsControl(item)) return touched;
  }
  for (std::size_t i = all.Items().size(); i-- > 0;) {
    const Layouter::Item& item = all.Items()[i];
    if (!IsControl(item) || !item.element->TakesTouches()) continue;
    const Vec2 size = all.Around(item).size;
    const Vec2 missing{std::max(Interface::fingertip - size.x, 0.0f), std::max(Interface::fingertip - size.y, 0.0f)};
    const std::optional<Vec2> closest = ClosestPoint(item, finger, missing * 0.5f);
    if (closest && all.Around(*touched).Contains(*closest)) return &item;
  }
  return touched;
}

template <class Action>
void Tell(const Elements& pressed, Action action) {
  for (std::size_t i = 0; i < pressed.size(); ++i) {  // a callback may clear the list
    if (!pressed[i]) continue;
    const base::Ref<Element> element = pressed[i];
    try {
      action(*element);
    } catch (...) {
      base::LogException(element ? element->LogName() : "a destroyed element");
    }
  }
}

// Tells each element once, even if a callback cancels the touch again.
void LetGo() {
  const Elements pressed = std::exchange(Now().pressed, {});
  Now().under = nullptr;
  Tell(pressed, [](Element& element) { element.OnTouchCancelled(); });
}

// Controls are told last: their click may switch off elements that only show the finger's position.
void Take(Rect& area, Vec2 point) {
  Now().pressed.clear();
  for (const bool isControl : {false, true}) {
    for (const Layouter::Item& item : Layouter::Shared().Items()) {
      const Element& element = *item.element;
      const bool isThere = &element.Area() == &area && element.TakesTouches() && element.IsControl() == isControl;
      if (isThere && Layouter::Shared().Around(item).interactable) Now().pressed.push_back(item.element);
    }
  }
  Tell(Now().pressed, [&](Element& element) { element.OnPress(element.Area().FromCanvas(point)); });
}

// Stops gliding lists under the finger. In this case the touch counts for the list itself, and not for the row under
// the finger.
base::Ref<Rect> HaltLists(Rect& pressed) {
  base::Ref<Rect> halted;
  for (base::Ref<Transform> place = pressed.Place(); place; place = place->Parent()) {
    const base::Ref<ScrollArea> list = place->Object().Get<ScrollArea>();
    if (!list) continue;
    if (!halted && list->IsGliding()) halted = list->Area();
    list->Halt();
  }
  return halted ? halted : pressed;
}

void Press(Vec2 point) {
  State& now = Now();
  const Layouter::Item* item = ItemMeantAt(point);
  now.under = item ? &item->element->Area() : nullptr;
  now.start = now.last = point;
  now.asked = Asked::Nobody;
  now.isTakenOver = false;
  if (!now.under) return;
  now.under = HaltLists(*now.under);
  Take(*now.under, point);
}

// Finds the element that takes over a drag by this distance: on the pressed object, or on one of its parents.
base::Ref<Element> DragTaker(const Rect& inner, Vec2 moved) {
  for (base::Ref<Transform> place = inner.Place(); place; place = place->Parent()) {
    for (const Layouter::Item& item : Layouter::Shared().Items()) {
      if (&item.element->Place() == place.Get() && item.element->TakesDrag(moved)) return item.element;
    }
  }
  return nullptr;
}

// The same for what lies directly behind the pressed object, such as a map behind its buttons.
base::Ref<Element> DragTakerBehind(const Rect& pressed, Vec2 start, Vec2 moved) {
  const Layouter& all = Layouter::Shared();
  bool isBehind = false;
  for (std::size_t i = all.Items().size(); i-- > 0;) {
    const Element& element = *all.Items()[i].element;
    const Layouter::Inside& around = all.Around(all.Items()[i]);
    if (&element.Area() == &pressed) isBehind = true;
    const bool isTouched = around.touchable && element.TakesTouches() && around.Contains(start);
    if (!isBehind || !isTouched || IsIn(pressed, element)) continue;
    return around.interactable ? DragTaker(element.Area(), moved) : nullptr;
  }
  return nullptr;
}

void PassOn(const base::Ref<Element>& taker) {
  State& now = Now();
  now.isTakenOver = true;
  if (&taker->Area() == now.under.Get()) return;
  LetGo();
  if (!taker) return;  // a callback of LetGo has destroyed it
  Layouter::Shared().Update();
  now.under = taker->Area();
  Take(taker->Area(), now.start);
}

// Takes a long drag away from the pressed control if something else reacts to it. Elements are asked once. The tower
// turns as soon as the finger has moved sideways, which may be later.
void ChangeHands(Vec2 point) {
  State& now = Now();
  const Vec2 moved = point - now.start;
  if (!now.under || now.isTakenOver || moved.Length() < longMove) return;
  if (now.asked == Asked::Nobody) {
    now.asked = Asked::Parents;
    if (const base::Ref<Element> taker = DragTaker(*now.under, moved)) return PassOn(taker);
  }
  if (moved.Length() < Interface::tremble) return;
  if (now.asked == Asked::Parents) {
    now.asked = Asked::Everybody;
    if (const base::Ref<Element> taker = DragTakerBehind(*now.under, now.start, moved)) return PassOn(taker);
  }
  if (std::abs(moved.x) >= Interface::tremble && Input::DoesOnUiMoveWorld()) LetGo();
}

void Drag(Vec2 point) {
  ChangeHands(point);
  const Vec2 moved = point - Now().last;
  Now().last = point;
  if (moved == Vec2()) return;
  Tell(Now().pressed, [&](Element& element) { element.OnDrag(element.Area().FromCanvas(point), moved); });
}

// False in a popup that has closed under the finger.
bool IsStillOn(const Rect& area, Vec2 finger) {
  const Layouter& all = Layouter::Shared();
  return std::ranges::any_of(all.Items(), [&](const Layouter::Item& item) {
    return &item.element->Area() == &area && item.element->TakesTouches() && all.Around(item).interactable &&
           ClosestPoint(item, finger, {Interface::tremble, Interface::tremble});
  });
}

// Players swipe inwards from an edge of the screen to leave the game, go back or open a panel of the phone. The phone
// then takes over the finger, which SDL reports as a release.
bool IsPhonesSwipe(Vec2 from, Vec2 to) {
  constexpr float edge = 54, shortest = 32;  // canvas units
  const Vec2 screen = Canvas::ScreenSize();
  const auto inset = [screen](Vec2 point) {
    return std::min({point.x, screen.x - point.x, point.y, screen.y - point.y});
  };
  return inset(from) < edge && inset(to) > inset(from) + shortest;
}

void Release(Vec2 point) {
  const bool isInside = Now().under && IsStillOn(*Now().under, point) && !IsPhonesSwipe(Now().start, point);
  Tell(std::exchange(Now().pressed, {}), [&](Element& element) {
    if (!element.IsAwake()) return element.OnTouchCancelled();
    element.OnRelease(element.Area().FromCanvas(point), isInside);
  });
}
}  // namespace

void Interface::HandleTouches() {
  const Fingers::Finger* const finger = Input::OnUi();
  if (!finger || finger->wasPressed) LetGo();  // another finger's press, or one whose release was never reported
  if (!Now().takesTouches || !Now().isShown || !finger) return;
  if (finger->wasPressed) BeforePress.Raise();
  Layouter::Shared().Update();  // removes elements destroyed since the last frame
  const Vec2 point = finger->position * Unit();
  if (finger->wasPressed) Press(point);
  if (finger->wasCancelled) return LetGo();
  Drag(point);  // also on release, since the finger may have moved since the last frame
  if (finger->wasReleased) Release(point);
}

void Interface::SetTakesTouches(bool takes) {
  Now().takesTouches = takes;
  if (!takes) LetGo();
}

void Interface::LayOut() { Layouter::Shared().Update(); }
bool Interface::WasCalm() { return Layouter::Shared().WasCalm(); }
void Interface::AskForPictures() { Layouter::Shared().AskForPictures(); }
bool Interface::HidesWorld() { return HiddenFoot() >= 1; }
float Interface::HiddenFoot() {
  if (!Now().isShown) return 0;
  return Layouter::Shared().HidesWorld() ? 1 : Layouter::Shared().HiddenFoot();
}
void Interface::Draw() {
  if (Now().isShown) Layouter::Shared().Draw();
}
void Interface::DrawAgain() {
  if (Now().isShown) Layouter::Shared().DrawAgain();
}
void Interface::SetShown(bool shown) {
  Now().isShown = shown;
  if (!shown) LetGo();
}

bool Interface::TakesTouchAt(Vec2 pixel) {
  Layouter::Shared().Update();
  return ItemAt(pixel * Unit()) != nullptr;
}

// ---- for driven runs ----

std::vector<Interface::Seen> Interface::WhatIsSeen() {
  Layouter& layouter = Layouter::Shared();
  layouter.Update();
  std::vector<Seen> all;
  const auto& items = layouter.Items();
  const Vec2 screen = Canvas::ScreenSize();
  for (std::size_t i = items.size(); i-- > 0;) {
    const Element& element = *items[i].element;
    const Layouter::Inside& around = layouter.Around(items[i]);
    const std::string text = element.SeenText();
    if (around.alpha < 0.05f || (text.empty() && !element.IsControl())) continue;
    const Vec2 a = around.plane.origin, b = around.plane * around.size, middle = (a + b) * 0.5f;
    const bool isOnScreen = middle.x >= 0 && middle.y >= 0 && middle.x <= screen.x && middle.y <= screen.y;
    if (!isOnScreen || !around.Contains(middle)) continue;
    const Layouter::Item* top = ItemAt(middle);
    const bool isCovered = top && top > &items[i] && !IsIn(element, *top->element) && !IsIn(*top->element, element);
    if (isCovered) continue;

    const float pixel = 1 / Unit();
    all.push_back({element.Object().Name(), text, Vec2{std::min(a.x, b.x), std::min(a.y, b.y)} * pixel,
                   Vec2{std::max(a.x, b.x), std::max(a.y, b.y)} * pixel,
                   element.IsControl() && around.interactable && top && &top->element->Area() == &element.Area(),
                   !around.interactable});
  }
  return all;
}

}  // namespace engine
