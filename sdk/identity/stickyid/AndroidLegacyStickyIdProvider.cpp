#include "sdk/identity/stickyid/AndroidLegacyStickyIdProvider.h"

#include "sdk/core/Crypto.h"
#include "sdk/core/PlatformUtils.h"

namespace sdk {

std::string StickyIdHash::Sha256Hex(const std::string& text) { return Crypto::ToHex(Crypto::Sha256(text)); }

std::string AndroidLegacyStickyIdProvider::ComputeHash(const std::string& application, const std::string& source,
                                                       const std::string& name) {
  return StickyIdHash::Sha256Hex(application + ":" + source + ":" + name);
}

std::string AndroidLegacyStickyIdProvider::GetStickyId() {
  if (!cachedId_.empty()) return cachedId_;
  const AndroidNativeStickyId::Name name = native_.GetStableStickyId();
  UsedFallbackSource = name.source == AndroidNativeStickyId::FallbackSource;
  return cachedId_ = ComputeHash(PlatformUtils::BundleId(), name.source, name.raw);
}

void AndroidLegacyStickyIdProvider::Reset() {
  cachedId_.clear();
  UsedFallbackSource = false;
}

}  // namespace sdk
