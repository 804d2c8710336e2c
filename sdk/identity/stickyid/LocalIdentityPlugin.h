#pragma once
#include <optional>

#include "base/Time.h"
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace sdk {

// For devices without a phone's services. It keeps files in the player's folder, so that each folder counts as a device
// of its own. GetAndroidId depends only on the computer and the path, GetDeviceUniqueIdentifier only on the path: both
// stay the same if the folder is deleted.
class LocalIdentityPlugin : public IdentityPlugin {
 public:
  struct Debug {
    // If set, there is an empty Block Store, which answers after this many seconds.
    inline static std::optional<double> blockStoreSeconds;
  };

  std::shared_ptr<PrivateFile> OpenFile(const std::string& name) override;
  Manifest GetManifest() override { return {.allowsBackup = true, .backupAgent = BackupAgent}; }
  void RequestBackup() override {}

  bool HasBlockStore() override { return Debug::blockStoreSeconds.has_value(); }
  void StartRetrieve() override { askedAt_ = base::Uptime(); }
  StickyIdBlockStoreState GetRetrieveState() override;
  std::string GetRetrievedId() override { return ""; }
  void EnsureStored(const std::string&) override {}
  void DeleteStored() override {}

  std::string GetMediaDrmId() override { return ""; }
  std::string GetGsfId() override { return ""; }
  std::string GetAndroidId() override;
  std::string GetDeviceUniqueIdentifier() override;

 private:
  std::optional<double> askedAt_;
};

}  // namespace sdk
