#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"

#include <utility>

#include "base/Errors.h"
#include "base/Time.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/OstraMainThread.h"

namespace sdk {

static constexpr const char* lastRequestedAt = "last_requested_at";
static constexpr const char* requestCount = "request_count";

static LogCategory& Log() { return IdentityLogger::StickyId(); }

std::int64_t AndroidStickyIdBackup::Now() {
  constexpr std::int64_t epoch = 621'355'968'000'000'000, ticksPerMs = 10'000;
  return (base::Date::UtcNow().Ticks() - epoch) / ticksPerMs;
}

bool AndroidStickyIdBackup::IsOnMainThread() {
  if (OstraMainThread::IsCurrent()) return true;
  if (!std::exchange(isOffMainThreadLogged_, true)) {
    Log().Warn(
        "[AndroidStickyIdBackup] Called off the Ostra main thread; ignored. SharedPreferences/BackupManager (JNI) are "
        "main-thread only here.");
  }
  return false;
}

std::shared_ptr<PrivateFile> AndroidStickyIdBackup::GetMetricsPrefs() {
  if (!metrics_) metrics_ = plugin_->OpenFile("morvik_identity_backup_metrics");
  if (!metrics_) {
    Log().Warn("[AndroidStickyIdBackup] OstraPlayer.currentActivity is null; backup metrics unavailable.");
  }
  return metrics_;
}

bool AndroidStickyIdBackup::RequestBackup() {
  if (!IsOnMainThread()) return false;
  try {
    const auto metrics = GetMetricsPrefs();
    if (!metrics) return false;
    const std::int64_t count = metrics->GetNumber(requestCount) + 1;
    metrics->Set(lastRequestedAt, Now());
    metrics->Set(requestCount, count);
    plugin_->RequestBackup();
    Log().Info("[AndroidStickyIdBackup] Key/Value backup requested (request #{0}).", count);
    return true;
  } catch (...) {
    Log().Warn("[AndroidStickyIdBackup] Backup request failed: {}", base::MessageOf(std::current_exception()));
    return false;
  }
}

std::optional<AndroidStickyIdBackupMetrics> AndroidStickyIdBackup::TryGetMetrics() {
  if (!IsOnMainThread()) return std::nullopt;
  try {
    const auto metrics = GetMetricsPrefs();
    if (!metrics) return std::nullopt;
    return AndroidStickyIdBackupMetrics{
        .LastRequestedAtMs = metrics->GetNumber(lastRequestedAt),
        .RequestCount = metrics->GetNumber(requestCount),
        .LastBackupAtMs = metrics->GetNumber("last_backup_at"),
        .LastBackupDelayMs = metrics->GetNumber("last_backup_delay_ms", -1),
        .BackupCount = metrics->GetNumber("backup_count"),
        .LastRestoreAtMs = metrics->GetNumber("last_restore_at"),
        .RestoreCount = metrics->GetNumber("restore_count"),
        .LastRestoreSourceVersionCode = metrics->GetNumber("last_restore_source_version_code"),
        .LastRestoreKind = metrics->GetText("last_restore_kind")};
  } catch (...) {
    Log().Warn("[AndroidStickyIdBackup] Could not read backup metrics: {}", base::MessageOf(std::current_exception()));
    return std::nullopt;
  }
}

}  // namespace sdk
