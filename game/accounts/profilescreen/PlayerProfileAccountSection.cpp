#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"

#include <limits>
#include <utility>

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/accounts/NakamaInitializer.h"
#include "game/accounts/cloudsave/AccountLoadingPopupData.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/accounts/cloudsave/AccountSessionActions.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"
#include "game/accounts/linkanddelete/AccountDeleter.h"
#include "game/accounts/linkanddelete/AccountLinker.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/linkanddelete/AccountSignOut.h"
#include "game/accounts/linkanddelete/GameAccountConflictResolver.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/GoogleSignInUserAuthProvider.h"

namespace game {
using Outcome = AccountLinkOutcome;
using server::INakamaApiService;
using server::NakamaLoginType;

constexpr std::int64_t PatienceMs = 5000;    // how long to wait for the server
constexpr double LoginPatienceSeconds = 10;  // longer, since a login takes several calls

// ---- what the player sees ----

void PlayerProfileAccountSection::OnCreated() {
  appleLabelText_ = appleLabel->Text();
  googleLabelText_ = googleLabel->Text();
  if (userIdLabel) userIdLabelText_ = userIdLabel->Text();
  const auto whenPressed = [this](const Ref<Button>& button, auto act) {
    button->Clicked.Add(this, [this, act] {
      if (IsAwake()) act();  // the button may be shown while the section is off
    });
  };
  whenPressed(appleButton, [this] { Press(NakamaLoginType::Apple); });
  whenPressed(googleButton, [this] { Press(NakamaLoginType::GoogleSignIn); });
  whenPressed(deleteButton, [this] {
    PlayPress(deleteButton);
    sdk::Forget(DeleteAsync(*this));
  });
  if (userIdRow) whenPressed(userIdRow, [this] { CopyUserId(); });
}

void PlayerProfileAccountSection::OnEnabled() {
  hasSignedOut_ = false;
  Refresh();
}

// Pressed buttons have their normal size the next time.
void PlayerProfileAccountSection::OnDisabled() { FinishTweens(this); }

void PlayerProfileAccountSection::SetStatus(const std::string& key, bool isSaved) {
  (statusRow ? *statusRow : status->Object()).SetActive(!key.empty());
  if (savedMark) savedMark->SetActive(isSaved);
  if (!key.empty()) status->SetText(LocalizationManager::GetString(key));
}

void PlayerProfileAccountSection::SetButtons(bool apple, bool google) {
  appleButton->Object().SetActive(apple);
  googleButton->Object().SetActive(google);
  for (const Ref<GameObject>& part : {header, divider}) {
    if (part) part->SetActive(apple || google);
  }
}

void PlayerProfileAccountSection::SetInteractable(bool interactable) {
  for (const Ref<Button>& button : {deleteButton, googleButton, appleButton}) button->SetInteractable(interactable);
}

void PlayerProfileAccountSection::SetLinking(std::optional<Type> type) {
  linking_ = type;
  appleButton->SetInteractable(!type);
  googleButton->SetInteractable(!type);
  if (linkedType_) return;  // the button of the linked login signs out instead
  const std::string wait = LocalizationManager::GetString("LOADING");
  appleLabel->SetText(type == NakamaLoginType::Apple ? wait : appleLabelText_);
  googleLabel->SetText(type == NakamaLoginType::GoogleSignIn ? wait : googleLabelText_);
}

void PlayerProfileAccountSection::Refresh() { sdk::Forget(RefreshAsync(*this)); }

void PlayerProfileAccountSection::Reset() {
  ++refreshes_;
  silentFrom_.reset();
  hasSignedOut_ ? ShowSignedOut() : SetStatus("");
  api_ = INakamaApiService::OfSignedInPlayer();
  linker_ = nullptr;
  linkedType_.reset();
  SetLinking(linking_);  // linking goes on while the profile is closed
  deleteButton->Object().SetActive(false);
  SetButtons(false, false);
  ShowUserId();
  if (!api_) return;
  linker_ = std::make_shared<AccountLinker>(std::make_shared<NakamaAccountLinkApi>(api_),
                                            std::make_shared<GameAccountConflictResolver>());
}

// Asks the player to close the profile if the previous player gets the device back, which happens when no popup is
// open.
void PlayerProfileAccountSection::ShowSignedOut() {
  hasSignedOut_ = true;
  SetStatus(DevicePlayers::IsChangeRequested() ? "ACCOUNT_SIGNED_OUT_CLOSE" : "ACCOUNT_SIGNED_OUT");
}

void PlayerProfileAccountSection::ShowUserId() {
  const std::string userId = api_ ? api_->UserId() : "";
  if (userIdRow) userIdRow->Object().SetActive(!userId.empty());
  if (userIdLabel) userIdLabel->SetText(userIdLabelText_ + userId);
}

std::shared_ptr<PopupHandle> PlayerProfileAccountSection::TellOfSignOut() {
  mustTellOfSignOut = true;
  return GamePopupRequests::Show(GamePopupRequests::PlayerProfile);
}

// The sign-in may end while the profile is open. The player may also leave the account when asked which progress stays.
void PlayerProfileAccountSection::OnFrame() {
  const bool hasLeft = linkedType_ && !NakamaGate::HasLinkedAccount();
  hasSignedOut_ |= mustTellOfSignOut;
  if (std::exchange(mustTellOfSignOut, false) || hasLeft || (!api_ && INakamaApiService::OfSignedInPlayer())) Refresh();
  ShowUserId();  // a login may have led to another account
  if (linkedType_) ShowIfSaved();
  TellOfSilence();
}

// Tells the player early that there is no connection: a call whose answer gets lost ends only after a minute and a
// half. Does nothing while another popup or the phone asks the player, since the game waits for the answer.
void PlayerProfileAccountSection::TellOfSilence() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  const bool isAskedHere = popups && popups->Top() && popups->Top()->Id != GamePopupRequests::PlayerProfile;
  const bool isAsked = isAskedHere || sdk::GoogleSignInUserAuthProvider::IsPlayerAsked();
  if (!linking_ || linkedType_ || isAsked) return silentFrom_.reset();
  if (!silentFrom_) silentFrom_ = Clock::ForegroundTime() + LoginPatienceSeconds;
  if (Clock::ForegroundTime() < *silentFrom_) return;
  silentFrom_ = std::numeric_limits<double>::infinity();  // tells the player only once
  SetStatus("ACCOUNT_NO_CONNECTION");
}

