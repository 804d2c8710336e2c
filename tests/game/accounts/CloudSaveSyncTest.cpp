// Tests one device with the real storage, and a cloud into which another device of the same player writes.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <random>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/accounts/CloudObjects.h"
#include "game/accounts/cloudsave/AccountSessionActions.h"
#include "game/accounts/cloudsave/CloudSaveCluster.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupView.h"
#include "game/run/flow/FSMManager.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/WalletData.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/identity/IdentityPackage.h"
#include "server/accounts/IAccountService.h"
#include "server/storage/StorageSignals.h"
#include "tests/base/support/FakeTime.h"
#include "tests/game/accounts/StoredSections.h"
#include "tests/game/run/adverts/AdNetwork.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

namespace game {
namespace {
using Services = sdk::MorvikTevlaServices;
using testing::HasSubstr;
using testing::Not;

// Answers the question "which progress?" at once.
struct WhichProgress : PopupView {
  inline static int asked = 0;
  inline static server::AccountConflictChoice answer = {};
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override {
    ++asked;
    CompleteOpen(request);
    request->Close(answer);
  }
};

class CloudSaveSyncTest : public testing::Test {
 protected:
  CloudSaveSyncTest() {
    Templates().Add("Which progress", [](GameObject& object) { object.Add<WhichProgress>(); });
    WhichProgress::asked = 0;
    WhichProgress::answer = server::AccountConflictChoice::SwitchToIncomingAccount;
    Scenes().Add("Preload", [this](Scene&) -> Routine {
      ++restarts_;
      co_return;
    });
    Preferences::DeleteAll();
    device_.player->isLinked = true;
    SignIn("7");
    Launch();
  }
  ~CloudSaveSyncTest() override {
    Loop::Quit();
    Services::Clear();
    Preferences::DeleteAll();
    SaveData::ResetStatics();
  }

  // Signs in like the storage module.
  void SignIn(const std::string& user) {
    time_.Finish(device_.player->SignIn(user));
    time_.Finish(device_->InvalidatePreviousUserDataAsync({}));
    sdk::Forget(device_->EnsureSyncedAsync({}));
  }
  // Restarts the program.
  void Launch() {
    Services::Clear();
    Services::Add<server::INakamaApiService>(device_.player);
    Services::Add<server::IStorageService>(device_.storage);
    SaveData::ResetStatics();
    SaveData::Load();
    CloudSaveSync::AutoStart();
    CloudSaveSync::Start(device_.player);
    if (PopupManager::Instance()) return;
    PopupManager& popups = Scenes::Active().AddObject("Popups").Add<PopupManager>();
    popups.Initialize({.popups = {{.id = AccountMergePrompt::PopupId, .resourcesPath = "Which progress"}}});
  }
  // Does what the start screen does.
  void BeginAnew() {
    PendingLocalReset::ApplyIfPending();
    SaveData::EnsureLoaded();
  }
  void Run(double seconds) {
    for (double end = seconds; end > 0; end -= 0.1) {
      time_.Pass(0.1);
      Loop::RunFrame(0.1);
      if (PendingLocalReset::IsPending() && restarts_ > applied_) {
        applied_ = restarts_;
        BeginAnew();
      }
    }
  }

  // Stores a section in the cloud, as if another device of the player had uploaded it.
  template <class Section>
  void PutIntoCloud(const Section& section, const std::string& user = "7", std::int64_t sequence = 1) {
    const std::string payload = ToJson(Payload{1, 1000, section.Json()});
    cloud_.Put(user, "vtlsave" + section.Name(), {.sequence = sequence, .data = payload});
  }
  template <class Section>
  Section InCloud(const std::string& user = "7") {
    Section section;
    const auto row = cloud_.Find(user, "vtlsave" + section.Name());
    Payload payload;
    if (row) FromJson(row->data, payload);
    section.ReadJson(payload.Json);
    return section;
  }
  static ProgressData AtLevel(int level) {
    ProgressData progress;
    progress.MaxLevel = progress.CurrentLevel = level;
    return progress;
  }
  static void WinUpTo(int level) {
    Preferences::Set("currentMaxLevel", level);
    Preferences::Set("currentLevel", level);
  }
  static int Level() { return Preferences::GetInt("currentMaxLevel"); }
  static void SetLogin(const std::string& login) {
    DevicePlayer player = DevicePlayers::Current();
    player.login = login;
    DevicePlayers::SetCurrent(player);
  }

  struct Payload {
    int SchemaVersion = 0;
    std::int64_t UpdatedAt = 0;
    std::string Json;
    static const base::Record& Fields();
  };

  FakeTime time_;
  const base::LogCapture log_;
  const ConfigOverride<VTL_CloudSaveConfig> enabled_{{.enabled = true}};
  const std::shared_ptr<StandInServer> server_ = std::make_shared<StandInServer>();
  StandInStorage cloud_{server_};
  StorageDevice device_{server_, "phone", nullptr, StoredSections()};
  int restarts_ = 0, applied_ = 0;
};
}  // namespace
RECORD_FIELDS(CloudSaveSyncTest::Payload, SchemaVersion, UpdatedAt, Json)
namespace {

TEST(CloudSaveClusters, EachSaveSectionHasACluster) {
  std::vector<std::string> names;
  for (const CloudSaveCluster& cluster : CloudSaveCluster::All()) names.push_back(cluster.Name);
  EXPECT_EQ(names, SaveData::Names());
}

TEST(CloudSaveClusters, AnExcessiveLevelOfAnEarlierReleaseIsClamped) {
  VortelCloudProgress legacy;
  legacy.MaxLevel = std::numeric_limits<int>::max();
  const ClusterRead read = CloudSaveCluster::All().front().FromLegacy(legacy);
  EXPECT_EQ(dynamic_cast<const ProgressData&>(*read.Data).MaxLevel, ProgressData::LastLevel);
}

TEST_F(CloudSaveSyncTest, ProgressOfAnotherDeviceIsLoadedWithASingleRestart) {
  PutIntoCloud(AtLevel(30));
  PutIntoCloud(WalletData::FromBalances(4000, 3));
  Run(12);
  EXPECT_EQ(restarts_, 1);
  EXPECT_EQ(Level(), 30);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 4000);
  EXPECT_TRUE(NakamaGate::HasLinkedAccount());

  // From now on, all new progress is uploaded together.
  CurrencyManager::AddCurrency(50);
  WinUpTo(31);
  Run(25);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 31);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 4050);
  EXPECT_EQ(restarts_, 1);
}

TEST_F(CloudSaveSyncTest, ProgressIsUploadedWhenTheObjectCacheIsDisabled) {
  device_.settings.enableObjectCache = false;
  device_.Restart();
  device_.player->isLinked = true;
  SignIn("7");
  Launch();
  WinUpTo(12);
  Run(12);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 12);
  WinUpTo(13);
  Run(25);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 13);
}

TEST_F(CloudSaveSyncTest, TheRestartWaitsUntilTheVideoHasEnded) {
  auto provider = std::make_unique<AdNetwork>();
  const AdNetwork& network = *provider;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  PutIntoCloud(AtLevel(31));
  int restartsBefore = -1;
  sdk::MorvikAds::RewardedVideo::Show([&](bool) { restartsBefore = restarts_; }, "Coins");
  Run(20);
  network.shown.front()(true);
  Run(20);
  sdk::MorvikAds::Close();
  EXPECT_EQ(restartsBefore, 0);
  EXPECT_EQ(restarts_, 1);
}

