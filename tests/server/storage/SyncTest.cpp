#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/sync/StorageRemoteFailures.h"
#include "server/wire/synced_storage.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
using enum FlushStatus;
namespace api = nakama::api;

namespace {
const std::vector<StorageObjectDefinition> bothSynced = {{.Key = "purse", .Type = StorageType::Of<Purse>()},
                                                         {.Key = "claims", .Type = StorageType::Of<Claims>()}};

// Two devices of one player.
struct TwoDevices : testing::Test {
  TwoDevices() {
    SignIn(a, "7");
    SignIn(b, "7");
  }
  void SignIn(StorageDevice& device, const std::string& user) {
    time.Finish(device.player->SignIn(user));
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
  }
  void Sync(StorageDevice& device) { time.Finish(device->EnsureSyncedAsync({})); }
  std::shared_ptr<Purse> Load(StorageDevice& device) { return time.Finish(device->LoadAsync<Purse>()); }
  FlushResult Save(StorageDevice& device, int coins) {
    const auto purse = Load(device);
    {
      const std::lock_guard lock(purse->Content());
      purse->coins = coins;
    }
    device->MarkDirty<Purse>();
    return time.Finish(device->FlushDirty({}));
  }
  void Restart(StorageDevice& device) {
    device.Restart();
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
  }
  // Synchronizes with an answer so late that another device has synchronized before.
  void SyncLate(StorageDevice& device, const std::function<void()>& turn) {
    server->Next(StandInStorage::synchronize, Fault::Slow(40));
    const auto late = device->EnsureSyncedAsync({});
    time.Pass(31);
    turn();
    time.WaitFor(base::Settled(late));
    Sync(device);
  }
  void SyncWithFullDisk(StorageDevice& device, const std::string& file) {  // the disk refuses this file
    const std::string inTheWay = file + ".tmp";
    std::filesystem::create_directories(inTheWay + "/full");
    EXPECT_ANY_THROW(Sync(device));
    std::filesystem::remove_all(inTheWay);
    Restart(device);
  }
  std::string OnServer() const { return storage.Find("7", "purse").value_or(StandInStorage::Row()).data; }

  FakeTime time;
  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInStorage storage{server};
  StorageDevice a{server, "a"}, b{server, "b"};
};

TEST_F(TwoDevices, AChangeIsUploadedInOneCallAndReachesTheOtherDevice) {
  Sync(a);
  const auto purse = Load(a);
  EXPECT_EQ(Save(a, 5).Status, Success);
  EXPECT_EQ(server->WasAsked(StandInStorage::put).size(), 1u);
  EXPECT_EQ(purse->Sequence(), 2);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  EXPECT_EQ(Save(a, 5).Status, Skipped);

  const auto other = Load(b);
  EXPECT_EQ(other->coins, 0);
  Sync(b);
  EXPECT_EQ(other->coins, 5) << "the live object must have the new value";
  EXPECT_EQ(time.Finish(b->LoadWithOriginAsync<Purse>()).Origin, LoadOrigin::Server);
  EXPECT_TRUE(time.Finish(b->LoadWithOriginAsync<Purse>()).IsConfirmedByServer);
}

TEST_F(TwoDevices, NeverConflictWhenUsedInTurn) {
  for (int i = 1; i < 12; ++i) {
    StorageDevice &now = i % 2 ? a : b, &other = i % 2 ? b : a;
    Sync(now);
    EXPECT_EQ(Load(now)->coins, i == 1 ? 0 : 10 * (i - 1) + 2) << i;
    Save(now, 10 * i);
    if (i % 3 == 0) Restart(now);
    if (!now->IsSynced()) Sync(now);
    Save(now, 10 * i + 1);
    EXPECT_TRUE(Save(now, 10 * i + 2).IsDurableOnDevice());
    Sync(other);
    EXPECT_EQ(Load(other)->coins, 10 * i + 2) << i;
  }
}

// The server's copy is not replaced by a new object, even if the game has changed that object.
TEST_F(TwoDevices, ADamagedFileIsReplacedByTheServersCopy) {
  for (const char* change : {"none", "before the sync", "after the sync"}) {
    for (const char* upload : {"by a sync", "by a flush", "by a flush without an answer"}) {
      SCOPED_TRACE(testing::Message() << "change: " << change << ", uploaded " << upload);
      const std::string user = std::string(change) + " " + upload;
      SignIn(a, user);
      const bool isFromSync = upload == std::string("by a sync");
      if (!isFromSync) Sync(a);
      if (upload == std::string("by a flush without an answer")) server->Next(StandInStorage::put, Fault::Cut(), 4);
      Save(a, 5);
      if (isFromSync) Sync(a);
      std::filesystem::remove_all(a.folder + "/copies");
      std::ofstream(a.FileOf("purse"), std::ios::binary | std::ios::trunc) << "x";
      Restart(a);

      const auto purse = Load(a);
      EXPECT_EQ(purse->coins, 0);
      if (change == std::string("before the sync")) Save(a, 1);
      Sync(a);
      if (change == std::string("after the sync")) {
        EXPECT_EQ(purse->coins, 5);
        Save(a, purse->coins + 1);
      }
      const int coins = change == std::string("after the sync") ? 6 : 5;
      EXPECT_EQ(purse->coins, coins);
      EXPECT_NE(storage.Find(user, "purse")->data.find("\"coins\":" + std::to_string(coins)), std::string::npos);
    }
  }
}

TEST_F(TwoDevices, TheLogNamesAnEmptyFileThatTheServerCannotReplace) {
  Save(a, 5);
  std::filesystem::remove_all(a.folder + "/copies");
  std::filesystem::resize_file(a.FileOf("purse"), 0);
  Restart(a);
  const base::LogCapture log;
  Sync(a);
  EXPECT_TRUE(log.Has("Failed to prepare object for sync: purse")) << log.text;
}

TEST_F(TwoDevices, OfflineSavesAreUploadedAfterARestart) {
  EXPECT_EQ(Save(a, 5).Status, SuccessLocalOnly);
  Restart(a);
  EXPECT_TRUE(a->HasUnsyncedChanges());
  Sync(a);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  Save(a, 6);  // the earlier version must not come back
  Save(a, 7);
  EXPECT_EQ(Load(a)->coins, 7);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 7);
}

TEST_F(TwoDevices, UnsavedChangesAreUploadedAfterASynchronization) {
  Sync(a);
  Save(a, 1);
  const auto purse = Load(a);
  {
    const std::lock_guard lock(purse->Content());
    purse->coins = 5;
  }
  Sync(a);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  Restart(a);
  EXPECT_EQ(Load(a)->coins, 5);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 5);
}

TEST_F(TwoDevices, ALostAnswerIsNoConflictEvenAfterAKill) {
  for (const bool isKilled : {false, true}) {
    Sync(a);
    Save(a, 1);
    server->Next(StandInStorage::put, Fault::Cut(), 4);
    EXPECT_EQ(Save(a, 5).Status, LocalSavedRemoteFailed);
    if (isKilled) Restart(a);
    EXPECT_TRUE(a->HasUnsyncedChanges());
    if (isKilled) Sync(a);
    Save(a, 6);
    EXPECT_EQ(Load(a)->coins, 6);
    EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
  }
}

TEST_F(TwoDevices, ALostAnswerIsNoConflictAfterAnotherPlayerHasSignedIn) {
  Sync(a);
  Save(a, 1);
  SignIn(a, "8");
  Sync(a);
  Save(a, 2);
  server->Next(StandInStorage::put, Fault::Cut(), 4);
  EXPECT_EQ(Save(a, 5).Status, LocalSavedRemoteFailed);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 4);
  EXPECT_EQ(Save(a, 6).Status, LocalSavedRemoteFailed);
  server->CalmDown();
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_NE(storage.Find("8", "purse")->data.find("\"coins\":6"), std::string::npos);
}