namespace {
struct Login {
  std::optional<NakamaLoginType> linked = {};
  bool isSure = true;
};

SharedTask<Login> FindLogin(std::shared_ptr<INakamaApiService> api) {
  for (const NakamaLoginType type : {NakamaLoginType::Apple, NakamaLoginType::GoogleSignIn}) {
    if (api->IsLoginTypeSupported(type) && co_await api->IsLinkedAsync(type)) co_return Login{type};
  }
  co_return Login{.isSure = co_await NakamaGate::IsSurelyUnlinkedAsync()};
}
}  // namespace

SharedTask<> PlayerProfileAccountSection::RefreshAsync(Self self) {
  self->Reset();
  const auto api = self->api_;
  if (!api) co_return;
  // A player with a linked account must not think, not even for a moment, that the progress is not safe.
  const bool hasLinked = NakamaGate::HasLinkedAccount();
  if (hasLinked) {
    self->ShowLikelyLogin();
  } else {
    self->ShowLogins();
  }
  const int refresh = self->refreshes_;
  const auto isLatest = [&] { return self && self->refreshes_ == refresh; };
  while (isLatest()) {
    const SharedTask<Login> finding = FindLogin(api);
    const bool isSlow = !co_await EndsWithin(finding, PatienceMs);
    if (isSlow && hasLinked && isLatest()) self->SetStatus("ACCOUNT_NO_CONNECTION");
    const Login login = co_await finding;
    if (!isLatest()) co_return;
    if (login.linked) co_return self->ShowLinked(*login.linked);
    if (!hasLinked) co_return;
    if (login.isSure) {
      self->Reset();
      co_return self->ShowLogins();
    }
    self->SetStatus("ACCOUNT_NO_CONNECTION");
    co_await Delay(PatienceMs);
    if (self && !self->IsAwake()) co_return;
  }
}

void PlayerProfileAccountSection::ShowLogins() {
  if (!api_ || !Config<VTL_CloudSaveConfig>().enabled) return;
  SetButtons(api_->IsLoginTypeSupported(Type::Apple), api_->IsLoginTypeSupported(Type::GoogleSignIn));
}

