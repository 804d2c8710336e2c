#include "server/storage/StorageOwnershipGuard.h"

#include "base/Letters.h"
#include "engine/platform/Preferences.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

void StorageOwnershipGuard::ThrowIfInvalidating() const {
  if (!IsInvalidating()) return;
  throw StorageNotReadyException(StorageNotReadyReason::Wiping,
                                 "Storage is being invalidated (ownership wipe in progress). Drop stale IStorageObject "
                                 "references and reload after "
                                 "OnStorageInvalidated before marking objects dirty.");
}

bool StorageOwnershipGuard::IsVerified(const std::string& userId) const {
  const std::lock_guard lock(mutex_);
  return verified_ == userId;
}
void StorageOwnershipGuard::SetVerified(const std::string& userId) {
  const std::lock_guard lock(mutex_);
  verified_ = userId;
}

void StorageOwnershipGuard::EnsureLocalDataOwnedByCurrentUser() {
  const std::string user = core_.UserId();
  if (base::IsBlank(user) || IsVerified(user)) return;
  const std::string marker = ReadStorageOwner();
  // If the marker is missing or unreadable, the preferences tell the owner.
  const std::string owner = base::IsBlank(marker) ? engine::Preferences::GetText(core_.needs.ownerPreference) : marker;
  const bool isForeign = !base::IsBlank(owner) && owner != user;
  if (isForeign && owner == marker) {  // otherwise this is a normal sign-in after a sign-out, with no data left
    Log().Warn(
        "Local storage owner mismatch detected; wiping residual data before access under the current user (CWE-459).");
  }
  if (isForeign) ClearPersistentData();
  WriteStorageOwner(user);
  engine::Preferences::Set(core_.needs.ownerPreference, user);
  events_.forgetAccount();
  if (isForeign || !IsVerified("")) {
    core_.owed.ClearAll();
    core_.tracker.ClearWriteTimeouts();
  }
  SetVerified(user);
  core_.inDoubt.Load();
  core_.held.Load();
}

std::string StorageOwnershipGuard::ReadStorageOwner() {
  try {
    return core_.files.ReadOwnerMarker();
  } catch (...) {
    Log().Exception(std::current_exception(), "Failed to read storage owner marker");
    return "";
  }
}

void StorageOwnershipGuard::WriteStorageOwner(const std::string& userId) {
  if (base::IsBlank(userId)) return;
  const std::string owner = ReadStorageOwner();
  if (!base::IsBlank(owner) && owner != userId) {
    return Log().Warn(
        "Refusing to overwrite the storage owner marker for a different user without a wipe; residual data must be "
        "cleared first (CWE-459).");
  }
  try {
    core_.files.WriteOwnerMarker(userId);
  } catch (...) {
    Log().Exception(std::current_exception(), "Failed to write storage owner marker");
  }
}

void StorageOwnershipGuard::ClearPersistentData() {
  const std::vector<StorageType> types = core_.cache.Types();
  // The event is raised last, since subscribers may mark new objects. If the disk fails repeatedly, it is raised only
  // the first time.
  bool isWiped = false;
  const std::shared_ptr<void> told(nullptr, [&](void*) {
    if (isWiped || !types.empty()) events_.invalidated(types);
  });
  ++wipes_;
  const std::shared_ptr<void> ended(nullptr, [this](void*) { --wipes_; });
  core_.cache.SetAllAsDeleted();
  SetVerified("");
  events_.forgetAccount();
  core_.written.Clear();
  core_.cache.Clear();
  core_.dirty.ClearAll();
  core_.owed.ClearAll();
  core_.tracker.ClearWriteTimeouts();
  core_.inDoubt.ForgetAll();
  core_.held.ForgetAll();
  Log().Info("Serialization cache cleared");
  // The files are deleted last, since the disk may fail: by now no deleted object is in use, and remaining files keep
  // their owner marker.
  core_.files.ResetStorageDirectory();
  isWiped = true;
}

}  // namespace server
