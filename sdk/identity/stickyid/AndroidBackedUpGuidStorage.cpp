#include "sdk/identity/stickyid/AndroidBackedUpGuidStorage.h"

#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/OstraMainThread.h"

namespace sdk {
static constexpr const char* key = "identity.stickyid";

static LogCategory& Log() { return IdentityLogger::StickyId(); }

bool AndroidBackedUpGuidStorage::IsOnMainThread() {
  if (OstraMainThread::IsCurrent()) return true;
  if (!std::exchange(isOffMainThreadLogged_, true)) {
    Log().Warn(
        "[AndroidBackedUpGuidStorage] Called off the Ostra main thread; reporting not ready. SharedPreferences (JNI) "
        "is main-thread only here.");
  }
  return false;
}

// Only logs a warning for the developers. A phone that does not answer is asked up to three times.
void AndroidBackedUpGuidStorage::VerifyBackupWiringOnce() {
  constexpr int most = 3;
  if (BackupAllowedByManifest || BackupCheckAttempts >= most) return;
  ++BackupCheckAttempts;
  IdentityPlugin::Manifest manifest;
  try {
    manifest = plugin_->GetManifest();
  } catch (...) {
    Log().Warn("[AndroidBackedUpGuidStorage] Could not read ApplicationInfo: {}",
               base::MessageOf(std::current_exception()));
    return;
  }
  BackupAgentWiredByManifest = manifest.backupAgent == IdentityPlugin::BackupAgent && !manifest.isFullBackupOnly;
  BackupAllowedByManifest = manifest.allowsBackup;
  if (!*BackupAllowedByManifest) {
    Log().Error(
        "[AndroidBackedUpGuidStorage] android:allowBackup is FALSE in the merged manifest: the sticky id will not "
        "survive a reinstall or device transfer. The identity build post-processor did not take effect (check the "
        "launcher manifest and later build callbacks).");
  } else if (*BackupAgentWiredByManifest) {
    Log().Info("[AndroidBackedUpGuidStorage] Merged manifest allows backup and declares the identity Key/Value agent.");
  } else {
    Log().Error(
        "[AndroidBackedUpGuidStorage] The merged manifest does not run the identity Key/Value backup agent "
        "(backupAgent=\"{0}\", fullBackupOnly={1}): the sticky id will not survive a reinstall or device transfer. "
        "The identity build post-processor did not take effect (check the launcher manifest and later build "
        "callbacks).",
        manifest.backupAgent.empty() ? "none" : manifest.backupAgent, manifest.isFullBackupOnly ? "True" : "False");
  }
}

bool AndroidBackedUpGuidStorage::IsReady() {
  if (!IsOnMainThread()) return false;
  std::string failure = "OstraPlayer.currentActivity is null.";
  try {
    if (!file_) file_ = plugin_->OpenFile("morvik_identity");
  } catch (...) {
    failure = base::MessageOf(std::current_exception());
  }
  const bool wasUnavailable = std::exchange(isUnavailable_, !file_);
  if (!file_) {
    if (!wasUnavailable) Log().Warn("[AndroidBackedUpGuidStorage] SharedPreferences unavailable: {}", failure);
    return false;
  }
  VerifyBackupWiringOnce();
  if (wasUnavailable) Log().Info("[AndroidBackedUpGuidStorage] SharedPreferences available now.");
  return true;
}

std::string AndroidBackedUpGuidStorage::Load() {
  if (!cached_.empty() || !IsReady()) return cached_;
  const std::string id = file_->GetText(key);
  if (base::IsBlank(id)) return "";
  Log().Info("[AndroidBackedUpGuidStorage] Sticky id present in morvik_identity prefs (restored or local).");
  cached_ = id;
  backup_->RequestBackup();
  return id;
}

bool AndroidBackedUpGuidStorage::Save(const std::string& id) {
  if (!IsOnMainThread()) return false;
  if (!IsReady()) {
    Log().Error("[AndroidBackedUpGuidStorage] Sticky id NOT saved: SharedPreferences unavailable.");
    return false;
  }
  if (!Change(id)) {
    Log().Error("[AndroidBackedUpGuidStorage] Sticky id NOT saved: SharedPreferences.commit() returned false.");
    return false;
  }
  cached_ = id;
  Log().Info("[AndroidBackedUpGuidStorage] Sticky id saved to morvik_identity prefs.");
  backup_->RequestBackup();
  return true;
}

bool AndroidBackedUpGuidStorage::Delete() {
  if (!IsOnMainThread()) return false;
  cached_.clear();
  if (!IsReady()) {
    Log().Error("[AndroidBackedUpGuidStorage] Sticky id NOT deleted: SharedPreferences unavailable.");
    return false;
  }
  if (!Change("")) {
    Log().Error("[AndroidBackedUpGuidStorage] Sticky id NOT deleted: SharedPreferences.commit() returned false.");
    return false;
  }
  backup_->RequestBackup();
  return true;
}

// If the phone refuses the change, restores the former id, which the next launch reads, too.
bool AndroidBackedUpGuidStorage::Change(const std::string& id) {
  const std::string former = file_->GetText(key);
  const auto write = [this](const std::string& text) { text.empty() ? file_->Delete(key) : file_->Set(key, text); };
  try {
    write(id);
    if (file_->Commit()) return true;
  } catch (...) {
    write(former);
    throw;
  }
  write(former);
  return false;
}

}  // namespace sdk
