#pragma once
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"

namespace game {

// Asks the player to confirm a sign-out or the deletion of the account. Its result is true if the player confirms.
class AccountDeleteConfirmPopupView : public PopupView {
 public:
  static constexpr const char *PopupId = GamePopupRequests::AccountDelete,
                              *SignOutPopupId = GamePopupRequests::AccountSignOut;

  Ref<Button> deleteButton, cancelButton, closeButton, backgroundButton;

 private:
  void OnInitialize() override;
};

}  // namespace game
