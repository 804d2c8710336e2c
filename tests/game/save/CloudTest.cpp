// Tests how the save is merged with its copy in the cloud, and the requests that wait for the next start.
#include <random>
#include <regex>

#include "SaveTest.h"
#include "base/Text.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"
#include "game/save/SaveVisits.h"
#include "game/save/erasing/LocalProgressWipe.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/merging/CloudReconcile.h"
#include "game/save/merging/CloudSyncState.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"

namespace game {
namespace {
using testing::HasSubstr;

const std::string account = "ann";

template <class T>
T Copy(const std::string& json) {
  T section;
  EXPECT_TRUE(section.ReadJson(json));
  return section;
}

class CloudTest : public SaveTest {
 protected:
  CloudTest() { Load(); }
  static std::string Restore(SaveDataBase& local, const SaveDataBase* cloud, bool hasData = true,
                             bool replaceLocal = false) {
    const ReconcileResult result = CloudReconcile::Restore(local, cloud, hasData, replaceLocal,
                                                           CloudSyncState::LocalChangedSinceSync(account, local));
    return std::string(result.LocalChanged ? "changed " : "") + (result.UploadNeeded ? "upload" : "");
  }
  // Returns what each of these three devices has after several starts. They must stop sending data back and forth, and
  // the game must not restart again and again.
  std::vector<std::string> Settle(const std::string& section, const std::string& first,
                                  std::vector<std::string> devices) {
    const auto read = [&section](const std::string& json) {
      std::unique_ptr<SaveDataBase> copy = SaveData::Find(section)->MakeNew();
      EXPECT_TRUE(copy->ReadJson(json));
      return copy;
    };
    std::unique_ptr<SaveDataBase> cloud = read(first);
    for (int round = 0; round < 6; ++round) {
      for (std::string& device : devices) {
        now += 50;
        SaveData::Replace(*read(device));
        SaveDataBase& local = *SaveData::Find(section);
        const bool isChanged = CloudReconcile::Restore(local, cloud.get(), true, false, false).LocalChanged;
        auto upload = CloudReconcile::MergeForUpload(local, cloud.get(), true);
        if (round > 2) EXPECT_FALSE(isChanged || upload) << round;
        if (upload) cloud = std::move(upload);
        device = local.Json();
      }
    }
    for (std::string& device : devices) device = read(device)->ContentJson();
    return devices;
  }
};

TEST_F(CloudTest, RestoreAndUploadMergeTheBetterValues) {
  ProgressData& local = SaveData::Progress();
  EXPECT_EQ(Restore(local, nullptr, false), "");
  Preferences::Set("currentMaxLevel", 10);
  Preferences::Set("bestScore", 900);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(local, nullptr, false), "upload");
  EXPECT_EQ(Restore(local, nullptr), "") << "the cloud has a save that could not be read, so nothing may change";
  const auto newer = Copy<ProgressData>(R"({"_schemaVersion":2,"MaxLevel":99})");
  EXPECT_EQ(Restore(local, &newer, true, true), "");
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &newer, true), nullptr);

  const auto cloud = Copy<ProgressData>(R"({"_schemaVersion":1,"_version":8,"MaxLevel":20,"BestScore":5})");
  const auto upload = CloudReconcile::MergeForUpload(local, &cloud, true);
  ASSERT_TRUE(upload);
  EXPECT_THAT(upload->Json(), HasSubstr(R"("MaxLevel":20)"));
  EXPECT_EQ(Preferences::GetInt("currentMaxLevel"), 10) << "an upload must not change the local save";
  const int writes = local.Version();
  EXPECT_EQ(Restore(local, &cloud), "changed upload");
  EXPECT_EQ(local.Version(), writes + 1) << "the version must continue that of the local file, not of the cloud's copy";
  EXPECT_EQ(Preferences::GetInt("currentMaxLevel"), 20);
  EXPECT_EQ(Preferences::GetInt("bestScore"), 900);

  EXPECT_EQ(Restore(local, &cloud, true, true), "changed ");
  EXPECT_EQ(Preferences::GetInt("bestScore"), 5);
  EXPECT_EQ(local.Version(), 8);
  EXPECT_EQ(Restore(local, &cloud, true, true), "");
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &cloud, true), nullptr);
}

