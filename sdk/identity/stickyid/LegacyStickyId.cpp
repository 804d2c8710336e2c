#include "sdk/identity/stickyid/LegacyStickyId.h"

#include "base/Errors.h"
#include "base/MainThread.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {
using sdk::Crypto;

static constexpr const char* tag = "[AndroidNativeStickyId]";

std::string LegacyStickyId::ComputeHash(const std::string& application, const std::string& source,
                                        const std::string& name) {
  return Crypto::ToHex(Crypto::Sha256(application + ":" + source + ":" + name));
}

StickyId LegacyStickyId::Get() {
  if (!id_.empty()) return {id_, true};
  if (!base::MainThread::IsCurrent()) return {};
  const struct {
    const char *source, *title;
    std::function<std::string()> read;
  } sources[] = {{"mediadrm", "MediaDRM ID", [this] { return Crypto::ToHex(plugin_->GetMediaDrmId()); }},
                 {"gsf", "GSF ID", [this] { return plugin_->GetGsfId(); }},
                 {"android", "Android ID", [this] { return plugin_->GetAndroidId(); }}};
  const std::string application = sdk::PlatformUtils::BundleId();
  for (const auto& one : sources) {
    try {
      const std::string name = one.read();
      if (name.empty() || name == "null") continue;
      IdentityLogger::StickyId().Info("{} Using {}", tag, one.title);
      return {id_ = ComputeHash(application, one.source, name), true};
    } catch (...) {
      IdentityLogger::StickyId().Warn("{} {} not available: {}", tag, one.title,
                                      base::MessageOf(std::current_exception()));
    }
  }
  IdentityLogger::StickyId().Info("{} Using Ostra deviceUniqueIdentifier (fallback)", tag);
  return {ComputeHash(application, "ostra", plugin_->GetDeviceUniqueIdentifier()), false};
}

}  // namespace game
