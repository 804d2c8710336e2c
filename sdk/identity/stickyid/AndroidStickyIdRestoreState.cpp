#include "sdk/identity/stickyid/AndroidStickyIdRestoreState.h"

#include "base/Errors.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/OstraMainThread.h"

namespace sdk {
static constexpr const char* reconciledAt = "blockstore_reconciled_at";

bool AndroidStickyIdRestoreState::LocalIdNeedsReconcile() {
  const auto known = backup_->TryGetMetrics();
  if (!known || !known->WasRestoredOnThisInstall()) return false;
  try {
    const auto metrics = backup_->GetMetricsPrefs();
    return metrics && metrics->GetNumber(reconciledAt) == 0;
  } catch (...) {
    IdentityLogger::StickyId().Warn("[AndroidStickyIdRestoreState] Could not read the Block Store check marker: {}",
                                    base::MessageOf(std::current_exception()));
    return false;
  }
}

void AndroidStickyIdRestoreState::MarkReconciled() {
  if (!OstraMainThread::IsCurrent()) return;
  try {
    if (const auto metrics = backup_->GetMetricsPrefs()) metrics->Set(reconciledAt, AndroidStickyIdBackup::Now());
  } catch (...) {
    IdentityLogger::StickyId().Warn("[AndroidStickyIdRestoreState] Could not write the Block Store check marker: {}",
                                    base::MessageOf(std::current_exception()));
  }
}

}  // namespace sdk
