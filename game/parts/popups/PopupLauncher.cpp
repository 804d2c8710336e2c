/*
 * Ties the button's click to Show at creation, and leaves repeated presses to GamePopupRequests,
 * which returns the running request.
 */
#include "game/parts/popups/PopupLauncher.h"

#include "engine/ui/Button.h"
#include "game/parts/popups/GamePopupRequests.h"

namespace game {

void PopupLauncher::OnCreated() {
  if (const Ref<Button> button = Get<Button>()) button->Clicked.Add(this, &PopupLauncher::Show);
}
void PopupLauncher::Show() { GamePopupRequests::Show(popupId); }

}  // namespace game
