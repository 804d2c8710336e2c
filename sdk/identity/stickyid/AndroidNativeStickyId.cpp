#include "sdk/identity/stickyid/AndroidNativeStickyId.h"

#include "base/Errors.h"
#include "sdk/core/Crypto.h"
#include "sdk/identity/IdentityLogger.h"

namespace sdk {

static LogCategory& Log() { return IdentityLogger::StickyId(); }
static std::string Reason() { return base::MessageOf(std::current_exception()); }
static std::string UnlessNull(std::string name) { return name == "null" ? "" : name; }

std::string AndroidNativeStickyId::ByteArrayToHex(const std::string& bytes) { return Crypto::ToHex(bytes); }

std::string AndroidNativeStickyId::GetMediaDrmId() {
  try {
    return ByteArrayToHex(plugin_->GetMediaDrmId());
  } catch (...) {
    Log().Warn("[AndroidNativeStickyId] MediaDRM ID not available: {}", Reason());
    return "";
  }
}

std::string AndroidNativeStickyId::GetGsfId() {
  try {
    return UnlessNull(plugin_->GetGsfId());
  } catch (...) {
    Log().Warn("[AndroidNativeStickyId] GSF ID not available: {}", Reason());
    return "";
  }
}

std::string AndroidNativeStickyId::GetAndroidId() {
  try {
    return UnlessNull(plugin_->GetAndroidId());
  } catch (...) {
    Log().Warn("[AndroidNativeStickyId] Android ID not available: {}", Reason());
    return "";
  }
}

AndroidNativeStickyId::Name AndroidNativeStickyId::GetStableStickyId() {
  if (std::string id = GetMediaDrmId(); !id.empty()) {
    Log().Info("[AndroidNativeStickyId] Using MediaDRM ID");
    return {std::move(id), "mediadrm"};
  }
  if (std::string id = GetGsfId(); !id.empty()) {
    Log().Info("[AndroidNativeStickyId] Using GSF ID");
    return {std::move(id), "gsf"};
  }
  if (std::string id = GetAndroidId(); !id.empty()) {
    Log().Info("[AndroidNativeStickyId] Using Android ID");
    return {std::move(id), "android"};
  }
  Log().Info("[AndroidNativeStickyId] Using Ostra deviceUniqueIdentifier (fallback)");
  return {plugin_->GetDeviceUniqueIdentifier(), FallbackSource};
}

}  // namespace sdk