TEST_F(CloudTest, EqualContentIsNotUploadedAgain) {
  const auto one = Copy<MissionsData>(R"({"Completed":[{"Id":4,"Value":"5"}],"Uncompleted":[{"Id":4,"Value":"5"}]})");
  const auto other = Copy<MissionsData>(one.Json());
  EXPECT_EQ(CloudReconcile::MergeForUpload(one, &other, true), nullptr);
}

// Each "changed" restarts the game, so it must come only once.
TEST_F(CloudTest, AMissionWithoutProgressIsRestoredOnce) {
  const auto cloud = Copy<MissionsData>(R"({"BoosterRvCount":1,"Singular":[{"Event":"SCORE_POINTS"}]})");
  EXPECT_EQ(Restore(SaveData::Missions(), &cloud), "changed ");
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::Missions(), &cloud), "");

  const auto further = Copy<MissionsData>(R"({"BoosterRvCount":1,"Singular":[{"Event":"USE_BOOSTERS","Progress":1}]})");
  EXPECT_EQ(Restore(SaveData::Missions(), &further), "changed ");
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::Missions(), &further), "")
      << "the restored mission must not be restored again or uploaded";
}

// When summer time ends, the phone's clock shows half past one twice.
TEST_F(CloudTest, ATimerInTheRepeatedHourIsRestoredOnce) {
  setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
  tzset();
  for (const char* when : {"1730611800", "1730615400"}) {
    const auto cloud = Copy<SkinsData>(base::Format(R"({{"ClickedRvTimerUtc":{}}})", when));
    EXPECT_EQ(Restore(SaveData::Skins(), &cloud), "changed ");
    SaveData::FlushLocal(true);
    EXPECT_EQ(Preferences::GetText("Morvik_ClickedRVTimer"), "11/03/2024 01:30:00");
    EXPECT_EQ(Restore(SaveData::Skins(), &cloud), "") << when;
  }
  unsetenv("TZ");
  tzset();
}

TEST_F(CloudTest, ASpentWalletDoesNotCountAsNew) {
  WalletData& local = SaveData::Wallet();
  local.SetCoins(400);
  const auto cloud = WalletData::FromBalances(400, 0);
  CloudSyncState::MarkSynced(account, &local);
  local.SetCoins(WalletData::DefaultCoins);
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), WalletData::DefaultCoins);
  const CloudWallet inCloud(cloud);
  const auto upload = CloudWallet::MergeForUpload({account, "phone"}, &inCloud);
  ASSERT_TRUE(upload);
  EXPECT_TRUE(upload->ContentEquals(&local));
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &cloud, true), nullptr)
      << "a new player's wallet must not be uploaded";
}

TEST_F(CloudTest, TheCloudsWalletWinsUnlessTheLocalOneHasChanged) {
  WalletData& local = SaveData::Wallet();
  local.SetCoins(300);
  auto cloud = WalletData::FromBalances(500, 0);
  EXPECT_EQ(Restore(local, &cloud), "changed ");
  EXPECT_EQ(local.Coins(), 500);
  CloudSyncState::MarkSynced(account, &local);
  CloudSyncState::MarkSynced(account, &SaveData::Progress());
  EXPECT_FALSE(Preferences::Has("VTL_CloudSynced_progress"));
  EXPECT_FALSE(CloudSyncState::LocalChangedSinceSync(account, local));
  local.SetCoins(1250);
  CloudSyncState::MarkSynced(account, &local);
  EXPECT_EQ(Preferences::GetText("VTL_CloudSynced_wallet"), "ann|e2ce76591ffe5280")
      << "the format must be the one of other releases";
  local.SetCoins(350);
  EXPECT_TRUE(CloudSyncState::LocalChangedSinceSync(account, local));
  EXPECT_FALSE(CloudSyncState::LocalChangedSinceSync("an", local)) << "the note belongs to another account";
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), 350);
  const auto changed = CloudReconcile::MergeForUpload(local, &cloud, true);
  EXPECT_TRUE(changed && changed->ContentEquals(&local));

  local.SetCoins(WalletData::DefaultCoins);  // everything is spent, so it looks like a new wallet
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), WalletData::DefaultCoins);
  const CloudWallet inCloud(cloud);
  const auto upload = CloudWallet::MergeForUpload({account, "phone"}, &inCloud);
  ASSERT_TRUE(upload);
  EXPECT_TRUE(upload->ContentEquals(&local));
}

// The server's copy. It accepts only what was made from the latest copy.
struct Row {
  std::string json;
  int number = 0;
};

