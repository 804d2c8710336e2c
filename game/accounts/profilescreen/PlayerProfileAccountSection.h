#pragma once
#include <optional>

#include "base/SharedTask.h"
#include "game/accounts/linkanddelete/AccountLinkOutcome.h"
#include "game/common/Game.h"

namespace server {
class INakamaApiService;
}

namespace game {
class PopupHandle;
class AccountLinker;

// The part of the profile about the player's account. Here the player links a login, so that the progress is safe,
// signs out, and deletes the account. The buttons are hidden while the player is not signed in to the server. If the
// player closes the profile during one of these operations, the operation continues.
class PlayerProfileAccountSection : public Component {
 public:
  static constexpr const char* SignOutLabel = "ACCOUNT_SIGN_OUT";  // key of a text
  static constexpr float PressScale = 0.9f, PressSeconds = 0.08f;
  Ref<Button> appleButton, googleButton, deleteButton;
  Ref<Label> appleLabel, googleLabel, status;
  Ref<Button> userIdRow;   // may be null, like its label
  Ref<Label> userIdLabel;  // the id is added behind the text from the scene
  // Shown with the login buttons, the header only before a login is linked. May be null.
  Ref<GameObject> header, divider;
  Ref<GameObject> statusRow;  // hidden together with the status; may be null
  Ref<GameObject> savedMark;  // beside the status while all is saved; may be null

  void Refresh();
  void SetStatus(const std::string& key, bool isSaved = false);  // key of a text; an empty key hides the status
  void SetButtons(bool apple, bool google);
  void SetInteractable(bool interactable);
  static std::string Message(AccountLinkOutcome outcome);  // key of a text; empty if there is nothing to say
  // Opens the profile, which says that the player is signed out. Call it when the game has signed the player out by
  // itself. Returns null if no popup can open now.
  static std::shared_ptr<PopupHandle> TellOfSignOut();
  // If an earlier deletion is unfinished, asks the player again on the home screen. After the answer "yes", opens the
  // profile and deletes the account there. Call it after the first sign-in of the program.
  static base::SharedTask<> FinishDeletionAsync();

 private:
  using Type = server::NakamaLoginType;
  using Self = Ref<PlayerProfileAccountSection>;
  using Popup = std::shared_ptr<PopupHandle>;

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
  void ShowIfSaved();  // shows the status of the linked account whenever it changes

  void SetLinking(std::optional<Type> type);  // the login that is being linked; empty when linking has ended
  void TellOfSilence();
  void ShowSignedOut();  // until the profile is closed, or the player links an account

  void Press(Type type);
  static base::SharedTask<> LinkAsync(Self self, Type type);
  static base::SharedTask<> AwaitProgressAsync(Self self, Popup loading);
  static base::SharedTask<> SignOutAsync(Self self);
  static base::SharedTask<> DeleteAsync(Self self);
  static base::SharedTask<> EraseAsync(Self self, std::string userId);
  void CopyUserId();
  void PlayPress(const Ref<Button>& button);

  std::shared_ptr<server::INakamaApiService> api_;
  std::shared_ptr<AccountLinker> linker_;
  std::optional<Type> linkedType_, linking_;
  std::string appleLabelText_, googleLabelText_, userIdLabelText_;
  std::string savedStatus_;  // what ShowIfSaved has shown last; key of a text
  int refreshes_ = 0;
  bool hasSignedOut_ = false;
  inline static bool mustTellOfSignOut = false;
  // The Clock::ForegroundTime at which to say that there is no connection. Empty unless the player waits for a login.
  std::optional<double> silentFrom_;
};

}  // namespace game
