#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "sdk/core/TextExtensions.h"
#include "server/storage/StorageAutomaticBackingCoordinator.h"
#include "server/storage/StorageLocalDataReset.h"
#include "server/storage/StoragePostAuthBootstrap.h"
#include "server/storage/sync/StorageRemoteFailures.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;

namespace {
const StorageType purse = StorageType::Of<Purse>();

struct Service : testing::Test {
  Service() {
    for (StorageDevice* device : {&a, &b}) time.Finish(device->player->SignIn("7"));
  }
  void Sync(StorageDevice& device) { time.Finish(device->EnsureSyncedAsync({})); }
  std::shared_ptr<Purse> Change(StorageDevice& device, int coins) {
    const auto live = time.Finish(device->LoadAsync<Purse>());
    live->coins = coins;
    device->MarkDirty<Purse>();
    return live;
  }

  FakeTime time;
  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInStorage storage{server};
  StorageDevice a{server, "a"}, b{server, "b"};
};

TEST(RemoteFailures, AreLoggedOnceAccordingToTheirKind) {
  const base::CancellationSource stop;
  stop.Cancel();
  const struct {
    StatusCode code;
    const char* detail;
    base::CancellationToken token;
    const char* line;
    bool isReported;
  } cases[] = {
      {StatusCode::PermissionDenied, "not yours", {}, "Error: CloudStorageLogger.Service: Saving failed", true},
      {StatusCode::Unavailable, "dns error", {}, "Saving failed (device offline): dns error", true},
      {StatusCode::Unavailable, "gone", {}, "Saving failed (transient network failure): gone", false},
      {StatusCode::Cancelled, "stopped", stop.Token(), "Saving failed (cancelled). Error: stopped", false},
  };
  for (const auto& one : cases) {
    const auto error = std::make_exception_ptr(base::RpcError(static_cast<int>(one.code), one.detail));
    const base::LogCapture log;
    StorageRemoteFailures::Log(error, "Saving failed", one.token);
    EXPECT_TRUE(log.Has(one.line)) << log.text;
    EXPECT_EQ(StorageRemoteFailures::WasReported(error), one.isReported) << one.line;
  }
}

TEST_F(Service, ReportsTypesChangedByTheServer) {
  Sync(a);
  Change(a, 5);
  time.Finish(a->FlushDirty({}));
  std::vector<StorageType> adopted;
  b->OnRemoteDataAdopted().Add("Broken", [](const auto&) { throw std::runtime_error("broken"); });
  base::SharedTask<LoadResult<Purse>> loading;
  b->OnRemoteDataAdopted().Add("Test", [&](const auto& types) {
    adopted = types;
    loading = b->LoadWithOriginAsync<Purse>();
  });
  time.Finish(b->LoadAsync<Purse>());
  const base::LogCapture log;
  Sync(b);
  time.Pass(0);
  EXPECT_EQ(adopted, std::vector{purse});
  EXPECT_EQ(time.Finish(loading).Object->coins, 5) << "a subscriber must be able to load the new object";
  EXPECT_TRUE(log.Has("OnRemoteDataAdopted subscriber threw")) << log.text;
}

TEST_F(Service, WaitUntilSyncedReturnsTheResultOfTheSynchronization) {
  int failures = 0;
  a->OnSyncFailed().Add("Test", [&](const std::exception_ptr&) { ++failures; });
  const base::CancellationSource stop;
  const auto kept = a->WaitUntilSyncedAsync({});
  const auto cancelled = a->SynchronizeAsync(stop.Token());
  stop.Cancel();
  time.WaitFor(cancelled);
  EXPECT_FALSE(kept.HasEnded()) << "a cancelled synchronization must not end the wait";
  EXPECT_EQ(failures, 0);
  storage.Lock("7", "c", 1000);
  EXPECT_THROW(Sync(a), base::InvalidOperation);
  EXPECT_EQ(time.Finish(kept), SyncWaitResult::Failed);
  EXPECT_EQ(failures, 1);

  const auto overShutdown = a->WaitUntilSyncedAsync({});
  time.Finish(a->ShutdownAsync(false));
  EXPECT_FALSE(overShutdown.HasEnded()) << "only the next synchronization may end the wait";
  time.Finish(a->ShutdownAsync(true));
  EXPECT_TRUE(overShutdown.WasCancelled());
  EXPECT_THROW(Sync(a), base::InvalidOperation);
  EXPECT_EQ(failures, 1) << "a shutdown that clears the data must remove the subscribers";

  const auto overEnd = a->WaitUntilSyncedAsync({});
  a->Dispose();
  a->Dispose();
  EXPECT_TRUE(overEnd.WasCancelled());
  EXPECT_TRUE(a->WaitUntilSyncedAsync({}).WasCancelled());
  EXPECT_THROW(time.Finish(a->SynchronizeAsync({})), base::ObjectDisposed);
}

TEST_F(Service, ALateSubscriberIsNotifiedOfACompletedSynchronization) {
  int told = 0;
  a->AddOnSynced([] { throw std::runtime_error("broken"); });
  a->AddOnSynced([&] { ++told; });
  const base::LogCapture log;
  Sync(a);
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(log.Has("OnSynced subscriber threw")) << log.text;
  a->AddOnSynced([&] { ++told; });
  EXPECT_EQ(told, 2);
  a->OnStorageInvalidated().Add("Test", [&](const auto&) { ++told; });
  time.Finish(a->ShutdownAsync(true));
  Sync(a);
  EXPECT_EQ(told, 2);
}

TEST_F(Service, ASynchronizationNeedsAUserId) {
  Sync(a);
  a.player->Forget();
  EXPECT_THROW(Sync(a), base::InvalidOperation);
  EXPECT_EQ(a->TryMarkDirty(purse), MarkDirtyStatus::ShutDown) << "without an account, the storage must refuse saves";
  time.Finish(a.player->SignIn(" "));
  EXPECT_THROW(Sync(a), base::InvalidOperation);
  EXPECT_THROW(time.Finish(a->InvalidatePreviousUserDataAsync({})), base::InvalidOperation);
}

TEST_F(Service, ASignOutCancelsAWaitingSynchronization) {
  Sync(a);
  server->Next(StandInStorage::get, Fault::Slow(5));
  const auto reading = a->GetObjectsAsync({purse}, false, true, {});
  time.Pass(1);
  const base::CancellationSource session;
  const auto again = a->EnsureSyncedAsync(session.Token());
  session.Cancel();
  a.player->Forget();
  time.WaitFor(again);
  EXPECT_TRUE(again.WasCancelled());
  time.WaitFor(reading);
}

TEST_F(Service, ASaveDuringAResynchronizationWaitsForTheNewLock) {
  Sync(a);
  const auto live = Change(a, 5);
  server->Next(StandInStorage::get, Fault::Slow(5));
  const auto reading = a->GetObjectsAsync({purse}, false, true, {});
  time.Pass(1);
  const auto again = a->EnsureSyncedAsync({});
  StorageNotReadyReason why = {};
  try {
    time.Finish(a->GetObjectsAsync({purse}, false, true, {}));
  } catch (const StorageNotReadyException& error) {
    why = error.Reason;
  }
  EXPECT_EQ(why, StorageNotReadyReason::Resyncing);
  EXPECT_TRUE(time.Finish(a->Flush(live, {})).IsDurableOnDevice());
  time.Finish(again);
  time.WaitFor(reading);
}

TEST_F(Service, AWaitingSynchronizationDoesNotReopenTheStorageAfterASignOut) {
  Sync(a);
  server->Next(StandInStorage::get, Fault::Slow(5));
  const auto reading = a->GetObjectsAsync({purse}, false, true, {});
  time.Pass(1);
  const base::AnySharedTask again = a->EnsureSyncedAsync({}), behindIt = a->SynchronizeAsync({});
  a.player->Forget();
  const auto leaving = a->ShutdownAsync(true);
  for (const base::AnySharedTask& one : {base::AnySharedTask(reading), again, behindIt, base::AnySharedTask(leaving)}) {
    time.WaitFor(one);
  }
  EXPECT_TRUE(behindIt.WasCancelled());
  EXPECT_THROW(time.Finish(a->LoadAsync<Purse>()), StorageNotReadyException);
}

TEST_F(Service, ACancelledSignInLeavesTheStorageShutDown) {
  Sync(a);
  server->Next(StandInStorage::get, Fault::Slow(5));
  const auto reading = a->GetObjectsAsync({purse}, false, true, {});
  time.Pass(1);
  time.Finish(a.player->SignIn("8"));
  const auto signingIn = a->InvalidatePreviousUserDataAsync({});
  a.player->Forget();
  time.WaitFor(signingIn);
  time.WaitFor(reading);
  EXPECT_TRUE(signingIn.WasCancelled());
  EXPECT_EQ(a->TryMarkDirty(purse), MarkDirtyStatus::ShutDown) << "the storage must stay shut down";
}

TEST_F(Service, AWaitingLoadNeverReturnsAnotherAccountsObject) {
  server->Next(StandInStorage::synchronize, Fault::Slow(5));
  const auto synchronizing = a->SynchronizeAsync({});
  const auto loading = a->LoadAsync<Purse>();
  time.Pass(1);
  time.Finish(a.player->SignIn("8"));
  time.Finish(a->InvalidatePreviousUserDataAsync({}));
  EXPECT_THROW(time.Finish(loading), base::Cancelled);
  EXPECT_EQ(time.Finish(a->LoadAsync<Purse>())->coins, 0);
}

TEST_F(Service, ObjectsLoadedBeforeTheAccountIsAnnouncedAreKept) {
  Sync(a);
  time.Finish(a.player->SignIn("8"));
  const auto early = time.Finish(a->LoadAsync<Purse>());
  time.Finish(a->InvalidatePreviousUserDataAsync({}));
  EXPECT_FALSE(early->IsDeleted());
  EXPECT_FALSE(a->IsSynced()) << "the storage was not synchronized for this account yet";
}

TEST_F(Service, ANewObjectDoesNotReplaceServerDataThatCouldNotBeLoaded) {
  Sync(a);
  storage.Put("7", "purse", {.sequence = 1, .data = R"({"coins":5})", .isFromSync = true});
  server->Next(StandInStorage::get, Fault::Cut(), 3);
  Change(a, 1);
  server->CalmDown();
  time.Finish(a->FlushDirty({}));
  EXPECT_EQ(time.Finish(a->LoadAsync<Purse>())->coins, 5);
  EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":5"), std::string::npos);
}

