#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Files.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/OstraLifecycleService.h"
#include "server/core/NakamaQuitWork.h"
#include "server/storage/StorageModule.h"
#include "server/storage/StorageSignals.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
using Services = sdk::MorvikTevlaServices;

namespace {
struct Module : testing::Test {
  Module() {
    const std::string folder = testing::TempDir() + "storagemodule" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    engine::Files::SetPlayerFolder(folder);
    Services::Add<INakamaServer>(server);
    Services::Add<INakamaApiService>(player);
    Services::Add<sdk::IIdentityService>(std::make_shared<TestIdentity>());
    const auto lifecycle = std::make_shared<sdk::OstraLifecycleService>();
    // The code that closes the connection is notified of the end before the storage.
    lifecycle->OnApplicationQuitEvent.Add([this] { endWaits = !NakamaQuitWork::WaitForPending(0); });
    Services::Add<sdk::OstraLifecycleService>(lifecycle);
    Services::Add<sdk::CompressedFileSystem>(
        std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>(), folder, folder + "/copies"));
    Services::Add<IStorageTypeRegistry>(std::make_shared<StorageTypeRegistry>(
        std::vector<StorageObjectDefinition>{{.Key = "purse", .Type = StorageType::Of<Purse>()}}));
    StorageModule::Initialize();
    sdk::Forget(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
    time.Finish(player->SignIn("7"));
    time.Pass(0);
  }
  ~Module() override {
    StorageModule::BeginShutdown();
    time.WaitFor(StorageModule::Shutdown());
    sdk::Forget(server->ShutdownAsync());
    EXPECT_EQ(StorageModule::TryGetApi(), nullptr);
    EXPECT_THROW(StorageModule::Api(), base::InvalidOperation);
    Services::Clear();
  }
  void Restart(const CloudStorageSettingsAsset& settings) {
    StorageModule::BeginShutdown();
    time.Finish(StorageModule::Shutdown());
    sdk::SettingsAsset::Preload(settings);
    StorageModule::Initialize();
    sdk::SettingsAsset::Preload(CloudStorageSettingsAsset());
  }
  void Change(int coins) {
    time.Finish(StorageModule::Api()->LoadAsync<Purse>())->coins = coins;
    StorageModule::Api()->MarkDirty<Purse>();
  }
  static void Replace(const std::shared_ptr<IStorageService>& with) {
    Services::Remove<IStorageService>();
    Services::Add<IStorageService>(with);
  }
  std::string OnServer() const { return storage.Find("7", "purse").value_or(StandInStorage::Row()).data; }