// One of the player's devices, and its copy of the server's row. It uses this process while it does something.
struct Device {
  std::string name;
  int coins = WalletData::DefaultCoins;
  std::string share = {}, stamp = {};
  Row copy = {};
  std::string inDoubt = {};  // sent, but without an answer
  std::string copiedFrom = {};

  template <class Action>
  void Do(const Action& action) {
    SaveData::Wallet().SetCoins(coins);
    Preferences::Set("VTL_CloudWallet", share);
    Preferences::Set("VTL_CloudSynced_wallet", stamp);
    Preferences::Set("identity.copied_from", copiedFrom);
    CloudWallet::NotePhone(name);
    action();
    coins = SaveData::Wallet().Coins();
    share = Preferences::GetText("VTL_CloudWallet");
    stamp = Preferences::GetText("VTL_CloudSynced_wallet");
  }
  CloudWallet::Side Side() const { return {account, name}; }
  std::unique_ptr<CloudWallet> Cloud() const {
    auto cloud = std::make_unique<CloudWallet>();
    return cloud->ReadJson(copy.json) ? std::move(cloud) : nullptr;
  }

  void Meet(const Row& server) {
    if (copy.number == server.number) return;
    if (inDoubt.empty() || inDoubt != server.json) copy.json = server.json;
    copy.number = server.number;
    inDoubt.clear();
  }
  void Upload(Row& server, bool isAnswered) {
    Do([&] {
      const auto merged = CloudWallet::MergeForUpload(Side(), Cloud().get());
      if (merged) copy.json = merged->Json();
      if (copy.number != server.number) return Meet(server);  // the server has refused it
      server = {copy.json, server.number + 1};
      if (!isAnswered) {
        inDoubt = copy.json;
        return;
      }
      copy.number = server.number;
      if (const auto cloud = Cloud()) CloudWallet::NoteUploaded(Side(), *cloud);
      CloudSyncState::MarkSynced(account, &SaveData::Wallet());
    });
  }
  void Start(const Row& server) {
    Do([&] {
      Meet(server);
      CloudWallet::Restore(Side(), Cloud().get(), false);
    });
  }
  void MeetAll(Row& server) {
    for (int round = 0; round < 2; ++round) {
      Start(server);
      Upload(server, true);
    }
    Start(server);
  }
};

TEST_F(CloudTest, EarningsAndExpensesOfTwoDevicesAddUp) {
  for (unsigned seed = 0; seed < 20; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 dice(seed);
    const auto roll = [&dice](int sides) { return static_cast<int>(dice() % static_cast<unsigned>(sides)); };
    Row server;
    Device devices[] = {{.name = "phone", .coins = 2000}, {.name = "tablet"}};
    for (Device& device : devices) device.MeetAll(server);
    Device backups[] = {devices[0], devices[1]};
    int sum = 2000;
    for (int step = 0; step < 60; ++step) {
      const int who = roll(2), change = roll(40) - 19, what = roll(10);
      Device &device = devices[who], &backup = backups[who];
      if (what < 4) device.coins += change;
      if (what < 4) sum += change;
      if (what == 4) device.Upload(server, true);
      if (what == 5) device.Upload(server, false);
      if (what == 6) device.Start(server);
      if (what == 7) device.name = std::to_string(step);  // another person was signed in for a while
      if (what < 8) continue;
      device.MeetAll(server);
      std::swap(device, backup);  // installed again, with the data of the backup
      device.Start(server);
    }
    for (Device& device : devices) device.MeetAll(server);
    devices[0].Start(server);
    EXPECT_EQ(devices[0].coins, sum);
    EXPECT_EQ(devices[1].coins, sum);
  }
}

