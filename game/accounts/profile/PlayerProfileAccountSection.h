#pragma once
#include <optional>

#include "base/SharedTask.h"
#include "game/Game.h"
#include "game/accounts/profile/AccountLinkOutcome.h"

namespace server {
class INakamaApiService;
}

namespace game {
class AccountLinker;

// The part of the profile about the player's account: he links a login to it, so that his progress is safe, signs out,
// and deletes it. Without a server nothing of it is seen. What he has begun goes on when the profile is closed.
class PlayerProfileAccountSection : public Component {
 public:
  static constexpr const char* SignOutLabel = "ACCOUNT_SIGN_OUT";  // a key of the texts
  static constexpr float PressScale = 0.9f, PressSeconds = 0.08f;
  Ref<Button> appleButton, googleButton, deleteButton;
  Ref<Label> appleLabel, googleLabel, status;
  Ref<Button> userIdRow;            // may be missing, with its label
  Ref<Label> userIdLabel;           // the id comes after what the author has written there
  Ref<GameObject> header, divider;  // while there is a login to choose; these two may be missing
  Ref<GameObject> statusRow;        // what is hidden with the status; may be missing, too, as the next
  Ref<GameObject> savedMark;        // on the status, while it says that all is well

  void Refresh();
  void SetStatus(const std::string& key, bool isSaved = false);  // a key of the texts; without one it is hidden
  void SetButtons(bool apple, bool google);
  void SetInteractable(bool interactable);
  static std::string Message(AccountLinkOutcome outcome);  // a key of the texts; empty when there is nothing to say

 private:
  using Type = server::NakamaLoginType;
  using Self = Ref<PlayerProfileAccountSection>;
  using Popup = std::shared_ptr<class PopupHandle>;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static base::SharedTask<> RefreshAsync(Self self);
  void Reset();
  void ShowUserId();
  void ShowLogins();
  void ShowLikelyLogin();
  void ShowLinked(Type type);

  void SetLinking(std::optional<Type> type);  // whom he waits for; none when that is over
  void TellOfSilence();
  void ShowSignedOut();  // until the profile is closed, or the player links an account

  void Press(Type type);
  static base::SharedTask<> LinkAsync(Self self, Type type);
  static base::SharedTask<> AwaitProgressAsync(Self self, Popup loading);
  static base::SharedTask<> SignOutAsync(Self self);
  static base::SharedTask<> DeleteAsync(Self self);
  void CopyUserId();
  void PlayPress(const Ref<Button>& button);

  std::shared_ptr<server::INakamaApiService> api_;
  std::shared_ptr<AccountLinker> linker_;
  std::optional<Type> linkedType_, linking_;
  std::string appleLabelText_, googleLabelText_, userIdLabelText_;
  int refreshes_ = 0;
  bool hasSignedOut_ = false;
  std::optional<double> silentFrom_;  // when he has waited long enough for a login; none while he does not
};

}  // namespace game
