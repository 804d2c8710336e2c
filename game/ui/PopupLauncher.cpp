#include "game/ui/PopupLauncher.h"

#include "engine/ui/Button.h"
#include "game/ui/GamePopupRequests.h"

namespace game {

void PopupLauncher::OnCreated() { Get<Button>()->Clicked.Add(this, &PopupLauncher::Show); }
void PopupLauncher::Show() { GamePopupRequests::Show(popupId); }

}  // namespace game
