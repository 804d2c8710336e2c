/*
 * Connects the button on its object, if there is one, with Show, which makes the request a child
 * of the popup around it.
 */
#include "game/ui/popups/PopupLauncher.h"

#include "engine/ui/Button.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupView.h"

namespace game {

void PopupLauncher::OnCreated() {
  if (const Ref<Button> button = Get<Button>()) button->Clicked.Add(this, &PopupLauncher::Show);
}
void PopupLauncher::Show() {
  const Ref<PopupView> popup = FindAbove<PopupView>();
  GamePopupRequests::Show(popupId, popup ? popup->Handle() : nullptr);
}

}  // namespace game
