#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "server/core/calls/JsonStruct.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/GrpcSyncedStorageClient.h"
#include "server/wire/synced_storage.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
namespace api = nakama::api;

namespace {
// The class of a build that gives old players a bonus.
class Pass : public StorageObject<Pass> {
 public:
  int level = 0, bonus = 0;
  void OnLoaded() override {
    ++calls;
    number = Sequence();
    if (level == 0) return;
    bonus = 5;
    if (meanwhile) meanwhile();
    if (isBroken) throw std::runtime_error("broken");
  }
  void OnBeforeSave() override {
    // Only a cancellation itself may end the whole synchronization, not a failure that it has caused.
    if (cannotBeSaved) throw base::InvalidOperation("cannot be saved", std::make_exception_ptr(base::Cancelled()));
  }
  static const base::Record& Fields();
  inline static int calls = 0;
  inline static std::int64_t number = 0;  // the sequence number that OnLoaded has seen
  inline static bool isBroken = false, cannotBeSaved = false;
  inline static std::function<void()> meanwhile;
};
RECORD_FIELDS(Pass, level, bonus)

// Stores the version of the build that has saved it.
class Album : public StorageObject<Album> {
 public:
  int version = 0;
  void OnBeforeSave() override { version = current; }
  static const base::Record& Fields();
  inline static int current = 1;
};
RECORD_FIELDS(Album, version)

// One device and the server's rows.
struct Rows : testing::Test {
  Rows() {
    Pass::calls = 0;
    Pass::isBroken = Pass::cannotBeSaved = false;
    Pass::meanwhile = nullptr;
    time.Finish(device.player->SignIn("7"));
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
  }
  void Sync() { time.Finish(device->EnsureSyncedAsync({})); }
  std::shared_ptr<Purse> Load() { return time.Finish(device->LoadAsync<Purse>()); }
  LoadOrigin Origin() { return time.Finish(device->LoadWithOriginAsync<Purse>()).Origin; }
  StandInStorage::Row OnServer(const std::string& key = "purse") const { return storage.Find("7", key).value(); }
  std::unique_ptr<StorageLocalPersistence> Files() const {  // accesses the device's files directly
    const auto files = std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>(), device.folder,
                                                                   device.folder + "/copies");
    return std::make_unique<StorageLocalPersistence>(files, sdk::CompressionAlgo::None, std::set<std::string>());
  }

  FakeTime time;
  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInStorage storage{server};
  StorageDevice device{
      server,
      "device",
      nullptr,
      {{.Key = "purse", .Type = StorageType::Of<Purse>()}, {.Key = "pass", .Type = StorageType::Of<Pass>()}}};
};

TEST_F(Rows, AreMigratedOnce) {
  storage.Put("7", "pass", {3, R"({"level":7})"});
  Sync();
  EXPECT_EQ(Pass::calls, 1);
  EXPECT_EQ(Pass::number, 4) << "the object must be updated with the sequence number of the next upload";
  EXPECT_NE(OnServer("pass").data.find("\"bonus\":5"), std::string::npos) << "the updated object must be uploaded";
  EXPECT_EQ(time.Finish(device->LoadAsync<Pass>())->bonus, 5);
}

TEST_F(Rows, StayUnchangedIfTheirMigrationThrows) {
  Pass::isBroken = true;
  const auto pass = time.Finish(device->LoadAsync<Pass>());
  storage.Put("7", "pass", {3, R"({"level":7})"});
  Sync();
  EXPECT_EQ(pass->level, 7);
  EXPECT_EQ(pass->bonus, 0);
}

TEST_F(Rows, AreKeptIfTheDevicesCopyCannotBeSaved) {
  const auto pass = time.Finish(device->LoadAsync<Pass>());
  storage.Put("7", "pass", {3, R"({"level":7})"});
  Load()->coins = 4;
  Pass::cannotBeSaved = true;
  Sync();
  EXPECT_NE(OnServer("pass").data.find("\"level\":7"), std::string::npos);
  EXPECT_NE(OnServer().data.find("\"coins\":4"), std::string::npos) << "the other objects must be uploaded";
}

// Otherwise no build would update their data any more.
TEST_F(Rows, DataOfAnEarlierBuildAreNotUploadedAsThoseOfThisBuild) {
  Album::current = 1;
  StorageDevice other(server, "other", nullptr, {{.Key = "album", .Type = StorageType::Of<Album>()}});
  time.Finish(other.player->SignIn("8"));
  time.Finish(other->InvalidatePreviousUserDataAsync({}));
  time.Finish(other->Flush(time.Finish(other->LoadAsync<Album>()), {}));
  other.Restart();
  Album::current = 2;
  time.Finish(other->InvalidatePreviousUserDataAsync({}));
  time.Finish(other->EnsureSyncedAsync({}));
  EXPECT_EQ(storage.Find("8", "album").value().data, R"({"version":1})");
  EXPECT_TRUE(server->WasAsked(StandInStorage::put).empty()) << "without changes, nothing may be uploaded";
}