// The program is killed after the server has accepted an upload, before the answer was written. The upload includes
// unsaved changes.
TEST_F(TwoDevices, DataUploadedByASynchronizationAreRecognizedAfterAKill) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  for (const bool isFirst : {true, false}) {
    const int coins = Load(c)->coins += 5;
    c->MarkDirty<Purse>();
    if (!isFirst) storage.Override("7", "claims", R"({"ids":["x"]})");
    server->Next(StandInStorage::complete, Fault::Cut());
    time.WaitFor(base::Settled(c->EnsureSyncedAsync({})));
    const std::string sent = "\"coins\":" + std::to_string(coins);
    ASSERT_NE(OnServer().find(sent), std::string::npos) << OnServer();
    Restart(c);
    Load(c)->name = "Ann";
    c->MarkDirty<Purse>();
    Sync(c);
    time.Finish(c->FlushDirty({}));
    EXPECT_EQ(Load(c)->coins, coins) << isFirst;
    EXPECT_NE(OnServer().find(sent), std::string::npos) << OnServer();
  }
}

TEST_F(TwoDevices, AnUploadThatCouldNotBeRecordedIsRecognizedAfterAKill) {
  Sync(a);
  Save(a, 1);
  server->Next(StandInStorage::put, Fault::Slow(2));
  const auto purse = Load(a);
  purse->coins = 5;
  const auto flush = a->Flush(purse, {});
  time.Pass(1);
  const std::string file = a.FileOf("purse"), kept = a.folder + "/kept";
  std::filesystem::rename(file, kept);
  std::filesystem::create_directories(file + "/in the way");
  time.WaitFor(flush);
  std::filesystem::remove_all(file);
  std::filesystem::rename(kept, file);
  Restart(a);
  Save(a, 6);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

// After the server was restored from a backup, the object is sent again with a lower number.
TEST_F(TwoDevices, ALostAnswerWithALowerSequenceIsNoConflictAfterAKill) {
  Sync(a);
  for (const int coins : {1, 2, 3, 4}) Save(a, coins);
  StandInStorage::Row row = *storage.Find("7", "purse");
  row.sequence = 1;
  storage.Put("7", "purse", row);
  server->Next(StandInStorage::put, Fault::Cut());
  server->Next(StandInStorage::put, Fault());
  server->Next(StandInStorage::put, Fault::Cut());
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 2);
  EXPECT_EQ(Save(a, 5).Status, LocalSavedRemoteFailed);
  ASSERT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
  Sync(b);
  Restart(a);
  Save(a, 6);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

// The server may have any of the unconfirmed versions.
TEST_F(TwoDevices, ALostAnswerIsNoConflictAfterManyFailedUploads) {
  Sync(a);
  Save(a, 1);
  server->Next(StandInStorage::put, Fault::Cut(), 4);
  Save(a, 2);
  for (int coins = 3; coins < 23; ++coins) {
    server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 4);
    EXPECT_EQ(Save(a, coins).Status, LocalSavedRemoteFailed);
  }
  Save(a, 23);
  EXPECT_EQ(Load(a)->coins, 23);
  EXPECT_NE(OnServer().find("\"coins\":23"), std::string::npos) << OnServer();

  // Or it may have the latest version, when the connection returns.
  for (int coins = 30; coins < 50; ++coins) {
    server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 4);
    Save(a, coins);
  }
  server->Next(StandInStorage::put, Fault::Cut(), 4);
  Save(a, 50);
  Save(a, 23);
  EXPECT_EQ(Load(a)->coins, 23);
  EXPECT_NE(OnServer().find("\"coins\":23"), std::string::npos) << OnServer();

  server->Next(StandInStorage::put, Fault::Cut(), 4);
  Save(a, 24);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 4);
  Save(a, 23);  // the same content as the agreed version
  Save(a, 23);
  EXPECT_NE(OnServer().find("\"coins\":23"), std::string::npos) << OnServer();
}

// For the server this device is still the master, so it does not send the row.
TEST_F(TwoDevices, NewProgressAfterASignOutDoesNotReplaceTheAccounts) {
  Sync(a);
  Save(a, 5);
  time.Finish(a->ShutdownAsync(true));
  SignIn(a, "7");
  Save(a, 1);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 5);
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
}

TEST(StorageFailures, TheOutcomeIsUnknownOnlyIfTheRequestMayHaveBeenSent) {
  const auto may = [](StatusCode code, const std::string& message, int socket = 0) {
    const auto cause = socket ? std::make_exception_ptr(base::SocketError(message, socket)) : nullptr;
    return StorageRemoteFailures::IsOutcomeUnknown(
        std::make_exception_ptr(base::RpcError(static_cast<int>(code), message, cause)));
  };
  EXPECT_TRUE(may(StatusCode::DeadlineExceeded, "Deadline Exceeded"));
  EXPECT_TRUE(may(StatusCode::Unavailable, "recvmsg:Connection reset by peer"));
  EXPECT_TRUE(may(StatusCode::Unavailable, "recvmsg:Network is unreachable", 10051));
  EXPECT_FALSE(may(StatusCode::Unavailable, "failed to connect to all addresses: Network is unreachable", 10051));
  EXPECT_FALSE(may(StatusCode::PermissionDenied, "no"));
}

TEST_F(TwoDevices, AnOverrideAppliedTwiceIsNoConflict) {
  Sync(a);
  Save(a, 1);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  const auto purse = Load(a);
  purse->coins = 2;
  server->Next(StandInStorage::complete, Fault::Late(0.1), 3);
  for (int i = 0; i < 3; ++i) EXPECT_ANY_THROW(Sync(a));
  time.Pass(1);
  EXPECT_NE(OnServer().find("\"coins\":2"), std::string::npos) << OnServer();
  Save(a, 3);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 3);
  EXPECT_EQ(Load(a)->name, "Winner");
}

TEST_F(TwoDevices, AnOverrideAppliedFirstByAnotherDeviceIsNoConflict) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  Sync(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(b)->coins = 6;
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(Sync(b));
  Sync(a);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 6);
  EXPECT_EQ(Load(b)->name, "Winner");
}

TEST_F(TwoDevices, AnOverrideWithoutAConfirmationIsNoConflict) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(Sync(a));
  Save(a, 6);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_EQ(Load(a)->name, "Winner");
}

TEST_F(TwoDevices, AnOverrideIsNoConflictIfAFullDiskEndsTheSynchronization) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  storage.Put("7", "claims", {3, R"({"ids":["gift"]})"});
  storage.Put("7", "purse", {3, R"({"coins":5})"});
  storage.Override("7", "purse", R"({"name":"Winner"})");
  SyncWithFullDisk(c, c.FileOf("claims"));
  EXPECT_EQ(Load(c)->name, "Winner") << "the override must be applied together with its row";
  Load(c)->coins = 6;
  Sync(c);
  EXPECT_EQ(Load(c)->coins, 6);
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

// The device has received the override, but cannot write it, or another file, before another device applies it.
TEST_F(TwoDevices, AnOverrideAppliedElsewhereDuringAFullDiskIsNoConflict) {
  int user = 10;
  for (const char* full : {"purse", "claims"}) {
    for (const int syncs : {1, 2}) {
      for (const char* killed : {"never", "before the change", "after it"}) {
        SCOPED_TRACE(testing::Message() << full << ", " << syncs << " synchronizations, killed " << killed);
        const std::string name = std::to_string(++user);
        StorageDevice c{server, "c" + name, nullptr, bothSynced};
        SignIn(b, name);
        SignIn(c, name);
        Load(c);
        storage.Put(name, "claims", {3, R"({"ids":["gift"]})"});
        storage.Put(name, "purse", {3, R"({"coins":5})"});
        storage.Override(name, "purse", R"({"name":"Winner"})");
        c.RefuseWrites({std::filesystem::path(c.FileOf(full)).filename()});
        for (int i = 0; i < syncs; ++i) EXPECT_ANY_THROW(Sync(c));
        EXPECT_EQ(Load(c)->name, "Winner");
        time.Pass(31);  // until the other device may synchronize
        Sync(b);
        c.RepairDisk();
        if (killed == std::string("before the change")) Restart(c);
        const int coins = Load(c)->coins + 4;
        Save(c, coins);
        if (killed == std::string("after it")) Restart(c);
        Sync(c);
        const bool isLost = full == std::string("purse") && killed == std::string("before the change");
        EXPECT_EQ(Load(c)->coins, isLost ? 5 : 9) << "a new object must not replace the account's progress";
        EXPECT_EQ(Load(c)->name, "Winner");
        const std::string row = storage.Find(name, "purse")->data;
        EXPECT_NE(row.find(isLost ? "\"coins\":5" : "\"coins\":9"), std::string::npos) << row;
      }
    }
  }
}

