#include "engine/ui/Button.h"

#include <utility>

namespace engine {

void Button::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) == interactable) return;
  if (!interactable) Hold(false);
  InteractableChanged.Raise(interactable);
}

void Button::Hold(bool held) {
  if (std::exchange(held_, held) != held) HeldChanged.Raise(held);
}

void Button::OnPress(base::Vec2) {
  if (interactable_) Hold(true);
}

void Button::OnDrag(base::Vec2 point, base::Vec2) {
  const base::Vec2 size = Area().Size();
  if (interactable_) Hold(point.x >= 0 && point.y >= 0 && point.x <= size.x && point.y <= size.y);
}

void Button::OnRelease(base::Vec2, bool inside) {
  const bool wasHeld = held_;
  Hold(false);
  if (!wasHeld || !inside || !interactable_) return;
  const base::Ref<Button> self = this;
  AnyClicked.Raise(*this);
  if (self) Clicked.Raise();
}

}  // namespace engine
