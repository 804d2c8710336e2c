#include "SaveTest.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"
#include "game/save/SaveData.h"
#include "game/save/SaveDataHost.h"
#include "game/save/SaveFileStore.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"

namespace game {
namespace {
using testing::HasSubstr;

TEST_F(SaveTest, TheFirstLaunchWritesEverySection) {
  Load();
  EXPECT_TRUE(SaveData::IsFresh());
  EXPECT_EQ(SaveData::Wallet().Coins(), 100);
  EXPECT_FALSE(Preferences::Has("currency"));
  EXPECT_EQ(Preferences::GetInt("SaveMigrationVersion"), 2);
  for (const char* name :
       {"progress", "wallet", "skins", "collections", "missions", "race", "league", "profile", "stats", "onboarding"}) {
    EXPECT_THAT(FileOf(name), testing::StartsWith(R"({"_schemaVersion":1,"_version":1,"_lastUpdateTime":600,)"));
  }
  EXPECT_EQ(SaveData::Find("nothing"), nullptr);
}

TEST_F(SaveTest, MigrationUsesSectionFilesOnlyFromTheirVersionOn) {
  Load();
  SaveData::Wallet().SetGems(7);
  Preferences::Set("sessionsCount", 4);
  SaveData::FlushLocal(true);
  Preferences::DeleteAll();

  const struct {
    int version, gems, sessions;
  } cases[] = {{2, 7, 4}, {1, 7, 0}, {0, 0, 0}};  // the rest is rebuilt from the preferences, which are empty
  for (const auto& [version, gems, sessions] : cases) {
    Preferences::Set("SaveMigrationVersion", version);
    Load();
    EXPECT_EQ(SaveData::Wallet().Gems(), gems) << version;
    EXPECT_EQ(SaveData::Stats().SessionsCount, sessions) << version;
    EXPECT_EQ(Preferences::GetInt("SaveMigrationVersion"), 2);
  }
}

TEST_F(SaveTest, AFlushIncludesPreferencesOnlyWithARefresh) {
  Load();
  Preferences::Set("currentLevel", 12);
  SaveData::FlushLocal(false);
  EXPECT_THAT(FileOf("progress"), HasSubstr(R"("CurrentLevel":0)"));
  SaveData::FlushLocal(true);
  EXPECT_THAT(FileOf("progress"), HasSubstr(R"("CurrentLevel":12)"));
  EXPECT_THAT(FileOf("progress"), HasSubstr(R"("_version":2)"));
}

TEST_F(SaveTest, ADamagedFileIsReplacedByItsBackup) {
  Load();
  SaveData::Wallet().SetCoins(250);
  SaveData::FlushLocal(false);
  SaveData::Wallet().SetCoins(300);
  SaveData::FlushLocal(false);
  SaveData::Unload();
  Preferences::Delete("currency");

  Files::Replace(PathOf("stats"), "  ");
  std::filesystem::resize_file(PathOf("wallet"), 1);
  const LogCapture log;
  EXPECT_EQ(SaveData::Wallet().Coins(), 250);
  EXPECT_THAT(log.text, HasSubstr("[SaveData] Could not read " + PathOf("wallet") + ": "));
  EXPECT_EQ(std::count(log.text.begin(), log.text.end(), '\n'), 1) << log.text;
}

TEST_F(SaveTest, ImpossibleValuesAreBroughtIntoRange) {
  const struct {
    const char* key;
    int stored, read;
  } cases[] = {{"currentLevel", -3, 0},
               {"currentMaxLevel", 2147483647, ProgressData::LastLevel},
               {"currency", -50, 0},
               {"Morvik_Total_Collected_Key", 1'000'000, CollectionsData::MostKeys}};
  Load();
  for (const auto& [key, stored, read] : cases) Preferences::Set(key, stored);
  const LogCapture log;
  Load();
  for (const auto& [key, stored, read] : cases) EXPECT_EQ(Preferences::GetInt(key), read) << key;
  EXPECT_EQ(SaveData::Progress().MaxLevel, ProgressData::LastLevel);
  EXPECT_THAT(log.text, HasSubstr("[SaveData] progress had impossible values, which were corrected."));
  ProgressData cloud;
  EXPECT_TRUE(cloud.ReadJson(R"({"CurrentLevel":-3,"MaxLevel":2000000000})"));
  EXPECT_EQ(cloud.CurrentLevel, 0);
  EXPECT_EQ(cloud.MaxLevel, ProgressData::LastLevel);

  RaceData race;
  SkinsData skins;
  for (const char* when : {"9223372036854775807", "253402300800", "-1"}) {
    EXPECT_TRUE(race.ReadJson(base::Format(R"({{"StartTimeUtc":{}}})", when)));
    EXPECT_TRUE(skins.ReadJson(base::Format(R"({{"ClickedRvTimerUtc":{}}})", when)));
    EXPECT_EQ(race.StartTimeUtc + skins.ClickedRvTimerUtc, 0) << when;
  }
}

TEST_F(SaveTest, ADamagedTimestampDoesNotCountAsTheLatest) {
  Load();
  ProfileData& own = SaveData::Profile();
  for (const char* when : {"9223372036854775807", "253402300800", "-1"}) {
    const std::string text = base::Format(R"({{"_lastUpdateTime":{},"NameTime":{},"PlayerName":"Ann"}})", when, when);
    ProfileData damaged;
    EXPECT_TRUE(damaged.ReadJson(text));
    EXPECT_EQ(damaged.LastUpdateTime(), 0) << when;
    CloudWallet wallet;
    EXPECT_TRUE(wallet.ReadJson(text));
    EXPECT_EQ(wallet.LastUpdateTime(), 0) << when;
    Preferences::Set("PlayerProfile.name", base::Format("Bea {}", when));
    SaveData::FlushLocal(true);
    own.MergeWith(&damaged);
    EXPECT_EQ(own.PlayerName, base::Format("Bea {}", when));
  }
}

TEST_F(SaveTest, ListsAreSortedWithoutDuplicates) {
  SkinsData skins;
  EXPECT_TRUE(skins.ReadJson(R"({"Unlocked":[7,2,1,2],"RvCounts":[{"Id":5,"Count":1},{"Id":3},{"Id":5,"Count":4}]})"));
  EXPECT_EQ(skins.Unlocked, (std::vector{1, 2, 7}));
  EXPECT_EQ(skins.RvCounts, (std::vector<SkinsData::IdCount>{{3, 0}, {5, 4}}));
  EXPECT_FALSE(skins.BringIntoRange());
  MissionsData missions;
  EXPECT_TRUE(missions.ReadJson(R"({"Completed":[{"Id":9,"Value":"a"},{"Id":4},{"Id":9,"Value":"b"}]})"));
  EXPECT_EQ(missions.Completed, (std::vector<MissionsData::Completion>{{4, ""}, {9, "a"}}));
  RaceData race;
  EXPECT_TRUE(race.ReadJson(R"({"Bots":[{"Name":"Ann"}]})"));
  EXPECT_EQ(race.Bots.size(), 4u);
}

TEST_F(SaveTest, LoadImportsThePreferences) {
  Preferences::Set("didFirstMissionLevel", 0);
  SaveData::Load();
  EXPECT_TRUE(SaveData::Onboarding().DidFirstMissionLevel)
      << "the flag counts as set if its key exists, whatever its value";
}

TEST_F(SaveTest, AFailedWriteIsRetriedAndLoggedOnce) {
  Load();
  SaveData::Wallet().SetCoins(250);
  Preferences::Set("sessionsCount", 4);
  SaveData::SetDirectory("/proc/nowhere");
  {
    const LogCapture log;
    SaveData::FlushLocal(true);
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 2)
        << "each section that could not be written must be logged: " << log.text;
    EXPECT_THAT(log.text, HasSubstr("Error: [SaveData] Could not store wallet: "));
    SaveData::FlushLocal(true);
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 2) << "a repeated failure must be logged once: " << log.text;
    SaveData::SetDirectory("/dev/null/nowhere");
    SaveData::FlushLocal(true);
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 4) << "a new reason must be logged: " << log.text;
    EXPECT_TRUE(SaveData::IsDirty(SaveData::Wallet()));

