#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/GrpcSyncedStorageClient.h"
#include "server/storage/StorageSignals.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
namespace fs = std::filesystem;

namespace {
class Unlisted : public StorageObject<Unlisted> {  // not registered
 public:
  int coins = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Unlisted, coins)

struct Device : testing::Test {
  Device() { time.Finish(device.player->SignIn("7")); }

  template <class T = Purse>
  std::shared_ptr<T> Load() {
    return time.Finish(device->LoadAsync<T>());
  }
  void Change(int coins) {
    const auto purse = Load();
    {
      const std::lock_guard lock(purse->Content());
      purse->coins = coins;
    }
    device->MarkDirty<Purse>();
  }
  FlushStatus FlushDirty() { return time.Finish(device->FlushDirty({})).Status; }

  FakeTime time;
  StorageDevice device;
};

TEST_F(Device, FlushedChangesSurviveAKillAndUnchangedObjectsAreNotWritten) {
  EXPECT_EQ(Load(), Load());
  EXPECT_EQ(time.Finish(device->LoadWithOriginAsync<Purse>()).Origin, LoadOrigin::DefaultNotSyncedYet);
  EXPECT_EQ(time.Finish(device->LoadWithOriginAsync<Claims>()).Origin, LoadOrigin::DefaultNoServerData);
  Change(5);
  EXPECT_EQ(time.Finish(device->LoadWithOriginAsync<Purse>()).Origin, LoadOrigin::Local);
  EXPECT_EQ(FlushDirty(), FlushStatus::SuccessLocalOnly);
  EXPECT_TRUE(device->HasUnsyncedChanges());

  Load<Claims>()->ids = {"secret"};
  EXPECT_EQ(time.Finish(device->Flush(Load<Claims>(), {})).Status, FlushStatus::SuccessLocalOnly);
  const auto written = fs::last_write_time(device.FileOf("claims"));
  EXPECT_EQ(time.Finish(device->Flush(Load<Claims>(), {})).Status, FlushStatus::Skipped);
  device->MarkDirty<Purse>();
  EXPECT_EQ(FlushDirty(), FlushStatus::Skipped);
  EXPECT_EQ(FlushDirty(), FlushStatus::Skipped);
  EXPECT_EQ(fs::last_write_time(device.FileOf("claims")), written);
  EXPECT_EQ(engine::Files::Read(device.FileOf("claims")).find("secret"), std::string::npos);

  Change(6);  // never written
  device.Restart();
  EXPECT_EQ(Load()->coins, 5);
  EXPECT_EQ(Load<Claims>()->ids, std::vector<std::string>{"secret"});
  EXPECT_EQ(time.Finish(device->LoadWithOriginAsync<Purse>()).Origin, LoadOrigin::Local);
}

TEST_F(Device, ADamagedFileIsRestoredFromItsCopy) {
  Change(5);
  FlushDirty();
  Load<Claims>()->ids = {"paid"};
  time.Finish(device->Flush(Load<Claims>(), {}));
  std::vector<std::string> names;
  for (const auto& file : fs::directory_iterator(device.folder + "/CloudStorage"))
    names.push_back(file.path().filename());
  EXPECT_EQ(names.size(), 3u) << "the folder must have two objects and the owner marker";
  for (const std::string& name : names) {
    for (const char* damage : {"missing", "empty", "truncated", "changed"}) {
      const std::string path = device.folder + "/CloudStorage/" + name, sound = engine::Files::Read(path);
      fs::remove(path);
      if (damage == std::string("empty")) std::ofstream(path) << "";
      if (damage == std::string("truncated")) std::ofstream(path) << sound.substr(0, sound.size() / 2);
      if (damage == std::string("changed")) std::ofstream(path) << sound.substr(0, sound.size() - 1) << "x";
      device.Restart();
      time.Finish(device->InvalidatePreviousUserDataAsync({}));
      EXPECT_EQ(Load()->coins, 5) << name << " " << damage;
      EXPECT_EQ(Load<Claims>()->ids, std::vector<std::string>{"paid"}) << name << " " << damage;
    }
  }
  // If both the file and its backup are lost, the game continues with a new object.
  fs::remove_all(device.folder + "/copies");
  std::ofstream(device.FileOf("purse"), std::ios::binary | std::ios::trunc) << "x";
  device.Restart();
  EXPECT_EQ(time.Finish(device->LoadWithOriginAsync<Purse>()).Status,
            LoadStatus::LocalCorruptedRemoteFailedUsingDefault);
}

TEST_F(Device, AnotherAccountStartsWithNewObjects) {
  std::vector<StorageType> invalidated;
  StorageInvalidationSubscription subscription(device.storage, [&](const auto& types) { invalidated = types; });
  Change(5);
  FlushDirty();
  const auto old = Load();
  time.Finish(device.player->SignIn("8"));
  EXPECT_EQ(Load()->coins, 0);
  time.Pass(0);
  EXPECT_EQ(invalidated, std::vector{StorageType::Of<Purse>()});
  EXPECT_TRUE(old->IsDeleted());
  EXPECT_THROW(device->MarkDirty(old), base::InvalidOperation);
  EXPECT_THROW((void)device->Flush(old, {}), base::InvalidOperation);

  Change(6);
  FlushDirty();
  device.Restart();
  EXPECT_EQ(Load()->coins, 6);
  time.Finish(device.player->SignIn("7"));
  EXPECT_EQ(Load()->coins, 0);
}

// Also if the owner marker cannot be read.
TEST_F(Device, AnotherAccountStartsWithNewObjectsOnADamagedDisk) {
  for (const char* damage : {"unreadable", "unwritable"}) {
    const bool isRead = damage == std::string("unreadable");
    if (!isRead) device.RefuseWrites({".owner"});
    time.Finish(device.player->SignIn("7"));
    Change(5);
    FlushDirty();
    if (isRead) device.RefuseReads({".owner"});
    device.Restart();
    time.Finish(device.player->SignIn("8"));
    EXPECT_EQ(Load()->coins, 0) << damage;
    device.RepairDisk();
    device.Restart();
    EXPECT_EQ(Load()->coins, 0) << damage;
  }
}

// The preferences may reach the disk later than the owner marker.
TEST_F(Device, ASignInDeletesDataOfAnotherOwnerAndLogsIt) {
  Change(5);
  FlushDirty();
  for (const bool isOurs : {true, false}) {
    device.Restart();
    engine::Preferences::Set(device.OwnerPreference(), std::string(isOurs ? "8" : "7"));
    if (!isOurs) time.Finish(device.player->SignIn("8"));
    const base::LogCapture log;
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
    EXPECT_EQ(Load()->coins, isOurs ? 5 : 0);
    EXPECT_EQ(log.Has("Warning: CloudStorageLogger.Service: Local storage owner mismatch detected"), !isOurs);
  }
}

TEST_F(Device, TheOwnerMarkerIsReplacedOnlyAfterTheDataAreDeleted) {
  const base::LogCapture log;
  StorageCore core({.types = std::make_shared<StorageTypeRegistry>(StorageDevice::PurseAndClaims()),
                    .files = std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>(),
                                                                         device.folder, device.folder + "/copies"),
                    .api = device.player,
                    .identity = std::make_shared<TestIdentity>("device"),
                    .client = std::make_shared<GrpcSyncedStorageClient>(0, 0, 0)});
  std::vector<bool> refusesMarks;  // during the wipe, and when subscribers are called
  StorageOwnershipGuard guard(core, {.forgetAccount = [&] { refusesMarks.push_back(guard.IsInvalidating()); },
                                     .invalidated = [&](auto) { refusesMarks.push_back(guard.IsInvalidating()); }});
  guard.WriteStorageOwner("7");
  guard.WriteStorageOwner("");
  EXPECT_FALSE(log.Has("Refusing to overwrite the storage owner marker")) << log.text;
  guard.WriteStorageOwner("8");
  EXPECT_EQ(guard.ReadStorageOwner(), "7");
  EXPECT_TRUE(log.Has("Refusing to overwrite the storage owner marker")) << log.text;
  guard.ClearPersistentData();
  EXPECT_EQ(refusesMarks, (std::vector{true, false}));
  guard.WriteStorageOwner("8");
  EXPECT_EQ(guard.ReadStorageOwner(), "8");
}

