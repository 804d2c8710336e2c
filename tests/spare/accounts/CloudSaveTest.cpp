#include <gtest/gtest.h>

#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/accounts/CloudObjects.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "spare/accounts/CloudSaveBehaviour.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

namespace game {
namespace {

class SavingOnPause : public CloudSaveBehaviour {
  void Configure(server::CloudSaveOptions& options) override { options.FlushOnPause = true; }
};

class OldSave : public server::ILegacySaveReader {
  server::StorageType TargetType() const override { return server::StorageType::Of<WalletCloudObject>(); }
  bool TryRead(server::IStorageObject& target) override {
    static_cast<WalletCloudObject&>(target).Json = "old";
    return true;
  }
};
class Importing : public SavingOnPause {
  std::shared_ptr<server::ILegacySaveReader> CreateLegacyReader() override { return std::make_shared<OldSave>(); }
};

struct CloudSave : testing::Test {
  CloudSave() { Files::SetPlayerFolder(testing::TempDir() + "cloudsave"); }
  ~CloudSave() override {
    Loop::Quit();
    CloudSaveBehaviour::ResetStatics();
  }
  void Run(double seconds) {
    for (double end = seconds; end > 0; end -= 0.1) {
      time.Pass(0.1);
      Loop::RunFrame(0.1);
    }
  }
  FakeTime time;
  TestClient client;
};

TEST_F(CloudSave, SavesAtIntervalsAndOnAPauseForTheSignedInAccount) {
  int ready = 0;
  CloudSaveBehaviour::Ready.Add([&] { ++ready; });
  Scenes::Active().AddObject("cloud save").Add<SavingOnPause>();
  Scenes::Active().AddObject("another").Add<CloudSaveBehaviour>();
  Run(0.5);
  EXPECT_EQ(ready, 1);
  time.WaitFor(client.player->SignIn("7"));
  Run(0.5);
  const auto facade = CloudSaveBehaviour::Facade();
  ASSERT_TRUE(facade && facade->IsDecided());
  EXPECT_EQ(ready, 2);

  const auto wallet = time.Finish(client.storage->LoadAsync<WalletCloudObject>());
  wallet->Json = "{}";
  facade->MarkDirty(server::StorageType::Of<WalletCloudObject>());
  Run(8);
  Clock::StandStill(8);  // the player does not touch a calm screen
  Run(0.5);
  EXPECT_EQ(client.storage->Flushed(server::StorageType::Of<WalletCloudObject>()),
            R"({"SchemaVersion":0,"UpdatedAt":0,"Json":"{}"})");
  wallet->Json = "[]";
  facade->MarkDirty(server::StorageType::Of<WalletCloudObject>());
  World::Pause(true);
  time.Pass(0);
  EXPECT_NE(client.storage->Flushed(server::StorageType::Of<WalletCloudObject>()).find("[]"), std::string::npos);
  time.WaitFor(client.player->SignOut());
  Run(0.5);
  EXPECT_FALSE(facade->IsDecided());
  time.WaitFor(client.player->SignIn("8"));
  Run(0.5);
  EXPECT_TRUE(facade->IsDecided());
}

TEST_F(CloudSave, APauseSavesEverythingBeforeTheFacadeHasDecided) {
  Preferences::Delete(server::LegacySaveImport::ImportedKey);
  Scenes::Active().AddObject("cloud save").Add<Importing>();
  Run(0.5);
  const auto facade = CloudSaveBehaviour::Facade();
  ASSERT_TRUE(facade && !facade->IsDecided());
  time.Finish(client.storage->LoadAsync<LeagueCloudObject>())->Json = "new";
  facade->MarkDirty(server::StorageType::Of<LeagueCloudObject>());
  World::Pause(true);
  time.Pass(1);  // without a frame
  EXPECT_NE(client.storage->Flushed(server::StorageType::Of<WalletCloudObject>()).find("old"), std::string::npos);
  EXPECT_NE(client.storage->Flushed(server::StorageType::Of<LeagueCloudObject>()).find("new"), std::string::npos);
}

TEST_F(CloudSave, ACancelledSaveIsNotLoggedAsAnError) {
  Preferences::Delete(server::LegacySaveImport::ImportedKey);
  Scenes::Active().AddObject("cloud save").Add<Importing>();
  Run(0.5);
  time.Finish(client.storage->LoadAsync<LeagueCloudObject>());
  CloudSaveBehaviour::Facade()->MarkDirty(server::StorageType::Of<LeagueCloudObject>());
  client.storage->isCancelling = true;  // as when the account changes
  const base::LogCapture log;
  World::Pause(true);
  time.Pass(1);
  World::Pause(false);
  Run(20);
  EXPECT_FALSE(log.Has("CloudSave: ")) << log.text;
}

// Each synchronization fails after three seconds.
struct FarStorage : MemoryStorage {
  bool IsSynced() const override { return false; }
  FreeTask<> SynchronizeAsync(CancellationToken = {}) override {
    ++asked;
    co_await base::Delay(3000);
    throw base::InvalidOperation("too far");
  }
  FreeTask<server::LoadResult<server::IStorageObject>> LoadWithOriginAsync(Type type,
                                                                           CancellationToken token) override {
    co_return {co_await LoadAsync(type, token), server::LoadOrigin::DefaultNotSyncedYet};
  }
  int asked = 0;
};

TEST_F(CloudSave, DecidesInTimeWithoutAServerAndRetriesLessAndLessOften) {
  Preferences::Delete(server::LegacySaveImport::ImportedKey);
  const auto storage = std::make_shared<FarStorage>();
  sdk::MorvikTevlaServices::Replace<server::IStorageService>(storage);
  int ready = 0;
  CloudSaveBehaviour::Ready.Add([&] { ++ready; });
  Scenes::Active().AddObject("cloud save").Add<Importing>();
  Run(0.5);
  time.WaitFor(client.player->SignIn("7"));
  Run(1);
  time.WaitFor(client.player->SignOut());
  Run(5);
  EXPECT_EQ(std::exchange(ready, 0), 1) << "the decision must not wait for a player that has signed out";

  time.WaitFor(client.player->SignIn("7"));
  Run(12);
  EXPECT_FALSE(CloudSaveBehaviour::Facade()->IsDecided())
      << "the decision must come ten seconds after the answer, not earlier";
  EXPECT_EQ(ready, 1);
  Run(2);
  EXPECT_TRUE(CloudSaveBehaviour::Facade()->IsDecided());
  EXPECT_EQ(ready, 2);
  Run(586);
  EXPECT_EQ(storage->asked, 1 + 6);
}

// The first load is cancelled, as by a change of the account.
struct ChangingStorage : MemoryStorage {
  FreeTask<server::LoadResult<server::IStorageObject>> LoadWithOriginAsync(Type type,
                                                                           CancellationToken token) override {
    if (std::exchange(isFirst, false)) throw Cancelled();
    co_return {co_await LoadAsync(type, token), server::LoadOrigin::DefaultNoServerData};
  }
  bool isFirst = true;
};

TEST_F(CloudSave, AnAccountChangeDuringTheStartDoesNotDisableIt) {
  Preferences::Delete(server::LegacySaveImport::ImportedKey);
  const auto storage = std::make_shared<ChangingStorage>();
  sdk::MorvikTevlaServices::Replace<server::IStorageService>(storage);
  Scenes::Active().AddObject("cloud save").Add<Importing>();
  time.WaitFor(client.player->SignIn("7"));
  Run(0.5);
  ASSERT_TRUE(CloudSaveBehaviour::Facade());
  EXPECT_TRUE(CloudSaveBehaviour::Facade()->IsDecided());
  EXPECT_NE(storage->Flushed(server::StorageType::Of<WalletCloudObject>()).find("old"), std::string::npos);
}

TEST_F(CloudSave, FollowsTheAccountWhileItsObjectIsInactive) {
  GameObject& object = Scenes::Active().AddObject("cloud save");
  object.Add<CloudSaveBehaviour>();
  Run(0.5);
  object.SetActive(false);
  time.WaitFor(client.player->SignIn("7"));
  Run(20);
  EXPECT_TRUE(CloudSaveBehaviour::Facade()->IsDecided());

  const auto type = server::StorageType::Of<WalletCloudObject>();
  time.Finish(client.storage->LoadAsync<WalletCloudObject>())->Json = "{}";
  CloudSaveBehaviour::Facade()->MarkDirty(type);
  object.SetActive(true);
  Run(10);
  EXPECT_EQ(client.storage->Flushed(type), "") << "the time until the next save must continue where it stopped";
  Run(6);
  EXPECT_NE(client.storage->Flushed(type), "");
}

TEST_F(CloudSave, LogsAnErrorWhenASubclassDoesNotCallOnCreated) {
  class Forgetful : public CloudSaveBehaviour {
    void OnCreated() override {}
  };
  const base::LogCapture log;
  GameObject& object = Scenes::Active().AddObject("cloud save");
  object.Add<Forgetful>();
  Run(0.5);
  EXPECT_TRUE(log.Has("does not call CloudSaveBehaviour::OnCreated; cloud save is off")) << log.text;
  EXPECT_FALSE(CloudSaveBehaviour::Facade());
}

TEST_F(CloudSave, UsesAnAccountThatIsAlreadySignedIn) {
  time.WaitFor(client.player->SignIn("7"));
  int ready = 0;
  CloudSaveBehaviour::Ready.Add([&] { ++ready; });
  Scenes::Active().AddObject("cloud save").Add<CloudSaveBehaviour>();
  Run(0.5);
  EXPECT_TRUE(CloudSaveBehaviour::Facade()->IsDecided());
  EXPECT_EQ(ready, 2) << "Ready must be raised at the start and when the account is known";
}

TEST_F(CloudSave, AReadySubscriberMayDestroyIt) {
  GameObject& object = Scenes::Active().AddObject("cloud save");
  std::weak_ptr<server::CloudSaveFacade> facade;
  CloudSaveBehaviour::Ready.Add([&] {
    facade = CloudSaveBehaviour::Facade();
    object.Destroy();
  });
  object.Add<CloudSaveBehaviour>();
  Run(0.5);
  EXPECT_TRUE(facade.expired()) << "the destroyed object must release its facade";
}

TEST_F(CloudSave, AnotherInstanceMayBeCreatedInOnDestroyed) {
  class Replaced : public CloudSaveBehaviour {
    void OnDestroyed() override {
      CloudSaveBehaviour::OnDestroyed();
      EXPECT_FALSE(Facade());
      Scenes::Active().AddObject("next").Add<CloudSaveBehaviour>();
    }
  };
  GameObject& object = Scenes::Active().AddObject("cloud save");
  object.Add<Replaced>();
  Run(0.5);
  object.Destroy();
  Run(0.5);
  EXPECT_TRUE(CloudSaveBehaviour::Facade());
}

}  // namespace
}  // namespace game