// A new phone is set up from a copy of the old one, which has not sent everything. Then both are used.
TEST_F(CloudTest, WhatACopiedPhoneHadNotSentCountsOnce) {
  for (unsigned seed = 0; seed < 50; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 dice(seed);
    const auto roll = [&dice](int sides) { return static_cast<int>(dice() % static_cast<unsigned>(sides)); };
    Row server;
    std::vector<Device> devices = {{.name = "0", .coins = 2000}};
    devices[0].Start(server);
    if (roll(2) == 0) devices[0].MeetAll(server);
    int sum = devices[0].coins;
    for (int step = 0; step < 40; ++step) {
      Device& device = devices[static_cast<std::size_t>(roll(static_cast<int>(devices.size())))];
      const int change = roll(40) - 19, what = roll(8);
      if (what < 4) device.coins += change;
      if (what < 4) sum += change;
      if (what == 4) device.Upload(server, true);
      if (what == 5) device.Upload(server, false);
      if (what == 6) device.Start(server);
      if (what != 7 || devices.size() > 3) continue;
      Device copy = device;
      copy.copiedFrom = device.name;
      copy.name = std::to_string(devices.size());
      copy.Do([] {});  // the first start
      devices.push_back(copy);
    }
    for (int round = 0; round < 3; ++round) {
      for (Device& device : devices) device.MeetAll(server);
    }
    for (const Device& device : devices) EXPECT_EQ(device.coins, sum) << device.name;
  }
}

// An earlier release writes its own balances, without the amounts of each device.
TEST_F(CloudTest, AnEarlierReleaseOnTheOtherDeviceDoublesNoCoins) {
  Row server;
  Device phone{.name = "phone", .coins = 300};
  phone.Start(server);
  phone.Upload(server, true);
  server = {WalletData::FromBalances(5220, 0).Json(), 2};  // the other device has bought 5000 and spent 80
  phone.coins += 20;
  phone.Upload(server, true);
  phone.Upload(server, true);
  EXPECT_EQ(phone.Cloud()->Coins(), 5240);
  phone.Start(server);
  EXPECT_EQ(phone.coins, 5240);
}

// A reinstallation may bring back the phone's data of last night, with the same installation id.
TEST_F(CloudTest, ARestoredPhoneBackupLosesNoCoins) {
  Row server;
  Device phone{.name = "phone", .coins = 1000};
  phone.Start(server);
  phone.Upload(server, true);
  const Device backup = phone;
  phone.coins += 5000;
  phone.Upload(server, true);
  phone = backup;
  phone.Start(server);
  EXPECT_EQ(phone.coins, 6000);
  phone.coins += 20;
  phone.Upload(server, false);
  phone.Start(server);
  phone.Upload(server, true);
  EXPECT_EQ(phone.coins, 6020);
  EXPECT_EQ(phone.Cloud()->Coins(), 6020);
}

// The save of earlier releases in the cloud has a wallet, too. Both devices get it before either uploads its own.
TEST_F(CloudTest, AWalletUploadedFirstByTwoDevicesCountsOnce) {
  Row server;
  const CloudWallet former(WalletData::FromBalances(800, 0));
  Device phone{.name = "phone"}, tablet{.name = "tablet"};
  for (Device* device : {&phone, &tablet}) device->Do([&] { CloudWallet::Restore(device->Side(), &former, false); });
  ASSERT_EQ(tablet.coins, 800);
  phone.coins += 50;
  phone.Upload(server, true);
  tablet.coins -= 100;
  tablet.Upload(server, true);  // the server refuses it
  tablet.Upload(server, true);
  EXPECT_EQ(tablet.Cloud()->Coins(), 750);
}

// What is left of the preferences may be older than the wallet, which is then loaded from its file. The same holds if
// they come from an older backup than the files.
TEST_F(CloudTest, LostOrRestoredPreferencesDoubleNoCoins) {
  for (const bool isBackup : {false, true}) {
    Row server;
    Device phone{.name = "phone", .coins = 1000}, tablet{.name = "tablet"};
    phone.Start(server);
    phone.Upload(server, true);
    const Device former = phone;
    tablet.Start(server);
    tablet.coins += 5000;
    tablet.Upload(server, true);
    phone.Start(server);
    ASSERT_EQ(phone.coins, 6000);
    phone.share = former.share;
    if (isBackup) phone.stamp = former.stamp;
    phone.Do([isBackup] {
      SaveData::FlushLocal(true);
      if (isBackup) SaveVisits::Count(SaveData::Directory());
      Preferences::Set(isBackup ? "SaveVisits" : "PreferencesLackValues", isBackup ? 0 : 1);
      if (isBackup) Preferences::Set("currency", 1000);
      SaveData::Load();
    });
    EXPECT_EQ(phone.coins, 6000);
    phone.Start(server);
    EXPECT_EQ(phone.coins, 6000);
    phone.Upload(server, true);
    EXPECT_EQ(phone.Cloud()->Coins(), 6000);
  }
}