TEST_F(Service, ASaveDuringAReadOfTheServerSurvivesAKill) {
  enum { Read, Take, Adopt };
  int coins = 0;
  for (const int look : {Read, Take, Adopt}) {
    Sync(a);
    Change(a, ++coins);
    time.Finish(a->FlushDirty({}));
    const auto preview = time.Finish(a->FetchRemoteAsync(purse, {}));
    server->Next(StandInStorage::get, Fault::Slow(5));
    const base::AnySharedTask looking = look == Adopt ? base::AnySharedTask(a->AdoptRemoteAsync(preview, {}))
                                                      : a->GetObjectsAsync({purse}, look == Take, true, {});
    time.Pass(1);
    Change(a, ++coins);
    const auto saving = a->FlushDirtyNow();
    time.Pass(1);
    EXPECT_FALSE(looking.HasEnded());
    a.Restart();
    time.Finish(a->InvalidatePreviousUserDataAsync({}));
    EXPECT_EQ(time.Finish(a->LoadAsync<Purse>())->coins, coins) << look;
  }
}

TEST_F(Service, AFailedAutomaticSaveIsRepeatedAfterTheNextSynchronization) {
  const auto backing = std::make_shared<StorageAutomaticBackingCoordinator>(
      a.storage, a.settings, std::make_shared<sdk::OstraLifecycleService>(), [] { return true; });
  a->OnBeforeAutomaticFlush().Add("Broken", [] { throw std::runtime_error("broken"); });
  a->OnBeforeAutomaticFlush().Add("Test", [&] { Change(a, 5); });  // a change that the game adds at the last moment
  a.RefuseWrites({sdk::ToSha1("purse") + ".dat"});
  const base::LogCapture log;
  backing->TriggerFlushDirty();
  time.Pass(1);
  EXPECT_TRUE(log.Has("OnBeforeAutomaticFlush subscriber threw; flushing anyway")) << log.text;
  EXPECT_TRUE(a->HasUnsyncedChanges());
  a.RepairDisk();
  Sync(a);
  time.Pass(1);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":5"), std::string::npos);

  backing->Dispose();
  backing->Start();
  time.Finish(a->ShutdownAsync(false));
  backing->TriggerFlushDirty();
  EXPECT_FALSE(log.Has("Automatic backing")) << "a disposed backing must do nothing";
}