TEST_F(Rows, TheServersRowReplacesADamagedFile) {
  Sync();
  Load()->coins = 4;
  device->MarkDirty<Purse>();
  time.Finish(device->FlushDirty({}));
  std::ofstream(device.FileOf("purse"), std::ios::trunc) << "damaged";
  std::filesystem::remove_all(device.folder + "/copies");
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  storage.Override("7", "purse", R"({"name":"Winner"})");
  const base::LogCapture log;
  Sync();
  EXPECT_TRUE(log.Has("Local file for purse is unreadable; fetching its server row instead.")) << log.text;
  EXPECT_EQ(Load()->coins, 4);
  EXPECT_EQ(Load()->name, "Winner");
}

TEST_F(Rows, FieldsMissingInARowAreKeptFromADamagedCopy) {
  time.Finish(Files()->WriteTextAsync("purse", R"({"coins":{"gold":3},"name":"A","sequence":4})", false));
  storage.Put("7", "purse", {5, R"({"coins":9})"});
  Sync();
  EXPECT_EQ(Load()->coins, 9);
  EXPECT_EQ(Load()->name, "A");
  EXPECT_NE(OnServer().data.find("\"name\":\"A\""), std::string::npos);
}

TEST_F(Rows, AnObjectThatCannotBeSavedDoesNotStopOthers) {
  device.settings.enableFlushBatching = false;
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  Sync();
  time.Finish(device->LoadAsync<Pass>())->level = 7;
  Load()->coins = 4;
  for (const StorageType type : {StorageType::Of<Pass>(), StorageType::Of<Purse>()}) device->MarkDirty(type);
  Pass::cannotBeSaved = true;
  try {
    time.Finish(device->FlushDirty({}));
    ADD_FAILURE() << "FlushDirty must throw, otherwise the caller would take the object for saved";
  } catch (const FailedToSaveLocalError& error) {
    EXPECT_EQ(error.Definition.Key, "pass");
    EXPECT_STREQ(error.what(), "Failed to save to local storage for pass: cannot be saved");
  }
  EXPECT_NE(OnServer().data.find("\"coins\":4"), std::string::npos);
}

TEST_F(Rows, AnOverrideWithoutARowCreatesTheRow) {
  storage.Override("7", "purse", R"({"coins":4})");
  Sync();
  EXPECT_EQ(OnServer().sequence, 1);
  EXPECT_EQ(Load()->coins, 4);
}

TEST_F(Rows, ObjectsCreatedByTheGameBeginWithSequenceOne) {
  const auto purse = std::make_shared<Purse>();
  purse->coins = 4;
  time.Finish(device->Flush(purse, {}));
  Sync();
  EXPECT_EQ(OnServer().sequence, 1);
  purse->coins = 5;
  EXPECT_EQ(time.Finish(device->Flush(purse, {})).Status, FlushStatus::Success);
  EXPECT_NE(OnServer().data.find("\"coins\":5"), std::string::npos);

  time.Finish(device->Flush(std::make_shared<Pass>(), {}));
  EXPECT_EQ(OnServer("pass").sequence, 1);
  EXPECT_EQ(server->WasAsked(StandInStorage::put).size(), 2U) << "no upload may have been refused and repeated";
}

// The server has only an override for this object, and no row.
TEST_F(Rows, AnOverrideWithoutARowKeepsReadableFieldsOfADamagedCopy) {
  const struct {
    const char* text;
    int coins;
    const char* line;
  } copies[] = {{R"({"coins":5,"name":{"first":"A"}})", 5, ""},
                {"{", 0, "Failed to merge server override for purse with potentially corrupted local data."}};
  for (const auto& [text, coins, line] : copies) {
    time.Finish(device.player->SignIn(text));
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
    time.Finish(Files()->WriteTextAsync("purse", text, false));
    storage.Override(text, "purse", R"({"name":"Winner"})");
    const base::LogCapture log;
    Sync();
    EXPECT_TRUE(log.Has(line)) << log.text;
    EXPECT_EQ(Load()->coins, coins);
    EXPECT_EQ(Load()->name, "Winner");
  }
}

// Earlier releases stored the synchronized number itself, so the server's row looks newer.
TEST_F(Rows, AreReadOnceMoreAfterAnUpdateFromAnEarlierRelease) {
  const auto restart = [&] {
    device.Restart();
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
    Sync();
    return server->WasAsked(StandInStorage::get).size();
  };
  storage.Put("7", "purse", {.sequence = 5, .data = R"({"coins":3})"});
  Sync();
  const std::int64_t number = OnServer().sequence;
  Load()->SetSequence(number);
  const std::string text = SyncedStorageSerializer::Serialize(*Load()).Local;
  time.Finish(Files()->WriteTextAsync("purse", text, false));
  const std::size_t asked = server->WasAsked(StandInStorage::get).size();
  EXPECT_EQ(restart(), asked + 1);
  EXPECT_EQ(restart(), asked + 1);
  EXPECT_EQ(Load()->coins, 3);
  EXPECT_EQ(Load()->Sequence(), number + 1);
  EXPECT_EQ(OnServer().sequence, number);
}

