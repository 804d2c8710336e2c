#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"

#include "base/Errors.h"
#include "base/Time.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {

static constexpr const char* lastRequestedAt = "last_requested_at";
static constexpr const char* requestCount = "request_count";
static constexpr const char* restoredAt = "blockstore_restored_at";
static constexpr const char* reconciledAt = "blockstore_reconciled_at";

static std::int64_t Now() {
  constexpr std::int64_t epoch = 621'355'968'000'000'000, ticksPerMs = 10'000;
  return (base::Date::UtcNow().Ticks() - epoch) / ticksPerMs;
}

// False when there is no such file, too.
template <class Action>
bool AndroidStickyIdBackup::Try(const char* failure, Action action) {
  try {
    if (!metrics_) metrics_ = plugin_->OpenFile("morvik_identity_backup_metrics");
    if (metrics_) action(*metrics_);
    return metrics_ != nullptr;
  } catch (...) {
    IdentityLogger::StickyId().Warn("{}: {}", failure, base::MessageOf(std::current_exception()));
    return false;
  }
}

bool AndroidStickyIdBackup::RequestBackup() {
  return Try("[AndroidStickyIdBackup] Backup request failed", [this](PrivateFile& metrics) {
    const std::int64_t count = metrics.GetNumber(requestCount) + 1;
    metrics.Set(lastRequestedAt, Now());
    metrics.Set(requestCount, count);
    plugin_->RequestBackup();
    IdentityLogger::StickyId().Info("[AndroidStickyIdBackup] Key/Value backup requested (request #{0}).", count);
  });
}

std::optional<AndroidStickyIdBackupMetrics> AndroidStickyIdBackup::TryGetMetrics() {
  AndroidStickyIdBackupMetrics read;
  const bool isRead = Try("[AndroidStickyIdBackup] Could not read backup metrics", [&read](PrivateFile& metrics) {
    read = {.LastRequestedAtMs = metrics.GetNumber(lastRequestedAt),
            .RequestCount = metrics.GetNumber(requestCount),
            .LastBackupAtMs = metrics.GetNumber("last_backup_at"),
            .LastBackupDelayMs = metrics.GetNumber("last_backup_delay_ms", -1),
            .BackupCount = metrics.GetNumber("backup_count"),
            .LastRestoreAtMs = metrics.GetNumber("last_restore_at"),
            .RestoreCount = metrics.GetNumber("restore_count"),
            .LastRestoreSourceVersionCode = metrics.GetNumber("last_restore_source_version_code"),
            .LastRestoreKind = metrics.GetText("last_restore_kind")};
  });
  return isRead ? std::optional(read) : std::nullopt;
}

bool AndroidStickyIdBackup::LocalIdNeedsReconcile() {
  bool needed = false;
  Try("[AndroidStickyIdRestoreState] Could not read the Block Store check marker", [&](PrivateFile& metrics) {
    needed = metrics.GetNumber("restore_count") > 0 && metrics.GetNumber(reconciledAt) == 0;
  });
  return needed;
}

void AndroidStickyIdBackup::MarkReconciled() {
  Try("[AndroidStickyIdRestoreState] Could not write the Block Store check marker",
      [](PrivateFile& metrics) { metrics.Set(reconciledAt, Now()); });
}

void AndroidStickyIdBackup::RecordRestored() {
  Try("[AndroidStickyIdBlockStore] Could not update the Block Store restore marker",
      [](PrivateFile& metrics) { metrics.Set(restoredAt, Now()); });
}
void AndroidStickyIdBackup::ForgetRestored() {
  Try("[AndroidStickyIdBlockStore] Could not update the Block Store restore marker",
      [](PrivateFile& metrics) { metrics.Delete(restoredAt); });
}

}  // namespace game
