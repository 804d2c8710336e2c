#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "spare/server/CloudSaveFacade.h"
#include "spare/server/CloudSaveRetry.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;

namespace {
// An older save that can be read each time and holds 77 coins, a number the tests can recognize
// later. The unchecked cast relies on TargetType: the target must be a Purse.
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
    // The mark of a finished import is kept in the preferences and would carry over from an
    // earlier test, so it is removed before each one.
    engine::Preferences::Delete("CloudSave.LegacyImported");
    time.Finish(device.player->SignIn("7"));
  }
  // Starts a session with a new facade; a test can call it again to imitate a later start. The
  // handler is added before loading, so no decision can be missed.
  void Begin(bool hasOldSave) {
    facade = std::make_shared<CloudSaveFacade>(device.storage, CloudSaveOptions(),
                                               hasOldSave ? std::make_shared<OldSave>() : nullptr);
    facade->DecisionTaken.Add([this] { ++decisions; });
    time.Finish(facade->LoadLocalAsync());
  }
  // Reads the copy on the device. The server's copy is checked separately through storage.Find,
  // since the two may differ until a flush.
  int Coins() { return time.Finish(device->LoadAsync<Purse>())->coins; }

  FakeTime time;
  // The server is declared before the storage and the device because both are built from it, and
  // members are initialized in the order of declaration.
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
  // Takes the earlier decision back, so checkpoints fail again and the next decision raises
  // DecisionTaken a second time.
  facade->HoldUntilReload();
  EXPECT_EQ(time.Finish(facade->CheckpointAsync()).Status, FlushStatus::Failed);
  time.Finish(facade->DecideNowAsync());
  EXPECT_EQ(decisions, 2);
}

TEST_F(CloudSave, AnOlderSaveIsImportedOnceUnlessTheAccountHasData) {
  Begin(true);
  EXPECT_FALSE(time.Finish(facade->PrepareAsync(false)));
  EXPECT_FALSE(facade->IsDecided()) << "without the server, the import must stay undecided";
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(facade->IsDecided());
  EXPECT_TRUE(LegacySaveImport::IsDone());
  // No checkpoint was requested, so the import itself must have brought the 77 coins to the
  // server.
  EXPECT_NE(storage.Find("7", "purse")->data.find("77"), std::string::npos);

  // Makes the import possible again, this time for an account that already has 5 coins on the
  // server.
  engine::Preferences::Delete("CloudSave.LegacyImported");
  storage.Put("8", "purse", {.sequence = 3, .data = R"({"coins":5})"});
  time.Finish(device.player->SignIn("8"));
  // The device still holds the data of account 7, which must be gone before account 8 loads its
  // own.
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  Begin(true);
  // Before the server is asked, the older save fills the purse with 77. Once the server's copy is
  // known it wins, and the import counts as done, so the 77 cannot come back later.
  EXPECT_EQ(Coins(), 77);
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(LegacySaveImport::IsDone());
  EXPECT_EQ(Coins(), 5);
}

TEST_F(CloudSave, ProgressDuringTheImportOfAnOlderSaveIsKept) {
  Begin(true);
  // The slow answer keeps PrepareAsync waiting beyond the 2 s that pass below, so the coins are
  // added in the middle of the import.
  server->Next(StandInStorage::get, Fault::Slow(3), 2);
  const auto preparing = facade->PrepareAsync(true);
  time.Pass(2);
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  purse->coins += 5;
  facade->MarkDirty(StorageType::Of<Purse>());
  time.Finish(preparing);
  EXPECT_TRUE(LegacySaveImport::IsDone());
  time.Finish(facade->CheckpointAsync());
  // The 77 imported coins and the 5 new ones make 82. A purse overwritten at the end of the import
  // would show 77.
  EXPECT_EQ(Coins(), 82);
  EXPECT_NE(storage.Find("7", "purse")->data.find("82"), std::string::npos);
}