TEST_F(Service, ASynchronizationThatEndsMeanwhileRepeatsAFailedSave) {
  struct Late : MemoryStorage {
    bool IsSynced() const override { return isSynced.exchange(true); }
    std::uint64_t AddOnSynced(std::function<void()> handler) override {
      const std::uint64_t number = onSynced.Add("OnSynced", handler);
      handler();
      return number;
    }
    void RemoveOnSynced(std::uint64_t number) override { onSynced.Remove(number); }
    base::FreeTask<FlushResult> FlushDirtyNow() override {
      ++flushes;
      co_return {FlushStatus::Failed};
    }
    mutable std::atomic<bool> isSynced = false;
    std::atomic<int> flushes = 0;
    base::SharedEvent<void()> onSynced{"OnSynced"};
  };
  const auto late = std::make_shared<Late>();
  const auto backing = std::make_shared<StorageAutomaticBackingCoordinator>(
      late, a.settings, std::make_shared<sdk::OstraLifecycleService>(), [] { return true; });
  backing->TriggerFlushDirty();
  time.Pass(1);
  late->onSynced.Raise();
  time.Pass(1);
  EXPECT_EQ(late->flushes, 2);
}

template <int number>
struct Pocket : Purse {
  StorageType Type() const override { return StorageType::Of<Pocket>(); }
};
template <int... numbers>
static std::vector<StorageObjectDefinition> Pockets(std::integer_sequence<int, numbers...>) {
  return {{.Key = "pocket" + std::to_string(numbers), .Type = StorageType::Of<Pocket<numbers>>()}...};
}

