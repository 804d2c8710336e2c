#pragma once
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"

namespace game {

// Asks the player to confirm a sign-out, the deletion of the account, or that the local progress replaces the
// account's. Its result is true if the player confirms. Its data may be a text that takes the place of the usual one.
class AccountDeleteConfirmPopupView : public PopupView {
 public:
  static constexpr const char *PopupId = GamePopupRequests::AccountDelete,
                              *SignOutPopupId = GamePopupRequests::AccountSignOut,
                              *ReplacePopupId = GamePopupRequests::AccountReplace;

  Ref<Button> deleteButton, cancelButton, closeButton, backgroundButton;
  Ref<Label> text;

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any& data) override;
};

}  // namespace game
