#pragma once
#include <optional>

#include "base/Errors.h"
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace sdk {

// Notes of the phone's backup agent and of AndroidStickyIdBackup. Times are milliseconds since 1970, 0 for never.
struct AndroidStickyIdBackupMetrics {
  std::int64_t LastRequestedAtMs = 0, RequestCount = 0;
  std::int64_t LastBackupAtMs = 0, LastBackupDelayMs = -1, BackupCount = 0;
  std::int64_t LastRestoreAtMs = 0, RestoreCount = 0, LastRestoreSourceVersionCode = 0;
  std::string LastRestoreKind = {};
  bool WasRestoredOnThisInstall() const { return RestoreCount > 0; }
};

// Asks the phone to back up the sticky id, which identifies the device even after a reinstallation, and counts these
// requests in the metrics. The game works without a backup, so failures are only logged. Main thread only: on other
// threads, RequestBackup and TryGetMetrics do nothing.
class AndroidStickyIdBackup {
 public:
  explicit AndroidStickyIdBackup(std::shared_ptr<IdentityPlugin> plugin)
      : plugin_(base::Given(std::move(plugin), "plugin")) {}
  bool RequestBackup();
  std::optional<AndroidStickyIdBackupMetrics> TryGetMetrics();
  // Returns the file with the metrics. Null while the phone gives no access to files; throws if the phone refuses.
  std::shared_ptr<PrivateFile> GetMetricsPrefs();

  static std::int64_t Now();  // milliseconds since 1970

 private:
  bool IsOnMainThread();
  const std::shared_ptr<IdentityPlugin> plugin_;
  std::shared_ptr<PrivateFile> metrics_;
  bool isOffMainThreadLogged_ = false;
};

}  // namespace sdk