TEST_F(Rows, MissingRowsGiveNewObjectsThatCanBeSaved) {
  const StorageType type = StorageType::Of<Purse>();
  const auto read = [&] {
    return std::static_pointer_cast<Purse>(time.Finish(device->GetObjectsAsync({type}, true, true, {})).at(type));
  };
  Sync();
  const auto purse = read();
  purse->coins = 5;
  device->MarkDirty(purse);
  time.Finish(device->FlushDirty({}));
  EXPECT_NE(OnServer().data.find("\"coins\":5"), std::string::npos);

  device.Restart();
  time.Finish(device.player->SignIn("7"));
  Sync();
  storage.Put("7", "purse", {9, ""});
  EXPECT_EQ(read()->coins, 0);
  EXPECT_EQ(Load()->coins, 5) << "an empty row must not replace the device's copy";
}

TEST_F(Rows, UnreadableRowsWithoutASequenceAreNotReplacedByADefault) {
  const std::string old = R"({"coins":{"gold":3}})";
  const StorageType type = StorageType::Of<Purse>();
  Sync();
  storage.Put("7", "purse", {0, old});
  const auto purse =
      std::static_pointer_cast<Purse>(time.Finish(device->GetObjectsAsync({type}, true, true, {})).at(type));
  purse->coins = 5;
  time.Finish(device->Flush(purse, {}));
  EXPECT_EQ(OnServer().data, old);
  EXPECT_EQ(Load()->coins, 5);
}

TEST_F(Rows, RowsWithoutASequenceAreNotReplacedByANewObject) {
  Sync();
  storage.Put("7", "purse", {0, R"({"coins":3})"});
  const auto purse = std::make_shared<Purse>();
  purse->coins = 1;
  time.Finish(device->Flush(purse, {}));
  EXPECT_EQ(OnServer().data, R"({"coins":3})");
  EXPECT_EQ(purse->coins, 3) << "both copies have changed, so the server's copy must win";
}

// A player with a slow line would otherwise wait for each object after a sign-in.
TEST_F(Rows, ObjectsThatTheDeviceLacksCanBeReadWithOneCall) {
  const std::vector types{StorageType::Of<Purse>(), StorageType::Of<Pass>()};
  for (const bool fails : {false, true}) {
    device.Restart();
    time.Finish(device.player->SignIn(fails ? "8" : "7"));
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
    Sync();
    storage.Put(fails ? "8" : "7", "pass", {3, R"({"level":7})"});
    const std::size_t asked = server->WasAsked(StandInStorage::get).size();
    if (fails) server->Next(StandInStorage::get, Fault::Refuse(StatusCode::Unavailable));
    time.Finish(device->LoadManyAsync(types, {}));
    EXPECT_EQ(time.Finish(device->LoadAsync<Pass>())->level, 7);
    EXPECT_EQ(Origin(), LoadOrigin::DefaultNoServerData);
    EXPECT_EQ(server->WasAsked(StandInStorage::get).size(), asked + (fails ? 3 : 1));
  }
}

TEST_F(Rows, GetObjectsAppliesRowsOnlyIfNoneIsMissing) {
  Sync();
  const auto purse = Load();
  const auto pass = time.Finish(device->LoadAsync<Pass>());
  const std::vector types{StorageType::Of<Purse>(), StorageType::Of<Pass>()};
  storage.Put("7", "purse", {5, R"({"coins":9})"});
  EXPECT_THROW(time.Finish(device->GetObjectsAsync(types, true, false, {})), base::FileNotFound);
  EXPECT_EQ(purse->coins, 0);

  storage.Put("7", "pass", {5, R"({"level":7})"});
  device.RefuseWrites({std::filesystem::path(device.FileOf("purse")).filename()});
  EXPECT_ANY_THROW(time.Finish(device->GetObjectsAsync(types, true, false, {})));
  EXPECT_EQ(purse->coins, 0);
  EXPECT_EQ(pass->level, 7);
}

// Further changes by the player are no conflict with an updated row, regardless of how the device got the row.
TEST_F(Rows, MigratedRowsCauseNoConflictLater) {
  const StorageType type = StorageType::Of<Pass>();
  const std::function<void()> ways[] = {
      [&] { time.Finish(device->LoadAsync<Pass>()); },
      [&] { time.Finish(device->GetObjectsAsync({type}, true, false, {})); },
      [&] { time.Finish(device->AdoptRemoteAsync(time.Finish(device->FetchRemoteAsync(type, {})), {})); },
  };
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  for (int way = 0; way < 3; ++way) {
    Sync();
    storage.Put("7", "pass", {30 * (way + 1), R"({"level":7})"});
    ways[way]();
    const auto pass = time.Finish(device->LoadAsync<Pass>());
    EXPECT_EQ(pass->bonus, 5) << way;
    time.Finish(other->EnsureSyncedAsync({}));  // makes this device compare its copies again
    pass->level = 8;
    device->MarkDirty<Pass>();
    time.Finish(device->FlushDirty({}));
    Sync();
    EXPECT_EQ(pass->level, 8) << way;
    EXPECT_NE(OnServer("pass").data.find("\"level\":8"), std::string::npos) << way;
  }
}