TEST_F(Service, ASignOutUploadsManyObjectsWithoutBatches) {
  const auto types = Pockets(std::make_integer_sequence<int, 31>());
  StorageDevice many{server, "many", nullptr, types};
  many.settings.enableFlushBatching = false;
  many.Restart();
  time.Finish(many.player->SignIn("8"));
  Sync(many);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 1000);
  for (const StorageObjectDefinition& one : types) {
    const auto pocket = time.Finish(many->LoadAsync(one.Type, {}));
    std::static_pointer_cast<Purse>(pocket)->coins = 5;
    time.Finish(many->Flush(pocket, {}));
  }
  EXPECT_TRUE(many->HasUnsyncedChanges());
  server->CalmDown();
  time.Finish(many->UploadBeforeLogoutAsync({}));
  EXPECT_FALSE(many->HasUnsyncedChanges());
}

// One object has changed since, and the disk refuses it.
TEST_F(Service, ASignOutUploadsTheOthersIfOneObjectCannotBeWritten) {
  const auto types = Pockets(std::make_integer_sequence<int, 31>());
  StorageDevice many{server, "many", nullptr, types};
  time.Finish(many.player->SignIn("8"));
  std::vector<StorageObjectRef> pockets;
  for (const StorageObjectDefinition& one : types) pockets.push_back(time.Finish(many->LoadAsync(one.Type, {})));
  Sync(many);
  for (const StorageObjectRef& pocket : pockets) std::static_pointer_cast<Purse>(pocket)->coins = 5;
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 1000);
  time.Finish(many->FlushMany(pockets, {}));
  server->CalmDown();
  std::static_pointer_cast<Purse>(pockets.front())->coins = 6;
  many.RefuseWrites({std::filesystem::path(many.FileOf("pocket0")).filename()});
  time.Finish(many->UploadBeforeLogoutAsync({}));
  for (const StorageObjectDefinition& one : types) {
    EXPECT_EQ(storage.Find("8", one.Key).has_value(), one.Key != "pocket0") << one.Key;
  }
}