TEST_F(CloudSave, AnOlderSaveIsImportedOnceTheDiskHasSpace) {
  Begin(true);
  device.RefuseWrites({std::filesystem::path(device.FileOf("purse")).filename()});
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  // PrepareAsync succeeds, but the purse could not be written to disk. Marking the import as done
  // now would lose the 77 coins at the next start.
  EXPECT_FALSE(LegacySaveImport::IsDone());
  device.RepairDisk();
  device.Restart();
  Begin(true);
  EXPECT_TRUE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_TRUE(LegacySaveImport::IsDone());
  EXPECT_EQ(Coins(), 77);
}

TEST_F(CloudSave, OfflineDecideNowImportsAnOlderSaveWithoutTheServer) {
  Begin(true);
  server->Next(StandInStorage::synchronize, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_FALSE(time.Finish(facade->PrepareAsync(true)));
  EXPECT_FALSE(facade->IsDecided());
  time.Finish(facade->DecideNowAsync());
  EXPECT_TRUE(facade->IsDecided());
  EXPECT_TRUE(LegacySaveImport::IsDone()) << "the save is stored on the device, so the import is complete";
  EXPECT_EQ(Coins(), 77);
}

TEST_F(CloudSave, NothingIsDecidedAfterASignOut) {
  Begin(false);
  server->Next(StandInStorage::synchronize, Fault::Slow(3));
  const auto preparing = facade->PrepareAsync(true);
  time.Pass(1);
  // The session ends after 1 s, while the synchronization still needs 2 s more. The waiting call
  // may finish with success, but it must not decide for a session that is over.
  facade->EndSession();
  EXPECT_TRUE(time.Finish(preparing));
  EXPECT_FALSE(facade->IsDecided());
}

struct Stranger : StorageObject<Stranger> {  // not registered
  int coins = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Stranger, coins)

TEST_F(CloudSave, LogsWhatCannotBeSavedAndWhy) {
  Begin(false);
  time.Finish(facade->DecideNowAsync());
  const base::LogCapture log;
  facade->MarkDirty(StorageType::Of<Stranger>());
  EXPECT_TRUE(log.Has("Stranger can't be saved (NotRegistered); check CloudStorageSettings")) << log.text;
  // The log is compared as a whole, so a second MarkDirty for the same type may not add any line.
  const std::string once = log.text;
  facade->MarkDirty(StorageType::Of<Stranger>());
  EXPECT_EQ(log.text, once);

  time.Finish(device->ShutdownAsync(false));
  // Both calls are made before either one is awaited. After the shutdown they must report the
  // exception in the result instead of throwing it.
  for (const auto& saving : {facade->CheckpointAsync(), facade->FlushNowAsync()}) {
    const FlushResult result = time.Finish(saving);
    EXPECT_EQ(result.Status, FlushStatus::Failed);
    EXPECT_TRUE(base::As<StorageNotReadyException>(result.Exception)) << result.ErrorMessage;
  }
}

// A storage that is controlled by the test.
struct ToldStorage : MemoryStorage {
  bool IsSynced() const override { return isSynced; }
  base::FreeTask<> SynchronizeAsync(base::CancellationToken = {}) override { return Answer("sync "); }
  base::FreeTask<> EnsureSyncedAsync(base::CancellationToken = {}) override { return Answer("ensure "); }
  base::FreeTask<SyncWaitResult> WaitUntilSyncedAsync(base::CancellationToken token = {}) override {
    calls += "wait ";
    // Waits far longer than any caller should accept, so only the caller's own time limit or the
    // token can end it.
    co_await base::Delay(60000, token);
    co_return SyncWaitResult::Synced;
  }
  base::FreeTask<LoadResult<IStorageObject>> LoadWithOriginAsync(Type, base::CancellationToken = {}) override {
    co_return {purse, origin};
  }
  base::FreeTask<Object> FetchRemoteAsync(Type, base::CancellationToken = {}) override {
    calls += "fetch ";
    if (failure.empty()) co_return std::make_shared<Purse>();
    throw base::InvalidOperation(failure);
  }
  base::FreeTask<AdoptOutcome> AdoptRemoteAsync(Object, base::CancellationToken = {}) override {
    calls += "adopt ";
    co_return outcome;
  }
  // Notes the call before it fails, so that the failed attempts also appear in calls.
  base::SharedTask<> Answer(std::string call) {
    calls += call;
    if (!failure.empty()) throw base::InvalidOperation(failure);
    co_return;
  }

  const std::shared_ptr<Purse> purse = std::make_shared<Purse>();
  LoadOrigin origin = LoadOrigin::DefaultNotSyncedYet;
  AdoptOutcome outcome = AdoptOutcome::Unspecified;
  bool isSynced = true;
  // A text in failure makes the answers and the fetch throw it; calls lists the operations in
  // their order, each followed by a space.
  std::string failure, calls;
};

TEST(CloudSaveSync, WarnsOncePerFailureAndWaitsForALimitedTime) {
  FakeTime time;
  const auto storage = std::make_shared<ToldStorage>();
  const auto sync = std::make_shared<CloudSaveSync>(storage);
  // Runs one synchronization, checks its result and returns whether the warning appeared. Each run
  // has its own log, so an earlier warning is not counted again.
  const auto warnings = [&](const char* failure, bool expected) {
    const base::LogCapture log;
    storage->failure = failure;
    EXPECT_EQ(time.Finish(sync->RunAsync()), expected);
    return log.Has("CloudSave: sync not completed, continuing offline: no");
  };
  EXPECT_TRUE(warnings("no", false));
  EXPECT_FALSE(warnings("no", false));
  EXPECT_FALSE(warnings("", true));
  // Empties the list as well, so that the next comparison starts from nothing.
  EXPECT_EQ(std::exchange(storage->calls, ""), "sync sync sync ");

  storage->isSynced = false;
  const double before = base::Uptime();
  // The same failure is reported again here, because a successful run came in between.
  EXPECT_TRUE(warnings("no", false));
  // The wait would take 60 s but is given up after 20 s; only then is EnsureSyncedAsync tried.
  EXPECT_NEAR(base::Uptime() - before, 20, 0.1);
  EXPECT_EQ(storage->calls, "wait ensure ");
  const base::CancellationSource stop;
  // Two runs overlap, and only the first has the token. Cancelling it must not end the second,
  // which goes on and returns false because the failure is still set.
  const auto running = sync->RunAsync(stop.Token()), next = sync->RunAsync();
  stop.Cancel();
  time.Pass(1);
  EXPECT_TRUE(running.WasCancelled());
  EXPECT_FALSE(time.Finish(next));
}

TEST(LegacySaveImport, IsPostponedIfTheServersCopyCannotBeAdopted) {
  using enum AdoptOutcome;
  using Gate = LegacySaveImport::Gate;
  FakeTime time;
  engine::Preferences::Delete(LegacySaveImport::ImportedKey);
  struct Case {
    AdoptOutcome outcome;
    const char* failure;
    // The expected answers of GetGateAsync without and with force. Force turns Unknown into Import
    // only where the guard kept the local data or the server could not be read; after a changed
    // account it stays Unknown.
    Gate gate, forced;
    const char *warning, *calls;
  };
  // The calls show how each outcome is retried: a failed save adopts the same copy again, while a
  // changed server needs a new fetch before the second attempt. If the fetch itself fails, nothing
  // is adopted.
  const Case cases[] = {
      {Adopted, "", Gate::AccountHasData, Gate::AccountHasData, "", "fetch adopt "},
      {KeptByWriteGuard, "", Gate::Unknown, Gate::Import, "kept the legacy fill; decision postponed", "fetch adopt "},
      {AccountChanged, "", Gate::Unknown, Gate::Unknown, "the account changed while adopting", "fetch adopt "},
      {WriteGuardFailed, "", Gate::Unknown, Gate::Unknown, "the write guard threw while comparing", "fetch adopt "},
      {SaveFailed, "", Gate::Unknown, Gate::Unknown, "could not be adopted twice; dec", "fetch adopt adopt "},
      {ServerChanged, "", Gate::Unknown, Gate::Unknown, "could not be adopted twice; dec", "fetch adopt fetch adopt "},
      {Adopted, "no", Gate::Unknown, Gate::Import, "could not read the server before the legacy import: no", "fetch "},
  };
  for (const Case& one : cases) {
    const auto storage = std::make_shared<ToldStorage>();
    const auto import = std::make_shared<LegacySaveImport>(storage, std::make_shared<OldSave>());
    time.Finish(import->LoadLocalAsync());
    // The first load reports a default that has not been synced yet, which is not enough for a
    // decision. The origin is then changed, and ReloadAsync makes the import read it.
    EXPECT_EQ(time.Finish(import->GetGateAsync(false)), Gate::Unknown);
    storage->origin = LoadOrigin::Local;
    time.Finish(import->ReloadAsync());
    storage->outcome = one.outcome;
    storage->failure = one.failure;
    const auto ask = [&](bool force) {
      storage->calls.clear();
      return time.Finish(import->GetGateAsync(force));
    };
    const base::LogCapture log;
    EXPECT_EQ(ask(false), one.gate) << one.warning;
    EXPECT_EQ(storage->calls, one.calls);
    EXPECT_TRUE(log.Has(one.warning)) << log.text;
    const std::string logged = log.text;
    // Asks again under the same conditions; only a different warning would have to be logged.
    ask(false);
    EXPECT_EQ(log.text, logged) << "the same warning must not be logged twice in a row";
    EXPECT_EQ(ask(true), one.forced) << one.warning;
  }
}

TEST(CloudSaveTimes, RetriesHaveGrowingDelaysAndTheDecisionComesOnce) {
  FakeTime time;
  const base::CancellationSource lifetime;
  const auto retry = std::make_shared<CloudSaveRetry>();
  std::vector<int> tries;
  const double start = base::Uptime();
  // A std::function is needed because each failed try schedules the next one through this same
  // name.
  std::function<void()> again = [&] {
    const auto fail = [&] {
      tries.push_back(static_cast<int>(std::lround(base::Uptime() - start)));
      again();
    };
    // The condition has to be asked when the delay ends. If it were asked at once, nothing would
    // be waiting after the seventh try, and the second Schedule would be accepted and fail the
    // test.
    retry->Schedule([&] { return tries.size() < 7; }, fail, lifetime.Token());
    retry->Schedule([] { return true; },
                    [] { ADD_FAILURE() << "a second Schedule must be ignored while the first one waits"; },
                    lifetime.Token());
  };
  again();
  time.Pass(2000);
  // The delays between these times are 15, 30, 60, 120, 240, 300 and 300 s: they double until they
  // reach 300 and then stay there.
  EXPECT_EQ(tries, (std::vector{15, 45, 105, 225, 465, 765, 1065}));

  CloudSaveDecisionTimer timer;
  int decisions = 0;
  const auto decide = [&](base::CancellationToken) -> base::SharedTask<> {
    ++decisions;
    co_return;
  };
  const auto arm = [&] { timer.Arm([] { return true; }, decide, 10, lifetime.Token()); };
  arm();
  time.Pass(8);
  arm();
  time.Pass(8);
  // 16 s have passed since the first Arm but only 8 since the second, which is less than the delay
  // of 10.
  EXPECT_EQ(decisions, 0) << "Arm must start the time again";
  time.Pass(8);
  EXPECT_EQ(decisions, 1);
  arm();
  // Cancelling the token that was given to Arm must stop a running timer.
  lifetime.Cancel();
  time.Pass(20);
  EXPECT_EQ(decisions, 1);

  const base::SharedCompletion<> end;
  // Replaces the delay with one that ignores its token and ends when the test says so. The wait
  // thus ends normally after Cancel, and the timer must check for the cancellation again before it
  // decides.
  CloudSaveDecisionTimer late([end](std::int64_t, const base::CancellationToken&) { return end.Task(); });
  late.Arm([] { return true; }, decide, 10, {});
  late.Cancel();
  end.TrySucceed();
  time.Pass(1);
  EXPECT_EQ(decisions, 1) << "a timer that is cancelled at its end must not decide";
}
}  // namespace