TEST_F(CloudSaveSyncTest, HigherLocalProgressIsKeptAndUploadedAtTheFirstSync) {
  PutIntoCloud(AtLevel(5));
  WinUpTo(12);
  CurrencyManager::SetCurrency(900);
  Run(12);
  EXPECT_EQ(restarts_, 0);
  EXPECT_EQ(Level(), 12);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 12);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 900);
}

// On a slow connection, the player can win a level before the save and the cloud's copy are brought together.
TEST_F(CloudSaveSyncTest, ALevelWonDuringTheFirstSyncIsKept) {
  ProgressData there = AtLevel(5);
  there.BestScore = 9000;
  PutIntoCloud(there);
  WinUpTo(12);
  server_->Next(StandInStorage::complete, Fault::Slow(3));
  Run(1);
  WinUpTo(13);
  Run(12);
  EXPECT_EQ(PlayerPrefsLong::Get("bestScore"), 9000);
  EXPECT_EQ(Level(), 13);
}

// Coins that are earned during an upload do not count as uploaded.
TEST_F(CloudSaveSyncTest, CoinsEarnedDuringAnUploadSurviveARestart) {
  CurrencyManager::SetCurrency(900);
  server_->Next(StandInStorage::put, Fault::Slow(2));
  Run(1);
  CurrencyManager::AddCurrency(70);
  Run(3);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 900);
  device_.Restart();
  device_.player->isLinked = true;
  SignIn("7");
  Launch();
  Run(12);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 970);
  Run(20);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 970);
}

// The first upload arrives, but its answer does not, and the player plays on without a connection.
TEST_F(CloudSaveSyncTest, CoinsEarnedAfterALostUploadAnswerSurviveARestart) {
  CurrencyManager::SetCurrency(900);
  server_->Next(StandInStorage::put, Fault::Cut());
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  Run(12);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 900);
  CurrencyManager::AddCurrency(70);
  Run(1);
  device_.Restart();
  device_.player->isLinked = true;
  server_->CalmDown();
  SignIn("7");
  Launch();
  Run(20);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 970);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 970);
}

// While nothing moves on the home screen, the clock of the frames stands still.
TEST_F(CloudSaveSyncTest, ProgressIsUploadedWhileTheScreenRests) {
  Run(12);
  WinUpTo(3);
  for (int frame = 0; frame < 15; ++frame) {
    time_.Pass(2);
    Loop::RunFrame(0.001);
  }
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 3);
}

TEST_F(CloudSaveSyncTest, UploadsWaitWithoutErrorsWhileThereIsNoNetwork) {
  Run(12);
  engine::Device::Pretend("en", false);
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  WinUpTo(12);
  Run(60);
  engine::Device::Pretend("en", true);
  server_->CalmDown();
  EXPECT_THAT(log_.text, Not(HasSubstr("failed")));
  Run(30);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 12);
}

// A player who believes that the progress is safe may reset the phone.
TEST_F(CloudSaveSyncTest, TheFirstUploadAfterASignInHasArrivedOnlyWhenTheServerHasAllSections) {
  using enum CloudSaveSync::Upload;
  const std::string progressFile = std::filesystem::path(device_.FileOf("vtlsaveprogress")).filename();
  const struct {
    const char* what;
    std::function<void()> disturb;
  } cases[] = {
      {"the server refuses",
       [&] { server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Internal), 99); }},
      {"the server does not answer", [&] { server_->Next(StandInStorage::put, Fault::Slow(1000), 99); }},
      {"the disk is full", [&] { device_.RefuseWrites({progressFile}); }},
      {"there is no network", [] { engine::Device::Pretend("en", false); }},
  };
  int level = 12;
  Run(12);
  for (const auto& [what, disturb] : cases) {
    SCOPED_TRACE(what);
    EXPECT_EQ(CloudSaveSync::FirstUpload(), Arrived);
    disturb();
    WinUpTo(++level);
    CloudSaveSync::OnAccountLinked(false);
    EXPECT_EQ(CloudSaveSync::FirstUpload(), Awaited);
    Run(30);
    EXPECT_EQ(CloudSaveSync::FirstUpload(), Late);
    Launch();  // the player ends the game and starts it again
    EXPECT_EQ(CloudSaveSync::FirstUpload(), Awaited);
    server_->CalmDown();
    device_.RepairDisk();
    engine::Device::Pretend("en", true);
    for (int i = 0; i < 1000 && CloudSaveSync::FirstUpload() != Arrived; ++i) Run(0.1);
    EXPECT_EQ(InCloud<ProgressData>().MaxLevel, level);
  }
}

TEST_F(CloudSaveSyncTest, AFailedDiskWriteOfOneSectionDoesNotBlockOtherUploads) {
  Run(12);
  device_.RefuseWrites({std::filesystem::path(device_.FileOf("vtlsaveprogress")).filename()});
  WinUpTo(12);
  CurrencyManager::SetCurrency(900);
  Run(60);
  device_.RepairDisk();
  EXPECT_EQ(InCloud<WalletData>().Coins(), 900);
  EXPECT_THAT(log_.text, HasSubstr("Push of progress failed: Failed to save to local storage for vtlsaveprogress"));
  EXPECT_THAT(log_.text, Not(HasSubstr("Push of wallet failed")));
  const std::string failure = "Error: CloudStorageLogger.Service: Failed to save to local storage for vtlsaveprogress";
  EXPECT_EQ(log_.text.find(failure), log_.text.rfind(failure))
      << "a repeated failure must be logged once: " << log_.text;
  Run(30);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 12);
}

// The sign-in synchronizes the storage once. If that has failed before any code waited for it, nothing else tries
// again.
TEST_F(CloudSaveSyncTest, AFailedStorageSyncIsRetried) {
  WinUpTo(12);
  server_->Next(StandInStorage::complete, Fault::Refuse(server::StatusCode::Unavailable));
  SignIn("8");
  time_.Pass(1);
  Run(60);
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 12);
}

TEST_F(CloudSaveSyncTest, AfterAFailedFirstUploadTheOtherSectionsWaitForTheRetry) {
  WinUpTo(12);
  CurrencyManager::SetCurrency(900);
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  Run(4);
  const std::string failure = "Upload after restore failed, will retry: ";
  const std::size_t first = log_.text.find(failure);
  ASSERT_NE(first, std::string::npos) << log_.text;
  EXPECT_EQ(log_.text.find(failure, first + 1), std::string::npos) << log_.text;
  server_->CalmDown();
  Run(30);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 12);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 900);
}

TEST_F(CloudSaveSyncTest, ASyncThatDoesNotEndIsLogged) {
  server_->Next(StandInStorage::complete, Fault::Slow(100));
  SignIn("8");
  Run(38);
  EXPECT_FALSE(log_.Has("[CloudSave] Sync still failing")) << "the sync may only be slow, so nothing is logged yet";
  Run(10);
  EXPECT_TRUE(log_.Has("[CloudSave] Sync still failing, will retry: not complete after 20 seconds"));
}

TEST_F(CloudSaveSyncTest, SyncStartsByItselfWhenSyncOnSignInIsDisabled) {
  PutIntoCloud(AtLevel(9));
  const server::CloudStorageSettingsAsset usual;
  server::CloudStorageSettingsAsset onDemand;
  onDemand.autoSyncOnAuth = false;
  sdk::SettingsAsset::Preload(onDemand);
  device_.Restart();
  device_.player->isLinked = true;
  Launch();
  Run(12);
  EXPECT_EQ(Level(), 9);
  sdk::SettingsAsset::Preload(usual);
}

