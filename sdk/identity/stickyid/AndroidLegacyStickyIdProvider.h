#pragma once
#include "sdk/identity/stickyid/AndroidNativeStickyId.h"
#include "sdk/identity/stickyid/IStickyIdProvider.h"

namespace game {

struct StickyIdHash {
  static std::string Sha256Hex(const std::string& text);
};

// The id that earlier releases used for this device. It is computed from the phone's name for the device, and changes
// only with this name.
class AndroidLegacyStickyIdProvider : public IStickyIdProvider {
 public:
  explicit AndroidLegacyStickyIdProvider(std::shared_ptr<IdentityPlugin> plugin) : native_(std::move(plugin)) {}
  std::string GetStickyId() override;
  void Reset() override;
  bool UsedFallbackSource = false;  // the phone has returned no name, so the engine's was used

  static std::string ComputeHash(const std::string& application, const std::string& source, const std::string& name);

 private:
  AndroidNativeStickyId native_;
  std::string cachedId_;
};

}  // namespace game
