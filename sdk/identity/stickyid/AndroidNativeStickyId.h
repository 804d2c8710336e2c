#pragma once
#include "base/Errors.h"
#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace sdk {

// The ids that Android has for this device. If Android refuses, an id is empty, and a warning is logged. Main thread
// only.
class AndroidNativeStickyId {
 public:
  explicit AndroidNativeStickyId(std::shared_ptr<IdentityPlugin> plugin)
      : plugin_(base::Given(std::move(plugin), "plugin")) {}

  struct Name {
    std::string raw, source;
  };
  static constexpr const char* FallbackSource = "ostra";
  // Returns the first of the ids below that Android returns. If it returns none, the id is that of
  // IdentityPlugin::GetDeviceUniqueIdentifier, and the source is FallbackSource.
  Name GetStableStickyId();

  std::string GetMediaDrmId();
  std::string GetGsfId();
  std::string GetAndroidId();
  static std::string ByteArrayToHex(const std::string& bytes);

 private:
  const std::shared_ptr<IdentityPlugin> plugin_;
};

}  // namespace sdk