// Another account's progress replaces the local one only once, even if the uploads fail.
TEST_F(CloudSaveSyncTest, AnAccountSwitchReplacesTheLocalProgressOnlyOnce) {
  WinUpTo(50);
  Run(8);
  PutIntoCloud(AtLevel(3), "8");
  SignIn("8");
  CloudSaveSync::OnAccountLinked(true);
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  Run(12);
  EXPECT_EQ(restarts_, 1);
  EXPECT_EQ(Level(), 3);
  WinUpTo(4);
  Run(60);
  EXPECT_EQ(restarts_, 1);
  EXPECT_EQ(Level(), 4);
  EXPECT_EQ(InCloud<ProgressData>("7").MaxLevel, 50);
  server_->CalmDown();
  Run(150);  // the pause between two tries may have grown to 120 seconds
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 4);
}

// A copy with a value of the wrong type counts as none, too: otherwise it would count as level 0.
TEST_F(CloudSaveSyncTest, ADamagedCloudCopyDoesNotReplaceLocalProgress) {
  WinUpTo(50);
  Run(8);
  cloud_.Put("8", "vtlsaveprogress", {.sequence = 1, .data = R"({"Json":"{\"MaxLevel\":\"30\"}"})"});
  SignIn("8");
  CloudSaveSync::OnAccountLinked(true);
  Run(20);
  EXPECT_EQ(Level(), 50);
  EXPECT_TRUE(log_.Has("[CloudSave] Unreadable progress object, treated as empty: a value has the wrong type"));
}

// Support has edited the account, which now comes to a new phone.
TEST_F(CloudSaveSyncTest, WhatCanBeReadOfADamagedCloudCopyCounts) {
  const std::string progress = R"({"MaxLevel":46,"ShowedPopup":null})", wallet = R"({"_coins":5000,"_gems":null})";
  cloud_.Put("7", "vtlsaveprogress", {.sequence = 1, .data = ToJson(Payload{1, 1000, progress})});
  cloud_.Put("7", "vtlsavewallet", {.sequence = 1, .data = ToJson(Payload{1, 1000, wallet})});
  WinUpTo(3);
  Run(40);
  EXPECT_EQ(Level(), 46);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 5000);
  EXPECT_EQ(restarts_, 1);
  WinUpTo(47);
  CurrencyManager::AddCurrency(10);
  Run(40);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 47);
  for (const auto& [key, text] : {std::pair("vtlsaveprogress", progress), {"vtlsavewallet", wallet}}) {
    Payload row;
    FromJson(cloud_.Find("7", key)->data, row);
    EXPECT_THAT(row.Json, testing::EndsWith(",\"_unreadable\":" + base::JsonOf(text) + "}")) << "support may need it";
  }
}

TEST_F(CloudSaveSyncTest, ADamagedHighestLevelIsReplacedByTheCurrentOne) {
  const std::string progress = R"({"CurrentLevel":46,"MaxLevel":"47"})";
  cloud_.Put("7", "vtlsaveprogress", {.sequence = 1, .data = ToJson(Payload{1, 1000, progress})});
  WinUpTo(3);
  Run(40);
  EXPECT_EQ(Level(), 46);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 46);
}

// The player's other phone has a later release, which stores the level in another way.
TEST_F(CloudSaveSyncTest, ACloudCopyOfALaterReleaseIsNotOverwritten) {
  const std::string later = R"({"SchemaVersion":2,"Json":"{\"_schemaVersion\":2,\"MaxLevel\":{\"island\":30}}"})";
  cloud_.Put("7", "vtlsaveprogress", {.sequence = 1, .data = later});
  WinUpTo(12);
  Run(20);
  WinUpTo(13);
  Run(30);
  EXPECT_THAT(cloud_.Find("7", "vtlsaveprogress")->data, HasSubstr("island"));
  EXPECT_EQ(Level(), 13);
}

TEST_F(CloudSaveSyncTest, SignInLoadsTheAccountsProgressAndKeepsOnlyItsOwnLocalData) {
  for (const bool isHisOwnPhone : {false, true}) {  // true: the player returns to the same phone after a sign-out
    SCOPED_TRACE(isHisOwnPhone);
    const std::string user = isHisOwnPhone ? "8" : "7";
    SignIn(user);
    CloudSaveSync::OnAccountLinked(false);
    WinUpTo(50);
    Run(20);
    CloudSaveSync::OnSignedOut();
    SignIn("guest");
    Preferences::Set("PlayerProfile.picture", "his photo");
    Preferences::Set("VM_PLAYER", "his island");
    PutIntoCloud(AtLevel(3), "8", 9);
    SignIn("8");
    CloudSaveSync::OnAccountLinked(true);
    Run(20);
    EXPECT_EQ(Level(), 3);
    EXPECT_EQ(Preferences::Has("PlayerProfile.picture"), isHisOwnPhone);
    EXPECT_EQ(Preferences::Has("VM_PLAYER"), isHisOwnPhone);
  }
}

// The game is killed just when the session has changed to the account that the player has chosen.
TEST_F(CloudSaveSyncTest, AKillDuringAnAccountSwitchMixesNoProgress) {
  CloudSaveSync::OnAccountLinked(false);
  WinUpTo(50);
  Run(20);
  PutIntoCloud(AtLevel(3), "8");
  CurrentPlayer::Choose(game::ProgressPlan::Replace, "8");
  device_->OnStorageInvalidated().RemoveAll();
  SignIn("8");
  Launch();
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(Level(), 3);
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 3);
}

// The game is killed as soon as the local progress counts as the account's.
TEST_F(CloudSaveSyncTest, NoProgressQuestionAfterAKillAtTheEndOfAnAccountSwitch) {
  PutIntoCloud(AtLevel(3), "8");
  SignIn("8");
  DevicePlayers::SetCurrent({.account = "8"});
  Launch();
  WinUpTo(4);
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(Level(), 4);
}

// A kill has interrupted the first choice, and the player then chooses otherwise.
TEST_F(CloudSaveSyncTest, TheLatestProgressChoiceWins) {
  WinUpTo(50);
  CurrentPlayer::Choose(game::ProgressPlan::Replace, "7");
  CurrentPlayer::Choose(game::ProgressPlan::Keep, "7");
  PutIntoCloud(AtLevel(3));
  Run(20);
  EXPECT_EQ(Level(), 50);
}

// The game may be killed at any moment. So the request to erase the previous player's data must be stored before the
// account stops counting as new on this device.
TEST_F(CloudSaveSyncTest, TheRestartRequestIsStoredBeforeRestoredIsRaised) {
  bool isRestartKept = false;
  const base::Subscription heard =
      CloudSaveSync::Restored.Add([&isRestartKept] { isRestartKept = PendingLocalReset::IsPending(); });
  PutIntoCloud(AtLevel(3), "8");
  SignIn("8");
  CloudSaveSync::OnAccountLinked(true);
  Run(12);
  CloudSaveSync::Restored.Remove(heard);
  EXPECT_EQ(restarts_, 1);
  EXPECT_TRUE(isRestartKept);
}

TEST_F(CloudSaveSyncTest, AFullDiskLeavesNoDataOfThePreviousPlayerAfterASwitch) {
  for (const char* file : {"/progress.json.tmp", "/pending/league.json.tmp"}) {
    SCOPED_TRACE(file);
    SignIn("7");
    CloudSaveSync::OnAccountLinked(true);
    Run(20);
    WinUpTo(50);
    Run(20);
    Preferences::Set("PlayerProfile.picture", "his photo");
    PutIntoCloud(AtLevel(3), "8", 9);
    const std::string inTheWay = SaveData::Directory() + file;
    std::filesystem::create_directories(inTheWay + "/full");
    const int before = restarts_;
    SignIn("8");
    CloudSaveSync::OnAccountLinked(true);
    Run(12);
    std::filesystem::remove_all(inTheWay);
    EXPECT_GT(restarts_, before) << "the game must restart, so that no data of the previous player stays in memory";
    EXPECT_EQ(Level(), 3);
    EXPECT_FALSE(Preferences::Has("PlayerProfile.picture"));
  }
}

