#include "sdk/analytics/DeviceUtils.h"

#include "base/Time.h"
#include "engine/platform/Device.h"

namespace sdk {

// Returns "AT" for "de_AT".
std::string PrivacyUtils::GetLocale() {
  const std::string tag = engine::Device::KnownLanguage();
  const std::size_t start = tag.find('_');
  return start == tag.npos ? "" : tag.substr(start + 1);
}

bool DeviceUtils::HasBottomSafeArea() { return engine::Device::SafeInsets().top > 0; }

std::int64_t TimeUtils::NowAsTimeStamp() { return base::Date::UtcNow().UnixSeconds(); }

std::int64_t TimeUtils::NowInMilliseconds() {
  return (base::Date::UtcNow().Ticks() - base::Date::FromUnixSeconds(0).Ticks()) / 10000;
}

}  // namespace sdk