TEST_F(Service, EachBatchOfManyObjectsIsSentAndTheWorstResultReturned) {
  const auto types = Pockets(std::make_integer_sequence<int, 31>());
  StorageDevice many{server, "many", nullptr, types};
  time.Finish(many.player->SignIn("8"));
  Sync(many);
  std::vector<StorageObjectRef> pockets;
  for (const StorageObjectDefinition& one : types) {
    pockets.push_back(time.Finish(many->LoadAsync(one.Type, {})));
    std::static_pointer_cast<Purse>(pockets.back())->coins = 5;
  }
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 1 + many.settings.maxFlushRetries);
  const FlushResult result = time.Finish(many->FlushMany(pockets, {}));
  EXPECT_EQ(result.Status, FlushStatus::LocalSavedRemoteFailed);
  EXPECT_EQ(result.Outcomes.size(), 31u);
  EXPECT_EQ(result.Outcomes.at("pocket0"), FlushKeyOutcome::SavedLocallyUploadPending);
  EXPECT_EQ(result.Outcomes.at("pocket30"), FlushKeyOutcome::SavedToServer);

  many.settings.enableFlushBatching = false;
  many.Restart();
  EXPECT_THROW((void)many->FlushMany(pockets, {}), base::ArgumentError);
}

TEST_F(Service, ASignOutDoesNotWaitForACancelledSynchronization) {
  server->Next(StandInStorage::synchronize, Fault::Slow(60));
  const base::CancellationSource stop;
  const auto synchronizing = a->SynchronizeAsync(stop.Token());
  const auto uploading = a->UploadBeforeLogoutAsync({});
  time.Pass(1);
  EXPECT_FALSE(uploading.HasEnded());
  stop.Cancel();
  time.Pass(0);
  EXPECT_TRUE(uploading.HasEnded());
}

TEST_F(Service, AShutdownCancelsTheUploadOfASignOutWithoutWarnings) {
  time.Finish(a->SynchronizeAsync({}));
  time.Finish(a->LoadAsync<Purse>())->coins = 5;
  a->MarkDirty<Purse>();
  server->Next(StandInStorage::put, Fault::Slow(5));
  const auto uploading = a->UploadBeforeLogoutAsync({});
  time.Pass(1);
  const base::LogCapture log;
  time.Finish(a->ShutdownAsync(false));
  time.WaitFor(base::Settled(uploading));
  EXPECT_TRUE(uploading.WasCancelled());
  EXPECT_FALSE(log.Has("Warning")) << log.text;
}

TEST_F(Service, ASaveBeforeTheFirstSynchronizationCountsAsUnsynced) {
  const auto live = time.Finish(a->LoadAsync<Purse>());
  live->coins = 5;
  const auto saving = a->Flush(live, {});
  bool isKnown = false;
  a->UploadBeforeLogoutAsync({}).WhenEnded([&] { isKnown = a->HasUnsyncedChanges(); });
  time.Finish(saving);
  EXPECT_TRUE(isKnown);
}

TEST_F(Service, WithoutAutoSyncSignInsSynchronizeOnlyAfterAManualOne) {
  using Services = sdk::MorvikTevlaServices;
  Services::Add<IStorageService>(a.storage);
  const auto postAuth = std::make_shared<StoragePostAuthBootstrap>();
  postAuth->Attach(*a.player, *a.storage, false);
  const auto synchronizationsBySignIn = [&] {
    const std::size_t before = server->WasAsked(StandInStorage::synchronize).size();
    time.Finish(a.player->SignIn("7"));
    time.Pass(1);
    return server->WasAsked(StandInStorage::synchronize).size() - before;
  };
  EXPECT_EQ(synchronizationsBySignIn(), 0u);
  time.Finish(a->ShutdownAsync(true));  // like a sign-out, which removes all subscribers of the storage
  postAuth->ReattachAfterClearingShutdown();
  EXPECT_EQ(synchronizationsBySignIn(), 0u);
  Sync(a);
  EXPECT_EQ(synchronizationsBySignIn(), 1u);

  Services::Remove<IStorageService>();
  Services::Add<IStorageService>(std::make_shared<MemoryStorage>());
  for (const bool isNews : {true, false}) {
    const base::LogCapture log;
    time.Finish(a.player->SignIn("7"));
    EXPECT_EQ(log.Has("Post-auth purge barrier skipped"), isNews) << log.text;
  }
  Services::Clear();
}