    ProgressData other;
    other.MaxLevel = 9;
    EXPECT_ANY_THROW(SaveData::Replace(other));
    EXPECT_TRUE(SaveData::IsDirty(SaveData::Progress()));
  }
  int saved = 0;
  const Subscription subscription = SaveData::Saved.Add([&](const SaveDataBase&) { ++saved; });
  SaveData::SetDirectory(Folder());
  SaveData::FlushLocal(false);
  SaveData::Saved.Remove(subscription);
  EXPECT_EQ(saved, 3);
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_coins":250)"));
  EXPECT_THAT(FileOf("progress"), HasSubstr(R"("MaxLevel":9)"));
}

TEST_F(SaveTest, ChangingACopyOfASectionWritesNothing) {
  Load();
  WalletData copy = SaveData::Wallet();
  copy.SetGems(7);
  SaveData::FlushLocal(false);
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_gems":0)"));
}

TEST_F(SaveTest, ASavedSubscriberMayUnloadTheSave) {
  Load();
  SaveData::Wallet().SetCoins(250);
  Preferences::Set("sessionsCount", 4);
  int saved = 0;
  std::string heard;
  const Subscription subscription = SaveData::Saved.Add([&](const SaveDataBase&) {
    ++saved;
    SaveData::Unload();
  });
  const Subscription other = SaveData::Saved.Add([&](const SaveDataBase& section) { heard += section.Json(); });
  SaveData::FlushLocal(true);
  SaveData::Saved.Remove(subscription);
  SaveData::Saved.Remove(other);
  EXPECT_EQ(saved, 1);
  EXPECT_EQ(heard, FileOf("wallet")) << "later subscribers must still get the section";
  EXPECT_FALSE(SaveData::IsLoaded());
  EXPECT_EQ(SaveData::Wallet().Coins(), 250);
}

