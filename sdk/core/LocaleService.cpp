/*
 * Finds the player's language tag and keeps it up to date: the constructor reads it once, and each
 * focus event reads it again from the same source. The default source asks Android for the app's
 * locale, then the system's, and otherwise takes the language that the engine knows. A failed read
 * counts as empty, so the next source gets its turn.
 */
#include "sdk/core/LocaleService.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "engine/platform/Device.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

static std::string ReadPhoneLocale(const std::string& source) try {
  const auto& read = DeviceLocaleResolver::ReadAndroidLocale;
  return read ? LocaleService::Normalize(read(source)) : "";
} catch (...) {
  CoreLog().WarnTag("DeviceLocaleResolver", "Failed to read Android {} locale: {}", source,
                    base::MessageOf(std::current_exception()));
  return "";
}

std::string DeviceLocaleResolver::GetDeviceLocale() {
  for (const char* source : {"app", "system"}) {
    if (std::string locale = ReadPhoneLocale(source); !locale.empty()) return locale;
  }
  return LocaleService::Normalize(engine::Device::KnownLanguage());
}

LocaleService::LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source)
    : source_(source ? std::move(source) : DeviceLocaleResolver::GetDeviceLocale) {
  Refresh(true);
  lifecycle.OnApplicationFocusEvent.Add(this, &LocaleService::Refresh);
}

std::string LocaleService::Normalize(std::string tag) {
  tag = std::string(base::Trim(tag.substr(0, tag.find_first_of(".@"))));
  std::ranges::replace(tag, '_', '-');
  // A part with a single letter begins an extension.
  for (std::size_t dash = tag.find('-'); dash != tag.npos; dash = tag.find('-', dash + 1)) {
    // In "en-US-u-ca-buddhist" the dash at 5 is followed by one at 7, so the tag is cut to
    // "en-US". Taking the size as the end also catches a last part, as in "en-x".
    if (std::min(tag.find('-', dash + 1), tag.size()) == dash + 2) {
      tag.resize(dash);
      break;
    }
  }
  return base::IsSameInAnyCase(tag, "und") ? "" : tag;
}

}  // namespace sdk