TEST_F(Service, ASignInLogsWhyItDidNotSynchronize) {
  using Services = sdk::MorvikTevlaServices;
  struct Failing : MemoryStorage {
    base::FreeTask<> EnsureSyncedAsync(base::CancellationToken) override {
      if (throwsAtTheCall) std::rethrow_exception(error);
      return base::FailedTask(error);
    }
    std::exception_ptr error;
    bool throwsAtTheCall = false;
  };
  const auto failing = std::make_shared<Failing>();
  Services::Add<IStorageService>(failing);
  const auto postAuth = std::make_shared<StoragePostAuthBootstrap>();
  postAuth->Attach(*a.player, *failing, true);
  const auto reported = std::make_exception_ptr(std::runtime_error("dns error"));
  StorageRemoteFailures::MarkReported(reported);
  const std::pair<std::exception_ptr, const char*> cases[] = {
      {std::make_exception_ptr(base::Cancelled()), "sync was cancelled (account change"},
      {reported, "sync failed; the sync already reported it."},
      {std::make_exception_ptr(std::runtime_error("dns error")), "sync skipped: the device is offline."},
      {std::make_exception_ptr(sdk::ReentrantLockException("twice")), "sync failed. Storage stays unsynced;"},
      {std::make_exception_ptr(base::InvalidOperation("gave up", std::make_exception_ptr(base::Cancelled()))),
       "sync failed. Storage stays unsynced;"},
  };
  for (const bool throwsAtTheCall : {false, true}) {
    failing->throwsAtTheCall = throwsAtTheCall;
    for (const auto& [error, expected] : cases) {
      failing->error = error;
      const base::LogCapture log;
      time.Finish(a.player->SignIn("7"));
      time.Pass(0);
      EXPECT_TRUE(log.Has("Post-auth storage " + std::string(expected))) << expected << "\n" << log.text;
    }
  }
  Services::Clear();
}

TEST_F(Service, AReplacementStorageKeepsItsOwnSubscribers) {
  using Services = sdk::MorvikTevlaServices;
  struct Other : MemoryStorage {
    void RemoveOnSynced(std::uint64_t number) override { removed = std::max(removed, number); }
    std::uint64_t removed = 0;
  };
  const auto postAuth = std::make_shared<StoragePostAuthBootstrap>();
  postAuth->Attach(*a.player, *a.storage, false);
  const auto other = std::make_shared<Other>();
  Services::Add<IStorageService>(other);
  Sync(a);
  EXPECT_EQ(other->removed, 0u) << "the subscription belongs to our storage, not to the new one";
  Services::Clear();
}

TEST(OtherStorageTest, TryMarkDirtyDerivesItsStatusFromTheException) {
  struct Refusing : MemoryStorage {
    void MarkDirty(Type) override {
      if (error) std::rethrow_exception(error);
    }
    std::exception_ptr error;
  } other;
  const auto notReady = [](StorageNotReadyReason why) {
    return std::make_exception_ptr(StorageNotReadyException(why, "not ready"));
  };
  const std::pair<std::exception_ptr, MarkDirtyStatus> cases[] = {
      {nullptr, MarkDirtyStatus::Marked},
      {notReady(StorageNotReadyReason::ShutDown), MarkDirtyStatus::ShutDown},
      {notReady(StorageNotReadyReason::Wiping), MarkDirtyStatus::Wiping},
      {notReady(StorageNotReadyReason::Resyncing), MarkDirtyStatus::Unspecified},
      {std::make_exception_ptr(base::InvalidOperation("No key registered for type Purse")),
       MarkDirtyStatus::NotRegistered},
      {std::make_exception_ptr(base::InvalidOperation("broken")), MarkDirtyStatus::Unspecified},
  };
  for (const auto& [error, expected] : cases) {
    other.error = error;
    EXPECT_EQ(other.IStorageService::TryMarkDirty(purse), expected) << base::MessageOf(error);
  }
  other.error = std::make_exception_ptr(base::IoError("no disk"));
  EXPECT_THROW(other.IStorageService::TryMarkDirty(purse), base::IoError);
}