// The server may lead a device to another account without the player's doing. That may also happen after a sign-out,
// which drops all subscriptions to the storage.
TEST_F(CloudSaveSyncTest, AnAccountChangedByTheServerBringsItsProgressIfThePlayerAgrees) {
  for (const bool isAfterSignOut : {false, true}) {
    SCOPED_TRACE(isAfterSignOut);
    WinUpTo(50);
    Run(8);
    if (isAfterSignOut) {
      device_->OnStorageInvalidated().RemoveAll();
      server::StorageClearedSignal::Cleared().Raise(server::StorageClearReason::LogoutEnded);
      Run(1);
    }
    const std::string user = isAfterSignOut ? "9" : "8";
    PutIntoCloud(AtLevel(3), user);
    SignIn(user);
    Run(20);
    EXPECT_EQ(Level(), 3);
  }
  EXPECT_EQ(WhichProgress::asked, 2);
}

TEST_F(CloudSaveSyncTest, LocalProgressIsNotReplacedWithoutThePlayersConsent) {
  using enum server::AccountConflictChoice;
  for (const server::AccountConflictChoice answer : {KeepCurrentAccount, Abort}) {
    WhichProgress::answer = answer;
    SignIn("7");
    WinUpTo(50);
    Run(8);
    WhichProgress::asked = 0;
    PutIntoCloud(AtLevel(3), "8");
    SignIn("8");
    Run(70);
    EXPECT_EQ(WhichProgress::asked, 1);
    EXPECT_EQ(Level(), 50);
    EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 3);
  }
  // The player can sign out without an answer. Both progresses stay as they are.
  const auto leaving = CloudSaveSync::PushAllAsync();
  Run(20);
  EXPECT_TRUE(leaving.Result());
  EXPECT_EQ(WhichProgress::asked, 1);
  EXPECT_EQ(Level(), 50);
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 3);
}

// If the server has forgotten the player's session, it may lead the player to another account.
TEST_F(CloudSaveSyncTest, ReturningToAnAccountKeepsProgressMadeInBetween) {
  WinUpTo(50);
  Run(8);
  device_.player->isLinked = false;
  SignIn("8");
  Run(70);
  EXPECT_EQ(Level(), 50);
  WinUpTo(55);
  Run(8);
  EXPECT_FALSE(cloud_.Find("8", "vtlsaveprogress"));
  device_.player->isLinked = true;
  SignIn("7");
  Run(70);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(Level(), 55);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 55);
}

// Another device has uploaded newer progress of that account since the first question.
TEST_F(CloudSaveSyncTest, ARepeatedProgressQuestionLoadsTheLatestCloudCopy) {
  WinUpTo(50);
  Run(8);
  PutIntoCloud(AtLevel(3), "8");
  WhichProgress::answer = server::AccountConflictChoice::Abort;
  SignIn("8");
  Run(20);
  EXPECT_EQ(CloudSaveSync::FirstUpload(), CloudSaveSync::Upload::Late) << "nothing is uploaded";
  StorageDevice tablet(server_, "tablet", nullptr, StoredSections());
  time_.Finish(tablet.player->SignIn("8"));
  time_.Finish(tablet->EnsureSyncedAsync({}));
  PutIntoCloud(AtLevel(9), "8", 50);
  WhichProgress::answer = server::AccountConflictChoice::SwitchToIncomingAccount;
  Launch();
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 2);
  EXPECT_EQ(Level(), 9);
  EXPECT_EQ(CloudSaveSync::FirstUpload(), CloudSaveSync::Upload::Arrived);
}

// The storage sees the end of the merge before the game does.
TEST_F(CloudSaveSyncTest, NoSecondQuestionAfterThePlayerHasChosenTheAccountsProgress) {
  WinUpTo(50);
  Run(8);
  PutIntoCloud(AtLevel(3), "8");
  CurrentPlayer::Choose(game::ProgressPlan::Replace, "");
  SignIn("8");
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(Level(), 3);
}

// The account that was merged into the player's may have left its data in the cloud.
TEST_F(CloudSaveSyncTest, KeepingTheDeviceProgressKeepsItsCoins) {
  CurrencyManager::SetCurrency(9000);
  PutIntoCloud(WalletData::FromBalances(500, 0));
  CurrentPlayer::Choose(game::ProgressPlan::Keep, "7");
  CloudSaveSync::OnAccountLinked(false);
  Run(20);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 9000);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 9000);
}

struct GuestAccount : server::IAccountService {
  bool IsReady() const override { return true; }
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken) override { co_return true; }
  base::SharedTask<server::DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken) override {
    co_return {};
  }
};

// A phone that was set up from a copy of this one has the same id, and so the same account. Another person plays on it,
// and links a login. The guest here is asked only after an own attempt to sign in: that one may have linked the
// account.
TEST_F(CloudSaveSyncTest, AGuestKeepsProgressWhenTheAccountIsLinkedOnAnotherDevice) {
  WhichProgress::answer = server::AccountConflictChoice::KeepCurrentAccount;
  Services::Add<server::IAccountService>(std::make_shared<GuestAccount>());
  for (const bool hasTriedToSignIn : {false, true}) {
    SCOPED_TRACE(hasTriedToSignIn);
    device_.player->isLinked = false;
    SignIn(hasTriedToSignIn ? "8" : "7");
    WinUpTo(20);
    CurrencyManager::SetCurrency(6000);
    Run(70);
    if (hasTriedToSignIn) CurrentPlayer::NoteSignIn();
    const std::string user = hasTriedToSignIn ? "8" : "7";
    PutIntoCloud(AtLevel(45), user);
    PutIntoCloud(WalletData::FromBalances(70, 0), user);
    device_.player->isLinked = true;
    Run(130);
    EXPECT_EQ(WhichProgress::asked, hasTriedToSignIn ? 1 : 0);
    EXPECT_EQ(Level(), 20);
    EXPECT_EQ(CurrencyManager::GetCurrency(), 6000);
    EXPECT_EQ(InCloud<ProgressData>(user).MaxLevel, 45);
  }
  CloudSaveSync::OnAccountLinked(false);  // a player who links the account on this phone is not asked
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 1);
}

// The account's owner chose "Keep this device" on a guest's phone by mistake, and has since restored her own progress.
TEST_F(CloudSaveSyncTest, KeepingAGuestsProgressDoesNotChangeTheAccountsCloudCopy) {
  WhichProgress::answer = server::AccountConflictChoice::KeepCurrentAccount;
  WinUpTo(18);
  DevicePlayers::SetCurrent(
      {.login = "hers", .account = "7", .progressId = "his", .origin = DevicePlayer::Origin::DoubtfulGuest});
  CloudWallet hers(WalletData::FromBalances(4000, 0));
  hers.ReadJson(R"({"_progressId":"her own"})");
  PutIntoCloud(hers);
  PutIntoCloud(AtLevel(30));
  Run(70);
  EXPECT_EQ(WhichProgress::asked, 1);
  EXPECT_EQ(Level(), 18);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 30);
}

// A merge that has failed on this device may turn out to be done.
TEST_F(CloudSaveSyncTest, NoQuestionAfterALateMergeIfThePlayerChoseTheDeviceProgress) {
  Services::Add<server::IAccountService>(std::make_shared<GuestAccount>());
  device_.player->isLinked = false;
  WinUpTo(45);
  CurrentPlayer::Choose(game::ProgressPlan::Keep, "7");
  Run(70);
  PutIntoCloud(AtLevel(14));
  device_.player->isLinked = true;
  Run(70);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(Level(), 45);
}

