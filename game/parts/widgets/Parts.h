#pragma once
#include <string>
#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Objects.h"

// For screens with optional parts: these functions do nothing if the part is null.
namespace game {

inline void Show(const Ref<Component>& part, bool shown) {
  if (part) part->Object().SetActive(shown);
}
inline void SetText(const Ref<Label>& label, const std::string& text) {
  if (label) label->SetText(text);
}
inline void SetSprite(const Ref<Picture>& picture, const std::string& name) {
  if (picture) picture->SetSprite(name);
}
inline void SetFill(const Ref<Picture>& picture, float share) {
  if (picture) picture->SetFill(share);
}
inline void SetInteractable(const Ref<Button>& button, bool interactable) {
  if (button) button->SetInteractable(interactable);
}
template <class Owner, class Action>
void WhenClicked(const Ref<Button>& button, Owner& owner, Action&& action) {
  if (button) button->Clicked.Add(&owner, std::forward<Action>(action));
}

}  // namespace game