// Shows the linked login before the server has said which one it is, if only one is possible. Otherwise the profile
// would grow under the player's finger when the answer comes.
void PlayerProfileAccountSection::ShowLikelyLogin() {
  const bool apple = api_->IsLoginTypeSupported(Type::Apple), google = api_->IsLoginTypeSupported(Type::GoogleSignIn);
  if (apple != google) ShowLinked(apple ? Type::Apple : Type::GoogleSignIn);
}

void PlayerProfileAccountSection::ShowLinked(Type type) {
  const bool apple = type == NakamaLoginType::Apple;
  linkedType_ = type;
  SetLinking(std::nullopt);
  NakamaGate::SetLinked(true);
  SetButtons(apple, !apple);
  if (header) header->SetActive(false);
  (apple ? appleLabel : googleLabel)->SetText(LocalizationManager::GetString(SignOutLabel));
  savedStatus_.clear();
  ShowIfSaved();
  deleteButton->Object().SetActive(true);
}

// If the player has chosen the account's progress, that must come before anything is uploaded.
void PlayerProfileAccountSection::ShowIfSaved() {
  using enum CloudSaveSync::Upload;
  const CloudSaveSync::Upload upload = CloudSaveSync::FirstUpload();
  std::string key;
  if (upload == Arrived) {
    key = linkedType_ == Type::Apple ? "ACCOUNT_SAVED_APPLE" : "ACCOUNT_SAVED_GOOGLE";
  } else if (!Device::IsOnline()) {
    key = "ACCOUNT_NO_CONNECTION";
  } else if (CurrentPlayer::Chosen(api_->UserId(), "") == ProgressPlan::Replace) {
    key = upload == Late ? "ACCOUNT_NO_PROGRESS" : "ACCOUNT_LOADING";
  } else {
    key = upload == Late ? "ACCOUNT_NOT_SAVED" : "ACCOUNT_SAVING";
  }
  // Another message may have followed, such as that of a failed sign-out.
  if (std::exchange(savedStatus_, key) != key) SetStatus(key, upload == Arrived);
}

std::string PlayerProfileAccountSection::Message(AccountLinkOutcome outcome) {
  switch (outcome) {
    case Outcome::Linked:
    case Outcome::Merged:
    case Outcome::SwitchedAccount:
    case Outcome::AlreadyLinked:
      return "ACCOUNT_SAVED";
    case Outcome::NotAuthenticated:
    case Outcome::Retry:
    case Outcome::TimedOut:
      return "ACCOUNT_RETRY";
    case Outcome::NotSupported:
      return "ACCOUNT_NOT_SUPPORTED";
    case Outcome::MergedWithError:
      return "ACCOUNT_RESTART";
    case Outcome::Aborted:
    case Outcome::InProgress:
    case Outcome::Cancelled:
      return "";
    default:
      return "ACCOUNT_FAILED";
  }
}

void PlayerProfileAccountSection::PlayPress(const Ref<Button>& button) {
  StopTweens(button->Place());
  button->Place().SetScale(1);
  Sequence press;
  press.Then(button->Place().ScaleTo(PressScale, PressSeconds));
  press.Then(button->Place().ScaleTo(1, PressSeconds).Ease(Ease::OutBack));
  press.InRealTime().Play(this);
}

void PlayerProfileAccountSection::CopyUserId() {
  PlayPress(userIdRow);
  if (api_ && !api_->UserId().empty()) Device::Copy(api_->UserId());
}

// ---- popups above the profile ----

// Returns null if no popup can open now.
static std::shared_ptr<PopupHandle> Open(const char* id, std::any data = {}) {
  const std::shared_ptr<PopupHandle> popup = GamePopupRequests::Push(id, std::move(data));
  return popup && !popup->IsCompleted() ? popup : nullptr;
}

static SharedTask<bool> SaysYes(std::shared_ptr<PopupHandle> popup) {
  if (!popup) co_return false;
  const SharedCompletion<bool> answer;
  popup->Completed.Add([answer](PopupHandle& closed) {
    const bool* yes = std::any_cast<bool>(&closed.Result);
    answer.TrySucceed(yes && *yes);
  });
  co_return co_await answer.Task();
}