TEST_F(Device, NothingCanBeLoadedBetweenASignOutAndTheNextSignIn) {
  Change(5);
  FlushDirty();
  time.Finish(device->ShutdownAsync(true));
  EXPECT_THROW(Load(), StorageNotReadyException);
  EXPECT_EQ(device->TryMarkDirty(StorageType::Of<Purse>()), MarkDirtyStatus::ShutDown);
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  EXPECT_EQ(Load()->coins, 0);
}

template <class Error>
static std::string MessageOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.what();
  }
  return "";
}

TEST_F(Device, ObjectsThatCannotBeSavedAreRefusedAndNotMarked) {
  using base::ArgumentError, base::InvalidOperation;
  const StorageType purse = StorageType::Of<Purse>();
  const auto flush = [&](std::vector<StorageObjectRef> objects) { (void)device->FlushMany(std::move(objects), {}); };
  EXPECT_EQ(device->TryMarkDirty(StorageType::Of<Unlisted>()), MarkDirtyStatus::NotRegistered);
  EXPECT_EQ(device->TryMarkDirty(purse), MarkDirtyStatus::NotLoaded);
  const auto live = Load(), other = std::make_shared<Purse>();
  EXPECT_EQ(MessageOf<InvalidOperation>([&] { device->MarkDirty(other); }),
            "Cannot mark object as dirty: supplied instance is not the cached instance for type Purse");
  EXPECT_EQ(MessageOf<ArgumentError>([&] { flush({}); }), "Can not flush an empty array of objects");
  EXPECT_EQ(MessageOf<ArgumentError>([&] { flush({live, nullptr}); }), "Cannot flush a null storage object.");
  EXPECT_EQ(MessageOf<InvalidOperation>([&] { flush({std::make_shared<Unlisted>()}); }),
            "No key registered for type Unlisted");
  EXPECT_FALSE(device->HasUnsyncedChanges());

  device->MarkDirty<Claims>();  // not loaded
  device->MarkDirty(live);
  static_cast<IStorageObject&>(*live).SetAsDeleted();
  EXPECT_EQ(device->TryMarkDirty(purse), MarkDirtyStatus::Deleted);
  const FlushResult result = time.Finish(device->FlushDirty({}));
  EXPECT_EQ(result.Status, FlushStatus::Skipped);
  EXPECT_EQ(result.Outcomes, (std::map<std::string, FlushKeyOutcome>{{"claims", FlushKeyOutcome::SkippedNotCached},
                                                                     {"purse", FlushKeyOutcome::SkippedDeleted}}));
  EXPECT_FALSE(result.IsDurableOnDevice());
  EXPECT_TRUE(time.Finish(device->FlushDirty({})).Outcomes.empty()) << "the marks of skipped objects must be cleared";
  EXPECT_EQ(device->TryMarkDirty(purse), MarkDirtyStatus::Deleted);
  EXPECT_FALSE(Load()->IsDeleted()) << "a new instance must replace the deleted one";
}

