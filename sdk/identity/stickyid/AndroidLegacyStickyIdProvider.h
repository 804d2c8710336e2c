#pragma once
#include "sdk/identity/stickyid/AndroidNativeStickyId.h"
#include "sdk/identity/stickyid/IStickyIdProvider.h"

namespace sdk {

struct StickyIdHash {
  static std::string Sha256Hex(const std::string& text);
};

// The id that earlier releases used for this device: a hash of the id that Android has for it. Changes only if that id
// changes.
class AndroidLegacyStickyIdProvider : public IStickyIdProvider {
 public:
  explicit AndroidLegacyStickyIdProvider(std::shared_ptr<IdentityPlugin> plugin) : native_(std::move(plugin)) {}
  std::string GetStickyId() override;
  void Reset() override;
  bool UsedFallbackSource = false;  // Android has returned no id; see AndroidNativeStickyId::GetStableStickyId

  static std::string ComputeHash(const std::string& application, const std::string& source, const std::string& name);

 private:
  AndroidNativeStickyId native_;
  std::string cachedId_;
};

}  // namespace sdk