static std::shared_ptr<PopupHandle> OpenLoading(const char* message) {
  return Open(AccountLoadingPopupView::PopupId,
              AccountLoadingPopupData{.Message = LocalizationManager::GetString(message)});
}

// ---- what the player does ----

void PlayerProfileAccountSection::Press(Type type) {
  PlayPress(type == Type::Apple ? appleButton : googleButton);
  if (!linkedType_) return sdk::Forget(LinkAsync(*this, type));
  if (linkedType_ == type) sdk::Forget(SignOutAsync(*this));
}

// Call before linking a login. The phone would otherwise reuse its last login, which may be another person's. Works
// once in each run of the game.
static void ForgetLastLogin() {
  static bool isForgotten = false;
  if (!std::exchange(isForgotten, true)) NakamaInitializer::ForgetLogins();
}

SharedTask<> PlayerProfileAccountSection::LinkAsync(Self self, Type type) {
  const std::shared_ptr<AccountLinker> linker = self->linker_;
  if (!linker) co_return self->SetStatus("ACCOUNT_NOT_NOW");
  AccountDeleter::ForgetRequest();
  self->hasSignedOut_ = false;
  self->SetLinking(type);
  const std::string account = self->api_->UserId();
  const bool wasChosen = CurrentPlayer::Chosen(account, "") == ProgressPlan::Replace;
  ForgetLastLogin();
  CurrentPlayer::NoteSignIn();
  const Outcome outcome = co_await linker->LinkAsync(type);
  const bool isSwitched = outcome == Outcome::SwitchedAccount || outcome == Outcome::MergedWithError;
  const bool isLinked = outcome == Outcome::Linked || outcome == Outcome::Merged;
  // The player has chosen this account's progress before, but it has not come yet. The player tries again, and gets no
  // second question.
  const DevicePlayer here = CurrentPlayer::Get();
  const bool isAwaited = wasChosen && !isSwitched && here.account != account;
  // Keeps the answer "this device" even after a failure: the server may have done the merge.
  const bool keepsDevice = here.choice.account == account && here.choice.plan != ProgressPlan::Replace;
  if (!isAwaited && !isSwitched && !keepsDevice) CurrentPlayer::ForgetChoice();
  const bool isDone = isLinked || isSwitched || outcome == Outcome::AlreadyLinked;
  if (!isDone) NakamaInitializer::ForgetLogins();  // the player may have picked the wrong one
  if (isLinked || isSwitched) CloudSaveSync::OnAccountLinked(isSwitched || isAwaited);
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  // If the player has closed the profile and begun a level, the progress comes after the level.
  const bool isAway = flow && flow->IsAway() && !GamePopupRequests::IsOpen(GamePopupRequests::PlayerProfile);
  if (isSwitched && CloudSaveSync::IsActive() && !isAway) {
    if (const Popup loading = Open(AccountLoadingPopupView::PopupId))
      co_return co_await AwaitProgressAsync(self, loading);
  }
  if (!self) co_return;
  self->SetLinking(std::nullopt);
  if (isLinked || outcome == Outcome::AlreadyLinked || self->linkedType_) co_return self->Refresh();
  // InProgress also means a merge that has failed here, but may be done on the server.
  if (outcome == Outcome::InProgress) co_return self->SetStatus("ACCOUNT_RETRY");
  self->SetStatus(Message(outcome), outcome == Outcome::SwitchedAccount);
}

// Closes the loading popup if the network stays away. The progress comes by itself later, and the player can play until
// then. Also closes it if the progress came before the popup opened, as while the game was in the background.
static SharedTask<> CloseIfNothingComes(std::shared_ptr<PopupHandle> loading) {
  for (bool wasOnline = true; !loading->IsCompleted();) {
    if (loading->WasShown && CloudSaveSync::IsRestored()) co_return loading->Close(true);
    const bool isOnline = Device::IsOnline();
    if (!wasOnline && !isOnline) co_return loading->Close(false);
    wasOnline = isOnline;
    co_await Delay(PatienceMs);
  }
}

SharedTask<> PlayerProfileAccountSection::AwaitProgressAsync(Self self, Popup loading) {
  sdk::Forget(CloseIfNothingComes(loading));
  const bool isThere = co_await SaysYes(loading);
  if (!isThere) CloudSaveSync::BeginWithoutProgress();
  if (!self) co_return;
  self->SetLinking(std::nullopt);
  if (isThere) co_return self->Refresh();
  self->SetStatus("ACCOUNT_NO_PROGRESS");
}

