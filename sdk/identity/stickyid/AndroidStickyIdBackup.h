#pragma once
#include <optional>

#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace game {

// What the phone's backup agent and this class have noted. Moments are milliseconds since 1970, 0 for never.
struct AndroidStickyIdBackupMetrics {
  std::int64_t LastRequestedAtMs = 0, RequestCount = 0;
  std::int64_t LastBackupAtMs = 0, LastBackupDelayMs = -1, BackupCount = 0;
  std::int64_t LastRestoreAtMs = 0, RestoreCount = 0, LastRestoreSourceVersionCode = 0;
  std::string LastRestoreKind = {};
  bool WasRestoredOnThisInstall() const { return RestoreCount > 0; }
};

// Asks the phone to back up the sticky id, and knows whether the one of this installation is still to be compared with
// the Block Store's. Nothing here ever fails: a backup is a help only.
class AndroidStickyIdBackup {
 public:
  explicit AndroidStickyIdBackup(std::shared_ptr<IdentityPlugin> plugin) : plugin_(std::move(plugin)) {}
  bool RequestBackup();
  std::optional<AndroidStickyIdBackupMetrics> TryGetMetrics();

  bool LocalIdNeedsReconcile();  // it came out of a backup
  void MarkReconciled();
  void RecordRestored();  // an id came out of the Block Store
  void ForgetRestored();

 private:
  template <class Action>
  bool Try(const char* failure, Action action);

  const std::shared_ptr<IdentityPlugin> plugin_;
  std::shared_ptr<PrivateFile> metrics_;
};

}  // namespace game
