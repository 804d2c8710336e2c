// Tests the account section of the profile, with a server client that answers as the test wants, and popups that open
// at once.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/accounts/cloudsave/AccountSessionActions.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/linkanddelete/AccountDeleter.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupView.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/IAccountService.h"
#include "tests/base/support/FakeTime.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/TestClient.h"

namespace game {
namespace {
using server::DeleteAccountAndSignOutResult;
using server::LogoutResult;
using server::LogoutStatus;
using server::NakamaLoginType;

struct LinkedPlayer : TestPlayer {
  LinkedPlayer() : TestPlayer(nullptr) {}
  std::string id = "7";
  bool isLinked = true;
  std::optional<LogoutStatus> leaves;  // empty: the logout fails in an unexpected way
  bool isDeleted = false;              // false: the deletion fails in an unexpected way
  bool isRefusedAsGuest = false;       // true: after the logout, no guest can sign in
  bool isGone = false;
  bool isSlow = false;

  bool IsUserAuthenticated() const override { return !isGone; }
  base::SharedTask<> StartAuthentificationForDevice(base::CancellationToken) override {
    co_await base::Delay(12'000);
    throw base::RpcError(14, "no guests today");
  }
  std::string UserId() const override { return id; }
  bool IsLoginTypeSupported(NakamaLoginType type) const override { return type == NakamaLoginType::GoogleSignIn; }
  base::SharedTask<bool> IsLinkedAsync(NakamaLoginType, base::CancellationToken) override {
    // After a logout, the answer for the new guest takes a minute.
    if (isSlow || leaves == LogoutStatus::LoggedOut) co_await base::Delay(isSlow ? 4'000 : 60'000);
    co_return isLinked;
  }
  base::SharedTask<LogoutResult> TryLogoutAsync(server::LogoutOptions, base::CancellationToken) override {
    if (!leaves) throw base::Cancelled();
    isLinked = isLinked && leaves != LogoutStatus::RefusedGuestOnly;
    isGone = isRefusedAsGuest;
    co_return LogoutResult{.Status = *leaves};
  }
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken) override {
    if (!isDeleted || expectedUserId != id) throw base::Cancelled();
    co_return {server::DeleteAccountAndSignOutStatus::Deleted};
  }
};

struct LinkedPlayersAccount : server::IAccountService {
  explicit LinkedPlayersAccount(std::shared_ptr<LinkedPlayer> player) : player_(std::move(player)) {}
  bool IsReady() const override { return true; }
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken) override { co_return !player_->isLinked; }
  base::SharedTask<server::DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken) override {
    co_return {};
  }

 private:
  const std::shared_ptr<LinkedPlayer> player_;
};

struct AnsweringPopup : PopupView {
  inline static bool answer = true;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override {
    CompleteOpen(request);
    request->Close(answer);
  }
};

struct AccountSectionTest : testing::Test {
  AccountSectionTest() {
    Device::Pretend("en", true);
    Preferences::DeleteAll();
    sdk::MorvikTevlaServices::Add<server::IAccountService>(std::make_shared<LinkedPlayersAccount>(player));
    sdk::MorvikTevlaServices::Add<server::INakamaApiService>(player);
    Templates().Add("Answering", [](GameObject& object) { object.Add<AnsweringPopup>(); });
    Templates().Add("Waiting", [](GameObject& object) { object.Add<PopupView>(); });
    PopupManager& popups = Scenes::Active().AddObject("Popups").Add<PopupManager>();
    popups.Initialize({.popups = {{.id = "account-signout-confirm", .resourcesPath = "Answering"},
                                  {.id = "account-delete-confirm", .resourcesPath = "Answering"},
                                  {.id = "account-loading", .resourcesPath = "Waiting"},
                                  {.id = "player-profile", .resourcesPath = "Waiting"}}});
    GameObject& object = Scenes::Active().AddObject("Account");
    object.SetActive(false);
    section = object.Add<PlayerProfileAccountSection>();
    for (Ref<Button>* button :
         {&section->appleButton, &section->googleButton, &section->deleteButton, &section->userIdRow}) {
      *button = object.AddChild("Button").Add<Button>();
    }
    for (Ref<Label>* label : {&section->appleLabel, &section->googleLabel, &section->status, &section->userIdLabel}) {
      *label = object.AddChild("Label").Add<Label>();
    }
    for (Ref<GameObject>* thing : {&section->header, &section->statusRow, &section->savedMark}) {
      *thing = object.AddChild("Thing");
    }
    object.SetActive(true);
    Run();
  }
  ~AccountSectionTest() override {
    Loop::Quit();
    sdk::MorvikTevlaServices::Clear();
  }
  void Run() {
    for (int i = 0; i < 60; ++i) {
      time.Pass(0.1);
      Loop::RunFrame(0.1);
    }
  }
  void ExpectAWayOn(const std::string& status) const {
    EXPECT_EQ(section->status->Text(), status);
    EXPECT_TRUE(PopupManager::Instance()->ActivePopups().empty());
    EXPECT_TRUE(section->googleButton->IsInteractable() && section->deleteButton->IsInteractable());
  }

