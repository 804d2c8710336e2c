#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace game {

// For devices without a phone's services. It keeps files in the player's folder, so that each folder counts as a device
// of its own. GetAndroidId depends only on the computer and the path, GetDeviceUniqueIdentifier only on the path: both
// stay the same if the folder is deleted.
class LocalIdentityPlugin : public IdentityPlugin {
 public:
  std::shared_ptr<PrivateFile> OpenFile(const std::string& name) override;
  Manifest GetManifest() override { return {.allowsBackup = true, .backupAgent = BackupAgent}; }
  void RequestBackup() override {}

  bool HasBlockStore() override { return false; }
  void StartRetrieve() override {}
  StickyIdBlockStoreState GetRetrieveState() override { return StickyIdBlockStoreState::Idle; }
  std::string GetRetrievedId() override { return ""; }
  void EnsureStored(const std::string&) override {}
  void DeleteStored() override {}

  std::string GetMediaDrmId() override { return ""; }
  std::string GetGsfId() override { return ""; }
  std::string GetAndroidId() override;
  std::string GetDeviceUniqueIdentifier() override;
};

}  // namespace game
