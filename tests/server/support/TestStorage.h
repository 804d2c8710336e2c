#pragma once
#include <unistd.h>

#include <filesystem>

#include "engine/platform/Files.h"
#include "server/storage/StorageService.h"
#include "tests/server/support/TestClient.h"
#include "tests/server/support/TestIdentity.h"

// Two classes of stored objects: one that the server has too, one of this device alone.
class Purse : public server::StorageObject<Purse> {
 public:
  int coins = 0;
  std::string name;
  std::vector<int> skins = {1, 2};
  std::map<std::string, int> counts;
  static const base::Record& Fields();
};
class Claims : public server::StorageObject<Claims> {
 public:
  std::vector<std::string> ids;
  static const base::Record& Fields();
};

// A device with the real storage, whose files are in a folder of its own. Restart is a kill: only the files stay.
class TestDevice {
 public:
  explicit TestDevice(std::shared_ptr<server::INakamaApiService> api, std::string name = "device");

  void Restart();
  server::StorageService& operator*() const { return *storage; }
  server::StorageService* operator->() const { return storage.get(); }
  std::string FileOf(const std::string& key) const;  // its path

  const std::string folder;
  std::shared_ptr<server::StorageService> storage;
  std::shared_ptr<server::ISyncedStorageClient> client;  // counts from the next restart on
  server::CloudStorageSettingsAsset settings;

 private:
  const std::shared_ptr<server::INakamaApiService> api_;
  const std::shared_ptr<TestKeychain> keychain_ = std::make_shared<TestKeychain>();
  const std::shared_ptr<TestIdentity> identity_ = std::make_shared<TestIdentity>();
};
