#pragma once
#include <optional>

#include "base/Errors.h"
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

// Asks the phone to back up the sticky id, and keeps the file that tells what became of it. A backup is a help only:
// what fails is logged. Main thread; on any other it does nothing.
class AndroidStickyIdBackup {
 public:
  explicit AndroidStickyIdBackup(std::shared_ptr<IdentityPlugin> plugin)
      : plugin_(base::Given(std::move(plugin), "plugin")) {}
  bool RequestBackup();
  std::optional<AndroidStickyIdBackupMetrics> TryGetMetrics();
  std::shared_ptr<PrivateFile> GetMetricsPrefs();  // none while there is no access; throws what the phone throws

  static std::int64_t Now();  // as the file has it

 private:
  bool IsOnMainThread();
  const std::shared_ptr<IdentityPlugin> plugin_;
  std::shared_ptr<PrivateFile> metrics_;
  bool isOffMainThreadLogged_ = false;
};

}  // namespace game
