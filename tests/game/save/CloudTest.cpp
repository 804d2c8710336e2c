// The save's meeting with its copy in the cloud, and what waits for the next start.
#include "SaveTest.h"
#include "game/save/CloudReconcile.h"
#include "game/save/CloudSyncState.h"
#include "game/save/LeagueData.h"
#include "game/save/LocalProgressWipe.h"
#include "game/save/MissionsData.h"
#include "game/save/PendingLocalReset.h"
#include "game/save/ProgressData.h"
#include "game/save/StatsData.h"
#include "game/save/WalletData.h"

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
};

TEST_F(CloudTest, RestoresWhatIsBetter) {
  ProgressData& local = SaveData::Progress();
  EXPECT_EQ(Restore(local, nullptr, false), "");
  Preferences::Set("currentMaxLevel", 10);
  Preferences::Set("bestScore", 900);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(local, nullptr, false), "upload");
  EXPECT_EQ(Restore(local, nullptr), "") << "the cloud says that it has something, and does not give it";
  const auto newer = Copy<ProgressData>(R"({"_schemaVersion":2,"MaxLevel":99})");
  EXPECT_EQ(Restore(local, &newer, true, true), "");
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &newer, true), nullptr);

  const auto cloud = Copy<ProgressData>(R"({"_schemaVersion":1,"_version":8,"MaxLevel":20,"BestScore":5})");
  const auto upload = CloudReconcile::MergeForUpload(local, &cloud, true);
  ASSERT_TRUE(upload);
  EXPECT_THAT(upload->Json(), HasSubstr(R"("MaxLevel":20)"));
  EXPECT_EQ(Preferences::GetInt("currentMaxLevel"), 10) << "an upload changes nothing here";
  EXPECT_EQ(Restore(local, &cloud), "changed upload");
  EXPECT_EQ(Preferences::GetInt("currentMaxLevel"), 20);
  EXPECT_EQ(Preferences::GetInt("bestScore"), 900);

  EXPECT_EQ(Restore(local, &cloud, true, true), "changed ");
  EXPECT_EQ(Preferences::GetInt("bestScore"), 5);
  EXPECT_EQ(local.Version(), 8);
  EXPECT_EQ(Restore(local, &cloud, true, true), "");
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &cloud, true), nullptr);
}

TEST_F(CloudTest, EqualContentIsNotSentAgain) {
  const auto one = Copy<MissionsData>(R"({"Completed":[{"Id":4,"Value":"5"}],"Uncompleted":[{"Id":4,"Value":"5"}]})");
  const auto other = Copy<MissionsData>(one.Json());
  EXPECT_EQ(CloudReconcile::MergeForUpload(one, &other, true), nullptr);
}

TEST_F(CloudTest, AWalletThatWasSpentIsNotTakenForANewOne) {
  WalletData& local = SaveData::Wallet();
  local.SetCoins(400);
  const auto cloud = WalletData::FromBalances(400, 0);
  CloudSyncState::MarkSynced(account, &local);
  local.SetCoins(WalletData::DefaultCoins);
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), WalletData::DefaultCoins);
  const auto upload = CloudReconcile::MergeForUpload(local, &cloud, true, true);
  ASSERT_TRUE(upload);
  EXPECT_TRUE(upload->ContentEquals(&local));
  EXPECT_EQ(CloudReconcile::MergeForUpload(local, &cloud, true, false), nullptr) << "a new player's";
}

TEST_F(CloudTest, TheWalletIsThatOfTheCloudUnlessItHasChangedHere) {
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
  EXPECT_EQ(Preferences::GetText("VTL_CloudSynced_wallet"), "ann|e2ce76591ffe5280") << "as other releases write it";
  local.SetCoins(350);
  EXPECT_TRUE(CloudSyncState::LocalChangedSinceSync(account, local));
  EXPECT_FALSE(CloudSyncState::LocalChangedSinceSync("an", local)) << "of another account";
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), 350);

  local.SetCoins(WalletData::DefaultCoins);  // all spent: it looks like a new one
  EXPECT_EQ(Restore(local, &cloud), "upload");
  EXPECT_EQ(local.Coins(), WalletData::DefaultCoins);
  const auto upload = CloudReconcile::MergeForUpload(local, &cloud, true, true);
  ASSERT_TRUE(upload);
  EXPECT_TRUE(upload->ContentEquals(&local));
}

TEST_F(CloudTest, ACopyFromAClockThatWasAheadGivesWayToWhatIsNew) {
  const auto cloud =
      Copy<LeagueData>(R"({"_schemaVersion":1,"_lastUpdateTime":99999,"CurrentLeague":1,"CurrentRank":90})");
  Preferences::Set("Morvik_Leagues_CurrentLeague", 1);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::League(), &cloud), "changed ");
  Preferences::Set("Morvik_Leagues_CurrentRank", 40);
  SaveData::FlushLocal(true);
  EXPECT_EQ(Restore(SaveData::League(), &cloud), "upload");
  EXPECT_EQ(Preferences::GetInt("Morvik_Leagues_CurrentRank"), 40);
}

TEST_F(CloudTest, OnlyTheAccountThatWasSwitchedToReplaces) {
  const struct {
    const char* pending;
    bool replaces;
  } cases[] = {{"", false}, {"ben", false}, {"ann", true}, {"1", true}};
  for (const auto& [pending, replaces] : cases) {
    CloudSyncState::SetReplacePendingFor(pending);
    EXPECT_EQ(CloudSyncState::IsReplacePendingFor(account), replaces) << pending;
  }
}

TEST_F(CloudTest, TheNextStartBringsBackWhatTheCloudGave) {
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
  EXPECT_EQ(SaveData::Wallet().Coins(), 1) << "there was no copy of it";
}

TEST_F(CloudTest, TheNextStartErasesADeletedAccount) {
  const std::string gone[] = {"currentMaxLevel",
                              "LevelTryCount_NORMAL_14",
                              "Skin1099Unlocked",
                              "SCD_11",
                              "SingularMissionProgress_USE_BOOSTERS",
                              "racersDatas_3_Rank",
                              "racersDatas_3_Picture",
                              "Morvik_Leagues_Chest",
                              "MorvikTevla.RewardedVideo.Owed",
                              "last_boss"};
  for (const std::string& key : gone) Preferences::Set(key, 12);
  Preferences::Set("LevelTryCount_NORMAL_15", 1);
  Preferences::Set("isMusicOn", 0);
  SaveData::Wallet().SetCoins(5000);
  Files::Replace(testing::TempDir() + "save/WorldMap.json", "{}");
  PendingLocalReset::RequestWipe();
  const LogCapture log;
  PendingLocalReset::ApplyIfPending();
  PendingLocalReset::ApplyIfPending();
  EXPECT_EQ(log.text, "Info: [PendingLocalReset] Applied wipe at launch\n");
  for (const std::string& key : gone) EXPECT_FALSE(Preferences::Has(key)) << key;
  EXPECT_THAT(LocalProgressWipe::StaticKeys(), testing::Contains("Morvik_DynamicLeaderboard_CurrentScore.long"));
  EXPECT_TRUE(Preferences::Has("LevelTryCount_NORMAL_15") && Preferences::Has("isMusicOn"));
  EXPECT_FALSE(std::filesystem::exists(testing::TempDir() + "save/WorldMap.json"));
  EXPECT_EQ(SaveData::Wallet().Coins(), 100);
}

TEST_F(CloudTest, ARequestThatNobodyKnowsCostsNothing) {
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