TEST_F(SaveTest, UnloadingInASavedSubscriberAllowsReplaceAndDeleteAll) {
  Load();
  const Subscription subscription = SaveData::Saved.Add([](const SaveDataBase&) { SaveData::Unload(); });
  SaveData::Wallet().SetCoins(250);
  SaveData::FlushSoon();
  StatsData incoming;
  incoming.FailsCount = 3;
  SaveData::Replace(incoming);
  EXPECT_EQ(FileOf("stats"), incoming.Json());
  EXPECT_EQ(SaveData::Wallet().Coins(), 250);

  SaveData::Wallet().SetCoins(300);
  SaveData::FlushSoon();
  SaveData::DeleteAll();
  SaveData::Saved.Remove(subscription);
  EXPECT_TRUE(std::filesystem::is_empty(Folder()));
  EXPECT_TRUE(SaveData::IsFresh());
}

TEST_F(SaveTest, UnloadingInASavedSubscriberKeepsAMergedSection) {
  Load();
  const Subscription subscription = SaveData::Saved.Add([](const SaveDataBase&) { SaveData::Unload(); });
  SaveData::Wallet().SetCoins(250);
  SaveData::FlushSoon();
  SaveData::Progress().MaxLevel = 9;
  SaveData::CommitMerged(SaveData::Progress());
  SaveData::Saved.Remove(subscription);
  EXPECT_THAT(FileOf("progress"), HasSubstr(R"("MaxLevel":9)"));
}