// Prefers the larger bonus.
class Saver : public RemoteConflictResolver, public IStorageWriteGuard {
 public:
  bool AllowsOverwrite(IStorageObject& incoming, IStorageObject& current) override {
    return static_cast<Pass&>(incoming).bonus > static_cast<Pass&>(current).bonus;
  }
};

TEST_F(Rows, TheWriteGuardComparesMigratedObjects) {
  const StorageType type = StorageType::Of<Pass>();
  StorageDevice old{server, "old", std::make_shared<Saver>(), {{.Key = "pass", .Type = type}}};
  time.Finish(old.player->SignIn("7"));
  time.Finish(old->EnsureSyncedAsync({}));
  const auto pass = time.Finish(old->LoadAsync<Pass>());
  pass->level = 7;  // saved by a build without the bonus
  time.Finish(old->Flush(pass, {}));
  old.Restart();
  time.Finish(old->InvalidatePreviousUserDataAsync({}));
  time.Finish(old->EnsureSyncedAsync({}));
  storage.Put("7", "pass", {30, R"({"level":8})"});
  const auto adopt = [&] {
    return time.Finish(old->AdoptRemoteAsync(time.Finish(old->FetchRemoteAsync(type, {})), {}));
  };
  EXPECT_EQ(adopt(), AdoptOutcome::KeptByWriteGuard);

  std::ofstream(old.FileOf("pass")) << "damaged";
  std::filesystem::remove_all(old.folder + "/copies");
  const base::LogCapture log;
  EXPECT_EQ(adopt(), AdoptOutcome::Adopted)
      << "the damaged local copy cannot be compared, so the server's copy must be adopted";
  EXPECT_TRUE(log.Has("Failed to load local data for pass, will try remote")) << log.text;
}

TEST_F(Rows, AreAdoptedOnlyIfUnchangedSinceTheyWereFetched) {
  using enum AdoptOutcome;
  const StorageType type = StorageType::Of<Purse>();
  const char* const hasChanged = "The server copy of purse changed since it was fetched: fetch it again.";
  const struct {
    std::function<void()> meanwhile;
    AdoptOutcome outcome;
    const char* line;
  } cases[] = {
      {[&] { storage.Put("7", "purse", {6, R"({"coins":9})", 100}); }, ServerChanged, hasChanged},
      {[&] { storage.Put("7", "purse", {5, R"({"coins":8})", 101}); }, ServerChanged, hasChanged},
      {[&] { storage.Put("7", "purse", {5, "", 100}); }, ServerChanged, hasChanged},
      {[&] { server->Next(StandInStorage::get, Fault::Slow(20)); }, ReadFailed,
       "Reading purse for the adoption timed out after 10 s."},
      {[&] { server->Next(StandInStorage::get, Fault::Refuse(StatusCode::PermissionDenied)); }, ReadFailed,
       "Could not read purse for the adoption"},
      {[] {}, Adopted, ""},
  };
  Sync();
  Load()->coins = 1;
  for (const auto& one : cases) {
    storage.Put("7", "purse", {5, R"({"coins":9})", 100});
    const auto preview = time.Finish(device->FetchRemoteAsync(type, {}));
    one.meanwhile();
    const base::LogCapture log;
    EXPECT_EQ(time.Finish(device->AdoptRemoteAsync(preview, {})), one.outcome) << one.line;
    EXPECT_TRUE(log.Has(one.line)) << log.text;
    EXPECT_EQ(Load()->coins, one.outcome == Adopted ? 9 : 1) << one.line;
  }
}

TEST_F(Rows, ARowOfOneAccountIsNotAdoptedByTheNext) {
  const StorageType type = StorageType::Of<Purse>();
  Sync();
  storage.Put("7", "purse", {5, R"({"coins":9})"});
  const auto preview = time.Finish(device->FetchRemoteAsync(type, {}));
  server->Next(StandInStorage::get, Fault::Slow(5));
  const auto before = device->GetObjectsAsync({type}, false, true, {});
  time.Pass(1);
  const auto adopting = device->AdoptRemoteAsync(preview, {});  // waits for the lock
  time.Finish(device.player->SignIn("8"));
  EXPECT_EQ(time.Finish(adopting), AdoptOutcome::AccountChanged);
  EXPECT_THROW((void)device->AdoptRemoteAsync(preview, {}), base::InvalidOperation);
  EXPECT_EQ(Load()->coins, 0);
}

