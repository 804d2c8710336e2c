#pragma once
#include "server/storage/StorageService.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/TestClient.h"

// Two stored classes: Purse is synchronized with the server, Claims stays on the device.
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

// A device with the real storage, a folder of its own, and a player who can sign in.
class StorageDevice {
 public:
  explicit StorageDevice(std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>(),
                         std::string name = "device", std::shared_ptr<server::IConflictResolver> resolver = nullptr,
                         std::vector<server::StorageObjectDefinition> types = PurseAndClaims());
  ~StorageDevice();

  // Kills the process and starts a new one. What the old process still does reaches neither files, preferences nor the
  // server.
  void Restart();
  server::StorageService& operator*() const { return *storage; }
  server::StorageService* operator->() const { return storage.get(); }
  std::string FileOf(const std::string& key) const;  // returns the path
  std::string OwnerPreference() const;               // the name of the preference with the owner's id, in this run

  // Makes the storage's files with these names, and their backups, unwritable or unreadable until RepairDisk.
  void RefuseWrites(const std::vector<std::string>& files) const;
  void RefuseReads(const std::vector<std::string>& files) const;
  void RepairDisk() const;
  static std::vector<server::StorageObjectDefinition> PurseAndClaims();

  std::string folder;
  std::shared_ptr<TestPlayer> player;  // still signed in after a restart, without a notification
  std::shared_ptr<server::StorageService> storage;
  const std::shared_ptr<server::StorageTrackerRegistry> trackers = std::make_shared<server::StorageTrackerRegistry>();
  server::CloudStorageSettingsAsset settings;               // applied at the next restart
  std::shared_ptr<sdk::IConnectivityService> connectivity;  // applied at the next restart

 private:
  void End();
  const std::shared_ptr<StandInServer> standIn_;
  const std::string name_;
  const std::shared_ptr<server::IConflictResolver> resolver_;
  const std::vector<server::StorageObjectDefinition> types_;
  const std::shared_ptr<TestKeychain> keychain_ = std::make_shared<TestKeychain>();
  std::shared_ptr<server::NakamaServer> server_;
  int runs_ = 0;
};
