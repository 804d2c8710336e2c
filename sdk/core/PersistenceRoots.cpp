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
  static std::string before;
  const std::lock_guard lock(mutex);
  hasShadow = enableShadowCopy;
  if (enableShadowCopy) {
    std::error_code failed;
    const fs::path earlier = Primary() + "/copies";  // as releases before had it
    if (fs::exists(earlier, failed) && !fs::exists(Shadow(), failed)) fs::rename(earlier, Shadow(), failed);
    fs::create_directories(Shadow(), failed);
    if (failed) CoreLog().Warn("No second copies in {}: {}", Shadow(), failed.message());
  }
  const std::string now = "primary=" + Primary() + " shadow=" + (enableShadowCopy ? Shadow() : "<none>");
  if (before.empty() || before == now) {
    CoreLog().Info("PersistenceRoots: " + now);
  } else {
    CoreLog().Info("PersistenceRoots: roots switched from " + before + " to " + now +
                   "; anything resolved before core initialization uses the old roots.");
  }
  before = now;
}

}  // namespace sdk