TEST_F(Rows, CanBeFetchedFromAStorageThatCannotAdoptThem) {
  const StorageType type = StorageType::Of<Purse>();
  IStorageService& any = *device;
  Sync();
  EXPECT_EQ(time.Finish(any.IStorageService::FetchRemoteAsync(type)), nullptr);
  storage.Put("7", "purse", {5, R"({"coins":9})"});
  const auto copy = time.Finish(any.IStorageService::FetchRemoteAsync(type));
  EXPECT_EQ(std::static_pointer_cast<Purse>(copy)->coins, 9);
  EXPECT_THROW(time.Finish(any.IStorageService::AdoptRemoteAsync(copy)), base::NotSupported);

  struct ThrowsAtTheCall : MemoryStorage {
    base::FreeTask<Objects> GetObjectsAsync(std::vector<Type>, bool, bool, base::CancellationToken) override {
      throw base::FileNotFound("nothing");
    }
  } other;
  EXPECT_EQ(time.Finish(other.IStorageService::FetchRemoteAsync(type)), nullptr);
}

TEST_F(Rows, ALoadedObjectOfAnotherClassThrows) {
  struct MixesThemUp : MemoryStorage {
    base::FreeTask<Object> LoadAsync(Type, base::CancellationToken) override { co_return std::make_shared<Claims>(); }
  } other;
  IStorageService& any = other;
  EXPECT_THROW(time.Finish(any.LoadAsync<Purse>()), base::InvalidOperation);
  EXPECT_THROW(time.Finish(any.LoadWithOriginAsync<Purse>()), base::InvalidOperation);
  EXPECT_TRUE(time.Finish(any.LoadAsync<Claims>()));
}

TEST_F(Rows, AnEmptyRowIsReplacedWithAHigherSequence) {
  Load()->coins = 1;
  device->MarkDirty<Purse>();
  time.Finish(device->FlushDirty({}));
  storage.Put("7", "purse", {9, ""});
  Sync();
  EXPECT_EQ(Load()->coins, 1);
  EXPECT_EQ(OnServer().sequence, 10);
}

TEST_F(Rows, TheOriginOfAnObjectIsReported) {
  storage.Override("7", "purse", R"({"coins":4})");
  EXPECT_EQ(Origin(), LoadOrigin::DefaultNotSyncedYet);
  Sync();
  EXPECT_EQ(Origin(), LoadOrigin::Server);
}

// Like the answer of a newer server, which this build cannot interpret.
TEST_F(Rows, AnUploadAcceptedWithAnUnknownStatusIsRecognizedLater) {
  Sync();
  server->On<api::SyncedStoragePutObjectsAtomicReq, api::SyncedStoragePutObjectsAtomicResp>(
      StandInStorage::put, [&](const auto& request, const auto& caller) {
        const api::SyncedStorageObject& row = request.objects(0);
        storage.Put(caller.userId, row.key(), {row.sequence(), JsonFromStruct(row.data())});
        api::SyncedStoragePutObjectsAtomicResp answer;
        answer.mutable_sync_status()->set_lock_status(static_cast<api::SyncStatus::LockStatus>(7));
        return answer;
      });
  const auto purse = Load();
  purse->coins = 5;
  EXPECT_EQ(time.Finish(device->Flush(purse, {})).Status, FlushStatus::LocalSavedRemoteFailed);
  purse->coins = 6;
  Sync();
  EXPECT_EQ(purse->coins, 6);
}

TEST_F(Rows, AnUploadThatWasNeverSentIsNotAssumedOnTheServer) {
  Sync();
  const auto purse = Load();
  purse->coins = 5;
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::ResourceExhausted));
  const auto flush = device->Flush(purse, {});
  time.Pass(0.01);
  device.player->Forget();  // before the next attempt
  EXPECT_EQ(time.Finish(flush).Status, FlushStatus::Skipped);
  time.Finish(device.player->SignIn("7"));
  storage.Put("7", "purse", {.sequence = 20, .data = SyncedStorageSerializer::Serialize(*purse).Remote});
  purse->coins = 6;
  EXPECT_EQ(time.Finish(device->Flush(purse, {})).Outcomes.at("purse"), FlushKeyOutcome::ServerCopyAdopted);
}

TEST_F(Rows, AdoptedTypesAreReportedTogether) {
  storage.Put("7", "pass", {3, R"({"level":7})"});
  storage.Put("7", "purse", {3, R"({"coins":4})"});
  storage.Override("7", "purse", R"({"name":"Winner"})");
  std::vector<std::vector<StorageType>> told;
  device->OnRemoteDataAdopted().Add("Test", [&](const auto& types) { told.push_back(types); });
  Sync();
  time.Pass(0);
  EXPECT_EQ(told, (std::vector<std::vector<StorageType>>{{StorageType::Of<Pass>(), StorageType::Of<Purse>()}}));
}

class KeepsMostCoins : public IConflictResolver {
 public:
  base::FreeTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot>,
                                    base::CancellationToken) override {
    Decisions decisions;
    for (const ConflictInfo& conflict : conflicts) {
      const auto merged = std::static_pointer_cast<Purse>(conflict.RemoteObject);
      merged->coins = std::max(merged->coins, static_cast<Purse&>(*conflict.LocalObject).coins);
      decisions[conflict.Key] = ConflictDecision(ConflictResolution::UseMerged, merged);
    }
    co_return decisions;
  }
};

