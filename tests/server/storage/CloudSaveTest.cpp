#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "server/storage/cloudsave/CloudSaveFacade.h"
#include "server/storage/cloudsave/CloudSaveRetry.h"
#include "tests/server/support/FakeTime.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;

namespace {
class OldSave : public ILegacySaveReader {
 public:
  StorageType TargetType() const override { return StorageType::Of<Purse>(); }
  bool TryRead(IStorageObject& target) override {
    static_cast<Purse&>(target).coins = 77;
    return true;
  }
};

struct CloudSave : testing::Test {
  CloudSave() {
    engine::Preferences::Delete("CloudSave.LegacyImported");
    time.Finish(device.player->SignIn("7"));
  }
  void Begin(bool hasOldSave) {
    facade = std::make_shared<CloudSaveFacade>(device.storage, CloudSaveOptions(),
                                               hasOldSave ? std::make_shared<OldSave>() : nullptr);
    facade->DecisionTaken.Add([this] { ++decisions; });
    time.Finish(facade->LoadLocalAsync());
  }
  int Coins() { return time.Finish(device->LoadAsync<Purse>())->coins; }

  FakeTime time;
  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInStorage storage{server};
  StorageDevice device{server};
  std::shared_ptr<CloudSaveFacade> facade;
  int decisions = 0;
};

TEST_F(CloudSave, NothingIsWrittenBeforeTheDecision) {
  Begin(false);
  time.Finish(device->LoadAsync<Purse>())->coins = 5;
  facade->MarkDirty(StorageType::Of<Purse>());
  EXPECT_EQ(time.Finish(facade->FlushNowAsync()).Status, FlushStatus::Failed);
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_EQ(decisions, 1);
  EXPECT_EQ(time.Finish(facade->CheckpointAsync()).Status, FlushStatus::Success);
  facade->HoldUntilReload();
  EXPECT_EQ(time.Finish(facade->CheckpointAsync()).Status, FlushStatus::Failed);
  time.Finish(facade->DecideNowAsync());
  EXPECT_EQ(decisions, 2);
}

TEST_F(CloudSave, AnOlderSaveIsImportedOnceUnlessTheAccountHasData) {
  Begin(true);
  EXPECT_FALSE(time.Finish(facade->PrepareAsync(false)));
  EXPECT_FALSE(facade->IsDecided()) << "only the server can tell";
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(facade->IsDecided());
  EXPECT_TRUE(LegacySaveImport::IsDone());
  EXPECT_NE(storage.Find("7", "purse")->data.find("77"), std::string::npos);

  engine::Preferences::Delete("CloudSave.LegacyImported");
  storage.Put("8", "purse", {.sequence = 3, .data = R"({"coins":5})"});
  time.Finish(device.player->SignIn("8"));
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  Begin(true);
  EXPECT_EQ(Coins(), 77);
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(LegacySaveImport::IsDone());
  EXPECT_EQ(Coins(), 5);
}

TEST_F(CloudSave, WhoPlaysOnWhileAnOlderSaveIsImportedLosesNothing) {
  Begin(true);
  server->Next(StandInStorage::get, Fault::Slow(3), 2);
  const auto preparing = facade->PrepareAsync(true);
  time.Pass(2);
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  purse->coins += 5;
  facade->MarkDirty(StorageType::Of<Purse>());
  time.Finish(preparing);
  EXPECT_TRUE(LegacySaveImport::IsDone());
  time.Finish(facade->CheckpointAsync());
  EXPECT_EQ(Coins(), 82);
  EXPECT_NE(storage.Find("7", "purse")->data.find("82"), std::string::npos);
}

TEST_F(CloudSave, AnOlderSaveIsImportedOnceThereIsSpace) {
  Begin(true);
  device.RefuseWrites({std::filesystem::path(device.FileOf("purse")).filename()});
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_FALSE(LegacySaveImport::IsDone());
  device.RepairDisk();
  device.Restart();
  Begin(true);
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(LegacySaveImport::IsDone());
  EXPECT_EQ(Coins(), 77);
}

TEST_F(CloudSave, OfflineItIsDecidedWithoutTheServerWhenNobodyWaitsAnyLonger) {
  Begin(true);
  server->Next(StandInStorage::synchronize, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_FALSE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_FALSE(facade->IsDecided());
  time.Finish(facade->DecideNowAsync());
  EXPECT_TRUE(facade->IsDecided());
  EXPECT_TRUE(LegacySaveImport::IsDone()) << "it is safe on the device";
  EXPECT_EQ(Coins(), 77);
}

TEST(CloudSaveTimes, ItIsTriedAgainLessAndLessOftenAndDecidedOnce) {
  FakeTime time;
  const base::CancellationSource lifetime;
  const auto retry = std::make_shared<CloudSaveRetry>();
  std::vector<int> tries;
  const double start = base::Uptime();
  std::function<void()> again = [&] {
    const auto fail = [&] {
      tries.push_back(static_cast<int>(std::lround(base::Uptime() - start)));
      again();
    };
    retry->Schedule([&] { return tries.size() < 7; }, fail, lifetime.Token());
    retry->Schedule([] { return true; }, [] { ADD_FAILURE() << "one wait at a time"; }, lifetime.Token());
  };
  again();
  time.Pass(2000);
  EXPECT_EQ(tries, (std::vector{15, 45, 105, 225, 465, 765, 1065}));

  CloudSaveDecisionTimer timer;
  int decisions = 0;
  const auto arm = [&] {
    const auto decide = [&](base::CancellationToken) -> base::SharedTask<> {
      ++decisions;
      co_return;
    };
    timer.Arm([] { return true; }, decide, 10, lifetime.Token());
  };
  arm();
  time.Pass(8);
  arm();
  time.Pass(8);
  EXPECT_EQ(decisions, 0) << "the time begins anew";
  time.Pass(8);
  EXPECT_EQ(decisions, 1);
  arm();
  lifetime.Cancel();
  time.Pass(20);
  EXPECT_EQ(decisions, 1);
}
}  // namespace
