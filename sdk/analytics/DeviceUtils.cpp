#include "sdk/analytics/DeviceUtils.h"

#include <cstdlib>

#include "base/Time.h"
#include "engine/platform/Device.h"

namespace sdk {

// From "de_AT.UTF-8" the part "AT".
std::string PrivacyUtils::GetLocale() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* setting = std::getenv(variable);
    if (!setting || !*setting) continue;
    const std::string text = setting;
    const std::size_t start = text.find('_');
    return start == text.npos ? "" : text.substr(start + 1, text.find_first_of(".@", start) - start - 1);
  }
  return "";
}

// The inset that counts is the one at the top.
bool DeviceUtils::HasBottomSafeArea() { return engine::Device::SafeInsets().top > 0; }

std::int64_t TimeUtils::NowAsTimeStamp() { return base::Date::UtcNow().UnixSeconds(); }

std::int64_t TimeUtils::NowInMilliseconds() {
  return (base::Date::UtcNow().Ticks() - base::Date::FromUnixSeconds(0).Ticks()) / 10000;
}

}  // namespace sdk
