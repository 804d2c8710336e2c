#pragma once
#include "base/Errors.h"
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace game {

// The names that a phone gives this device. What it refuses is logged, and counts as none. Main thread.
class AndroidNativeStickyId {
 public:
  explicit AndroidNativeStickyId(std::shared_ptr<IdentityPlugin> plugin)
      : plugin_(base::Given(std::move(plugin), "plugin")) {}

  struct Name {
    std::string raw, source;
  };
  static constexpr const char* FallbackSource = "ostra";  // the engine's name, when the phone gives none
  Name GetStableStickyId();

  std::string GetMediaDrmId();
  std::string GetGsfId();
  std::string GetAndroidId();
  static std::string ByteArrayToHex(const std::string& bytes);

 private:
  const std::shared_ptr<IdentityPlugin> plugin_;
};

}  // namespace game