// The first start after an update: what the earlier release has stored only says whether something has changed.
TEST_F(CloudTest, AnUpdateOfTheGameLosesNoCoins) {
  const struct {
    const char* what;
    int agreed, local, cloud, now;
  } cases[] = {{"bought there", 300, 300, 5300, 5300},
               {"spent there", 300, 300, 10, 10},
               {"spent here", 300, 20, 300, 20},
               {"bought there, earned here", 300, 320, 5300, 5300}};
  for (const auto& [what, agreed, local, cloud, now] : cases) {
    SCOPED_TRACE(what);
    const WalletData before = WalletData::FromBalances(agreed, 0);
    CloudSyncState::MarkSynced(account, &before);
    Device phone{.name = "phone", .coins = local, .stamp = Preferences::GetText("VTL_CloudSynced_wallet")};
    Row server{WalletData::FromBalances(cloud, 0).Json(), 1};
    phone.Start(server);
    EXPECT_EQ(phone.coins, now);
    phone.Upload(server, true);
    EXPECT_EQ(phone.Cloud()->Coins(), now);
  }
}

TEST_F(CloudTest, ACopyFromAClockAheadGivesWayToNewerProgress) {
  const auto cloud = Copy<LeagueData>(
      R"({"_schemaVersion":1,"_lastUpdateTime":99999,"CurrentLeague":1,"CurrentRank":90,"WaitingChest":-1})");
  Preferences::Set("Morvik_Leagues_CurrentLeague", 1);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::League(), &cloud), "changed ");
  Preferences::Set("Morvik_Leagues_CurrentRank", 40);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::League(), &cloud), "upload");
  EXPECT_EQ(Preferences::GetInt("Morvik_Leagues_CurrentRank"), 40);
}

TEST_F(CloudTest, AnAbandonedRaceIsNotRestored) {
  PrefsDates::WriteBinary(PlayerPrefsKeys::RACE_START_TIME, now);
  Preferences::Set(PlayerPrefsKeys::RACE_IN_PROGRESS, 1);
  Preferences::Set(PlayerPrefsKeys::RACE_NEXT_TIME_TO_ASK, 20);
  SaveData::FlushLocal(true);
  RaceData& local = SaveData::Race();
  const RaceData cloud = local;
  now += 50;
  Preferences::Delete(PlayerPrefsKeys::RACE_START_TIME);
  Preferences::Delete(PlayerPrefsKeys::RACE_IN_PROGRESS);
  Preferences::Set(PlayerPrefsKeys::RACE_NEXT_TIME_TO_ASK, 17);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_TRUE(CloudReconcile::MergeForUpload(local, &cloud, true));
}

