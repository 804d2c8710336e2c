#include "sdk/identity/stickyid/AndroidStickyIdBlockStore.h"

#include "base/Errors.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/OstraMainThread.h"

namespace sdk {
static constexpr const char* restoredAt = "blockstore_restored_at";

static LogCategory& Log() { return IdentityLogger::StickyId(); }
static std::string Reason() { return base::MessageOf(std::current_exception()); }

bool AndroidStickyIdBlockStore::HasContext() {
  try {
    return plugin_->HasContext();
  } catch (...) {
    Log().Warn("[AndroidStickyIdBlockStore] Application context unavailable: {}", Reason());
    return false;
  }
}

bool AndroidStickyIdBlockStore::IsAvailable() {
  if (isAvailable_) return *isAvailable_;
  if (!OstraMainThread::IsCurrent() || !HasContext()) return false;
  try {
    isAvailable_ = plugin_->HasBlockStore();
    Log().Info(*isAvailable_ ? "[AndroidStickyIdBlockStore] Block Store available."
                             : "[AndroidStickyIdBlockStore] Google Play services unavailable; Key/Value backup only.");
  } catch (...) {
    isAvailable_ = false;
    Log().Info("[AndroidStickyIdBlockStore] Block Store bridge not in this build; Key/Value backup only ({}).",
               Reason());
  }
  return *isAvailable_;
}

bool AndroidStickyIdBlockStore::CanCall() { return IsAvailable() && OstraMainThread::IsCurrent(); }

void AndroidStickyIdBlockStore::Call(const char* name, const std::function<void()>& action) {
  if (!CanCall()) return;
  try {
    action();
  } catch (...) {
    Log().Warn("[AndroidStickyIdBlockStore] {} failed: {}", name, Reason());
  }
}

void AndroidStickyIdBlockStore::BeginRetrieve() {
  Call("startRetrieve", [this] { plugin_->StartRetrieve(); });
}
void AndroidStickyIdBlockStore::EnsureStored(const std::string& id) {
  Call("ensureStored", [&] { plugin_->EnsureStored(id); });
}
void AndroidStickyIdBlockStore::Delete() {
  Call("delete", [this] { plugin_->DeleteStored(); });
  ChangeRestoredMarker([](PrivateFile& metrics) { metrics.Delete(restoredAt); });
}

StickyIdBlockStoreState AndroidStickyIdBlockStore::RetrieveState() {
  return CanCall() ? plugin_->GetRetrieveState() : StickyIdBlockStoreState::Idle;
}
std::string AndroidStickyIdBlockStore::RetrievedId() { return CanCall() ? plugin_->GetRetrievedId() : ""; }

void AndroidStickyIdBlockStore::RecordRestored() {
  ChangeRestoredMarker([](PrivateFile& metrics) { metrics.Set(restoredAt, AndroidStickyIdBackup::Now()); });
}

void AndroidStickyIdBlockStore::ChangeRestoredMarker(const std::function<void(PrivateFile&)>& change) {
  if (!OstraMainThread::IsCurrent()) return;
  try {
    if (const auto metrics = backup_->GetMetricsPrefs()) change(*metrics);
  } catch (...) {
    Log().Warn("[AndroidStickyIdBlockStore] Could not update the Block Store restore marker: {}", Reason());
  }
}

}  // namespace sdk
