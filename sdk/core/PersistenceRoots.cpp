#include "sdk/core/PersistenceRoots.h"

#include <atomic>
#include <filesystem>
#include <mutex>

#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace fs = std::filesystem;

static std::atomic<bool> hasShadow = false, isResolved = false;

// Whoever has asked before may still use what he was told.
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

// A phone with two places for files has the copies in the other one. Here there is one.
std::string PersistenceRoots::Shadow() {
  const std::string primary = Primary();
  return hasShadow ? primary + "/" + ShadowDirectoryName : "";
}

void PersistenceRoots::Configure(bool enableShadowCopy) {
  isResolved = true;  // told below
  hasShadow = enableShadowCopy;
  std::error_code failed;
  if (enableShadowCopy) {
    const fs::path earlier = Primary() + "/copies";  // as releases before had it
    if (fs::exists(earlier, failed) && !fs::exists(Shadow(), failed)) fs::rename(earlier, Shadow(), failed);
    fs::create_directories(Shadow(), failed);
    if (failed) CoreLog().Warn("No second copies in {}: {}", Shadow(), failed.message());
  } else {
    // Once there are copies again, what was deleted meanwhile would come back.
    fs::remove_all(Primary() + "/" + ShadowDirectoryName, failed);
  }
  TellOfRoots(Primary(), Shadow());
}

}  // namespace sdk