TEST_F(CloudTest, ThreeDevicesReachTheSameStateAndStopUploading) {
  const struct {
    const char *section, *cloud, *devices[3], *all;
  } cases[] = {
      {"stats",
       R"({"_lastUpdateTime":5,"FailsCount":5})",
       {R"({"SessionsCount":1})", R"({"_lastUpdateTime":20,"FailsCount":7})",
        R"({"_lastUpdateTime":3,"SessionsCount":2})"},
       R"({"SessionsCount":2,"FailsCount":7})"},
      {"progress",
       R"({"_lastUpdateTime":5,"MaxLevel":9})",
       {R"({"MaxLevel":9,"DynamicDifficultyState":"a"})",
        R"({"_lastUpdateTime":20,"MaxLevel":9,"DynamicDifficultyState":"b"})",
        R"({"_lastUpdateTime":3,"MaxLevel":9,"DynamicDifficultyState":"c"})"},
       R"({"MaxLevel":9,"DynamicDifficultyState":"b"})"},
      {"missions",  // done on two devices at different times, and taken back in another order
       R"({"Uncompleted":[{"Id":1,"Value":"a"},{"Id":1,"Value":"b"},{"Id":1,"Value":"c"}]})",
       {R"({"_lastUpdateTime":3,"Completed":[{"Id":4,"Value":"a"}]})",
        R"({"_lastUpdateTime":4,"Completed":[{"Id":4,"Value":"b"}]})",
        R"({"_lastUpdateTime":9,"Uncompleted":[{"Id":1,"Value":"b"},{"Id":1,"Value":"c"},{"Id":1,"Value":"d"}]})"},
       R"({"Completed":[{"Id":4,"Value":"b"}],)"
       R"("Uncompleted":[{"Id":1,"Value":"b"},{"Id":1,"Value":"c"},{"Id":1,"Value":"d"}]})"},
      {"missions",  // one device has no counted missions
       R"({"_lastUpdateTime":5,"SingularCurrentIndex":1})",
       {"{}", R"({"_lastUpdateTime":20,"BoosterRvCount":1})", "{}"},
       R"({"SingularCurrentIndex":1,"BoosterRvCount":1})"},
      {"missions",  // counted further on the device that was not used last
       R"({"SingularCurrentEvent":"A","Singular":[{"Event":"A","CurrentCount":1,"TargetCount":6}]})",
       {R"({"_lastUpdateTime":5,"SingularCurrentEvent":"A","Singular":[{"Event":"A","CurrentCount":4,"TargetCount":6}]})",
        R"({"_lastUpdateTime":9,"SingularCurrentEvent":"A","Singular":[{"Event":"A","TargetCount":6}]})", "{}"},
       R"({"SingularCurrentEvent":"A","Singular":[{"Event":"A","CurrentCount":4,"TargetCount":6}]})"},
      {"race",  // refused on one device
       R"({"_lastUpdateTime":5,"NextTimeToAsk":21})",
       {R"({"_lastUpdateTime":10,"NextTimeToAsk":31})", R"({"_lastUpdateTime":20,"NextTimeToAsk":26})", "{}"},
       R"({"NextTimeToAsk":31})"},
      {"race",  // one device has never had this race
       R"({"_lastUpdateTime":900,"StartTimeUtc":900,"InProgress":true,"NextTimeToAsk":20})",
       {R"({"_lastUpdateTime":950,"NextTimeToAsk":9})", "{}", R"({"_lastUpdateTime":960,"NextTimeToAsk":12})"},
       R"({"StartTimeUtc":900,"InProgress":true,"NextTimeToAsk":20})"},
      {"race",  // an earlier release does not store the rivals' pictures
       R"({"StartTimeUtc":10,"PlayerLevelRemaining":1,"Bots":[{"Name":"Ann"},{},{},{}]})",
       {R"({"_lastUpdateTime":5,"StartTimeUtc":10,"PlayerLevelRemaining":2,"Bots":[{"Name":"Ann","Picture":"a"},{},{},{}]})",
        "{}", "{}"},
       R"({"StartTimeUtc":10,"PlayerLevelRemaining":1,"Bots":[{"Name":"Ann","Picture":"a"},{},{},{}]})"},
      {"race",  // one race begun on each of two devices, and the later one given up on the third
       R"({"_lastUpdateTime":80,"StartTimeUtc":10,"InProgress":true,"NextTimeToAsk":20,"PlayerLevelRemaining":1})",
       {R"({"_lastUpdateTime":140,"StartTimeUtc":10,"JustFinished":true,"NextTimeToAsk":20})",
        R"({"_lastUpdateTime":250,"StartTimeUtc":110,"JustFinished":true,"NextTimeToAsk":22})",
        R"({"_lastUpdateTime":120,"NextTimeToAsk":17,"EndedRace":110})"},
       R"({"NextTimeToAsk":17})"},
      {"race",  // a race runs on one device, and an earlier one has ended later on another
       R"({"_lastUpdateTime":250,"StartTimeUtc":200,"InProgress":true,"NextTimeToAsk":22})",
       {R"({"_lastUpdateTime":300,"NextTimeToAsk":30,"EndedRace":100})", "{}", "{}"},
       R"({"StartTimeUtc":200,"InProgress":true,"NextTimeToAsk":22})"},
      {"race",  // the clock was set back between two races
       R"({"_lastUpdateTime":950,"StartTimeUtc":900,"InProgress":true,"NextTimeToAsk":20})",
       {R"({"_lastUpdateTime":960,"StartTimeUtc":500,"InProgress":true,"NextTimeToAsk":30,"EndedRace":900})",
        R"({"_lastUpdateTime":955,"StartTimeUtc":900,"JustFinished":true,"NextTimeToAsk":20})", "{}"},
       R"({"StartTimeUtc":500,"InProgress":true,"NextTimeToAsk":30})"},
      {"race",  // the clock was set back before a race that was given up
       R"({"_lastUpdateTime":510,"StartTimeUtc":500,"InProgress":true,"NextTimeToAsk":30,"EndedRace":900})",
       {R"({"_lastUpdateTime":550,"NextTimeToAsk":20,"EndedRace":500})",
        R"({"_lastUpdateTime":510,"StartTimeUtc":500,"InProgress":true,"NextTimeToAsk":30,"EndedRace":900})", "{}"},
       R"({"NextTimeToAsk":20})"},
      {"collections",  // support has edited the words in the cloud
       R"({"HuntWords":"1"})",
       {"{}", "{}", "{}"},
       "{}"},
      {"profile",  // an earlier release has written the section later, and does not store when the name was chosen
       R"({"_lastUpdateTime":99,"PlayerName":"Ann"})",
       {R"({"_lastUpdateTime":50,"PlayerName":"Bea","NameTime":50})", R"({"_lastUpdateTime":99,"PlayerName":"Ann"})",
        R"({"_lastUpdateTime":99,"PlayerName":"Cid"})"},
       R"({"PlayerName":"Bea"})"},
  };
  for (const auto& [name, first, states, all] : cases) {
    SCOPED_TRACE(name);
    const std::unique_ptr<SaveDataBase> expected = SaveData::Find(name)->MakeNew();
    EXPECT_TRUE(expected->ReadJson(all));
    for (const std::string& device : Settle(name, first, {states[0], states[1], states[2]})) {
      EXPECT_EQ(device, expected->ContentJson());
    }
  }
}

