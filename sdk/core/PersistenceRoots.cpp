#include "sdk/core/PersistenceRoots.h"

#include <atomic>
#include <filesystem>
#include <mutex>

#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace fs = std::filesystem;

static std::atomic<bool> hasShadow = false;

std::string PersistenceRoots::Primary() { return engine::Files::PlayerFolder(); }

// A phone with two places for files has the copies in the other one. Here there is one.
std::string PersistenceRoots::Shadow() { return hasShadow ? Primary() + "/" + ShadowDirectoryName : ""; }

void PersistenceRoots::Configure(bool enableShadowCopy) {
  static std::mutex mutex;
  static std::string oldPrimary, oldShadow;
  const std::lock_guard lock(mutex);
  hasShadow = enableShadowCopy;
  if (enableShadowCopy) {
    std::error_code failed;
    const fs::path earlier = Primary() + "/copies";  // as releases before had it
    if (fs::exists(earlier, failed) && !fs::exists(Shadow(), failed)) fs::rename(earlier, Shadow(), failed);
    fs::create_directories(Shadow(), failed);
    if (failed) CoreLog().Warn("No second copies in {}: {}", Shadow(), failed.message());
  }
  const std::string primary = Primary(), shadow = enableShadowCopy ? Shadow() : "<none>";
  if (oldPrimary.empty() || (oldPrimary == primary && oldShadow == shadow)) {
    CoreLog().Info("PersistenceRoots: primary={} shadow={}", primary, shadow);
  } else {
    CoreLog().Info(
        "PersistenceRoots: roots switched from primary={} shadow={} to primary={} shadow={}; anything resolved before "
        "core initialization uses the old roots.",
        oldPrimary, oldShadow, primary, shadow);
  }
  oldPrimary = primary;
  oldShadow = shadow;
}

}  // namespace sdk