TEST_F(Device, FlushMetricsAreLoggedIfEnabled) {
  device.settings.enableFlushMetrics = true;
  device.settings.captureRate = 3;
  device.Restart();
  Change(5);
  FlushDirty();
  time.Finish(device->Flush(Load(), {}));
  const base::LogCapture log;
  time.Finish(device->FlushMany({Load(), Load<Claims>()}, {}));
  EXPECT_TRUE(log.Has("Flush summary: total=3, avgMs=")) << log.text;
  EXPECT_TRUE(log.Has("opCacheSkips=0, hashSkips=2, diskSkips=0")) << log.text;
}

TEST_F(Device, AChangeDuringAFlushStaysMarked) {
  Change(5);
  const auto purse = Load();
  const auto flush = device->FlushDirty({});
  purse->coins = 6;
  device->MarkDirty<Purse>();
  time.WaitFor(flush);
  purse->coins = 7;
  EXPECT_TRUE(device->HasUnsyncedChanges());
  EXPECT_EQ(FlushDirty(), FlushStatus::SuccessLocalOnly);
  device.Restart();
  EXPECT_EQ(Load()->coins, 7);
}

TEST_F(Device, AnObjectMarkedDuringItsLoadIsWritten) {
  const auto loading = device->LoadAsync<Purse>();
  device->MarkDirty<Purse>();
  const FlushResult result = time.Finish(device->FlushDirty({}));
  EXPECT_TRUE(loading.HasSucceeded());
  EXPECT_EQ(result.Outcomes, (std::map<std::string, FlushKeyOutcome>{{"purse", FlushKeyOutcome::SavedLocally}}));
}

TEST_F(Device, ACancelledLoadLeavesNoDefaultInTheCache) {
  Change(5);
  FlushDirty();
  device.Restart();
  const base::CancellationSource stop;
  const auto loading = device->LoadAsync<Purse>(stop.Token());
  stop.Cancel();
  EXPECT_THROW(time.Finish(loading), base::Cancelled);
  EXPECT_EQ(Load()->coins, 5);
}

TEST_F(Device, AFailedWriteThrowsAndKeepsTheLiveInstance) {
  Change(5);
  const auto live = Load(), copy = std::make_shared<Purse>();
  device.RefuseWrites({fs::path(device.FileOf("purse")).filename()});
  EXPECT_THROW(time.Finish(device->Flush(copy, {})), FailedToSaveLocalError);
  EXPECT_EQ(Load(), live);
  EXPECT_TRUE(device->HasUnsyncedChanges());
  device.RepairDisk();
  fs::remove_all(device.folder + "/CloudStorage");  // as another program may do
  EXPECT_EQ(time.Finish(device->Flush(copy, {})).Status, FlushStatus::SuccessLocalOnly);
  EXPECT_EQ(Load(), copy) << "the saved copy must become the live instance";
}

TEST_F(Device, RequestsDuringAFlushShareTheNextOne) {
  int flushes = 0;
  const auto coalescer = std::make_shared<StorageFlushCoalescer>([&]() -> base::SharedTask<FlushResult> {
    const std::string number = std::to_string(++flushes);
    co_await base::Delay(1000);
    if (number == "4") throw std::runtime_error("broken");
    co_return {.ErrorMessage = number};
  });
  const auto first = coalescer->FlushDirtyNow(), second = coalescer->FlushDirtyNow();
  time.Pass(1.5);
  const auto third = coalescer->FlushDirtyNow(), fourth = coalescer->FlushDirtyNow();
  EXPECT_EQ(time.Finish(fourth).ErrorMessage + first.Result().ErrorMessage + second.Result().ErrorMessage, "322");
  EXPECT_EQ(third, fourth);
  EXPECT_EQ(time.Finish(coalescer->FlushDirtyNow()).Status, FlushStatus::Failed);
  EXPECT_EQ(time.Finish(coalescer->FlushDirtyNow()).ErrorMessage, "5");
}
}  // namespace