// Support, damage or another release may have written any value.
TEST_F(CloudTest, ThreeDevicesStopUploadingWithAnyValue) {
  const auto valuesLike = [](const std::string& usual) -> std::vector<const char*> {
    if (usual[0] == '"') return {R"("1")", R"("Easter_2026:2,b:x,Easter_2026:3")"};
    if (usual[0] == '[') return {"[1,40]", R"([{"Id":1,"Value":"a"}])", R"([{"Event":"A","TargetCount":6}])"};
    if (usual == "true" || usual == "false") return {"true"};
    return {"1", "700", "-7", "2147483647"};
  };
  for (const std::string& name : SaveData::Names()) {
    if (name == WalletData().Name()) continue;
    for (const auto& [member, usual] : base::JsonMembers(SaveData::Find(name)->MakeNew()->Json())) {
      std::string other = "{}";
      for (const char* value : valuesLike(usual)) {
        const std::string cloud = Format(R"({{"{}":{}}})", member, value);
        SCOPED_TRACE(Format("{}: {}, {}", name, cloud, other));
        Settle(name, cloud, {"{}", other, "{}"});
        other = cloud;
      }
    }
  }
}

TEST_F(CloudTest, AProgressChoiceHoldsForItsAccountUntilProgressIsMade) {
  DevicePlayers::SetCurrent({.account = account});  // a guest's progress would wait, so the choice would hold
  const auto isChosen = [](const char* other) {
    return Format("{}{}", CurrentPlayer::Chosen(account, "") == ProgressPlan::Replace,
                  CurrentPlayer::Chosen(other, "") == ProgressPlan::Replace);
  };
  CurrentPlayer::Choose(game::ProgressPlan::Replace, account);
  EXPECT_EQ(isChosen("ben"), "10");
  SaveData::Wallet().SetCoins(777);  // the server takes long to answer
  EXPECT_EQ(isChosen("ben"), "10");
  CurrentPlayer::ResetStatics();  // the program was killed, and the answer is old
  EXPECT_EQ(isChosen("ben"), "00");
  SaveData::Wallet().SetCoins(WalletData::DefaultCoins);
  EXPECT_EQ(isChosen("ben"), "10");
  CurrentPlayer::Choose(game::ProgressPlan::Merge, "ben");
  EXPECT_EQ(isChosen("ben"), "00");
  EXPECT_EQ(CurrentPlayer::Chosen("ben", ""), ProgressPlan::Merge);
}

TEST_F(CloudTest, TheNextStartRestoresTheRequestedSections) {
  Preferences::Set("currentMaxLevel", 12);
  SaveData::Wallet().SetCoins(777);
  PendingLocalReset::RequestApplyCurrent();
  const std::string progress = SaveData::Progress().Json();
  Preferences::Set("currentMaxLevel", 3);
  SaveData::Wallet().SetCoins(1);
  std::filesystem::remove(Folder() + "/pending/wallet.json");
  EXPECT_TRUE(PendingLocalReset::IsPending());
  PendingLocalReset::ApplyIfPending();
  EXPECT_FALSE(PendingLocalReset::IsPending() || std::filesystem::exists(Folder() + "/pending"));
  EXPECT_EQ(SaveData::Progress().Json(), progress);
  EXPECT_EQ(SaveData::Wallet().Coins(), 1) << "the wallet was not stored for the restore, so it must stay";
}