TEST_F(SaveTest, ASavedSubscriberMayRequestTheNextWrite) {
  Load();
  const Subscription subscription = SaveData::Saved.Add([](const SaveDataBase&) {
    SaveData::Wallet().SetGems(SaveData::Wallet().Gems() + 1);
    SaveData::FlushSoon();
  });
  for (int i = 0; i < 20; ++i) {
    SaveData::Wallet().SetCoins(250 + i);
    SaveData::FlushSoon();
    SaveData::Unload();
    MainThread::RunPosted();
  }
  SaveData::Saved.Remove(subscription);
  Load();
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_coins":269,"_gems":20,)"));
}

TEST_F(SaveTest, LaterWritesWinOverBackgroundWrites) {
  Load();
  for (int coins = 1000; coins < 1100; ++coins) {
    SaveData::Wallet().SetCoins(coins);
    SaveData::FlushSoon();
    MainThread::RunPosted();
    SaveData::Wallet().SetCoins(-coins);
    if (coins % 3 == 0) SaveData::FlushLocal(false);
  }
  SaveData::FlushLocal(false);
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_coins":-1099)"));
}

TEST_F(SaveTest, AChangeIsWrittenWhileTheScreenRests) {
  Load();
  SaveDataHost::Create(Scenes::Active());
  Loop::RunFrame(0.1);
  SaveData::Wallet().SetCoins(250);
  Clock::StandStill(SaveDataHost::FlushIntervalSeconds);
  Loop::RunFrame(0.1);
  SaveData::Unload();  // finishes running writes, and starts none
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_coins":250)"));
  Loop::Quit();
}

struct WinsWhenPaused : engine::Component {
  void OnPause(bool) override { SaveData::Wallet().SetCoins(250); }
};

TEST_F(SaveTest, AChangeDuringThePauseCallbackIsWritten) {
  Load();
  SaveDataHost::Create(Scenes::Active());
  Scenes::Active().AddObject("Ball").Add<WinsWhenPaused>();
  Loop::RunFrame(0.1);
  World::Pause(true);
  EXPECT_THAT(FileOf("wallet"), HasSubstr(R"("_coins":250)"));
  Loop::Quit();
}

using SaveDeathTest = SaveTest;  // runs first, while there is only one thread

// After a kill within the frame, the file would otherwise have coins that the preferences do not have yet.
TEST_F(SaveDeathTest, FilesAreWrittenAfterThePreferencesOfTheirFrame) {
  Load();
  const auto play = [] {
    StepTasks(0);  // from here on, background work only runs in these calls
    SaveData::Wallet().SetCoins(150);
    SaveData::FlushSoon();
    StepTasks(0);
    const std::string inThisFrame = FileOf("wallet");
    MainThread::RunPosted();
    StepTasks(0);
    const std::string inTheNextFrame = FileOf("wallet");
    std::fputs((inThisFrame + " then " + inTheNextFrame).c_str(), stderr);
    std::_Exit(0);
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), R"("_coins":100,.* then .*"_coins":150,)");
}

TEST_F(SaveTest, ReplaceLeavesNothingOfTheOldSection) {
  Preferences::Set("SkinSelected", 5);
  SaveData::Load();
  SaveData::Replace(SkinsData());
  EXPECT_FALSE(Preferences::Has("SkinSelected"));
  SaveData::Missions().Completed = {{5, "done"}};
  SaveData::Commit(SaveData::Missions());
  SaveData::Replace(MissionsData());
  EXPECT_FALSE(Preferences::Has("MissionsCompleted_5"));
  SaveData::FlushLocal(true);
  EXPECT_TRUE(SaveData::Skins().IsEmpty());
}

// The chest waits only on this device, so the sections cannot bring it back.
TEST_F(SaveTest, AChestWithOnlyCoinsStaysWhenNewsFromAnotherDeviceArrives) {
  Preferences::Set(PlayerPrefsKeys::LEAGUE_CHEST, 5);
  Preferences::Set(PlayerPrefsKeys::LEAGUE_CHEST_COINS_ONLY, 1);
  SaveData::Load();
  PendingLocalReset::RequestApplyCurrent();
  PendingLocalReset::ApplyIfPending();
  EXPECT_EQ(Preferences::GetInt(PlayerPrefsKeys::LEAGUE_CHEST), 5);
  EXPECT_EQ(Preferences::GetInt(PlayerPrefsKeys::LEAGUE_CHEST_COINS_ONLY), 1);
}

