#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace game {

// The file of the phone that holds the sticky id. Every change, and the first look in each launch, asks for a backup.
class AndroidBackedUpGuidStorage {
 public:
  AndroidBackedUpGuidStorage(std::shared_ptr<IdentityPlugin> plugin, std::function<void()> requestBackup)
      : plugin_(std::move(plugin)), requestBackup_(std::move(requestBackup)) {}
  bool IsReady();
  std::string Load();  // empty for none
  bool Save(const std::string& id);
  bool Delete();

 private:
  bool Change(const std::string& id, const char* done);
  void VerifyBackupWiring();

  const std::shared_ptr<IdentityPlugin> plugin_;
  const std::function<void()> requestBackup_;
  std::shared_ptr<PrivateFile> file_;
  std::string cached_;
  bool isUnavailable_ = false;
  int wiringChecks_ = 0;
};

}  // namespace game