  FakeTime time;
  const std::shared_ptr<LinkedPlayer> player = std::make_shared<LinkedPlayer>();
  Ref<PlayerProfileAccountSection> section;
};

TEST_F(AccountSectionTest, AFailedSignOutShowsTheReasonAndKeepsTheButtonsEnabled) {
  ExpectAWayOn("PROGRESS SAVED WITH GOOGLE");
  EXPECT_EQ(section->googleLabel->Text(), "SIGN OUT");
  const std::pair<std::optional<LogoutStatus>, const char*> cases[] = {
      {{}, "COULD NOT SIGN OUT, TRY AGAIN LATER"},
      {LogoutStatus::RefusedCannotVerify, "COULD NOT SIGN OUT, TRY AGAIN LATER"},
      {LogoutStatus::RefusedGuestOnly, "Link an account first or your progress is lost."},
  };
  for (const auto& [leaves, status] : cases) {
    player->leaves = leaves;
    section->googleButton->Clicked.Raise();
    Run();
    ExpectAWayOn(status);
  }
}

TEST_F(AccountSectionTest, ClosingTheProfileWithATapResetsThePressedButton) {
  EXPECT_EQ(section->userIdLabel->Text(), "7");
  for (const Ref<Button>& button : {section->userIdRow, section->googleButton, section->deleteButton}) {
    section->Object().SetActive(true);
    button->Clicked.Raise();
    Loop::RunFrame(0.05);
    EXPECT_LT(button->Place().Scale().x, 1);
    section->Object().SetActive(false);
    EXPECT_EQ(button->Place().Scale().x, 1);
  }
}

TEST_F(AccountSectionTest, WorksWithOnlyTheButtonsAndTheStatus) {
  section->statusRow = section->savedMark = section->header = section->divider = nullptr;
  section->userIdRow = nullptr;
  section->userIdLabel = nullptr;
  player->isLinked = false;
  section->Refresh();
  Run();
  EXPECT_FALSE(section->status->Object().IsActive());
  player->isLinked = true;
  section->Refresh();
  Run();
  EXPECT_TRUE(section->status->Object().IsActive());
  ExpectAWayOn("PROGRESS SAVED WITH GOOGLE");
  EXPECT_EQ(section->googleLabel->Text(), "SIGN OUT");
}

TEST_F(AccountSectionTest, AReopenedProfileShowsTheLastKnownLoginUntilTheServerAnswers) {
  section->Object().SetActive(false);
  player->isSlow = true;
  player->isLinked = false;  // the player has signed out on another device
  section->Object().SetActive(true);
  ExpectAWayOn("PROGRESS SAVED WITH GOOGLE");
  EXPECT_TRUE(section->deleteButton->Object().IsActive());
  Run();
  EXPECT_FALSE(section->statusRow->IsActive());
  EXPECT_FALSE(section->deleteButton->Object().IsActive());
  EXPECT_NE(section->googleLabel->Text(), "SIGN OUT");
}

