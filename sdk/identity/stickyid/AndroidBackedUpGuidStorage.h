#pragma once
#include <optional>

#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace sdk {

// Stores the sticky id in a file of the phone. Requests a backup at each change, and at the first read of a launch.
class AndroidBackedUpGuidStorage : public IStickyIdStorage {
 public:
  AndroidBackedUpGuidStorage(std::shared_ptr<IdentityPlugin> plugin, std::shared_ptr<AndroidStickyIdBackup> backup)
      : plugin_(base::Given(std::move(plugin), "plugin")), backup_(base::Given(std::move(backup), "backup")) {}
  bool IsReady() override;
  std::string Load() override;
  bool Save(const std::string& id) override;
  bool Delete() override;

  // From the installed build's manifest, once it could be read. Unless both are true, no backup restores the id.
  inline static std::optional<bool> BackupAllowedByManifest, BackupAgentWiredByManifest;
  inline static int BackupCheckAttempts = 0;  // in this process

 private:
  bool IsOnMainThread();
  bool Change(const std::string& id);
  void VerifyBackupWiringOnce();

  const std::shared_ptr<IdentityPlugin> plugin_;
  const std::shared_ptr<AndroidStickyIdBackup> backup_;
  std::shared_ptr<PrivateFile> file_;
  std::string cached_;
  bool isUnavailable_ = false, isOffMainThreadLogged_ = false;
};

}  // namespace sdk
