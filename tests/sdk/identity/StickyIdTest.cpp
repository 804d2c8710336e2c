// The id of this device on simulated phones, with their stored data and answers.
#include <gtest/gtest.h>

#include <map>
#include <thread>

#include "base/Log.h"
#include "sdk/identity/stickyid/AndroidBackedUpGuidStorage.h"
#include "sdk/identity/stickyid/AndroidLegacyStickyIdStorage.h"
#include "sdk/identity/stickyid/AndroidStickyIdBlockStore.h"
#include "sdk/identity/stickyid/AndroidStickyIdRestoreState.h"
#include "sdk/identity/stickyid/BlockStoreBackedStorage.h"
#include "sdk/identity/stickyid/StickyIdWrapper.h"
#include "tests/base/support/FakeTime.h"

namespace sdk {
namespace {
using State = StickyIdBlockStoreState;

struct MemoryFile : PrivateFile {
  std::string GetText(const std::string& name) const override { return texts.contains(name) ? texts.at(name) : ""; }
  std::int64_t GetNumber(const std::string& name, std::int64_t otherwise) const override {
    return texts.contains(name) ? std::stoll(texts.at(name)) : otherwise;
  }
  void Set(const std::string& name, const std::string& text) override { texts[name] = text; }
  void Set(const std::string& name, std::int64_t number) override { texts[name] = std::to_string(number); }
  void Delete(const std::string& name) override { texts.erase(name); }
  bool Commit() override { return isBroken ? throw std::runtime_error("no disk") : isWritable; }
  std::map<std::string, std::string> texts;
  bool isWritable = true, isBroken = false;
};

struct Phone : IdentityPlugin {
  std::shared_ptr<PrivateFile> OpenFile(const std::string& name) override {
    if (isLocked) return nullptr;
    return name == "morvik_identity" ? ids : metrics;
  }
  Manifest GetManifest() override {
    ++manifestReads;
    return isManifestReadable ? manifest : throw std::runtime_error("no such package");
  }
  void RequestBackup() override { ++backups; }
  bool HasBlockStore() override { return hasBlockStore; }
  void StartRetrieve() override { ++reads; }
  State GetRetrieveState() override { return answer; }
  std::string GetRetrievedId() override { return Name(storedId); }
  void EnsureStored(const std::string& id) override {
    storedId = id;
    ++stores;
  }
  void DeleteStored() override { storedId.clear(); }
  std::string GetMediaDrmId() override { return Name(names[0]); }
  std::string GetGsfId() override { return Name(names[1]); }
  std::string GetAndroidId() override { return Name(names[2]); }
  std::string GetDeviceUniqueIdentifier() override { return "engine"; }
  static std::string Name(const std::string& name) {
    return name == "broken" ? throw std::runtime_error("no such service") : name;
  }

  std::shared_ptr<MemoryFile> ids = std::make_shared<MemoryFile>(), metrics = std::make_shared<MemoryFile>();
  Manifest manifest{.allowsBackup = true, .backupAgent = BackupAgent};
  bool isLocked = false, hasBlockStore = true, isManifestReadable = true;
  State answer = State::Empty;
  std::string storedId, names[3];
  int backups = 0, reads = 0, stores = 0, manifestReads = 0;
};

struct StickyIds : testing::Test {
  void Launch() {
    AndroidBackedUpGuidStorage::BackupAllowedByManifest.reset();
    AndroidBackedUpGuidStorage::BackupCheckAttempts = 0;
    service = std::make_unique<StickyIdWrapper>(StickyIdServiceFactory::Create(phone));
  }
  std::string Get() {
    const StickyId id = service->Get();
    EXPECT_EQ(id.isPersisted, !id.id.empty() && phone->ids->isWritable);
    return id.id;
  }
  std::unique_ptr<IStickyIdStorage> Storage() const {
    const auto backup = std::make_shared<AndroidStickyIdBackup>(phone);
    return std::make_unique<BlockStoreBackedStorage>(std::make_shared<AndroidBackedUpGuidStorage>(phone, backup),
                                                     std::make_shared<AndroidStickyIdBlockStore>(phone, backup),
                                                     std::make_shared<AndroidStickyIdRestoreState>(backup));
  }
  std::string Kept() const { return phone->ids->GetText("identity.stickyid"); }