TEST_F(TwoDevices, AnOverrideAppliedMeanwhileDoesNotHideOtherChanges) {
  Sync(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(a)->coins = 5;
  SyncLate(a, [this] {
    Load(b)->coins = 6;
    Sync(b);
  });
  EXPECT_EQ(Load(a)->coins, 6) << "this is a conflict, in which the server's copy wins";
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOverrideAppliedMeanwhileIsNoConflict) {
  Sync(b);
  Save(b, 5);
  Sync(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(a)->coins = 6;
  SyncLate(a, [this] { Sync(b); });
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_EQ(Load(a)->name, "Winner");
}

TEST_F(TwoDevices, AnOverrideIsAppliedEvenIfTheServerHasLostTheRow) {
  Sync(a);
  Save(a, 5);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(a)->coins = 6;
  SyncLate(a, [this] { storage.Put("7", "purse", {9, ""}); });
  EXPECT_EQ(Load(a)->coins, 6);
  EXPECT_NE(OnServer().find("Winner"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnEarlierOverrideDoesNotHideALaterOverride) {
  Sync(b);
  Save(b, 5);
  Sync(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(a)->coins = 6;
  SyncLate(a, [this] {
    storage.Override("7", "purse", R"({"name":"Champion"})");
    Sync(b);
  });
  EXPECT_EQ(Load(a)->name, "Champion");
  EXPECT_NE(OnServer().find("Champion"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOverrideAppliedMeanwhileIsNoConflictDuringAnUnclearUpload) {
  Sync(a);
  Save(a, 5);
  server->Next(StandInStorage::put, Fault::Slow(20));
  Load(a)->coins = 6;
  const auto upload = a->Flush(Load(a), {});
  time.Pass(1);
  Restart(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Load(a)->coins = 7;
  SyncLate(a, [this] { Sync(b); });
  EXPECT_EQ(Load(a)->coins, 7);
  EXPECT_EQ(Load(a)->name, "Winner");
}

// The row is from an earlier build. The device adds the missing members, but cannot upload them.
TEST_F(TwoDevices, ChangesToAnIncompleteRowAreNoConflict) {
  Sync(a);
  Load(a)->name = "Ann";
  Save(a, 5);
  Sync(b);
  storage.Put("7", "purse", {.sequence = 9, .data = R"({"coins":8})"});
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(Sync(a));
  EXPECT_EQ(Load(a)->coins, 8);
  Save(a, 12);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 12);
  EXPECT_EQ(Load(a)->name, "Ann");
}

TEST_F(TwoDevices, AnObjectWrittenBesideAFailedObjectIsUploaded) {
  Sync(a);
  Save(a, 4);
  storage.Put("7", "purse", {.sequence = 9, .data = OnServer()});  // the server refuses the upload first
  const auto purse = Load(a);
  const auto claims = time.Finish(a->LoadAsync<Claims>());
  purse->coins = 5;
  std::filesystem::create_directories(a.FileOf("claims") + "/in the way");
  EXPECT_THROW(time.Finish(a->FlushMany({claims, purse}, {})), FailedToSaveLocalError);
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnObjectUploadedBesideAFailedObjectCountsAsSynced) {
  Sync(a);
  time.Finish(a->LoadAsync<Claims>())->ids = {"gift"};
  a->MarkDirty<Claims>();  // exists only on this device
  std::filesystem::create_directories(a.FileOf("claims") + "/in the way");
  EXPECT_THROW(Save(a, 5), FailedToSaveLocalError);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  std::filesystem::remove_all(a.FileOf("claims"));
  EXPECT_EQ(time.Finish(a->FlushDirty({})).Outcomes.at("claims"), FlushKeyOutcome::SavedLocally);
}

TEST_F(TwoDevices, AnObjectSavedAfterAFailedObjectIsUploaded) {
  a.settings.enableFlushBatching = false;  // writes objects one by one, sorted by name
  Restart(a);
  Sync(a);
  time.Finish(a->LoadAsync<Claims>())->ids = {"gift"};
  a->MarkDirty<Claims>();
  std::filesystem::create_directories(a.FileOf("claims") + "/in the way");
  EXPECT_THROW(Save(a, 5), FailedToSaveLocalError);
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
}

// An unreadable file does not affect the others, and is restored from the server.
TEST_F(TwoDevices, OneUnreadableFileDoesNotStopTheOthers) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  Sync(c);
  Save(c, 5);
  std::filesystem::remove_all(c.folder + "/copies");
  std::filesystem::remove(c.FileOf("purse"));
  std::filesystem::create_symlink("/proc/self/mem", c.FileOf("purse"));
  Restart(c);
  storage.Override("7", "claims", R"({"ids":["gift"]})");
  storage.Override("7", "purse", R"({"name":"Winner"})");
  const base::LogCapture log;
  Sync(c);
  EXPECT_TRUE(log.Has("Error preparing conflict for purse")) << log.text;
  EXPECT_EQ(time.Finish(c->LoadAsync<Claims>())->ids, std::vector<std::string>{"gift"});
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
  EXPECT_EQ(Load(c)->coins, 5);
}

TEST_F(TwoDevices, AFullDiskDoesNotRestoreAnOldCopy) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  Save(b, 9);
  SyncWithFullDisk(a, a.FileOf("purse"));
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 9);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, ProgressIsUploadedEvenIfTheDiskIsFull) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  for (const int coins : {6, 5}) Save(b, coins);  // the same content as before, with a higher number
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::PermissionDenied), 9);
  Save(a, 9);
  server->CalmDown();
  Restart(a);
  a.RefuseWrites({std::filesystem::path(a.FileOf("purse")).filename()});
  Sync(a);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 9);
}

