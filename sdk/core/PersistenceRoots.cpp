#include "sdk/core/PersistenceRoots.h"

#include <atomic>
#include <filesystem>
#include <mutex>

#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace fs = std::filesystem;

static std::atomic<bool> hasShadow = false, isResolved = false;

// Logs the roots, and each change: callers that have read the roots before the change still use the old ones.
static void TellOfRoots(const std::string& primary, const std::string& shadow) {
  static std::mutex mutex;
  static std::string oldPrimary, oldShadow;
  const std::lock_guard lock(mutex);
  if (oldPrimary.empty() || (oldPrimary == primary && oldShadow == shadow)) {
    CoreLog().Info("PersistenceRoots: primary={} shadow={}", primary, shadow.empty() ? "<none>" : shadow);
  } else {
    CoreLog().Info(
        "PersistenceRoots: roots switched from primary={} shadow={} to primary={} shadow={}; anything resolved before "
        "core initialization uses the old roots.",
        oldPrimary, oldShadow, primary, shadow);
  }
  oldPrimary = primary;
  oldShadow = shadow;
}

std::string PersistenceRoots::Primary() {
  std::string primary = engine::Files::PlayerFolder();
  if (!isResolved.exchange(true)) TellOfRoots(primary, "");
  return primary;
}

// A phone with two storage places keeps the copies in the second one. This device has only one.
std::string PersistenceRoots::Shadow() {
  const std::string primary = Primary();
  return hasShadow ? primary + "/" + ShadowDirectoryName : "";
}

void PersistenceRoots::Configure(bool enableShadowCopy) {
  isResolved = true;  // logged below
  hasShadow = enableShadowCopy;
  const fs::path copies = Primary() + "/" + ShadowDirectoryName;
  const fs::path earlier = Primary() + "/copies";  // the name in earlier releases
  std::error_code failed;
  if (fs::exists(earlier, failed) && !fs::exists(copies, failed)) fs::rename(earlier, copies, failed);
  if (enableShadowCopy) {
    fs::create_directories(copies, failed);
    if (failed)
      CoreLog().Warn("Cannot create the folder {} for shadow copies, so files have no second copy: {}", copies.string(),
                     failed.message());
  } else {
    fs::remove_all(copies, failed);  // otherwise, deleted files would return once copies are enabled again
  }
  TellOfRoots(Primary(), Shadow());
}

}  // namespace sdk
