#pragma once
#include <cstdint>
#include <string>

namespace sdk {

struct PrivacyUtils {
  static std::string GetLocale();  // the country of the device's language settings, such as "US"; may be empty
};

struct DeviceUtils {
  static bool HasBottomSafeArea();  // whether part of the screen's height is unsafe to draw on
};

struct TimeUtils {
  static std::int64_t NowAsTimeStamp();  // Unix seconds
  static std::int64_t NowInMilliseconds();
};

}  // namespace sdk