TEST_F(TwoDevices, AFullDiskFollowedByAKillDoesNotRestoreAnOldCopy) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  Save(b, 9);
  a.RefuseWrites({std::filesystem::path(a.FileOf("purse")).filename()});
  // The second one finds no difference.
  for (int i = 0; i < 2; ++i) time.WaitFor(base::Settled(a->EnsureSyncedAsync({})));
  EXPECT_EQ(Load(a)->coins, 9);
  Restart(a);
  a.RepairDisk();
  Sync(a);
  time.Pass(5);
  EXPECT_EQ(Load(a)->coins, 9);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, DataLostByAServerBackupAreUploadedAfterAFullDisk) {
  Sync(a);
  Save(a, 5);
  storage.BackUp();
  for (const int coins : {6, 7, 8}) Save(a, coins);
  storage.ComeBack();
  Restart(a);
  a.RefuseWrites({std::filesystem::path(a.FileOf("purse")).filename()});
  time.WaitFor(base::Settled(a->EnsureSyncedAsync({})));
  time.Pass(5);
  EXPECT_TRUE(a->HasUnsyncedChanges()) << OnServer();
  a.RepairDisk();
  Sync(a);
  time.Pass(5);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  EXPECT_NE(OnServer().find("\"coins\":8"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnInterruptedSearchForUnsentSavesIsRepeated) {
  Save(a, 5);
  a.Restart();
  const base::CancellationSource stop;
  const auto looking = a->InvalidatePreviousUserDataAsync(stop.Token());
  stop.Cancel();
  EXPECT_THROW(time.Finish(looking), base::Cancelled);
  time.Finish(a->InvalidatePreviousUserDataAsync({}));
  EXPECT_TRUE(a->HasUnsyncedChanges());
}

TEST_F(TwoDevices, AnOutdatedDeviceSynchronizesBeforeItsUpload) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  Save(b, 6);
  const FlushResult result = Save(a, 7);
  EXPECT_EQ(result.Status, SuccessAfterSync);
  EXPECT_EQ(result.Outcomes.at("purse"), FlushKeyOutcome::ServerCopyAdopted)
      << "both copies have changed, so the server's copy wins";
  EXPECT_EQ(Load(a)->coins, 6);
}

TEST_F(TwoDevices, ChangesDuringTheSynchronizationOfAFlushAreUploaded) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  Sync(c);
  Save(c, 5);
  const auto purse = Load(c);
  const auto claims = time.Finish(c->LoadAsync<Claims>());
  time.Finish(c->Flush(claims, {}));
  Sync(b);
  purse->coins = 7;
  server->Next(StandInStorage::complete, Fault::Slow(2));
  const auto flush = c->FlushMany({purse, claims}, {});
  time.Pass(1);
  claims->ids = {"gift"};
  EXPECT_EQ(time.Finish(flush).Status, SuccessAfterSync);
  EXPECT_EQ(storage.Find("7", "claims")->data, R"({"ids":["gift"]})");
  EXPECT_FALSE(c->HasUnsyncedChanges());
}

TEST_F(TwoDevices, AFlushEndsAfterRepeatedSequenceConflicts) {
  Sync(a);
  using PutResp = api::SyncedStoragePutObjectsAtomicResp;
  server->On<api::SyncedStoragePutObjectsAtomicReq, PutResp>(StandInStorage::put, [](const auto&, auto&) {
    PutResp answer;
    answer.set_status(PutResp::SEQUENCE_OUT_OF_ORDER);
    return answer;
  });
  const base::LogCapture log;
  const FlushResult result = Save(a, 5);
  EXPECT_EQ(result.Status, SequenceOutOfOrder);
  EXPECT_EQ(result.Outcomes.at("purse"), FlushKeyOutcome::RejectedSequenceOutOfOrder);
  EXPECT_TRUE(log.Has("Aborting flush after 16 sequence conflict retries")) << log.text;
  EXPECT_EQ(server->WasAsked(StandInStorage::put).size(), 17u);
  a.Restart();
  EXPECT_EQ(Load(a)->coins, 5);
}

TEST_F(TwoDevices, UnnamedSequenceConflictsAreResolvedForAllObjects) {
  using PutResp = api::SyncedStoragePutObjectsAtomicResp;
  server->On<api::SyncedStoragePutObjectsAtomicReq, PutResp>(StandInStorage::put, [&](const auto& request, auto& who) {
    PutResp answer;
    for (const api::SyncedStorageObject& object : request.objects()) {
      const std::int64_t stored = storage.Find(who.userId, object.key()).value_or(StandInStorage::Row()).sequence;
      if (object.sequence() != stored + 1) answer.set_status(PutResp::SEQUENCE_OUT_OF_ORDER);
    }
    return answer;
  });
  for (const std::string user : {"knows both", "knows one"}) {
    storage.Put(user, "purse", {.sequence = 3, .data = R"({"coins":4})"});
    if (user == "knows both") storage.Put(user, "claims", {.sequence = 3, .data = R"({"ids":["hat"]})"});
    StorageDevice c{server, user, nullptr, bothSynced};
    SignIn(c, user);
    Sync(c);
    const auto purse = Load(c);
    const auto claims = time.Finish(c->LoadAsync<Claims>());
    storage.Put(user, "purse", {.sequence = 30, .data = storage.Find(user, "purse")->data});
    purse->coins = 5;
    claims->ids = {"crown"};
    EXPECT_EQ(time.Finish(c->FlushMany({purse, claims}, {})).Status, Success) << user;
  }
}

TEST_F(TwoDevices, ASaveWaitsForTheNetworkForALimitedTime) {
  const auto network = std::make_shared<TestNetwork>();
  a.connectivity = network;
  Restart(a);
  Sync(a);
  const auto purse = Load(a);
  for (const bool comesBack : {true, false}) {
    network->Set(sdk::NetworkState::Disconnected);
    server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), comesBack ? 1 : 9);
    ++purse->coins;
    const auto saving = a->Flush(purse, {});
    time.Pass(4);
    EXPECT_FALSE(saving.HasEnded()) << "the save must wait for the network longer than its usual pause";
    if (comesBack) network->Set(sdk::NetworkState::Connected);
    time.Pass(comesBack ? 0.01 : 12);
    ASSERT_TRUE(saving.HasEnded());
    EXPECT_EQ(saving.Result().Status, comesBack ? Success : LocalSavedRemoteFailed);
  }
}

TEST_F(TwoDevices, ASaveStaysLocalIfTheConflictingRowCannotBeRead) {
  Sync(a);
  Save(a, 5);
  storage.Put("7", "purse", {.sequence = 9, .data = R"({"coins":6})"});
  server->Next(StandInStorage::get, Fault::Refuse(StatusCode::Unavailable), 9);
  const FlushResult result = Save(a, 7);
  EXPECT_EQ(result.Status, LocalSavedRemoteFailed);
  EXPECT_EQ(result.SequenceMismatches.at("purse"), 9) << "the caller must get the server's sequence number";
  EXPECT_TRUE(result.IsDurableOnDevice());
}

TEST_F(TwoDevices, AChangeDuringAnUploadIsSentWithTheNextFlush) {
  Sync(a);
  const auto purse = Load(a);
  purse->coins = 5;
  server->Next(StandInStorage::put, Fault::Slow(2));
  const auto flush = a->Flush(purse, {});
  time.Pass(1);
  purse->coins = 6;  // without marking it as dirty
  time.WaitFor(flush);
  EXPECT_TRUE(a->HasUnsyncedChanges());
  EXPECT_EQ(time.Finish(a->Flush(purse, {})).Status, Success);
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

// A pause must save at once, since the program may not continue.
TEST_F(TwoDevices, ASaveWhileTheServerIsSlowSurvivesAKill) {
  const auto save = [&](int coins) {
    Load(a)->coins = coins;
    a->MarkDirty<Purse>();
    return a->FlushDirtyNow();
  };
  const auto killed = [&] {
    time.Pass(3);
    Restart(a);
    return Load(a)->coins;
  };
  Sync(a);
  server->Next(StandInStorage::put, Fault::Slow(20));
  const auto first = save(5);
  time.Pass(1);
  const auto second = save(6);
  EXPECT_EQ(killed(), 6);
  storage.Lock("7", "b", 50);
  const auto synchronizing = a->EnsureSyncedAsync({});
  time.Pass(1);
  const auto third = save(7);
  EXPECT_EQ(killed(), 7);
  storage.Lock("7", "b", 0);
  a.settings.retryBaseDelayMs = a.settings.retryMaxDelayMs = 20000;  // between two attempts
  Restart(a);
  Sync(a);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable));
  const auto fourth = save(8);
  time.Pass(1);
  const auto fifth = save(9);
  EXPECT_EQ(killed(), 9);
  Sync(a);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
}