TEST_F(AccountSectionTest, ProgressCountsAsSavedOnlyWhenTheServerHasIt) {
  const ConfigOverride<VTL_CloudSaveConfig> cloudSave{{.enabled = true}};
  CloudSaveSync::AutoStart();
  CloudSaveSync::Start(player);
  CurrentPlayer::NoteSignIn();
  CurrentPlayer::Choose(ProgressPlan::Replace, player->id);
  Run();
  ExpectAWayOn("Loading your progress...");
  CurrentPlayer::ForgetChoice();
  Run();
  ExpectAWayOn("SAVING YOUR PROGRESS...");
  EXPECT_FALSE(section->savedMark->IsActive());
  Device::Pretend("en", false);
  Run();
  ExpectAWayOn("NO CONNECTION");
  Device::Pretend("en", true);
  for (int i = 0; i < 3; ++i) Run();
  ExpectAWayOn("COULD NOT SAVE YOUR PROGRESS, TRY AGAIN LATER");
  section->SetStatus("ACCOUNT_STILL_SIGNED_IN");
  Run();
  ExpectAWayOn("COULD NOT SIGN OUT, TRY AGAIN LATER");
  CurrentPlayer::NoteSaved(true);
  Run();
  ExpectAWayOn("PROGRESS SAVED WITH GOOGLE");
  EXPECT_TRUE(section->savedMark->IsActive());
}

// The player writes to the support when the chosen account's progress does not come, and needs the right id for that.
TEST_F(AccountSectionTest, TheShownUserIdFollowsAnAccountChange) {
  player->id = "8";
  Run();
  EXPECT_EQ(section->userIdLabel->Text(), "8");
}

TEST_F(AccountSectionTest, ASignOutIsConfirmedImmediately) {
  player->leaves = LogoutStatus::LoggedOut;
  section->googleButton->Clicked.Raise();
  Run();
  ExpectAWayOn("SIGNED OUT");
}

TEST_F(AccountSectionTest, ASignOutSucceedsWhenTheServerRefusesAGuestSession) {
  const base::LogCapture log;
  player->leaves = LogoutStatus::LoggedOut;
  player->isRefusedAsGuest = true;
  section->googleButton->Clicked.Raise();
  for (int i = 0; i < 3; ++i) Run();
  ExpectAWayOn("SIGNED OUT");
  EXPECT_TRUE(log.Has(
      "Accounts: the sign-in as a guest failed: no guests today"));  // logged although no code waits for it any more
}

TEST_F(AccountSectionTest, TheSignOutMessageStaysWhenTheGuestSessionComesLate) {
  player->leaves = LogoutStatus::LoggedOut;
  player->isRefusedAsGuest = true;
  section->googleButton->Clicked.Raise();
  for (int i = 0; i < 3; ++i) Run();
  player->isGone = false;
  Run();
  ExpectAWayOn("SIGNED OUT");
  section->Object().SetActive(false);
  section->Object().SetActive(true);
  EXPECT_FALSE(section->statusRow->IsActive());
}

TEST_F(AccountSectionTest, ASignOutTellsHowToLoadThePreviousPlayersProgress) {
  DevicePlayers::SetCurrent({.number = 2, .login = "hers"});
  Preferences::Set("player 1/VTL_Player", R"({"number":1,"login":"his"})");
  PopupManager::Instance()->Enqueue("player-profile");
  Run();
  player->leaves = LogoutStatus::LoggedOut;
  section->googleButton->Clicked.Raise();
  Run();
  EXPECT_EQ(section->status->Text(), "SIGNED OUT. CLOSE TO LOAD THE PREVIOUS PROGRESS");
}

// The question which progress stays came after the player had closed the profile.
TEST_F(AccountSectionTest, LeavingAnAccountWorksWhileTheLoginCheckIsStillRunning) {
  const ConfigOverride<VTL_CloudSaveConfig> cloudSave{{.enabled = true}};
  section->Object().SetActive(false);
  player->isSlow = true;
  player->isLinked = false;
  section->Object().SetActive(true);
  section->Object().SetActive(false);
  player->leaves = LogoutStatus::LoggedOut;
  player->isRefusedAsGuest = true;
  EXPECT_TRUE(time.Finish(AccountSessionActions::LeaveStrangersAccountAsync()));
  Run();
  EXPECT_FALSE(section->googleButton->Object().IsActive());
}

TEST_F(AccountSectionTest, AFailedDeletionErasesNothing) {
  section->deleteButton->Clicked.Raise();
  Run();
  ExpectAWayOn("COULD NOT DELETE, TRY AGAIN LATER");
  EXPECT_FALSE(PendingLocalReset::IsPending());
}

