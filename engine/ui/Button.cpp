#include "engine/ui/Button.h"

#include <memory>
#include <utility>

#include "engine/ui/Interface.h"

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
  constexpr float beside = Interface::tremble;
  const base::Vec2 size = Area().Size();
  const bool isOn =
      point.x >= -beside && point.y >= -beside && point.x <= size.x + beside && point.y <= size.y + beside;
  if (interactable_) Hold(isOn);
}

void Button::OnRelease(base::Vec2, bool inside) {
  const bool wasHeld = held_;
  Hold(false);
  if (!wasHeld || !inside || !interactable_) return;
  const base::Ref<Button> self = this;
  ++clicking;
  const std::shared_ptr<void> ended(nullptr, [](void*) { --clicking; });
  AnyClicked.Raise(*this);
  if (self) Clicked.Raise();
}

}  // namespace engine
