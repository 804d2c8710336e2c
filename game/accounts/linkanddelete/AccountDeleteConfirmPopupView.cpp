#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"

#include "engine/ui/Button.h"
#include "game/parts/popups/PopupHandle.h"

namespace game {

void AccountDeleteConfirmPopupView::OnInitialize() {
  deleteButton->Clicked.Add(this, [this] { Handle()->Close(true); });
  for (const Ref<Button>& no : {cancelButton, closeButton, backgroundButton}) {
    no->Clicked.Add(this, [this] { Handle()->Close(false); });
  }
}

}  // namespace game