SharedTask<> PlayerProfileAccountSection::SignOutAsync(Self self) {
  if (!co_await SaysYes(Open(AccountDeleteConfirmPopupView::SignOutPopupId))) co_return;
  if (!Device::IsOnline()) {
    if (self) self->SetStatus("ACCOUNT_NO_CONNECTION");
    co_return;
  }
  if (self) self->SetInteractable(false);
  const Popup loading = OpenLoading("ACCOUNT_SIGNING_OUT");
  const auto leaving = co_await Settled(AccountSessionActions::SignOutAsync());
  if (leaving.Failure()) LogError("Accounts: sign-out failed: {}", Describe(leaving.Failure()));
  const SignOutOutcome outcome = leaving.HasSucceeded() ? leaving.Result() : SignOutOutcome::SignOutFailed;
  if (outcome == SignOutOutcome::SignedOut) co_await AccountSessionActions::StartGuestSession();
  if (loading) loading->Close();
  if (!self) co_return;
  self->SetInteractable(true);
  if (outcome == SignOutOutcome::PushFailed) co_return self->SetStatus("ACCOUNT_NOT_SAVED");
  // The account may have lost its login on another device. Then the player needs a login first, and sees the buttons
  // for it.
  const bool isGuest = outcome == SignOutOutcome::SignOutFailed && AccountSignOut::WasRefusedToGuest();
  if (outcome != SignOutOutcome::SignedOut && !isGuest) co_return self->SetStatus("ACCOUNT_STILL_SIGNED_IN");
  const SharedTask<> refreshing = RefreshAsync(self);
  sdk::Forget(refreshing);
  if (!isGuest) co_return self->ShowSignedOut();  // at once, without waiting for the server
  co_await Settled(refreshing);
  if (self) self->SetStatus("ACCOUNT_GUEST");
}

// Returns the account that the player has confirmed to delete. Empty if the player has not.
static SharedTask<std::string> AskForDeletion() {
  const std::string userId = AccountDeleter::RequestedUserId();
  const std::shared_ptr<PopupHandle> question = Open(AccountDeleteConfirmPopupView::PopupId);
  if (!question) co_return "";
  if (co_await SaysYes(question)) co_return userId;
  AccountDeleter::ForgetRequest();
  co_return "";
}

SharedTask<> PlayerProfileAccountSection::DeleteAsync(Self self) {
  const std::string userId = co_await AskForDeletion();
  if (!userId.empty()) co_await EraseAsync(self, userId);
}

SharedTask<> PlayerProfileAccountSection::FinishDeletionAsync() {
  if (!co_await AccountDeleter::IsUnfinishedAsync()) co_return;
  co_await AccountMergePrompt::AwaitHome();
  if (!AccountDeleter::IsRequested()) co_return;  // the player has deleted or left the account meanwhile
  const std::string userId = co_await AskForDeletion();
  const Popup profile = userId.empty() ? nullptr : GamePopupRequests::Show(GamePopupRequests::PlayerProfile);
  if (!profile) co_return;
  const auto erase = [userId](PopupHandle&) { sdk::Forget(EraseAsync(First<PlayerProfileAccountSection>(), userId)); };
  if (profile->State == PopupState::Open) co_return erase(*profile);
  profile->Opened.Add(erase);
}

SharedTask<> PlayerProfileAccountSection::EraseAsync(Self self, std::string userId) {
  if (!Device::IsOnline()) {
    if (self) self->SetStatus("ACCOUNT_NO_CONNECTION");
    co_return;
  }
  if (self) self->SetInteractable(false);
  const Popup loading = OpenLoading("ACCOUNT_DELETING");
  const bool isGone = co_await AccountDeleter::EraseAsync(userId);
  if (loading) loading->Close();
  if (self) self->SetInteractable(true);  // the next player uses the same popup
  if (isGone) {
    GameReboot::Run(RestartReason::AccountDeleted);
    if (NakamaGate::ShouldRun()) sdk::Forget(AccountSessionActions::StartGuestSession());
  } else if (self) {
    self->SetStatus("ACCOUNT_NOT_DELETED");
  }
}

}  // namespace game
