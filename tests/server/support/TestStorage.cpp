#include "tests/server/support/TestStorage.h"

#include <unistd.h>

#include <filesystem>

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/TextExtensions.h"
#include "server/storage/GrpcSyncedStorageClient.h"

using namespace server;
namespace fs = std::filesystem;
RECORD_FIELDS(Purse, coins, name, skins, counts)
RECORD_FIELDS(Claims, ids)

// A folder in memory if possible, since the disk is not under test. Deleted at the end of the process.
static std::string Scratch() {
  struct Folder {
    const std::string path = (fs::exists("/dev/shm") ? "/dev/shm/" : fs::temp_directory_path().string() + "/") +
                             "storage" + std::to_string(getpid()) + "/";
    ~Folder() {
      std::error_code ignored;
      fs::remove_all(path, ignored);
    }
  };
  static const Folder folder;
  return folder.path;
}

StorageDevice::StorageDevice(std::shared_ptr<StandInServer> standIn, std::string name,
                             std::shared_ptr<IConflictResolver> resolver, std::vector<StorageObjectDefinition> types)
    : standIn_(std::move(standIn)),
      name_(std::move(name)),
      resolver_(resolver ? std::move(resolver) : std::make_shared<RemoteConflictResolver>()),
      types_(std::move(types)) {
  trackers->Register(std::make_shared<StorageKelEventTracker>());
  engine::Files::SetPlayerFolder(Scratch());
  engine::Preferences::Delete(OwnerPreference());
  folder = Scratch() + name_ + "0";
  fs::create_directories(folder);
  Restart();
}

StorageDevice::~StorageDevice() {
  End();
  fs::remove_all(Scratch() + name_ + std::to_string(runs_));
}

std::vector<StorageObjectDefinition> StorageDevice::PurseAndClaims() {
  return {{.Key = "purse", .Type = StorageType::Of<Purse>()},
          {.Key = "claims", .Type = StorageType::Of<Claims>(), .Encryption = true, .LocalOnly = true}};
}

std::string StorageDevice::OwnerPreference() const { return name_ + std::to_string(runs_); }

void StorageDevice::End() {
  if (server_) sdk::Forget(server_->ShutdownAsync());
}

void StorageDevice::Restart() {
  End();
  const std::string left = folder, owner = engine::Preferences::GetText(OwnerPreference());
  folder = Scratch() + name_ + std::to_string(++runs_);
  fs::remove_all(folder);
  fs::rename(left, folder);
  engine::Files::SetPlayerFolder(folder);
  engine::Preferences::Set(OwnerPreference(), owner);

  const std::string user = player ? player->UserId() : "";
  player = std::make_shared<TestPlayer>(standIn_);
  if (!user.empty()) sdk::Forget(player->SignIn(user));
  server_ = MakeTestServer(standIn_, player);
  const auto client = std::make_shared<GrpcSyncedStorageClient>(settings.shortRpcDeadlineMs, settings.longRpcDeadlineMs,
                                                                settings.syncRpcDeadlineMs);
  server_->RegisterClient<ISyncedStorageClient>(client);
  sdk::Forget(server_->InitializeAsync({.host = "memory", .serverKey = "key"}));

  storage = StorageService::Create(
      {.settings = settings,
       .types = std::make_shared<StorageTypeRegistry>(types_, [resolver = resolver_] { return resolver; }),
       .files = std::make_shared<sdk::CompressedFileSystem>(keychain_, folder, folder + "/copies"),
       .api = player,
       .identity = std::make_shared<TestIdentity>(name_),
       .client = client,
       .connectivity = connectivity,
       .trackers = trackers,
       .ownerPreference = OwnerPreference()});
}

std::string StorageDevice::FileOf(const std::string& key) const {
  return folder + "/CloudStorage/" + sdk::ToSha1(key) + ".dat";
}

static std::vector<std::string> Folders(const std::string& folder) {
  return {folder + "/CloudStorage/", folder + "/copies/CloudStorage/"};
}

void StorageDevice::RefuseWrites(const std::vector<std::string>& files) const {
  for (const std::string& place : Folders(folder)) {
    for (const std::string& file : files) fs::create_directories(place + file + ".tmp/full");
  }
}

void StorageDevice::RefuseReads(const std::vector<std::string>& files) const {
  for (const std::string& place : Folders(folder)) {
    for (const std::string& file : files) {
      if (!fs::exists(place + file) || fs::is_symlink(place + file)) continue;
      fs::rename(place + file, place + file + ".kept");
      fs::create_symlink("/proc/self/mem", place + file);
    }
  }
}

void StorageDevice::RepairDisk() const {
  for (const std::string& place : Folders(folder)) {
    std::vector<fs::path> paths;
    std::error_code missing;
    for (const auto& file : fs::directory_iterator(place, missing)) paths.push_back(file.path());
    for (const fs::path& path : paths) {
      if (path.extension() == ".tmp") fs::remove_all(path);
      if (path.extension() != ".kept") continue;
      const fs::path file = fs::path(path).replace_extension();
      if (fs::is_symlink(file)) {
        fs::rename(path, file);
      } else {
        fs::remove(path);  // so that it can be written again or deleted
      }
    }
  }
}