  FakeTime time;
  bool endWaits = false;
  const std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>();
  StandInStorage storage{standIn};
  const std::shared_ptr<TestPlayer> player = std::make_shared<TestPlayer>(standIn);
  const std::shared_ptr<NakamaServer> server = MakeTestServer(standIn, player);
};

TEST_F(Module, ASignInSynchronizesAutomaticallyAndAPauseSaves) {
  EXPECT_TRUE(StorageModule::Api()->IsSynced());
  Change(5);
  engine::AppEvents::Pause.Raise(true);
  time.Pass(0);
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
}

TEST_F(Module, TheQuitWaitsForTheUploadOfTheLastChange) {
  Change(8);
  standIn->Next(StandInStorage::put, Fault::Slow(0.1));
  engine::AppEvents::Quit.Raise();
  EXPECT_TRUE(endWaits);
  time.Pass(1);
  EXPECT_TRUE(NakamaQuitWork::WaitForPending(0));
  EXPECT_NE(OnServer().find("\"coins\":8"), std::string::npos) << OnServer();
}

TEST_F(Module, ASignOutUploadsNotifiesFeaturesAndDeletesLocalData) {
  std::vector<StorageClearReason> told;
  const auto number = StorageClearedSignal::Cleared().Add("test", [&](StorageClearReason why) { told.push_back(why); });
  Change(6);
  time.Finish(player->SignOut());
  StorageClearedSignal::Cleared().Remove(number);
  EXPECT_EQ(told, (std::vector{StorageClearReason::LogoutStarted, StorageClearReason::LogoutEnded}));
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
  EXPECT_THROW(time.Finish(StorageModule::Api()->LoadAsync<Purse>()), StorageNotReadyException);
  {
    const base::LogCapture log;
    engine::AppEvents::Pause.Raise(true);
    time.Pass(0);
    EXPECT_TRUE(log.Has("Automatic backing skipped: storage is shut down and nobody is signed in.")) << log.text;
  }

  time.Finish(player->SignIn("8"));
  EXPECT_EQ(time.Finish(StorageModule::Api()->LoadAsync<Purse>())->coins, 0);
  time.Finish(player->SignIn("7"));
  time.Pass(0);
  EXPECT_EQ(time.Finish(StorageModule::Api()->LoadAsync<Purse>())->coins, 6);
}

TEST_F(Module, ASignOutClearsAStorageRegisteredByTheGame) {
  const auto ours = StorageModule::Api();
  const auto another = std::make_shared<MemoryStorage>();
  bool isCleared = false;
  another->OnStorageInvalidated().Add("test", [&](const auto&) { isCleared = true; });
  Replace(another);
  time.Finish(player->SignOut());
  EXPECT_TRUE(isCleared);
  Replace(ours);
}

// Throws in the calls themselves, not in their tasks.
struct BrokenStorage : MemoryStorage {
  base::FreeTask<FlushResult> FlushDirty(base::CancellationToken) override { throw std::runtime_error("broken"); }
  base::FreeTask<> ShutdownAsync(bool) override { throw std::runtime_error("broken"); }
  void Dispose() override { isDisposed = true; }
  bool isDisposed = false;
};

TEST_F(Module, ASignOutNotifiesFeaturesEvenIfTheStorageThrows) {
  const auto ours = StorageModule::Api();
  Replace(std::make_shared<BrokenStorage>());
  std::vector<StorageClearReason> told;
  const auto number = StorageClearedSignal::Cleared().Add("test", [&](StorageClearReason why) { told.push_back(why); });
  const base::LogCapture log;
  time.Finish(player->SignOut());
  StorageClearedSignal::Cleared().Remove(number);
  EXPECT_EQ(told, (std::vector{StorageClearReason::LogoutStarted, StorageClearReason::LogoutEnded}));
  EXPECT_TRUE(log.Has("ShutdownAsync failed during logout")) << log.text;
  Replace(ours);
}

TEST_F(Module, AShutdownUnregistersEverythingEvenIfTheStorageThrows) {
  const auto ours = StorageModule::Api();
  const auto broken = std::make_shared<BrokenStorage>();
  Replace(broken);
  const base::LogCapture log;
  StorageModule::BeginShutdown();
  time.Finish(StorageModule::Shutdown());
  EXPECT_TRUE(log.Has("Shutdown/Dispose failed during StorageModule.Shutdown")) << log.text;
  EXPECT_FALSE(Services::IsRegistered<IUnsyncedChangesSource>());
  EXPECT_FALSE(Services::IsRegistered<IStorageService>());
  EXPECT_EQ(server->TryGetClient<ISyncedStorageClient>(), nullptr);
  EXPECT_TRUE(broken->isDisposed);
  time.Finish(ours->ShutdownAsync());
}

TEST_F(Module, AStartWarnsAboutInvalidSettingsAndStillSaves) {
  const base::LogCapture log;
  Restart({.maxFlushRetries = -1, .shortRpcDeadlineMs = 4999, .longRpcDeadlineMs = 5000, .syncRpcDeadlineMs = 0});
  EXPECT_TRUE(log.Has("Storage ShortRpcDeadlineMs is 4999 ms: most calls will fail")) << log.text;
  EXPECT_FALSE(log.Has("Storage LongRpcDeadlineMs") || log.Has("Storage SyncRpcDeadlineMs")) << log.text;
  EXPECT_TRUE(log.Has("Storage MaxFlushRetries is -1, but must not be negative; 0 is used.")) << log.text;
  Change(5);
  EXPECT_EQ(time.Finish(StorageModule::Api()->FlushDirty()).Status, FlushStatus::SuccessLocalOnly);
}

TEST_F(Module, WithoutAutomaticBackingOnlyTheGameSaves) {
  for (const bool isOn : {false, true}) {
    Restart({.enableAutomaticBacking = isOn});
    Change(5);
    engine::AppEvents::Pause.Raise(true);
    Restart({});
    EXPECT_EQ(time.Finish(StorageModule::Api()->LoadAsync<Purse>())->coins, isOn ? 5 : 0);
  }
}

TEST_F(Module, AResetDeletesLocalDataAndRestoresTheServersData) {
  Change(6);
  time.Finish(StorageModule::Api()->FlushDirty());
  const auto old = time.Finish(StorageModule::Api()->LoadAsync<Purse>());
  time.Finish(sdk::InvokeAllAsync(player->OnClearLocalData()));
  EXPECT_TRUE(old->IsDeleted());
  EXPECT_TRUE(StorageModule::Api()->IsSynced());
  EXPECT_EQ(time.Finish(StorageModule::Api()->LoadAsync<Purse>())->coins, 6);

  time.Finish(player->SignOut());
  const base::LogCapture log;
  time.Finish(sdk::InvokeAllAsync(player->OnClearLocalData()));
  EXPECT_TRUE(log.Has("the resync failed, so the local data stays empty until the next sync")) << log.text;
}

TEST_F(Module, ASignOutDuringASynchronizationUploadsAfterwards) {
  standIn->Next(StandInStorage::synchronize, Fault::Slow(2));
  const auto synchronizing = StorageModule::Api()->EnsureSyncedAsync({});
  time.Pass(0.5);
  Change(6);
  time.Finish(player->SignOut());
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

TEST_F(Module, ASignOutRightAfterASaveUploadsIt) {
  const auto purse = time.Finish(StorageModule::Api()->LoadAsync<Purse>());
  purse->coins = 6;
  const auto saving = StorageModule::Api()->Flush(purse);
  time.Finish(player->SignOut());
  EXPECT_TRUE(saving.HasSucceeded());
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

TEST_F(Module, ASignInDoesNotWaitForAnUpload) {
  Change(7);
  standIn->Next(StandInStorage::put, Fault::Slow(20));
  const auto flush = StorageModule::Api()->FlushDirty();
  time.Pass(1);
  const double start = base::Uptime();
  time.Finish(sdk::InvokeAllAsync(player->OnPostAuthentication(), "7", true, {}));
  EXPECT_LT(base::Uptime() - start, 0.1)
      << "the sign-in must not wait for the upload, which may itself wait for the session";
  time.Finish(flush);
  EXPECT_NE(OnServer().find("\"coins\":7"), std::string::npos) << OnServer();
  EXPECT_FALSE(Services::Get<IUnsyncedChangesSource>()->HasUnsyncedChanges());
}
}  // namespace