TEST_F(AccountSectionTest, TheDeleteButtonDoesNothingWhileItsSectionIsDisabled) {
  Scenes().Add("Preload", [](Scene&) -> Routine { co_return; });
  section->Object().KeepBetweenScenes();
  player->isDeleted = true;
  for (const bool isOn : {false, true}) {
    section->SetEnabled(isOn);
    section->deleteButton->Clicked.Raise();
    Run();
    EXPECT_EQ(PendingLocalReset::IsPending(), isOn);
  }
}

// The program ended during a deletion, or the server's answer got lost.
TEST_F(AccountSectionTest, AnUnfinishedDeletionIsConfirmedAgainAtTheNextStart) {
  Scenes().Add("Preload", [](Scene&) -> Routine { co_return; });
  section->Object().KeepBetweenScenes();
  const struct {
    const char* what;
    const char* user;  // the current user is "7"
    bool isLinked, answer, canDelete;
    bool isErased, isKept;  // isKept: the next start asks again
  } cases[] = {
      {"the account still exists", "7", true, true, true, true, false},
      {"the deletion fails again", "7", true, true, false, false, true},
      {"the player has changed the mind", "7", true, false, true, false, false},
      {"the account is gone, and the device has a new one", "6", false, true, true, true, false},
      {"the account was merged into another one", "6", true, true, true, false, true},
  };
  for (const auto& [what, user, isLinked, answer, canDelete, isErased, isKept] : cases) {
    SCOPED_TRACE(what);
    Preferences::DeleteAll();
    NakamaGate::SetLinked(true);
    Preferences::Set("VTL_AccountDeletion", user);
    player->isLinked = isLinked;
    player->isDeleted = canDelete;
    AnsweringPopup::answer = answer;
    const std::string analyticsId = sdk::AnalyticsUserIdHelper::GetUserId();
    sdk::AnalyticsSessionManager::Instance().Init(300);
    const std::string session = sdk::AnalyticsSessionManager::Instance().SessionInfo().id;
    sdk::Forget(PlayerProfileAccountSection::FinishDeletionAsync());
    Run();
    EXPECT_EQ(sdk::AnalyticsUserIdHelper::GetUserId() != analyticsId, isErased);
    EXPECT_EQ(sdk::AnalyticsSessionManager::Instance().SessionInfo().id != session, isErased);
    EXPECT_EQ(PendingLocalReset::IsPending(), isErased);
    EXPECT_EQ(Preferences::Has("VTL_AccountDeletion"), isKept);
  }
  AnsweringPopup::answer = true;
}

// The account has ended while the player was asked, for example because an earlier request has arrived late.
TEST_F(AccountSectionTest, ADeletionSucceedsIfTheDeviceHasANewAccountWithoutALogin) {
  player->isDeleted = true;
  EXPECT_FALSE(time.Finish(AccountDeleter::EraseAsync("6"))) << "the new account has a login, and must stay";
  player->isLinked = false;
  EXPECT_TRUE(time.Finish(AccountDeleter::EraseAsync("6")));
}

TEST_F(AccountSectionTest, LinkingOrSigningOutDropsAnUnfinishedDeletion) {
  for (const bool isLinked : {false, true}) {
    player->isLinked = isLinked;
    player->leaves = LogoutStatus::LoggedOut;
    section->Object().SetActive(false);
    section->Object().SetActive(true);
    Run();
    Preferences::Set("VTL_AccountDeletion", "7");
    section->googleButton->Clicked.Raise();
    Run();
    EXPECT_FALSE(Preferences::Has("VTL_AccountDeletion")) << isLinked;
  }
}

// The popups survive the restart of the game that follows a deletion.
TEST_F(AccountSectionTest, TheSignInButtonWorksAfterADeletion) {
  Scenes().Add("Preload", [](Scene&) -> Routine { co_return; });
  section->Object().KeepBetweenScenes();
  player->isDeleted = true;
  section->deleteButton->Clicked.Raise();
  Run();
  EXPECT_TRUE(PendingLocalReset::IsPending());
  ASSERT_TRUE(section);
  EXPECT_TRUE(section->googleButton->IsInteractable());
}

}  // namespace
}  // namespace game
