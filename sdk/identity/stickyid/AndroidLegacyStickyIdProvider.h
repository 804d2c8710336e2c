#pragma once
#include "sdk/identity/stickyid/AndroidNativeStickyId.h"
#include "sdk/identity/stickyid/IStickyIdProvider.h"

namespace game {

struct StickyIdHash {
  static std::string Sha256Hex(const std::string& text);
};

// The id by which earlier releases knew this device, made of a name that the phone gives it: the same as long as the
// phone answers the same.
class AndroidLegacyStickyIdProvider : public IStickyIdProvider {
 public:
  explicit AndroidLegacyStickyIdProvider(std::shared_ptr<IdentityPlugin> plugin) : native_(std::move(plugin)) {}
  std::string GetStickyId() override;
  void Reset() override;
  bool UsedFallbackSource = false;  // the phone gave none, and the engine's name had to do

  static std::string ComputeHash(const std::string& application, const std::string& source, const std::string& name);

 private:
  AndroidNativeStickyId native_;
  std::string cachedId_;
};

}  // namespace game