TEST_F(CloudTest, TheNextStartErasesTheDataOfADeletedAccount) {
  const std::string gone[] = {"currentMaxLevel",
                              "LevelTryCount_NORMAL_14",
                              "Skin1099Unlocked",
                              "SCD_11",
                              "SingularMissionProgress_USE_BOOSTERS",
                              "racersDatas_3_Rank",
                              "racersDatas_3_Picture",
                              "Morvik_Leagues_Chest",
                              "MorvikTevla.RewardedVideo.Owed",
                              "MorvikTevla_Level",
                              "MorvikTevla_HighScore",
                              "last_boss"};
  for (const std::string& key : gone) Preferences::Set(key, 12);
  Preferences::Set("soundsOn", 0);
  SaveData::Wallet().SetCoins(5000);
  Files::Replace(testing::TempDir() + "save/WorldMap.json", "{}");
  PendingLocalReset::RequestWipe();
  const LogCapture log;
  PendingLocalReset::ApplyIfPending();
  PendingLocalReset::ApplyIfPending();
  EXPECT_EQ(log.text, "Info: [PendingLocalReset] Applied wipe at launch\n");
  for (const std::string& key : gone) EXPECT_FALSE(Preferences::Has(key)) << key;
  EXPECT_TRUE(Preferences::Has("soundsOn"));
  EXPECT_FALSE(std::filesystem::exists(testing::TempDir() + "save/WorldMap.json"));
  EXPECT_EQ(SaveData::Wallet().Coins(), 100);
}

// Values that outlive the account would belong to the next player.
TEST_F(CloudTest, AWipeErasesAllPreferencesOfThePlayer) {
  constexpr std::string_view ofTheDevice[] = {"soundsOn",
                                              "vortelHaptics",
                                              "ScreenShotNumber",
                                              "Morvik_DynamicLeaderboard_CountryCode",
                                              "MasterPaidOrders",
                                              "MissionsDebug",
                                              "MissionsForced",
                                              "Vortel_Debug_ChestLevelInterval",
                                              "Morvik_Debug_LeagueRankIncrease",
                                              "ArcadeCrossPromo.LastSession",
                                              "ArcadeCrossPromo.LastTime"};
  const std::string header = Files::Read("game/common/helpers/PlayerPrefsKeys.h");
  const std::regex named(R"re((\w+)(?: = |\{)"([^"]+)")re"), ofSeveral("PREFIX|SUFFIX|CHALLENGE");
  std::vector<std::string> keys;
  for (std::sregex_iterator it(header.begin(), header.end(), named), end; it != end; ++it) {
    const bool isWhole = !std::regex_search(it->str(1), ofSeveral);
    if (isWhole && !std::ranges::count(ofTheDevice, it->str(2))) keys.push_back(it->str(2));
  }
  ASSERT_GT(keys.size(), 50u);
  for (const std::string& key : keys) Preferences::Set(key, 1);
  LocalProgressWipe::Run();
  std::erase_if(keys, [](const std::string& key) { return !Preferences::Has(key); });
  EXPECT_THAT(keys, testing::IsEmpty())
      << "these keys survived the wipe. If they belong to the device, add them to this test";
}

// The server may still have the account after a deletion. Then the player may sign in to it again.
TEST_F(CloudTest, ADeletedAccountThatStillExistsKeepsItsWallet) {
  Row server;
  Device phone{.name = "phone", .coins = 5000};
  phone.Start(server);
  phone.Upload(server, true);
  phone.Do([] {
    PendingLocalReset::RequestWipe();
    PendingLocalReset::ApplyIfPending();
  });
  ASSERT_EQ(phone.coins, WalletData::DefaultCoins);
  phone.Start(server);
  EXPECT_EQ(phone.coins, 5000);
}

TEST_F(CloudTest, AnUnknownPendingRequestIsDropped) {
  for (const int request : {-1, 7}) {
    SaveData::Wallet().SetCoins(777);
    Preferences::Set("VTL_PendingLocalReset", request);
    PendingLocalReset::ApplyIfPending();
    EXPECT_FALSE(PendingLocalReset::IsPending());
    EXPECT_EQ(SaveData::Wallet().Coins(), 777) << request;
  }
}

}  // namespace
}  // namespace game