// Like a gift that the player has just claimed: the object is not marked as dirty.
TEST_F(TwoDevices, ASingleObjectSavedWhileTheServerIsSlowSurvivesAKill) {
  for (const bool hasCache : {true, false}) {
    a.settings.enableObjectCache = hasCache;
    Restart(a);
    Sync(a);
    const auto purse = Load(a);
    const auto claims = time.Finish(a->LoadAsync<Claims>());
    const auto save = [&](int coins) {
      purse->coins = coins;
      return a->Flush(purse, {});
    };
    server->Next(StandInStorage::put, Fault::Slow(20));
    const auto first = save(5);
    time.Pass(1);
    claims->ids.push_back("gift");
    const auto second = save(6);
    const auto third = a->Flush(claims, {});
    time.Pass(1);
    EXPECT_FALSE(second.HasEnded());
    EXPECT_TRUE(third.HasEnded());  // does not involve the server
    Restart(a);
    EXPECT_EQ(Load(a)->coins, 6);
    EXPECT_EQ(time.Finish(a->LoadAsync<Claims>())->ids, claims->ids);
    EXPECT_TRUE(a->HasUnsyncedChanges());
    Sync(a);
    EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
  }
}

TEST_F(TwoDevices, AFlushWrittenEarlyReportsItsUsualResult) {
  using enum FlushKeyOutcome;
  using Outcomes = std::map<std::string, FlushKeyOutcome>;
  Sync(a);
  const auto claims = time.Finish(a->LoadAsync<Claims>());
  time.Finish(a->Flush(claims, {}));
  server->Next(StandInStorage::put, Fault::Slow(5));
  Load(a)->coins = 5;
  const auto first = a->Flush(Load(a), {});
  time.Pass(1);
  claims->ids = {"gift"};
  Load(a)->coins = 6;
  const auto second = a->Flush(claims, {}), third = a->Flush(Load(a), {});
  time.Pass(1);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(time.Finish(second).Status, SuccessLocalOnly);
  EXPECT_EQ(second.Result().Outcomes, Outcomes({{"claims", SavedLocally}}));
  EXPECT_EQ(time.Finish(third).Status, LocalSavedRemoteFailed);
  EXPECT_EQ(third.Result().Outcomes, Outcomes({{"purse", SavedLocallyUploadPending}}));
  EXPECT_TRUE(a->HasUnsyncedChanges());
}

TEST_F(TwoDevices, APendingUploadIsNeverSentForAnotherAccount) {
  Sync(a);
  Save(a, 5);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 2);
  const auto purse = Load(a);
  purse->coins = 6;
  a->MarkDirty<Purse>();
  const auto flush = a->FlushDirty({});
  time.Pass(0.01);
  SignIn(a, "8");
  time.WaitFor(flush);
  time.Pass(100);
  EXPECT_FALSE(storage.Find("8", "purse"));
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 0);
}

// A copy is not the live object, so a change of the account does not delete it.
TEST_F(TwoDevices, AWaitingCopyIsNotWrittenForAnotherAccount) {
  Sync(a);
  server->Next(StandInStorage::put, Fault::Slow(2));
  const auto copy = std::make_shared<Purse>();
  copy->coins = 9;
  Load(a)->coins = 5;
  const auto first = a->Flush(Load(a), {}), second = a->Flush(copy, {});
  time.Pass(1);
  SignIn(a, "8");
  EXPECT_FALSE(time.Finish(second).IsDurableOnDevice());
  EXPECT_EQ(Load(a)->coins, 0);
}

TEST_F(TwoDevices, OverridesOfTheServerAreAppliedOnce) {
  Sync(a);
  Save(a, 5);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Sync(a);
  EXPECT_EQ(Load(a)->name, "Winner");
  EXPECT_EQ(Load(a)->coins, 5);
  EXPECT_FALSE(a->HasUnsyncedChanges());
  Save(a, 6);
  Sync(a);
  Sync(b);
  EXPECT_EQ(Load(b)->name, "Winner");
  EXPECT_EQ(Load(b)->coins, 6);
}