TEST_F(CloudSaveSyncTest, AnAccountChangeDuringAnUploadMixesNoProgress) {
  WinUpTo(50);
  CurrencyManager::SetCurrency(900);
  server_->Next(StandInStorage::put, Fault::Slow(3));
  Run(1);
  PutIntoCloud(AtLevel(3), "8");
  SignIn("8");
  Run(30);
  EXPECT_EQ(Level(), 3);
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 3);
}

TEST_F(CloudSaveSyncTest, SectionsThatChangeTogetherAreUploadedInOneCall) {
  Run(30);
  const std::size_t before = server_->WasAsked(StandInStorage::put).size();
  WinUpTo(20);
  CurrencyManager::SetCurrency(900);
  Preferences::Set("Skin31Unlocked", 1);
  Run(25);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 20);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 900);
  EXPECT_EQ(server_->WasAsked(StandInStorage::put).size(), before + 1);
}

// A million devices that keep asking would keep the server down.
TEST_F(CloudSaveSyncTest, UploadsAreRetriedLessAndLessOftenWhileTheServerIsDown) {
  Run(30);
  const std::size_t before = server_->WasAsked(StandInStorage::put).size();
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  for (int level = 1; level <= 60; ++level) {
    WinUpTo(level);
    Run(10);
  }
  EXPECT_LT(server_->WasAsked(StandInStorage::put).size(), before + 40);
  server_->CalmDown();
  Run(250);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 60);
}

TEST_F(CloudSaveSyncTest, ProgressIsReadLessAndLessOftenWhileTheServerIsDown) {
  server_->Next(StandInStorage::synchronize, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  Launch();
  SignIn("7");
  Run(600);
  const std::size_t before = server_->WasAsked(StandInStorage::synchronize).size();
  Run(600);
  EXPECT_LT(server_->WasAsked(StandInStorage::synchronize).size(), before + 40);
  PutIntoCloud(AtLevel(30));
  server_->CalmDown();
  Run(180);
  EXPECT_EQ(Level(), 30);
}

// If this phone broke, everything since its last upload would be lost.
TEST_F(CloudSaveSyncTest, UploadsBeginDuringARunIfTheCloudHasNothingNew) {
  FSMManager& phases = Scenes::Active().AddObject("Phases").Add<FSMManager>();
  WinUpTo(20);
  Run(30);
  Launch();
  phases.CurrentPhase = GamePhase::GAME;
  WinUpTo(21);
  CurrencyManager::AddCurrency(50);
  Run(12);
  EXPECT_TRUE(GameReboot::WouldInterrupt());
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 21);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 150);
}

TEST_F(CloudSaveSyncTest, AnIdlePhoneRarelyChecksWhetherTheAccountIsLinked) {
  for (const bool isLinked : {false, true}) {
    device_.player->isLinked = isLinked;
    Launch();
    const int before = device_.player->timesAskedIfLinked;
    Run(3600);
    EXPECT_LT(device_.player->timesAskedIfLinked, before + 10);
  }
  WinUpTo(20);
  Run(25);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 20) << "a new upload must not wait for the next check of the account";
}

TEST_F(CloudSaveSyncTest, PushAllWaitsForTheUploadAndFailsWhileTheServerIsDown) {
  Run(8);
  WinUpTo(20);
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  const auto failing = CloudSaveSync::PushAllAsync();
  Run(60);
  ASSERT_TRUE(failing.HasEnded());
  EXPECT_FALSE(failing.Result());
  server_->CalmDown();
  Run(60);
  WinUpTo(21);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(5);
  ASSERT_TRUE(pushing.HasEnded());
  EXPECT_TRUE(pushing.Result());
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 21);
}

TEST_F(CloudSaveSyncTest, PushAllIncludesProgressMadeDuringARunningUpload) {
  Run(8);
  WinUpTo(20);
  server_->Next(StandInStorage::put, Fault::Slow(3));
  World::Pause(true);
  Run(1);
  WinUpTo(21);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(10);
  ASSERT_TRUE(pushing.HasEnded());
  EXPECT_TRUE(pushing.Result());
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 21);
}

TEST_F(CloudSaveSyncTest, PushAllKeepsNewerCoinsOfAnotherDevice) {
  CurrencyManager::SetCurrency(300);
  Run(12);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 300);
  StorageDevice tablet(server_, "tablet", nullptr, StoredSections());
  time_.Finish(tablet.player->SignIn("7"));
  time_.Finish(tablet->EnsureSyncedAsync({}));
  PutIntoCloud(WalletData::FromBalances(5000, 0), "7", 50);
  time_.Finish(device_->EnsureSyncedAsync({}));  // as after a new sign-in
  ASSERT_EQ(InCloud<WalletData>().Coins(), 5000);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(5);
  ASSERT_TRUE(pushing.HasEnded());
  EXPECT_TRUE(pushing.Result());
  EXPECT_EQ(InCloud<WalletData>().Coins(), 5000);
}

class TwoDevicesTest : public CloudSaveSyncTest {
 protected:
  TwoDevicesTest() {
    CurrencyManager::SetCurrency(1000);
    Run(12);
    time_.Finish(tablet_.player->SignIn("7"));
    time_.Finish(tablet_->EnsureSyncedAsync({}));
  }
  // Repeats the change until the server accepts it. The server refuses a change that was made from an older copy.
  template <class Object, class Section>
  void ChangeOnTablet(const std::function<void(Section&)>& change) {
    for (bool isThere = false; !isThere;) {
      const auto object = time_.Finish(tablet_->LoadAsync<Object>());
      Section section;
      ASSERT_TRUE(section.ReadJson(object->Json));
      change(section);
      object->Json = section.Json();
      const auto outcomes = time_.Finish(tablet_->Flush(object, {})).Outcomes;
      isThere = outcomes.at("vtlsave" + section.Name()) == server::FlushKeyOutcome::SavedToServer;
    }
  }
  void EarnOnTablet(int coins) {
    ChangeOnTablet<WalletCloudObject, CloudWallet>(
        [coins](CloudWallet& wallet) { wallet.SetBalances({wallet.Coins() + coins}); });
  }
  void KillAndStart() {
    device_.Restart();
    device_.player->isLinked = true;
    SignIn("7");
    Launch();
  }
  StorageDevice tablet_{server_, "tablet", nullptr, StoredSections()};
};

// The phone was in the background in the meantime, and goes on without a new start.
TEST_F(TwoDevicesTest, EarningsOfBothDevicesAddUp) {
  EarnOnTablet(5000);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 6000);
  CurrencyManager::AddCurrency(20);
  Run(40);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 6020);
  KillAndStart();
  Run(20);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 6020);
}

// The upload has both sections. It fails for the progress, but brings the other device's copy of the wallet.
TEST_F(TwoDevicesTest, EarningsAddUpWhenAnotherSectionCannotBeWritten) {
  EarnOnTablet(5000);
  device_.RefuseWrites({std::filesystem::path(device_.FileOf("vtlsaveprogress")).filename()});
  WinUpTo(12);
  CurrencyManager::AddCurrency(20);
  Run(40);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 6020);
  device_.RepairDisk();
  Run(40);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 6020);
  KillAndStart();
  Run(20);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 6020);
}