TEST_F(Rows, AreNeverVisibleWithoutTheServersOverride) {
  const struct {
    const char *user, *row;
    int coins;  // changed by the player in the meantime
    const char* seen;
  } cases[] = {{"8", R"({"coins":4,"name":"Tom"})", 0, "4 Winner"},
               {"9", R"({"coins":4,"name":"Winner"})", 0, "4 Winner"},  // the other device was interrupted
               {"10", R"({"coins":4,"name":"Tom"})", 6, "6 Winner"}};
  for (const auto& [user, row, coins, expected] : cases) {
    StorageDevice other{
        server,
        "other" + std::string(user),
        std::make_shared<KeepsMostCoins>(),
        {{.Key = "coins", .Type = StorageType::Of<Purse>()}, {.Key = "pass", .Type = StorageType::Of<Pass>()}}};
    time.Finish(other.player->SignIn(user));
    time.Finish(other->EnsureSyncedAsync({}));
    const auto purse = time.Finish(other->LoadAsync<Purse>());
    const auto pass = time.Finish(other->LoadAsync<Pass>());
    purse->coins = coins;
    storage.Put(user, "coins", {3, row});
    storage.Put(user, "pass", {3, R"({"level":7})"});
    storage.Override(user, "coins", R"({"name":"Winner"})");
    std::string seen;
    Pass::meanwhile = [&] {  // its row is applied next
      seen = base::Format("{} {}", purse->coins, purse->name);
      purse->name = "Ann";
    };
    time.Finish(other->EnsureSyncedAsync({}));
    EXPECT_EQ(seen, expected) << user;
    EXPECT_EQ(purse->name, "Ann") << user << ": an override must be applied only once";
    EXPECT_NE(storage.Find(user, "coins")->data.find("Ann"), std::string::npos) << user;
  }
}

// The game continues while a synchronization applies the server's copies one after another.
TEST_F(Rows, DoNotReplaceChangesMadeWhileOtherRowsAreApplied) {
  for (const bool isFlushWaiting : {false, true}) {
    const std::string user = isFlushWaiting ? "9" : "8";
    StorageDevice other{
        server,
        "other" + user,
        nullptr,
        {{.Key = "coins", .Type = StorageType::Of<Purse>()}, {.Key = "pass", .Type = StorageType::Of<Pass>()}}};
    time.Finish(other.player->SignIn(user));
    time.Finish(other->EnsureSyncedAsync({}));
    const auto purse = time.Finish(other->LoadAsync<Purse>());
    const auto pass = time.Finish(other->LoadAsync<Pass>());
    storage.Put(user, "coins", {3, R"({"coins":4})"});
    storage.Put(user, "pass", {3, R"({"level":7})"});
    base::SharedTask<FlushResult> saving;
    Pass::meanwhile = [&] {
      EXPECT_EQ(purse->coins, 4);
      purse->coins = 5;
      const auto outside = base::OutsideAllFlows();
      if (!isFlushWaiting) saving = other->Flush(purse, {});
    };
    server->Next(StandInStorage::synchronize, Fault::Slow(2));
    const auto syncing = other->EnsureSyncedAsync({});
    time.Pass(1);
    if (isFlushWaiting) saving = other->Flush(purse, {});
    time.Finish(syncing);
    const FlushKeyOutcome outcome = time.Finish(saving).Outcomes.at("coins");
    EXPECT_EQ(outcome, isFlushWaiting ? FlushKeyOutcome::ServerCopyAdopted : FlushKeyOutcome::SavedToServer);
    EXPECT_NE(storage.Find(user, "coins")->data.find("\"coins\":5"), std::string::npos);
  }
}

TEST_F(Rows, EqualRowsAreReportedAsAdopted) {
  storage.Put("7", "purse", {3, R"({"coins":4})"});
  Load()->coins = 4;
  device->MarkDirty<Purse>();
  std::vector<StorageType> told;
  device->OnRemoteDataAdopted().Add("Test", [&](const auto& types) { told = types; });
  Sync();
  time.Pass(0);
  EXPECT_EQ(told, std::vector{StorageType::Of<Purse>()});
  EXPECT_EQ(Origin(), LoadOrigin::Server);
  EXPECT_FALSE(device->HasUnsyncedChanges());
}

TEST_F(Rows, RowsThatWereNotAdoptedAreNotReported) {
  std::vector<StorageType> told;
  const auto listen = [&] { device->OnRemoteDataAdopted().Add("Test", [&](const auto& types) { told = types; }); };
  storage.Put("7", "pass", {3, R"({"level":7})"});
  storage.Put("7", "purse", {3, R"({"coins":4})"});
  const auto purse = Load();
  purse->coins = 4;
  Pass::meanwhile = [&] { purse->coins = 5; };  // the copies were equal until then
  listen();
  Sync();
  time.Pass(0);
  EXPECT_EQ(told, std::vector{StorageType::Of<Pass>()});
  EXPECT_EQ(purse->coins, 5);

  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  listen();
  told.clear();
  storage.Put("7", "purse", {20, R"({"coins":6})"});
  device.RefuseWrites({std::filesystem::path(device.FileOf("purse")).filename()});
  EXPECT_ANY_THROW(Sync());
  time.Pass(0);
  EXPECT_TRUE(told.empty()) << "a row that could not be written must not be reported";
}