TEST_F(TwoDevices, AnOverrideThatCannotBeWrittenIsAppliedLater) {
  Sync(a);
  Save(a, 5);
  Restart(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  SyncWithFullDisk(a, a.FileOf("purse"));
  Sync(a);
  EXPECT_EQ(Load(a)->name, "Winner");
  EXPECT_EQ(Load(a)->coins, 5);
  EXPECT_NE(OnServer().find("Winner"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOverrideThatCannotBeWrittenDoesNotStopOthers) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  Sync(c);
  Save(c, 5);
  const auto claims = time.Finish(c->LoadAsync<Claims>());
  time.Finish(c->Flush(claims, {}));
  storage.Override("7", "claims", R"({"ids":["gift"]})");
  storage.Override("7", "purse", R"({"name":"Winner"})");
  c.RefuseWrites({std::filesystem::path(c.FileOf("claims")).filename()});
  EXPECT_THROW(Sync(c), FailedToSaveLocalError);
  EXPECT_EQ(Load(c)->name, "Winner");
  EXPECT_TRUE(claims->ids.empty());
  c.RepairDisk();
  Sync(c);
  EXPECT_EQ(claims->ids, std::vector<std::string>{"gift"});
  EXPECT_NE(OnServer().find("Winner"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOverrideForAnUnreadableFileIsAppliedLater) {
  Save(a, 5);  // the server does not have this
  Restart(a);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  a.RefuseReads({std::filesystem::path(a.FileOf("purse")).filename()});
  EXPECT_ANY_THROW(Sync(a));
  a.RepairDisk();
  Sync(a);
  EXPECT_EQ(Load(a)->name, "Winner");
  EXPECT_EQ(Load(a)->coins, 5);
}

// Another device has changed one of two objects that are saved together.
TEST_F(TwoDevices, AnUnchangedObjectIsNotReportedAsUnsaved) {
  StorageDevice c{server, "c", nullptr, bothSynced}, d{server, "d", nullptr, bothSynced};
  for (StorageDevice* device : {&c, &d}) {
    SignIn(*device, "7");
    Sync(*device);
    const auto claims = time.Finish((*device)->LoadAsync<Claims>());
    claims->ids.push_back("gift");
    time.Finish((*device)->Flush(claims, {}));
  }
  const auto purse = Load(c);
  purse->coins = 5;
  server->Next(StandInStorage::complete, Fault::Slow(2));
  const auto flush = c->FlushMany({time.Finish(c->LoadAsync<Claims>()), purse}, {});
  time.Pass(1);
  purse->coins = 6;  // makes the flush start again
  const FlushResult result = time.Finish(flush);
  EXPECT_EQ(result.Outcomes.at("claims"), FlushKeyOutcome::Unchanged);
  EXPECT_TRUE(result.IsDurableOnDevice());
}

TEST_F(TwoDevices, ASaveReplacedByTheServersCopyIsNotReportedAsSaved) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  Sync(c);
  Save(c, 5);
  Sync(b);
  Save(b, 6);
  const auto purse = Load(c);
  const auto claims = time.Finish(c->LoadAsync<Claims>());
  claims->ids = {"gift"};
  server->Next(StandInStorage::synchronize, Fault::Slow(5));
  const auto other = c->Flush(claims, {});
  time.Pass(1);
  const FlushResult waited = Save(c, 7);  // waits until the other device has synchronized
  EXPECT_EQ(purse->coins, 6);
  EXPECT_EQ(waited.Outcomes.at("purse"), FlushKeyOutcome::ServerCopyAdopted);

  storage.Put("7", "purse", {.sequence = 19, .data = R"({"coins":8})"});
  purse->coins = 9;
  claims->ids = {};
  server->Next(StandInStorage::get, Fault::Slow(1));
  const auto flush = c->FlushMany({claims, purse}, {});
  time.Pass(0.5);
  server->Next(StandInStorage::put, Fault::Slow(5));
  time.Pass(1);
  EXPECT_EQ(purse->coins, 8);
  Sync(c);  // the flush starts again
  EXPECT_EQ(time.Finish(flush).Outcomes.at("purse"), FlushKeyOutcome::ServerCopyAdopted);
}

TEST_F(TwoDevices, AServerRestoredFromABackupDoesNotReplaceNewerData) {
  Sync(a);
  for (const int coins : {5, 6, 7}) Save(a, coins);
  storage.Put("7", "purse", {.sequence = 1, .data = R"({"coins":5})"});
  Sync(b);  // makes the server ask the first device for its rows
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 7);
  EXPECT_NE(OnServer().find("\"coins\":7"), std::string::npos) << OnServer();
}

// The device stays the master, and receives no rows.
TEST_F(TwoDevices, AServerRestoredFromABackupGetsTheLostDataAgain) {
  Sync(a);
  Save(a, 5);
  storage.BackUp();
  for (const int coins : {6, 7, 8}) Save(a, coins);
  storage.ComeBack();
  EXPECT_EQ(Save(a, 9).Status, Success);
  EXPECT_EQ(Load(a)->coins, 9);
  for (const int coins : {10, 11, 12}) Save(a, coins);
  storage.ComeBack();
  Sync(a);
  EXPECT_NE(OnServer().find("\"coins\":12"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, ARestoredServerIsRecognizedDuringAnUnclearUpload) {
  Sync(a);
  Save(a, 5);
  storage.BackUp();
  for (const int coins : {6, 7, 8}) Save(a, coins);
  server->Next(StandInStorage::put, Fault::Cut(), 20);
  EXPECT_EQ(Save(a, 9).Status, LocalSavedRemoteFailed);
  server->CalmDown();
  storage.ComeBack();
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 9);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
}

// For the server the device is still the master, and would otherwise replace what was uploaded since the backup.
TEST_F(TwoDevices, APhoneRestoredFromABackupDoesNotReplaceNewerData) {
  Sync(b);
  Save(b, 3);
  Sync(a);
  for (const std::string wish : {"", R"({"name":"Winner"})"}) {
    const std::string backup = a.folder + ".backup";
    std::filesystem::copy(a.folder, backup, std::filesystem::copy_options::recursive);
    const int coins = Load(a)->coins + 1;
    Save(a, coins);
    std::filesystem::remove_all(a.folder);
    std::filesystem::rename(backup, a.folder);
    if (!wish.empty()) storage.Override("7", "purse", wish);
    Restart(a);
    Sync(a);
    EXPECT_EQ(Load(a)->coins, coins) << wish;
    EXPECT_NE(OnServer().find("\"coins\":" + std::to_string(coins)), std::string::npos) << OnServer();
  }
  EXPECT_EQ(Load(a)->name, "Winner");
}

TEST_F(TwoDevices, AnIncompleteSynchronizationMakesNoRowOutdated) {
  storage.Override("7", "purse", R"({"coins":1})");
  Sync(a);
  Sync(b);
  Sync(a);
  storage.Override("7", "purse", R"({"name":"gift"})");
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_ANY_THROW(Sync(b));
  time.Pass(40);  // until the lock of the failed synchronization expires
  EXPECT_EQ(Save(a, 9).Status, Success);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 9);
}

TEST_F(TwoDevices, ProgressIsBackAfterASignInAndASynchronization) {
  Sync(a);
  Save(a, 5);
  time.Finish(a->ShutdownAsync(true));
  SignIn(a, "7");
  const auto purse = Load(a);
  EXPECT_EQ(purse->coins, 0);
  Sync(a);
  EXPECT_EQ(purse->coins, 5);

  time.Finish(a->ShutdownAsync(true));
  SignIn(a, "7");
  Save(a, 1);
  server->Next(StandInStorage::get, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(Sync(a)) << "without reading the row, the device may not use its sequence number";
  Save(a, 2);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 5);
  EXPECT_NE(OnServer().find("\"coins\":5"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, ALateUploadAfterASynchronizationIsNoConflict) {
  Save(b, 1);
  Sync(b);
  Sync(a);
  Load(a)->coins = 2;
  a->MarkDirty<Purse>();
  server->Next(StandInStorage::put, Fault::Late(0.1), 4);
  const auto flush = a->FlushDirty({});
  time.Pass(0.01);
  Load(a)->coins = 3;
  Sync(b);
  Sync(a);
  time.WaitFor(flush);
  time.Pass(1);
  Save(a, 4);
  EXPECT_EQ(Load(a)->coins, 4);
}

TEST_F(TwoDevices, ALateUploadDoesNotRestoreAnOldVersion) {
  Sync(a);
  Sync(b);
  Load(a)->coins = 2;
  a->MarkDirty<Purse>();
  server->Next(StandInStorage::put, Fault::Late(0.1), 3);
  const auto flush = a->FlushDirty({});
  time.Pass(0);
  Load(a)->coins = 3;
  const auto syncing = a->EnsureSyncedAsync({});
  time.WaitFor(syncing);
  time.WaitFor(flush);
  time.Pass(1);
  server->CalmDown();
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 3);
}

// The instance is older than the synchronization, so its content must not count as newer than the server's row.
TEST_F(TwoDevices, AnOldInstanceDoesNotReplaceSynchronizedData) {
  Sync(a);
  Save(a, 5);
  const StorageType type = StorageType::Of<Purse>();
  const StorageObjectRef before = time.Finish(a->GetObjectsAsync({type}, false, false, {})).at(type);
  Sync(b);
  Save(b, 6);
  Sync(a);
  static_cast<Purse&>(*before).name = "before";
  time.Finish(a->Flush(before, {}));
  EXPECT_EQ(Load(a)->coins, 6) << "this is a conflict, in which the server's copy wins";
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOverrideKeepsUnsentProgress) {
  Sync(a);
  Save(a, 5);
  const auto purse = Load(a);
  purse->AncestorHash.clear();  // as stored by earlier releases
  purse->coins = 9;
  storage.Override("7", "purse", R"({"name":"Winner"})");
  Sync(a);
  EXPECT_EQ(purse->coins, 9);
  EXPECT_EQ(purse->name, "Winner");
}

TEST_F(TwoDevices, AnOverrideInAnUnsentCopyMakesNoOtherCopyOutdated) {
  Save(b, 5);
  storage.Override("7", "purse", R"({"name":"Winner"})");
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_ANY_THROW(Sync(b));
  time.Pass(40);  // until the lock of the failed synchronization expires
  Sync(a);
  Save(a, 6);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 6) << "this is a conflict, in which the server's copy wins";
}

TEST_F(TwoDevices, AnOlderRowKeepsUnsentProgressOfAnEarlierRelease) {
  Sync(a);
  Save(a, 5);
  const StandInStorage::Row sent = *storage.Find("7", "purse");
  const auto purse = Load(a);
  purse->AncestorHash.clear();
  purse->coins = 9;
  Sync(b);
  storage.Put("7", "purse", sent);  // the other device has not completed its synchronization
  Sync(a);
  EXPECT_EQ(purse->coins, 9);
  EXPECT_NE(OnServer().find("\"coins\":9"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnUnreadableOldRowIsNotReplaced) {
  Save(a, 5);
  storage.Put("7", "purse", {.sequence = 0, .data = R"({"coins":{"gold":3}})"});
  Sync(a);
  EXPECT_EQ(Save(a, 6).Outcomes.at("purse"), FlushKeyOutcome::SavedLocallyUploadPending);
  Restart(a);
  storage.Override("7", "purse", R"({"coins":9})");
  const std::size_t reads = server->WasAsked(StandInStorage::get).size();
  Sync(a);
  EXPECT_EQ(server->WasAsked(StandInStorage::get).size(), reads + 1);
  EXPECT_EQ(Load(a)->coins, 6);
  Save(a, 7);
  EXPECT_EQ(storage.Find("7", "purse")->data, R"({"coins":{"gold":3}})");
  EXPECT_EQ(Load(a)->coins, 7);
  // Stands for a newer build that can read the row.
  storage.Put("7", "purse", {.sequence = 0, .data = R"({"coins":3})"});
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 3);
}

// This also holds for data that the player has created there in the meantime.
TEST_F(TwoDevices, AnUnreadableRowIsNotReplacedByADeviceThatNeverReceivedIt) {
  const std::string newer = R"({"coins":{"gold":3}})";
  for (const std::string user : {"nothing", "begun before", "synchronized before"}) {
    SCOPED_TRACE(user);
    SignIn(a, user);
    if (user == "synchronized before") Sync(a);
    storage.Put(user, "purse", {.sequence = 9, .data = newer});
    if (user == "begun before") Save(a, 5);
    Sync(a);
    EXPECT_EQ(Save(a, 6).Outcomes.at("purse"), FlushKeyOutcome::SavedLocallyUploadPending);
    EXPECT_EQ(storage.Find(user, "purse")->data, newer);
    Restart(a);
    Sync(a);
    Save(a, 7);
    EXPECT_EQ(storage.Find(user, "purse")->data, newer);
    std::ofstream(a.folder + "/CloudStorage/.heldrows", std::ios::trunc) << "damaged";
    std::filesystem::remove_all(a.folder + "/copies");
    Restart(a);
    Sync(a);
    Save(a, 8);
    EXPECT_EQ(storage.Find(user, "purse")->data, newer)
        << "the row must stay, even if the list of held rows was damaged";
    // Stands for a newer build that can read the row.
    storage.Put(user, "purse", {.sequence = 9, .data = R"({"coins":3})"});
    Sync(a);
    EXPECT_EQ(Load(a)->coins, 3);
  }
}

TEST_F(TwoDevices, AnUnreadableRowIsReplacedByASynchronizedDevice) {
  Sync(a);
  Save(a, 5);
  storage.Put("7", "purse", {.sequence = 9, .data = R"({"coins":{"gold":3}})"});
  EXPECT_EQ(Save(a, 6).Status, Success);
  EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnOlderBuildDoesNotReplaceANewerBuildsProgress) {
  Sync(a);
  Save(a, 5);
  Sync(b);
  for (const int coins : {6, 7, 8}) Save(b, coins);
  storage.Put("7", "purse", {.sequence = storage.Find("7", "purse")->sequence, .data = R"({"coins":{"gold":8}})"});
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 5);
  Sync(b);
  EXPECT_EQ(Load(b)->coins, 8);
  EXPECT_NE(OnServer().find("\"coins\":8"), std::string::npos) << OnServer();
}

TEST_F(TwoDevices, AnUnreadableOldRowIsKeptEvenIfItsRecordCannotBeWritten) {
  const std::string old = R"({"coins":{"gold":3}})";
  Save(a, 5);
  storage.Put("7", "purse", {.sequence = 0, .data = old});
  SyncWithFullDisk(a, a.folder + "/CloudStorage/.heldrows");
  Sync(a);
  Save(a, 6);
  EXPECT_EQ(storage.Find("7", "purse")->data, old);

  std::ofstream(a.folder + "/CloudStorage/.heldrows", std::ios::trunc) << "damaged";
  std::filesystem::remove_all(a.folder + "/copies");
  Restart(a);
  server->Next(StandInStorage::get, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(Sync(a));
  Save(a, 7);
  EXPECT_EQ(storage.Find("7", "purse")->data, old);
}

TEST_F(TwoDevices, AnUnreadableOldRowIsKeptDespiteATemporaryDiskError) {
  const std::string old = R"({"coins":{"gold":3}})";
  Save(a, 5);
  storage.Put("7", "purse", {.sequence = 0, .data = old});
  Sync(a);
  a.RefuseReads({".heldrows", std::filesystem::path(a.FileOf("purse")).filename()});
  Restart(a);
  Sync(a);
  a.RepairDisk();
  Save(a, 6);
  EXPECT_EQ(storage.Find("7", "purse")->data, old);
  EXPECT_EQ(Load(a)->coins, 6);
}

// The notes are the files with uploads of unknown outcome and with held rows.
TEST_F(TwoDevices, DamagedRecordsOfUploadsAndHeldRowsLoseNothing) {
  const auto damage = [](const StorageDevice& device, const std::string& name, const std::string& kind) {
    const std::string path = device.folder + "/CloudStorage/" + name;
    ASSERT_TRUE(std::filesystem::exists(path)) << name;
    const auto half = std::filesystem::file_size(path) / 2;
    if (kind == "missing") std::filesystem::remove(path);
    if (kind == "truncated") std::filesystem::resize_file(path, half);
    if (kind == "changed")
      std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(static_cast<std::streamoff>(half))
          << "?!";
  };
  for (const std::string kind : {"missing", "truncated", "changed"}) {
    Sync(a);
    Save(a, 1);
    server->Next(StandInStorage::put, Fault::Cut(), 4);
    Save(a, 5);
    server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), 4);
    Save(a, 6);
    damage(a, ".indoubt", kind);
    Restart(a);
    Sync(a);
    EXPECT_EQ(Load(a)->coins, 6) << kind;
    EXPECT_NE(OnServer().find("\"coins\":6"), std::string::npos) << kind << OnServer();
  }
  const std::string unreadable = R"({"coins":{"gold":3}})";
  Save(b, 5);
  storage.Put("7", "purse", {.sequence = 0, .data = unreadable});
  Sync(b);
  for (const std::string kind : {"missing", "truncated", "changed"}) {
    damage(b, ".heldrows", kind);
    Restart(b);
    Sync(b);
    Save(b, 7);
    EXPECT_EQ(storage.Find("7", "purse")->data, unreadable) << kind;
  }
}

TEST_F(TwoDevices, ADeviceWaitsForTheSynchronizationOfAnother) {
  storage.Lock("7", "c", 5);
  const auto synced = a->WaitUntilSyncedAsync({});
  const auto purse = Load(a);
  const auto syncing = a->EnsureSyncedAsync({});
  time.Pass(4);
  EXPECT_FALSE(syncing.HasEnded());
  EXPECT_EQ(Load(a), purse);
  EXPECT_FALSE(syncing.HasEnded()) << "loading a known object must not wait for the synchronization";
  time.Finish(syncing);
  EXPECT_EQ(time.Finish(synced), SyncWaitResult::Synced);
  const base::CancellationSource stop;
  stop.Cancel();
  EXPECT_TRUE(a->WaitUntilSyncedAsync(stop.Token()).WasCancelled());
  storage.Lock("7", "c", 1000);
  EXPECT_THROW(Sync(b), base::InvalidOperation);
}

TEST_F(TwoDevices, AWrongClockDoesNotProlongTheWait) {
  struct ServersTime : TestTime {
    std::int64_t Timestamp() const override { return TestTime::Timestamp() + 3600; }
  };
  sdk::MorvikTevlaServices::Add<sdk::ITrustedTimeService>(std::make_shared<ServersTime>());
  storage.Lock("7", "c", 3605);
  const auto syncing = a->EnsureSyncedAsync({});
  time.Pass(10);
  sdk::MorvikTevlaServices::Clear();
  EXPECT_TRUE(syncing.HasFailed()) << "the time limit must be independent of the server's clock";
}

TEST_F(TwoDevices, AnotherAccountsRowsCanBeFetchedWithItsToken) {
  Sync(a);
  Save(a, 5);
  SignIn(b, "8");
  const auto types = std::vector{StorageType::Of<Purse>()};
  const auto objects = time.Finish(b->GetRemoteObjectsAsync(a.player->AuthToken(), types, false, {}));
  EXPECT_EQ(std::static_pointer_cast<Purse>(objects.at(types[0]))->coins, 5);
  EXPECT_THROW(time.Finish(b->GetRemoteObjectsAsync(b.player->AuthToken(), types, false, {})), base::FileNotFound);
  Sync(b);
  EXPECT_EQ(time.Finish(b->FetchRemoteAsync(types[0], {})), nullptr);
  const auto preview = time.Finish(a->FetchRemoteAsync(types[0], {}));
  EXPECT_THROW((void)a->Flush(preview, {}), base::InvalidOperation);
  Load(a)->coins = 9;
  EXPECT_EQ(time.Finish(a->AdoptRemoteAsync(preview, {})), AdoptOutcome::Adopted);
  EXPECT_EQ(Load(a)->coins, 5);
}

// A write guard that is controlled by the test.
class Guard : public RemoteConflictResolver, public IStorageWriteGuard {
 public:
  bool AllowsOverwrite(IStorageObject&, IStorageObject&) override {
    if (answer == "none") throw std::runtime_error("broken");
    return answer == "yes";
  }
  std::string answer;
};

TEST_F(TwoDevices, TheServersCopyIsAdoptedCompletelyOrNotAtAll) {
  const auto guard = std::make_shared<Guard>();
  StorageDevice c{server, "c", guard};
  SignIn(c, "7");
  Sync(c);
  Save(c, 5);
  const StorageType type = StorageType::Of<Purse>();
  const auto adopt = [&](const std::string& answer) {
    guard->answer = answer;
    return time.Finish(c->AdoptRemoteAsync(time.Finish(c->FetchRemoteAsync(type, {})), {}));
  };
  const auto live = Load(c);
  live->coins = 9;
  c->MarkDirty<Purse>();
  EXPECT_EQ(adopt("no"), AdoptOutcome::KeptByWriteGuard);
  EXPECT_EQ(adopt("none"), AdoptOutcome::WriteGuardFailed);
  c.RefuseWrites({std::filesystem::path(c.FileOf("purse")).filename()});
  EXPECT_EQ(adopt("yes"), AdoptOutcome::SaveFailed);
  c.RepairDisk();
  EXPECT_EQ(live->coins, 9);
  EXPECT_TRUE(c->HasUnsyncedChanges());

  const auto objects = time.Finish(c->GetObjectsAsync({type}, true, false, {}));
  EXPECT_EQ(objects.at(type), live) << "the live instance must have the server's copy";
  EXPECT_EQ(live->coins, 5);
  EXPECT_FALSE(c->HasUnsyncedChanges());
  EXPECT_EQ(Save(c, 6).Status, Success);
  Restart(c);
  EXPECT_EQ(Load(c)->coins, 6);
}

TEST_F(TwoDevices, ALateUploadAfterAnAdoptionIsReceivedLikeANewRow) {
  Sync(a);
  Save(a, 1);
  server->Next(StandInStorage::put, Fault::Late(50), 4);
  Save(a, 2);
  time.Finish(a->GetObjectsAsync({StorageType::Of<Purse>()}, true, false, {}));
  EXPECT_EQ(Load(a)->coins, 1);
  time.Pass(60);
  Sync(b);
  Sync(a);
  EXPECT_EQ(Load(a)->coins, 2) << "the late upload must arrive on both devices";
}

// The device has given up the upload, or was killed before it could record it.
TEST_F(TwoDevices, ALateUploadDoesNotReplaceLaterData) {
  StorageDevice c{server, "c", nullptr, bothSynced};
  SignIn(c, "7");
  for (const bool isKilled : {false, true}) {
    SCOPED_TRACE(isKilled ? "killed" : "given up");
    Sync(c);
    Save(c, 1);
    if (isKilled) c.RefuseWrites({".indoubt"});
    server->Next(StandInStorage::put, Fault::Late(50), 4);
    EXPECT_EQ(Save(c, 2).Status, LocalSavedRemoteFailed);
    if (isKilled) {
      c.RepairDisk();
      Restart(c);
    } else {
      time.Finish(c->GetObjectsAsync({StorageType::Of<Purse>()}, true, false, {}));
    }
    Load(c)->coins = 3;
    // An override of another object makes the device upload everything.
    storage.Override("7", "claims", R"({"ids":["gift"]})");
    Sync(c);
    time.Pass(60);
    Sync(b);
    EXPECT_EQ(Load(b)->coins, 3);
  }
}

TEST_F(TwoDevices, ACallWithoutADeadlineIsNotCancelled) {
  for (const bool hasDeadline : {true, false}) {
    a.settings.longRpcDeadlineMs = hasDeadline ? 90000 : 0;
    Restart(a);
    Sync(a);
    server->Next(StandInStorage::get, Fault::Slow(300));
    const auto reading = a->FetchRemoteAsync(StorageType::Of<Purse>(), {});
    time.WaitFor(reading);
    EXPECT_EQ(reading.HasSucceeded(), !hasDeadline);
  }
}

TEST_F(TwoDevices, AnalyticsDistinguishConflictsWithOurOwnLateWrites) {
  std::vector<std::string> events;
  NakamaAnalyticsTracker::ResetForDomain();
  NakamaAnalyticsTracker::SetSender(
      [&](const std::string& name, const sdk::Properties& context, const std::string&) {
        if (name.starts_with("qb_storage_")) events.push_back(name.substr(11) + context.ToJson());
      },
      [](const std::string&) {});
  Sync(a);
  Save(a, 1);
  server->Next(StandInStorage::put, Fault::Slow(60));
  EXPECT_TRUE(Save(a, 5).IsDurableOnDevice());
  for (const int coins : {6, 7}) Save(a, coins);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::DeadlineExceeded));
  storage.Put("7", "purse", {.sequence = 1, .data = R"({"coins":2})"});  // restored from a backup
  Save(a, 8);

  // The next attempt reaches the server. The upload counts as confirmed, even though a full disk prevents writing the
  // answer.
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::DeadlineExceeded));
  Load(a)->coins = 9;
  a->MarkDirty<Purse>();
  const auto saving = a->FlushDirty({});
  time.Pass(0.01);
  a.RefuseWrites({std::filesystem::path(a.FileOf("purse")).filename()});
  time.Finish(saving);
  a.RepairDisk();
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":3})"});
  Save(a, 10);

  server->Next(StandInStorage::put, Fault::Slow(60));
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable), a.settings.maxFlushRetries);
  for (const int coins : {11, 12}) Save(a, coins);

  SignIn(a, "8");
  Sync(a);
  Load(a);
  storage.Put("8", "purse", {.sequence = 9, .data = R"({"coins":{"gold":3}})"});  // unreadable for this build
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::DeadlineExceeded));
  Save(a, 1);
  NakamaAnalyticsTracker::ResetForDomain();
  EXPECT_EQ(
      events,
      (std::vector<std::string>{
          R"(write_timed_out{"retry_index":0})",
          R"(conflict_on_write{"object_key":"purse","attempt_sequence":2,"server_sequence":2,"retry_index":1})",
          R"(conflict_after_write_timeout{"object_key":"purse","classification":"ContentIdentical","retry_index":1})",
          R"(conflict_auto_resolved{"object_key":"purse","reason":"ContentIdentical","retry_index":1})",
          R"(write_timed_out{"retry_index":0})",
          R"(conflict_on_write{"object_key":"purse","attempt_sequence":6,"server_sequence":1,"retry_index":1})",
          R"(conflict_after_write_timeout{"object_key":"purse","classification":"RealConflict","retry_index":1})",
          R"(write_timed_out{"retry_index":0})",
          R"(conflict_on_write{"object_key":"purse","attempt_sequence":4,"server_sequence":20,"retry_index":0})",
          R"(conflict_resolved{"object_key":"purse","resolution":"UseRemote","retry_index":0})",
          R"(write_timed_out{"retry_index":0})",
          R"(conflict_on_write{"object_key":"purse","attempt_sequence":21,"server_sequence":21,"retry_index":0})",
          R"(conflict_after_write_timeout{"object_key":"purse","classification":"OwnLateCommit","retry_index":0})",
          R"(conflict_auto_resolved{"object_key":"purse","reason":"OwnLateCommit","retry_index":0})",
          R"(write_timed_out{"retry_index":0})",
          R"(conflict_on_write{"object_key":"purse","attempt_sequence":1,"server_sequence":9,"retry_index":1})",
          R"(conflict_after_write_timeout{"object_key":"purse","classification":"NoRemoteData","retry_index":1})",
      }));
}
}  // namespace