TEST_F(TwoDevicesTest, ANewNameAndBallSurviveLaterChangesOnTheOtherDevice) {
  Preferences::Set("PlayerProfile.name", "Zoe");
  Preferences::Set("SkinSelected", 3);
  Run(40);
  ChangeOnTablet<ProfileCloudObject, ProfileData>([](ProfileData& profile) {
    EXPECT_EQ(profile.PlayerName, "Zoe");
    profile.PlayerName = "Mia";
    profile.NameTime = SaveData::Now() + 60;
  });
  ChangeOnTablet<SkinsCloudObject, SkinsData>([](SkinsData& skins) {
    EXPECT_EQ(skins.SelectedSkin, 3);
    skins.SelectedSkin = 5;
    skins.SelectionTime = SaveData::Now() + 60;
  });
  Run(60);
  Preferences::Set("PlayerProfile.firstTryWins", 3);
  Preferences::Set("Skin7RVCount", 1);
  Run(40);
  KillAndStart();
  Run(20);
  EXPECT_EQ(Preferences::GetText("PlayerProfile.name"), "Mia");
  EXPECT_EQ(InCloud<ProfileData>().FirstTryWins, 3);
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 5);
  EXPECT_EQ(InCloud<SkinsData>().GetRvCount(7), 1);
}

// The player has kept the progress of this device. It has reached the cloud, but the game was killed before the answer.
TEST_F(TwoDevicesTest, EarningsAfterAnInterruptedProgressChoiceAreKept) {
  CurrencyManager::SetCurrency(3000);
  CurrentPlayer::Choose(game::ProgressPlan::Keep, "7");
  server_->Next(StandInStorage::put, Fault::Cut());
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  KillAndStart();
  Run(12);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 3000);
  server_->CalmDown();
  time_.Finish(tablet_->EnsureSyncedAsync({}));
  EarnOnTablet(500);
  CurrencyManager::AddCurrency(20);
  for (int start = 0; start < 2; ++start) {
    KillAndStart();
    Run(20);
  }
  EXPECT_EQ(InCloud<WalletData>().Coins(), 3520);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 3520);
}

// Both copies were equal at the sign-in, so the player was not asked which progress counts.
TEST_F(TwoDevicesTest, EarningsOfBothDevicesSurviveASignOutAndReturn) {
  CloudSaveSync::OnSignedOut();
  SignIn("guest");
  CurrentPlayer::Choose(game::ProgressPlan::Merge, "7");
  EarnOnTablet(500);
  CurrencyManager::AddCurrency(20);
  SignIn("7");
  CloudSaveSync::OnAccountLinked(true);
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 0);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 1520);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 1520);
}

// The phone was set up from a copy of another one, which has uploaded its last coins since.
TEST_F(CloudSaveSyncTest, CoinsWonRightAfterACopiedPhoneHasChangedHandsAreKept) {
  CurrencyManager::SetCurrency(1000);
  Run(12);
  CurrencyManager::AddCurrency(500);
  const std::string copied = Preferences::GetText("VTL_CloudWallet");
  Run(40);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 1500);
  Preferences::Set("VTL_CloudWallet", copied);
  Preferences::Set(sdk::IdentityPackage::CopiedFromKey, "the other phone");
  Services::Add<sdk::IIdentityService>(std::make_shared<TestIdentity>("this phone"));
  PlayerTurn::Next();
  Run(0.1);
  CurrencyManager::AddCurrency(20);
  Run(40);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 1520);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 1520);
}

// The server refuses an upload that was made from an older copy. The retry must not need a frame.
TEST_F(TwoDevicesTest, ARefusedUploadIsRetriedWhileTheGameIsPaused) {
  EarnOnTablet(5000);
  CurrencyManager::AddCurrency(20);
  World::Pause(true);
  time_.Pass(20);  // without a frame
  EXPECT_EQ(InCloud<WalletData>().Coins(), 6020);
}

TEST_F(TwoDevicesTest, RandomUploadFailuresNeitherLoseNorDoubleCoins) {
  std::mt19937 dice(1);
  int sum = 1000;
  for (int step = 0; step < 60; ++step) {
    const int coins = static_cast<int>(dice() % 60) - 25;
    switch (dice() % 6) {
      case 0:
        server_->CalmDown();
        EarnOnTablet(coins);
        sum += coins;
        break;
      case 1:
        server_->Next(StandInStorage::put, Fault::Cut());
        break;
      case 2:
        server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1 + dice() % 5);
        break;
      case 3:
        KillAndStart();
        break;
      default:
        CurrencyManager::AddCurrency(coins);
        sum += coins;
        Run(1 + dice() % 20);
    }
  }
  server_->CalmDown();
  Run(60);
  KillAndStart();
  Run(60);
  EXPECT_EQ(CurrencyManager::GetCurrency(), sum);
  EXPECT_EQ(InCloud<WalletData>().Coins(), sum);
}

// The spent coins reached the cloud, but the answer was lost, and then the player earned the same amount.
TEST_F(CloudSaveSyncTest, ABalanceThatReturnsToItsFormerValueIsUploaded) {
  CurrencyManager::SetCurrency(300);
  Run(12);
  CurrencyManager::SetCurrency(250);
  server_->Next(StandInStorage::put, Fault::Cut());
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  Run(20);
  ASSERT_EQ(InCloud<WalletData>().Coins(), 250);
  CurrencyManager::SetCurrency(300);
  server_->CalmDown();
  Run(60);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 300);
}

struct SilentAccount : server::IAccountService {
  bool IsReady() const override { return false; }
  base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken) override { co_return false; }
  base::SharedTask<server::DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken) override {
    co_return {};
  }
};

TEST_F(CloudSaveSyncTest, PushAllFailsWhenTheServerDoesNotAnswer) {
  Run(8);
  WinUpTo(20);
  Services::Add<server::IAccountService>(std::make_shared<SilentAccount>());
  device_.player->isLinked = false;  // the server client also returns this if it cannot ask
  server_->Next(StandInStorage::put, Fault::Refuse(server::StatusCode::Unavailable), 1000);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(5);
  ASSERT_TRUE(pushing.HasEnded());
  EXPECT_FALSE(pushing.Result());
}

// Another player's account was deleted on another device. This device, which the resident has lent to that player, has
// got an account without a login.
class EndedAccountTest : public CloudSaveSyncTest {
 protected:
  struct SlowGuestAccount : GuestAccount {
    int asked = 0;
    base::SharedTask<bool> HasNoLoginAsync(base::CancellationToken) override {
      ++asked;
      co_await base::Delay(3000);
      co_return true;
    }
  };
  struct Identity : TestIdentity {
    std::string GetCachedUserId() override { return "a third player"; }
  };

  EndedAccountTest() {
    Run(8);
    DevicePlayers::RequestChange({.number = resident});  // the resident's data waits on this device
    DevicePlayers::ForgetRequest();
    DevicePlayers::SetCurrent({.number = 2, .login = "borrower", .account = "7"});
    Services::Add<server::IAccountService>(account_);
    device_.player->isLinked = false;
    SignIn("8");
  }
  // True if nothing has brought the resident back.
  bool IsSignInKept() const {
    return restarts_ == 0 && NakamaGate::HasLinkedAccount() && DevicePlayers::Current().number == 2;
  }

  static constexpr int resident = 1;
  const std::shared_ptr<SlowGuestAccount> account_ = std::make_shared<SlowGuestAccount>();
};

// The player's account was deleted on another device. The progress here stays the player's, whatever the next login is.
TEST_F(CloudSaveSyncTest, ProgressOfADeletedAccountFollowsTheNextLogin) {
  struct Identity : TestIdentity {
    std::string GetCachedUserId() override { return "another Google account"; }
  };
  WinUpTo(20);
  Run(8);
  SetLogin("the deleted one");
  Services::Add<server::IAccountService>(std::make_shared<GuestAccount>());
  Services::Add<sdk::IIdentityService>(std::make_shared<Identity>());
  device_.player->isLinked = false;
  SignIn("8");
  Run(30);
  device_.player->isLinked = true;
  CloudSaveSync::OnAccountLinked(false);
  Run(30);
  EXPECT_EQ(restarts_, 0);
  EXPECT_EQ(Level(), 20);
  EXPECT_EQ(InCloud<ProgressData>("8").MaxLevel, 20);
}