  FakeTime time;
  const base::LogCapture log;
  const std::shared_ptr<Phone> phone = std::make_shared<Phone>();
  std::unique_ptr<StickyIdWrapper> service;
};

TEST_F(StickyIds, TheIdComesFromTheFileTheBlockStoreOrIsCreated) {
  const std::string local = "local", stored = "stored", made = "made";
  const struct {
    std::string id, storedId;
    bool isRestored;  // from a backup
    State answer;
    std::string expected, storedAfter;
    int reads;
    bool isChecked, isFromStore;
  } cases[] = {
      {local, stored, false, State::Found, local, local, 0, false, false},
      {local, stored, true, State::Found, stored, stored, 1, true, true},
      {local, local, true, State::Found, local, local, 1, true, false},
      {local, "", true, State::Empty, local, local, 1, true, false},
      {local, stored, true, State::Failed, local, stored, 1, false, false},
      {local, stored, true, State::Pending, local, stored, 1, false, false},
      {"", stored, false, State::Found, stored, stored, 1, false, true},
      {"", stored, true, State::Found, stored, stored, 1, true, true},  // the backup had no id
      {"", " ", false, State::Found, made, made, 1, false, false},
      {" ", "", false, State::Empty, made, made, 1, false, false},
      {"", "", false, State::Pending, made, made, 1, false, false},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.id + " " + one.storedId + " " + std::to_string(static_cast<int>(one.answer)));
    *phone = Phone();
    if (!one.id.empty()) phone->ids->Set("identity.stickyid", one.id);
    if (one.isRestored) phone->metrics->Set("restore_count", std::int64_t{1});
    phone->answer = State::Pending;
    phone->storedId = one.storedId;
    Launch();
    EXPECT_EQ(service->IsReady(), one.reads == 0);  // the phone is still reading
    EXPECT_EQ(Get().empty(), one.reads > 0);
    phone->answer = one.answer;
    if (one.answer == State::Pending) time.Pass(5.1);
    ASSERT_TRUE(service->IsReady());
    const std::string id = Get();
    if (one.expected != made) EXPECT_EQ(id, one.expected);
    EXPECT_EQ(Get(), id);
    EXPECT_EQ(phone->storedId, one.storedAfter == made ? id : one.storedAfter);
    EXPECT_EQ(Kept(), id);
    EXPECT_EQ(phone->reads, one.reads);
    EXPECT_EQ(phone->metrics->GetNumber("blockstore_reconciled_at", 0) > 0, one.isChecked);
    EXPECT_EQ(phone->metrics->GetNumber("blockstore_restored_at", 0) > 0, one.isFromStore);
    EXPECT_GT(phone->backups, 0);

    phone->answer = State::Failed;  // from now on the id stays the same
    Launch();
    EXPECT_EQ(Get(), id);
  }
}

TEST_F(StickyIds, AnIdThatCannotBeStoredStaysTheSameAndIsStoredLater) {
  phone->ids->isWritable = false;
  Launch();
  const std::string id = Get();
  EXPECT_FALSE(id.empty());
  EXPECT_EQ(Get(), id);
  EXPECT_EQ(phone->stores, 2);  // the Block Store is tried again, too
  phone->ids->isWritable = true;
  EXPECT_EQ(Get(), id);
  EXPECT_TRUE(log.Has("Sticky id saved to morvik_identity prefs."));
}

TEST_F(StickyIds, NoIdIsCreatedWhileThePhoneIsLocked) {
  phone->isLocked = true;
  Launch();
  EXPECT_FALSE(service->IsReady());
  EXPECT_EQ(Get(), "");
  phone->isLocked = false;
  EXPECT_NE(Get(), "");
}

TEST_F(StickyIds, NoIdIsLostThroughTemporaryErrorsOfThePhone) {
  phone->ids->Set("identity.stickyid", std::string("restored"));
  phone->metrics->Set("restore_count", std::int64_t{1});
  phone->answer = State::Found;
  phone->storedId = "broken";  // cannot be read
  Launch();
  EXPECT_EQ(Get(), "");
  time.Pass(5.1);
  EXPECT_EQ(Get(), "restored");
  EXPECT_TRUE(log.Has("Block Store did not answer within 5s; continuing without it."));
  EXPECT_EQ(phone->storedId, "broken");

  phone->storedId = "stored";
  phone->ids->isWritable = false;
  Launch();
  EXPECT_EQ(service->Get().id, "stored");
  EXPECT_EQ(Kept(), "restored");
  EXPECT_EQ(phone->metrics->GetNumber("blockstore_restored_at", 0), 0);

  phone->ids->Delete("identity.stickyid");
  phone->storedId = "broken";
  Launch();
  EXPECT_FALSE(service->IsReady());
  phone->storedId = "stored";
  EXPECT_EQ(service->Get().id, "stored");
}

TEST_F(StickyIds, AfterAResetNoCopyRestoresTheOldId) {
  phone->answer = State::Found;
  phone->storedId = "old";
  Launch();
  EXPECT_EQ(Get(), "old");
  EXPECT_TRUE(service->Reset());
  EXPECT_EQ(phone->storedId + Kept(), "");
  const std::string id = Get();
  EXPECT_FALSE(id.empty() || id == "old");
  EXPECT_EQ(phone->storedId, id);
  Launch();
  EXPECT_EQ(Get(), id);
}

TEST_F(StickyIds, SaveReplacesTheIdOfTheBlockStore) {
  phone->answer = State::Found;
  phone->storedId = "old";
  const auto storage = Storage();
  EXPECT_EQ(storage->Load(), "old");
  EXPECT_TRUE(storage->Save("new"));
  EXPECT_EQ(storage->Load(), "new");
}

// Otherwise the id would be valid for this launch only.
TEST_F(StickyIds, TheBlockStoresIdIsNotUsedWhereItCannotBeStored) {
  phone->answer = State::Found;
  phone->storedId = "stored";
  const auto storage = Storage();
  EXPECT_TRUE(storage->IsReady());
  std::thread([&] { EXPECT_EQ(storage->Load(), ""); }).join();
  EXPECT_EQ(storage->Load(), "stored");
  EXPECT_EQ(Kept(), "stored");
}

// A new id, valid for this launch only, would lead to an account that nobody finds again.
TEST_F(StickyIds, AnIdThatCannotBeDeletedStaysValid) {
  Launch();
  const std::string id = Get();
  phone->ids->isWritable = false;
  EXPECT_FALSE(service->Reset());
  EXPECT_EQ(service->Get().id, id);
  EXPECT_EQ(phone->storedId, id);
}

// Otherwise the id would count as stored, and the next launch would have another one.
TEST_F(StickyIds, AChangeThatThrowsStoresNothing) {
  Launch();
  phone->ids->isBroken = true;
  EXPECT_THROW(service->Get(), std::runtime_error);
  EXPECT_EQ(Kept(), "");
  phone->ids->isBroken = false;
  const std::string id = Get();
  phone->ids->isBroken = true;
  EXPECT_THROW(service->Reset(), std::runtime_error);
  EXPECT_EQ(Kept(), id);
}

TEST_F(StickyIds, EachLaunchRequestsABackupAndLogsAManifestWithoutBackups) {
  phone->hasBlockStore = false;
  for (int launch = 1; launch < 4; ++launch) {
    Launch();
    Get();
    Get();
    EXPECT_EQ(phone->backups, launch);
    EXPECT_EQ(AndroidStickyIdBackup(phone).TryGetMetrics()->RequestCount, launch);
  }
  EXPECT_EQ(phone->manifestReads, 3);
  EXPECT_FALSE(log.Has("will not survive"));

  phone->manifest.backupAgent = "another";
  Launch();
  Get();
  EXPECT_TRUE(log.Has(R"(backupAgent="another", fullBackupOnly=False): the sticky id will not survive)"));
  phone->manifest = {};  // a plugin that does not fill it
  Launch();
  Get();
  EXPECT_TRUE(log.Has("android:allowBackup is FALSE"));
  phone->isManifestReadable = false;
  phone->manifestReads = 0;
  Launch();
  for (int i = 0; i < 10; ++i) Get();
  EXPECT_EQ(phone->manifestReads, 3);
}

TEST_F(StickyIds, TheLegacyIdIsMadeOfTheFirstAvailableIdOfThePhone) {
  const struct {
    std::string names[3], source, name;
  } cases[] = {
      {{"\x0a\xff", "7", "9"}, "mediadrm", "0aff"},
      {{"broken", "7", "9"}, "gsf", "7"},
      {{"", "null", "9"}, "android", "9"},
      {{"broken", "broken", "broken"}, "ostra", "engine"},
  };
  for (const auto& one : cases) {
    std::ranges::copy(one.names, phone->names);
    Launch();
    const StickyId id = service->GetLegacy();
    EXPECT_EQ(id.id, AndroidLegacyStickyIdProvider::ComputeHash("com.morvik.tower", one.source, one.name));
    EXPECT_EQ(id.isPersisted, one.source != "ostra");
    phone->names[0] = "better";
    EXPECT_EQ(service->GetLegacy().id == id.id, id.isPersisted);  // the fallback id is replaced
  }
  EXPECT_EQ(AndroidLegacyStickyIdProvider::ComputeHash("a", "b", "c"),
            "b0ee04f880c4ff4261479e2e7822b7410aee4c7159f4185ad5b0d88a312b495e");
}

TEST_F(StickyIds, AMissingPluginThrows) {
  EXPECT_THROW(AndroidLegacyStickyIdProvider(nullptr), base::ArgumentNullError);
  EXPECT_THROW(AndroidLegacyStickyIdStorage(nullptr), base::ArgumentNullError);
  EXPECT_THROW(AndroidBackedUpGuidStorage(phone, nullptr), base::ArgumentNullError);
  EXPECT_THROW(AndroidStickyIdRestoreState(nullptr), base::ArgumentNullError);
}

TEST_F(StickyIds, OtherThreadsGetNoId) {
  Launch();
  std::thread([this] {
    EXPECT_FALSE(service->IsReady());
    EXPECT_EQ(service->Get().id + service->GetLegacy().id, "");
    EXPECT_FALSE(service->Reset());
  }).join();
  EXPECT_TRUE(log.Has("[AndroidBackedUpGuidStorage] Called off the Ostra main thread; reporting not ready."));
  EXPECT_EQ(phone->reads + phone->stores + phone->backups, 0);
  const std::string id = Get();
  EXPECT_NE(id, "");

  base::MainThread::Abandon();  // any thread is allowed
  Launch();
  EXPECT_EQ(Get(), id);
}

}  // namespace
}  // namespace sdk
