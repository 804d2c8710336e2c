#pragma once
#include "server/storage/StorageService.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/TestClient.h"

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

// A device with the real storage, its files in a folder of its own, and its player, whom a sign-in makes.
class StorageDevice {
 public:
  explicit StorageDevice(std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>(),
                         std::string name = "device", std::shared_ptr<server::IConflictResolver> resolver = nullptr,
                         std::vector<server::StorageObjectDefinition> types = PurseAndClaims());
  ~StorageDevice();

  // The process is killed, and another one begins. What the old one still does reaches neither files,
  // preferences nor server.
  void Restart();
  server::StorageService& operator*() const { return *storage; }
  server::StorageService* operator->() const { return storage.get(); }
  std::string FileOf(const std::string& key) const;  // its path
  std::string OwnerPreference() const;               // of this run

  // Until the disk is repaired, the storage's files (by their names) can be read, but not written, or the other way
  // round; so can their copies.
  void RefuseWrites(const std::vector<std::string>& files) const;
  void RefuseReads(const std::vector<std::string>& files) const;
  void RepairDisk() const;
  static std::vector<server::StorageObjectDefinition> PurseAndClaims();

  std::string folder;
  std::shared_ptr<TestPlayer> player;  // signed in as before a restart, without having told anybody
  std::shared_ptr<server::StorageService> storage;
  const std::shared_ptr<server::StorageTrackerRegistry> trackers = std::make_shared<server::StorageTrackerRegistry>();
  server::CloudStorageSettingsAsset settings;               // counts from the next restart on
  std::shared_ptr<sdk::IConnectivityService> connectivity;  // like this one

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