struct SignsInAgain : CloudSaveSyncTest, testing::WithParamInterface<server::AccountConflictChoice> {};
INSTANTIATE_TEST_SUITE_P(And, SignsInAgain,
                         testing::Values(server::AccountConflictChoice::SwitchToIncomingAccount,
                                         server::AccountConflictChoice::KeepCurrentAccount));

// A guest picks the wrong one of two Google accounts, signs out, and signs in with the right one. After that, the game
// cannot know whose the next new login is.
TEST_P(SignsInAgain, ProgressFollowsTheNextLoginAndLaterOnlyAfterAQuestion) {
  struct Identity : TestIdentity {
    std::string GetCachedUserId() override { return user; }
    std::string user;
  };
  const auto identity = std::make_shared<Identity>();
  Services::Add<sdk::IIdentityService>(identity);
  const auto signIn = [&](const std::string& user) {
    identity->user = user;
    SignIn(user);
    CloudSaveSync::OnAccountLinked(false);
    Run(20);
  };
  WinUpTo(20);
  signIn("wrong");
  CloudSaveSync::OnSignedOut();
  WinUpTo(21);
  signIn("right");
  EXPECT_EQ(restarts_, 0);
  EXPECT_EQ(InCloud<ProgressData>("right").MaxLevel, 21);
  WinUpTo(22);
  CloudSaveSync::OnSignedOut();
  EXPECT_EQ(WhichProgress::asked, 0);
  WhichProgress::answer = GetParam();
  signIn("new");
  EXPECT_EQ(WhichProgress::asked, 1);
  const bool keeps = GetParam() == server::AccountConflictChoice::KeepCurrentAccount;
  EXPECT_EQ(restarts_, keeps ? 0 : 1);
  EXPECT_EQ(InCloud<ProgressData>("new").MaxLevel, keeps ? 22 : 0);

  // The former login finds its own progress on this phone.
  WinUpTo(30);
  CloudSaveSync::OnSignedOut();
  DevicePlayers::RequestResident();
  BeginAnew();
  EXPECT_EQ(Level(), 22);
  WinUpTo(23);
  signIn("right");
  EXPECT_EQ(WhichProgress::asked, 1);
  EXPECT_EQ(InCloud<ProgressData>("right").MaxLevel, 23);
  EXPECT_EQ(InCloud<ProgressData>("new").MaxLevel, keeps ? 22 : 0);
}

// The account had no progress at the sign-in, so the player was not asked. Before this device could upload anything,
// another phone of the account's player has done so.
TEST_F(CloudSaveSyncTest, TheFirstProgressFromAnotherPhoneIsNotReplacedWithoutAQuestion) {
  WinUpTo(10);
  CurrentPlayer::Choose(game::ProgressPlan::Keep, "7", "", CurrentPlayer::NoProgress);
  PutIntoCloud(AtLevel(50));
  Run(20);
  EXPECT_EQ(WhichProgress::asked, 1);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 50);
}

// Support has removed the player's former login from the account.
TEST_F(CloudSaveSyncTest, ALoginOfTheSameAccountReplacesTheFormerOne) {
  struct Identity : TestIdentity {
    std::string GetCachedUserId() override { return "her own"; }
  };
  WinUpTo(20);
  Run(8);
  SetLogin("her family's");
  Services::Add<sdk::IIdentityService>(std::make_shared<Identity>());
  CloudSaveSync::OnAccountLinked(false);
  EXPECT_EQ(DevicePlayers::Current().login, server::IAccountService::LoginOf("her own"));
}

TEST_F(EndedAccountTest, TheResidentGetsTheDeviceBack) {
  Run(30);
  EXPECT_EQ(restarts_, 1);
  EXPECT_EQ(DevicePlayers::Current().number, resident);
}

// The server's answer, that the account has no login, is older than the sign-in.
TEST_F(EndedAccountTest, ALateAnswerDoesNotUndoANewSignIn) {
  for (int i = 0; i < 100 && account_->asked == 0; ++i) Run(0.1);
  ASSERT_GT(account_->asked, 0);
  device_.player->isLinked = true;
  CloudSaveSync::OnAccountLinked(false);
  Run(30);
  EXPECT_TRUE(IsSignInKept());
}

// A third player signs in, but the server does not know the new login yet.
TEST_F(EndedAccountTest, TheResidentDoesNotReplaceAPlayerWhoIsAwaited) {
  Services::Add<sdk::IIdentityService>(std::make_shared<Identity>());
  CloudSaveSync::OnAccountLinked(true);
  Run(30);
  EXPECT_TRUE(IsSignInKept());
}

TEST_F(CloudSaveSyncTest, APauseUploadsEverythingImmediately) {
  Run(8);
  WinUpTo(20);
  Run(0.2);
  World::Pause(true);
  World::Pause(false);
  Run(1);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 20);
}

TEST_F(CloudSaveSyncTest, ProgressMadeDuringAnUploadIsUploadedWhileTheGameIsPaused) {
  Run(6);
  WinUpTo(12);
  server_->Next(StandInStorage::put, Fault::Slow(3));
  World::Pause(true);
  time_.Pass(1);
  WinUpTo(13);
  World::Pause(true);
  time_.Pass(5);  // without a frame
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 13);
}

TEST_F(CloudSaveSyncTest, GuestProgressIsUploadedOnlyAfterLinking) {
  device_.player->isLinked = false;
  WinUpTo(20);
  Run(30);
  EXPECT_FALSE(cloud_.Find("7", "vtlsaveprogress"));
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(2);
  EXPECT_TRUE(pushing.Result());
  CloudSaveSync::OnAccountLinked(false);
  device_.player->isLinked = true;
  CloudSaveSync::OnAccountLinked(false);
  Run(6);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 20);
}

// A server that does not answer looks like an account without a login.
TEST_F(CloudSaveSyncTest, AnAccountStaysLinkedWhileTheServerDoesNotAnswer) {
  Services::Add<server::IAccountService>(std::make_shared<SilentAccount>());
  Run(8);
  device_.player->isLinked = false;
  Run(60);
  WinUpTo(13);
  Run(25);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 13);
}

// Whether the former account was linked says nothing about the account to which the server has led the device.
TEST_F(CloudSaveSyncTest, AChangeToAGuestAccountStopsUploadsImmediately) {
  WinUpTo(50);
  Run(8);
  device_.player->isLinked = false;
  SignIn("8");
  Run(20);
  EXPECT_EQ(Level(), 50);
  EXPECT_FALSE(cloud_.Find("8", "vtlsaveprogress"));
}

TEST_F(CloudSaveSyncTest, TheCloudSaveOfAnEarlierReleaseIsLoaded) {
  cloud_.Put("7", "vortelprogress", {.sequence = 1, .data = R"({"SchemaVersion":1,"MaxLevel":37,"Coins":800})"});
  cloud_.Put("7", "vtlsaveskins", {.sequence = 1, .data = R"({"SchemaVersion":1,"Json":"no json"})"});
  Run(12);
  EXPECT_EQ(Level(), 37);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 800);
  EXPECT_TRUE(log_.Has("[CloudSave] Unreadable skins object, treated as empty"));
}