// The game has received a default object, and the server is asked for its data, which takes some time.
struct Defaults : Rows {
  Defaults() {
    Sync();
    storage.Put("7", "purse", {5, R"({"coins":9})"});
  }
  const std::shared_ptr<Purse> default_ = Load();
};

TEST_F(Defaults, AreReplacedByServerDataOnceTheFileCanBeWritten) {
  device.RefuseWrites({device.FileOf("purse").substr(device.FileOf("purse").rfind('/') + 1)});
  EXPECT_EQ(Origin(), LoadOrigin::DefaultRemoteFailed);
  EXPECT_EQ(default_->coins, 0);
  device.RepairDisk();
  EXPECT_EQ(Origin(), LoadOrigin::Server);
  EXPECT_EQ(default_->coins, 9);
}

TEST_F(Defaults, AreKeptIfTheyWereSavedDuringTheRequest) {
  server->Next(StandInStorage::get, Fault::Slow(3));
  const auto loading = device->LoadWithOriginAsync<Purse>();
  time.Pass(1);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::PermissionDenied), 20);
  device->MarkDirty<Purse>();
  time.Finish(device->FlushDirty({}));
  EXPECT_EQ(time.Finish(loading).Origin, LoadOrigin::DefaultRemoteFailed);
  EXPECT_EQ(default_->coins, 0);
}

TEST_F(Defaults, AreUnresolvedAgainIfTheStorageStopsDuringTheRequest) {
  server->Next(StandInStorage::get, Fault::Slow(20));
  const auto loading = device->LoadWithOriginAsync<Purse>();
  time.Pass(1);
  server->Next(StandInStorage::synchronize, Fault::Refuse(StatusCode::PermissionDenied), 20);
  server->Next(StandInStorage::get, Fault::Refuse(StatusCode::PermissionDenied), 20);
  time.WaitFor(base::Settled(device->EnsureSyncedAsync({})));
  EXPECT_EQ(time.Finish(loading).Origin, LoadOrigin::DefaultRemoteFailed);
  EXPECT_EQ(Origin(), LoadOrigin::DefaultNotSyncedYet);
}

TEST_F(Defaults, AreKeptIfTheStorageIsShutDownDuringTheRequest) {
  server->Next(StandInStorage::get, Fault::Slow(3));
  const auto loading = device->LoadWithOriginAsync<Purse>();
  time.Pass(1);
  const base::LogCapture log;
  time.Finish(device->ShutdownAsync(false));
  EXPECT_EQ(time.Finish(loading).Origin, LoadOrigin::DefaultRemoteFailed);
  EXPECT_TRUE(log.Has("Storage stopped during the server check for purse; its default stays unresolved.")) << log.text;
  EXPECT_EQ(default_->coins, 0);
}

TEST_F(Defaults, AreKeptIfAnotherAccountSignsInDuringTheRequest) {
  server->Next(StandInStorage::get, Fault::Slow(3));
  const auto loading = device->LoadWithOriginAsync<Purse>();
  time.Pass(1);
  time.Finish(device.player->SignIn("8"));
  EXPECT_EQ(time.Finish(loading).Origin, LoadOrigin::DefaultRemoteFailed);
  EXPECT_EQ(default_->coins, 0);
  EXPECT_EQ(Load()->coins, 0);
}

