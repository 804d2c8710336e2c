#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/parts/popups/PopupHandle.h"

namespace game {

void AccountDeleteConfirmPopupView::OnInitialize() {
  deleteButton->Clicked.Add(this, [this] { Handle()->Close(true); });
  for (const Ref<Button>& no : {cancelButton, closeButton, backgroundButton}) {
    no->Clicked.Add(this, [this] { Handle()->Close(false); });
  }
}

void AccountDeleteConfirmPopupView::OnPrepare(const std::any& data) {
  if (const auto* given = std::any_cast<std::string>(&data)) text->SetText(*given);
}

}  // namespace game