TEST(StorageDefinitionsTest, ARegistryWithAKeyTwiceIsRefused) {
  const std::vector<StorageObjectDefinition> twice(2, {.Key = "purse", .Type = purse});
  EXPECT_THROW(StorageDefinitions{StorageTypeRegistry(twice)}, base::InvalidOperation);
  const std::vector<UserObjectDefinition> userTwice(2, {.Key = "purse", .Type = purse});
  EXPECT_THROW((StorageDefinitions{StorageTypeRegistry({}, nullptr, userTwice)}), base::InvalidOperation);
  const StorageDefinitions both(
      StorageTypeRegistry({{.Key = "local", .Type = purse, .LocalOnly = true}, {.Key = "purse", .Type = purse}}));
  EXPECT_EQ(both.Get(purse).Key, "local") << "the first key of a class must be used";
  EXPECT_TRUE(both.KeyScope().empty()) << "a class with a local key must not be sent to the server";
}

TEST_F(Service, AnObjectWithTwoKeysIsNotReplacedByAnOlderRow) {
  const std::vector<StorageObjectDefinition> renamed = {{.Key = "purse", .Type = purse}, {.Key = "old", .Type = purse}};
  storage.Put("8", "old", {.sequence = 3, .data = R"({"coins":5})"});
  StorageDevice device{server, "c", nullptr, renamed};
  time.Finish(device.player->SignIn("8"));
  const auto live = Change(device, 9);
  time.Finish(device->FlushDirty({}));
  Sync(device);
  EXPECT_EQ(live->coins, 9);
  EXPECT_NE(storage.Find("8", "purse")->data.find("\"coins\":9"), std::string::npos);
  EXPECT_EQ(storage.Find("8", "old")->data, R"({"coins":5})") << "the server must keep the row of the old key";
}

TEST(StorageLocalDataResetTest, RunsEachStepEvenIfEarlierStepsFail) {
  FakeTime time;
  const base::LogCapture log;
  std::string steps;
  const auto failing = [&](char name, std::exception_ptr error) {
    return [&steps, name, error] {
      steps += name;
      return base::FailedTask(error);
    };
  };
  const auto broken = std::make_exception_ptr(std::runtime_error("broken"));
  time.Finish(StorageLocalDataReset::ClearAndResyncAsync(
      failing('w', broken),
      [&] {
        steps += 'a';
        throw std::runtime_error("broken");
      },
      failing('s', broken)));
  EXPECT_EQ(steps, "was");
  for (const char* line : {"the local wipe failed, so the previous data may still be on disk",
                           "re-attaching the sync bootstrap failed", "the resync failed, so the local data stays"}) {
    EXPECT_TRUE(log.Has(std::string("ClearAllLocalDataAsync: ") + line)) << log.text;
  }
}

TEST(StorageLocalDataResetTest, ReportsOfflineAndCancellationWithoutAWarning) {
  FakeTime time;
  const struct {
    std::exception_ptr error;
    const char* line;
  } cases[] = {
      {std::make_exception_ptr(base::Cancelled()), "the resync was cancelled."},
      {std::make_exception_ptr(std::runtime_error("failed to lookup address")), "the device is offline, so the local"},
  };
  const auto done = []() -> base::SharedTask<> { co_return; };
  for (const auto& [error, line] : cases) {
    const base::LogCapture log;
    const auto resync = [&] { return base::FailedTask(error); };
    time.Finish(StorageLocalDataReset::ClearAndResyncAsync(done, [] {}, resync));
    EXPECT_TRUE(log.Has(std::string("ClearAllLocalDataAsync: ") + line)) << log.text;
    EXPECT_FALSE(log.Has("Warning") || log.Has("Error")) << log.text;
  }
}
}  // namespace