TEST_F(Defaults, AreReplacedByServerDataLaterIfTheServerFails) {
  const auto countReads = [&] { return server->WasAsked(StandInStorage::get).size(); };
  server->Next(StandInStorage::get, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_EQ(Origin(), LoadOrigin::DefaultRemoteFailed);
  const std::size_t reads = countReads();
  time.Pass(9);
  EXPECT_EQ(Origin(), LoadOrigin::DefaultRemoteFailed);
  EXPECT_EQ(countReads(), reads) << "the server must not be asked again so soon after a failure";
  time.Pass(1);
  EXPECT_EQ(Origin(), LoadOrigin::Server);
  EXPECT_EQ(default_->coins, 9);
}

TEST_F(Defaults, AreKeptIfTheServerHasNoData) {
  storage.Put("7", "purse", {5, ""});
  EXPECT_EQ(Origin(), LoadOrigin::DefaultNoServerData);
  const std::size_t reads = server->WasAsked(StandInStorage::get).size();
  EXPECT_EQ(Origin(), LoadOrigin::DefaultNoServerData);
  EXPECT_EQ(server->WasAsked(StandInStorage::get).size(), reads);
}

TEST_F(Rows, HeldRowsAreSeparatedFromTheOthers) {
  const auto open = Files();
  StorageLocalPersistence& files = *open;
  StorageHeldRows(files).Hold("a");
  StorageHeldRows held(files);
  held.Load();
  const std::map<std::string, int> all{{"a", 1}, {"b", 2}};
  EXPECT_EQ(held.Only(all), (std::map<std::string, int>{{"a", 1}}));
  EXPECT_EQ(held.Without(all), (std::map<std::string, int>{{"b", 2}}));
  EXPECT_EQ(held.Without(all, {"a"}), all);

  const struct {
    const char* text;
    bool isLost;
  } records[] = {{"null", false}, {"[]", false}, {R"({"a":1})", true}, {R"(["a",{"b":1}])", true}, {"[\"a\"", true}};
  for (const auto& [text, isLost] : records) {
    files.WriteHeldRows(text);
    StorageHeldRows read(files);
    EXPECT_EQ(read.RecordLost(), isLost) << text;
    EXPECT_TRUE(read.IsEmpty()) << text;
  }
}

// ---- the client's calls ----

struct Client : testing::Test {
  Client() {
    client.server->RegisterClient<ISyncedStorageClient>(rows);
    client.Connect();
    time.Finish(client.player->SignIn("7"));
  }
  template <class T>
  std::string FailureOf(const base::SharedTask<T>& task) {
    time.WaitFor(base::Settled(task));
    return base::MessageOf(task.Failure());
  }
  FakeTime time;
  TestClient client;
  StandInStorage storage{client.standIn};
  const std::shared_ptr<GrpcSyncedStorageClient> rows = std::make_shared<GrpcSyncedStorageClient>(30000, 90000, 0);
};

TEST_F(Client, ReadsOneRow) {
  EXPECT_FALSE(time.Finish(rows->GetObjectAsync("purse", {}, {})));
  storage.Put("7", "purse", {3, R"({"coins":1})"});
  EXPECT_EQ(time.Finish(rows->GetObjectAsync("purse", {}, {}))->Sequence, 3);
}

TEST_F(Client, SendsNothingWithMissingArguments) {
  EXPECT_EQ(FailureOf(rows->GetObjectAsync("", {}, {})), "Key cannot be null or empty");
  EXPECT_EQ(FailureOf(rows->GetObjectsAsync({}, {}, {})), "Keys can not be empty");
  EXPECT_EQ(FailureOf(rows->PutObjectsAtomicAsync("a", {}, {})), "Objects can not be empty");
  EXPECT_EQ(FailureOf(rows->SynchronizeAsync("", {"purse"}, {})), "Installation ID cannot be null or empty");
  EXPECT_EQ(FailureOf(rows->SynchronizeAsync("a", {}, {})), "Key scope must hold at least one key");
  EXPECT_TRUE(client.standIn->WasAsked().empty());
}

TEST_F(Client, EachKindOfCallHasItsOwnDeadline) {
  const struct {
    const char* method;
    std::function<base::AnySharedTask()> call;
    double limit;  // seconds; 0: no deadline
  } calls[] = {
      {StandInStorage::put, [&] { return rows->PutObjectsAtomicAsync("a", {{.Key = "purse"}}, {}); }, 30},
      {StandInStorage::get, [&] { return rows->GetObjectAsync("purse", {}, {}); }, 90},
      {StandInStorage::get, [&] { return rows->GetObjectsForSyncAsync({"purse"}, {}); }, 0},
      {StandInStorage::synchronize, [&] { return rows->SynchronizeAsync("a", {"purse"}, {}); }, 0},
      {StandInStorage::complete, [&] { return rows->CompleteSyncAsync("a", {}, {}, {}); }, 0},
  };
  for (const auto& [method, call, limit] : calls) {
    for (const double seconds : {limit - 1, limit + 1, 1000.0}) {
      if (seconds < 2) continue;
      client.standIn->Next(method, Fault::Slow(seconds));
      const base::AnySharedTask task = call();
      time.WaitFor(task);
      EXPECT_EQ(task.HasSucceeded(), limit == 0 || seconds < limit) << method << ' ' << seconds;
    }
  }
}

TEST_F(Client, RefusesAnUnknownLockStatus) {
  api::SyncedStorageCompleteSyncResp answer;
  client.standIn->On<api::SyncedStorageCompleteSyncReq, api::SyncedStorageCompleteSyncResp>(
      StandInStorage::complete, [&](const auto&, auto&) { return answer; });
  answer.mutable_sync_status()->set_lock_status(api::SyncStatus::NOT_MASTER);
  answer.mutable_sync_status()->set_master_installation_id("b");
  const auto status = time.Finish(rows->CompleteSyncAsync("a", {}, {}, {})).SyncStatus;
  EXPECT_EQ(status->LockStatus, SyncLockStatus::NotMaster);
  EXPECT_EQ(status->MasterInstallationId, "b");
  answer.mutable_sync_status()->set_lock_status(static_cast<api::SyncStatus::LockStatus>(7));
  EXPECT_EQ(FailureOf(rows->CompleteSyncAsync("a", {}, {}, {})), "Unknown lock status");
}
}  // namespace
