#include "sdk/identity/stickyid/AndroidBackedUpGuidStorage.h"

#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {
static constexpr const char* key = "identity.stickyid";
static constexpr const char* tag = "[AndroidBackedUpGuidStorage]";

static sdk::LogCategory& Log() { return IdentityLogger::StickyId(); }

// Only tells whoever made the build. A phone that does not answer is asked three times.
void AndroidBackedUpGuidStorage::VerifyBackupWiring() {
  constexpr int most = 3;
  constexpr const char* noEffect =
      "the sticky id will not survive a reinstall or device transfer. The identity build post-processor did not take "
      "effect (check the launcher manifest and later build callbacks).";
  if (wiringChecks_ >= most) return;
  ++wiringChecks_;
  try {
    const IdentityPlugin::Manifest manifest = plugin_->GetManifest();
    wiringChecks_ = most;
    if (!manifest.allowsBackup) {
      Log().Error("{} android:allowBackup is FALSE in the merged manifest: {}", tag, noEffect);
    } else if (manifest.isFullBackupOnly || manifest.backupAgent != IdentityPlugin::Manifest().backupAgent) {
      Log().Error(
          "{} The merged manifest does not run the identity Key/Value backup agent (backupAgent=\"{}\", "
          "fullBackupOnly={}): {}",
          tag, manifest.backupAgent.empty() ? "none" : manifest.backupAgent,
          manifest.isFullBackupOnly ? "True" : "False", noEffect);
    } else {
      Log().Info("{} Merged manifest allows backup and declares the identity Key/Value agent.", tag);
    }
  } catch (...) {
    Log().Warn("{} Could not read ApplicationInfo: {}", tag, base::MessageOf(std::current_exception()));
  }
}

bool AndroidBackedUpGuidStorage::IsReady() {
  if (file_) {
    VerifyBackupWiring();
    return true;
  }
  std::string failure = "the phone has no folder for the game yet";
  try {
    file_ = plugin_->OpenFile("morvik_identity");
  } catch (...) {
    failure = base::MessageOf(std::current_exception());
  }
  const bool wasUnavailable = std::exchange(isUnavailable_, !file_);
  if (!file_ && !wasUnavailable) Log().Warn("{} SharedPreferences unavailable: {}", tag, failure);
  if (file_ && wasUnavailable) Log().Info("{} SharedPreferences available now.", tag);
  return file_ != nullptr;
}

std::string AndroidBackedUpGuidStorage::Load() {
  if (!cached_.empty() || !IsReady()) return cached_;
  const std::string id = file_->GetText(key);
  if (base::IsBlank(id)) return "";
  Log().Info("{} Sticky id present in morvik_identity prefs (restored or local).", tag);
  cached_ = id;
  requestBackup_();
  return id;
}

bool AndroidBackedUpGuidStorage::Save(const std::string& id) { return Change(id, "saved"); }
bool AndroidBackedUpGuidStorage::Delete() {
  cached_.clear();
  return Change("", "deleted");
}

bool AndroidBackedUpGuidStorage::Change(const std::string& id, const char* done) {
  if (!IsReady()) {
    Log().Error("{} Sticky id NOT {}: SharedPreferences unavailable.", tag, done);
    return false;
  }
  const std::string former = file_->GetText(key);
  id.empty() ? file_->Delete(key) : file_->Set(key, id);
  if (!file_->Commit()) {
    // So that the next call tries again, and the next launch has the former one.
    id.empty() || base::IsBlank(former) ? file_->Delete(key) : file_->Set(key, former);
    Log().Error("{} Sticky id NOT {}: SharedPreferences.commit() returned false.", tag, done);
    return false;
  }
  cached_ = id;
  requestBackup_();
  return true;
}

}  // namespace game
