#pragma once
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupView.h"

namespace game {

// Asks once more before the player leaves or deletes his account. Its result is true when he means it.
class AccountDeleteConfirmPopupView : public PopupView {
 public:
  static constexpr const char *PopupId = GamePopupRequests::AccountDelete,
                              *SignOutPopupId = GamePopupRequests::AccountSignOut;

  Ref<Button> deleteButton, cancelButton, closeButton, backgroundButton;

 private:
  void OnInitialize() override;
};

}  // namespace game