// The legacy file reached this device before the player linked the account. Since then the file was damaged or deleted.
// The server regards the device as up to date, and does not send the rows again by itself.
struct LegacyFileTest : CloudSaveSyncTest, testing::WithParamInterface<bool> {
  void LinkWithoutFiles(const std::string& row) {
    cloud_.Put("7", "vortelprogress", {.sequence = 1, .data = R"({"SchemaVersion":1,"MaxLevel":37})"});
    device_.player->isLinked = false;
    Run(12);
    cloud_.Put("7", "vortelprogress", {.sequence = 1, .data = row});
    device_.Restart();
    for (const auto& file : std::filesystem::recursive_directory_iterator(device_.folder)) {
      if (file.path().extension() != ".dat") continue;
      GetParam() ? std::filesystem::resize_file(file, 2) : void(std::filesystem::remove(file));
    }
    device_.player->isLinked = true;
    // The read of the legacy save fails. One call reads what has no file, and if it fails, each section is read alone.
    const Fault fault = Fault::Refuse(server::StatusCode::Unavailable);
    if (!GetParam()) server_->Next(StandInStorage::get, fault);
    server_->Next(StandInStorage::get, Fault(), GetParam() ? 1 : static_cast<int>(CloudSaveCluster::All().size()));
    server_->Next(StandInStorage::get, fault);
    SignIn("7");
    Launch();
  }
};
INSTANTIATE_TEST_SUITE_P(IsDamaged, LegacyFileTest, testing::Bool());

TEST_P(LegacyFileTest, AFailedReadIsRetried) {
  LinkWithoutFiles(R"({"SchemaVersion":1,"MaxLevel":37})");
  Run(30);
  EXPECT_FALSE(server_->HasFaultsLeft());
  EXPECT_EQ(Level(), 37);
}

TEST_P(LegacyFileTest, AnUnreadableRowDoesNotBlockUploads) {
  LinkWithoutFiles(R"({"SchemaVersion":1,"MaxLevel":"many"})");
  WinUpTo(5);
  Run(60);
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 5);
}

// Another device has a later release, which stores one section in another form.
TEST_F(CloudSaveSyncTest, ASectionWithAnUnreadableRowIsLeftOut) {
  cloud_.Put("7", "vtlsaveskins", {.sequence = 1, .data = R"({"SchemaVersion":"many"})"});
  PutIntoCloud(AtLevel(30));
  Run(12);
  EXPECT_EQ(Level(), 30);
  Preferences::Set("Skin31Unlocked", 1);
  WinUpTo(31);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(10);
  EXPECT_TRUE(pushing.HasSucceeded() && pushing.Result()) << "the player must be able to sign out";
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 31);
  EXPECT_EQ(cloud_.Find("7", "vtlsaveskins")->data, R"({"SchemaVersion":"many"})");
}

TEST_F(CloudSaveSyncTest, AnUnreadableRowOfTheProgressIsNeverReplaced) {
  const std::string damaged = R"({"SchemaVersion":"many"})";
  cloud_.Put("7", "vtlsaveprogress", {.sequence = 1, .data = damaged});
  WinUpTo(3);
  Run(60);
  WinUpTo(4);
  Run(60);
  EXPECT_EQ(cloud_.Find("7", "vtlsaveprogress")->data, damaged);
  EXPECT_EQ(Level(), 4);
  PutIntoCloud(AtLevel(46), "7", 2);  // support has repaired it
  device_.Restart();
  device_.player->isLinked = true;
  SignIn("7");
  Launch();
  Run(60);
  EXPECT_EQ(Level(), 46);
}

TEST_F(CloudSaveSyncTest, ReadingTheLegacySaveFailsBeforeTheStorageIsSynced) {
  StorageDevice tablet{server_, "tablet", nullptr, StoredSections()};
  time_.Finish(tablet.player->SignIn("7"));
  const auto reading = CloudSaveCluster::ReadLegacyAsync(tablet.storage);
  time_.WaitFor(base::Settled(reading));
  EXPECT_TRUE(reading.HasFailed()) << "without a sync, the save counts as unknown, not as empty";
}

TEST_F(CloudSaveSyncTest, ALegacySaveWithANewerSchemaIsIgnored) {
  cloud_.Put("7", "vortelprogress", {.sequence = 1, .data = R"({"SchemaVersion":2,"MaxLevel":37,"Coins":800})"});
  Run(12);
  EXPECT_TRUE(CloudSaveSync::IsRestored());
  EXPECT_EQ(Level(), 0);
}

TEST_F(CloudSaveSyncTest, ADisabledSectionIsNeitherLoadedNorUploaded) {
  const ConfigOverride<VTL_CloudSaveConfig> some{{.enabled = true, .enabledClusters = {"progress"}}};
  PutIntoCloud(AtLevel(30));
  PutIntoCloud(WalletData::FromBalances(4000, 3));
  CurrencyManager::SetCurrency(500);
  Run(12);
  EXPECT_EQ(Level(), 30);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 500);
  CurrencyManager::AddCurrency(50);
  WinUpTo(31);
  Run(25);
  const auto pushing = CloudSaveSync::PushAllAsync();
  Run(5);
  EXPECT_TRUE(pushing.Result());
  EXPECT_EQ(InCloud<ProgressData>().MaxLevel, 31);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 4000);
}

// The player has played for a long time before saving the progress for the first time.
TEST_F(CloudSaveSyncTest, ALegacyCloudSaveDoesNotLowerLocalBalances) {
  cloud_.Put("7", "vortelprogress", {.sequence = 1, .data = R"({"SchemaVersion":1,"Coins":800,"Gems":40})"});
  device_.player->isLinked = false;
  CurrencyManager::SetCurrency(5000);
  SaveData::Wallet().SetShieldBoosters(3);
  Run(12);
  device_.player->isLinked = true;
  CloudSaveSync::OnAccountLinked(false);
  Run(12);
  EXPECT_EQ(SaveData::Wallet().Balances(), std::vector<std::int64_t>({5000, 40, 0, 3, 0, 0, 0, 0}));
  EXPECT_EQ(InCloud<WalletData>().Balances(), SaveData::Wallet().Balances());
}

TEST_F(TwoDevicesTest, ADamagedBalanceStaysAsThePhoneKnowsIt) {
  SaveData::Wallet().SetGems(40);
  Run(40);
  const auto wallet = time_.Finish(tablet_->LoadAsync<WalletCloudObject>());
  wallet->Json = R"({"_coins":1500,"_gems":null})";
  while (time_.Finish(tablet_->Flush(wallet, {})).Outcomes.at("vtlsavewallet") !=
         server::FlushKeyOutcome::SavedToServer)
    wallet->Json = R"({"_coins":1500,"_gems":null})";
  KillAndStart();
  Run(40);
  EXPECT_EQ(SaveData::Wallet().Coins(), 1500);
  EXPECT_EQ(SaveData::Wallet().Gems(), 40);
  EXPECT_EQ(InCloud<WalletData>().Gems(), 40);
}

TEST_F(TwoDevicesTest, ADamagedWalletDoesNotRestoreCoinsOfTheLegacySave) {
  const auto legacy = time_.Finish(tablet_->LoadAsync<VortelCloudProgress>());
  legacy->Coins = 10;
  time_.Finish(tablet_->Flush(legacy, {}));
  const auto wallet = time_.Finish(tablet_->LoadAsync<WalletCloudObject>());
  wallet->Json = "no json";
  time_.Finish(tablet_->Flush(wallet, {}));
  KillAndStart();
  Run(20);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 1000);
  EXPECT_EQ(InCloud<WalletData>().Coins(), 1000);
}

}  // namespace
}  // namespace game
