#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "sdk/identity/stickyid/IStickyIdBlockStore.h"

namespace sdk {

// A small private file of the phone with named values. Changes survive a kill, and after Commit also a power loss.
class PrivateFile {
 public:
  virtual ~PrivateFile() = default;
  virtual std::string GetText(const std::string& name) const = 0;  // empty if missing
  virtual std::int64_t GetNumber(const std::string& name, std::int64_t otherwise = 0) const = 0;
  virtual void Set(const std::string& name, const std::string& text) = 0;
  virtual void Set(const std::string& name, std::int64_t number) = 0;
  virtual void Delete(const std::string& name) = 0;
  virtual bool Commit() = 0;  // false if a change is not on the disk
};

// The native half of the identity: storage that survives a reinstallation, and the phone's own ids of the device. Main
// thread only. Throws if the phone refuses.
class IdentityPlugin {
 public:
  virtual ~IdentityPlugin() = default;

  // Null while there is no access yet. On Android this opens the private SharedPreferences of that name, which the
  // backup agent writes, too: there, names ending in "_count" or "_code" have 32 bits, times and delays 64.
  virtual std::shared_ptr<PrivateFile> OpenFile(const std::string& name) = 0;
  // The backup settings of the installed build. Unless it allows backups, names this agent and is not limited to full
  // backups, the id survives a reinstallation only in the Block Store.
  static constexpr const char* BackupAgent = "io.morvik.identity.StickyIdBackupAgent";
  struct Manifest {
    bool allowsBackup = false, isFullBackupOnly = false;
    std::string backupAgent = {};
  };
  virtual Manifest GetManifest() = 0;
  virtual void RequestBackup() = 0;  // backs up "morvik_identity" some time later

  // The Block Store of the phone's services keeps one id. Reading it takes a while. On Android these are the static
  // methods of "io.morvik.identity.StickyIdBlockStore": isAvailable, startRetrieve, getRetrieveState, getRetrievedId,
  // ensureStored, delete.
  virtual bool HasContext() { return true; }  // false while the phone gives the game no access to its services
  virtual bool HasBlockStore() = 0;
  virtual void StartRetrieve() = 0;
  virtual StickyIdBlockStoreState GetRetrieveState() = 0;
  virtual std::string GetRetrievedId() = 0;
  virtual void EnsureStored(const std::string& id) = 0;
  virtual void DeleteStored() = 0;

  // The phone's ids of the device, empty if unknown; only the last one always exists. Accounts of earlier releases are
  // found by these ids, so they must be exactly as described:
  // The raw bytes of "deviceUniqueId" of Widevine, whose UUID is edef8ba9-79d6-4ace-a3c8-27dcd51d21ed.
  virtual std::string GetMediaDrmId() = 0;
  virtual std::string GetGsfId() = 0;      // "android_id" of the Google services framework: second column, first row
  virtual std::string GetAndroidId() = 0;  // "android_id" of Settings.Secure
  virtual std::string GetDeviceUniqueIdentifier() = 0;
};

}  // namespace sdk