// On two devices, one of them offline, the prize would be paid twice.
TEST_F(SaveTest, ThePrizeOfARaceWaitsOnlyOnTheDeviceWhereTheRaceHasEnded) {
  using Keys = PlayerPrefsKeys;
  PrefsDates::WriteBinary(Keys::RACE_START_TIME, now);
  Preferences::Set(Keys::RACE_IN_PROGRESS, 1);
  SaveData::Load();
  const RaceData running = SaveData::Race();
  Preferences::Set(Keys::RACE_IN_PROGRESS, 0);
  Preferences::Set(Keys::RACE_JUST_FINISHED, 1);
  Preferences::Set(Keys::RACE_PLAYER_RANK, 2);
  SaveData::FlushLocal(true);
  const RaceData over = SaveData::Race();
  SaveData::Replace(running);  // news from the other device
  SaveData::FlushLocal(true);
  EXPECT_EQ(Preferences::GetInt(Keys::RACE_JUST_FINISHED), 1);
  EXPECT_EQ(Preferences::GetInt(Keys::RACE_PLAYER_RANK), 2);

  Preferences::DeleteAll();  // on the other device, where the race still runs
  RaceData there = running;
  there.MergeWith(&over);
  there.WriteToPlayerPrefs();
  EXPECT_EQ(Preferences::GetInt(Keys::RACE_JUST_FINISHED) + Preferences::GetInt(Keys::RACE_IN_PROGRESS), 0);
}

TEST_F(SaveTest, TheLevelWhereZonesAppearedIsRestoredIfThePlayerHasSeenThem) {
  for (const bool hasSeen : {false, true}) {
    Preferences::DeleteAll();
    if (hasSeen) Preferences::Set("userZoningAppeaLevel", 0);  // from the beginning
    ProgressData here, onOtherPhone;
    here.ImportFromPlayerPrefs();
    onOtherPhone.MaxLevel = 30;
    here.Merge(onOtherPhone);
    Preferences::DeleteAll();
    here.WriteToPlayerPrefs();
    EXPECT_EQ(Preferences::GetInt("currentMaxLevel"), 30);
    EXPECT_EQ(Preferences::Has("userZoningAppeaLevel"), hasSeen);
  }
}

TEST_F(SaveTest, ReplaceKeepsTheIncomingVersionAndTime) {
  Load();
  StatsData incoming;
  ASSERT_TRUE(incoming.ReadJson(R"({"_version":1,"_lastUpdateTime":5,"FailsCount":3})"));
  now = 900;
  SaveData::Replace(incoming);
  EXPECT_EQ(FileOf("stats"), incoming.Json());
  EXPECT_EQ(Preferences::GetInt("FailsCount"), 3);
  EXPECT_FALSE(SaveData::IsDirty(SaveData::Stats()));
}

TEST_F(SaveTest, DeleteAllRestoresTheStateOfTheFirstLaunch) {
  Load();
  SaveData::Wallet().SetCoins(5);
  Preferences::Set("bestScore.long", std::string("99"));
  Preferences::Set("soundsOn", 0);
  SaveData::FlushLocal(true);
  SaveData::DeleteAll();
  EXPECT_EQ(SaveData::Wallet().Coins(), 100);
  EXPECT_TRUE(std::filesystem::is_empty(Folder()));
  EXPECT_FALSE(Preferences::Has("currency") || Preferences::Has("bestScore.long"));
  EXPECT_TRUE(Preferences::Has("soundsOn"));
  Load();
  EXPECT_TRUE(SaveData::IsFresh());
  EXPECT_TRUE(SaveFileStore::Exists(Folder(), "wallet"));
}

}  // namespace
}  // namespace game
