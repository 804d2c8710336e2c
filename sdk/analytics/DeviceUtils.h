#pragma once
#include <cstdint>
#include <string>

// Facts about the device and its owner that analytics and the game ask for.
namespace sdk {

struct PrivacyUtils {
  static std::string GetLocale();  // the country of the device's language settings, such as "US"; may be empty
};

struct DeviceUtils {
  static bool HasBottomSafeArea();  // part of the screen's height is not safe to draw on
};

struct TimeUtils {
  static std::int64_t NowAsTimeStamp();  // Unix seconds
  static std::int64_t NowInMilliseconds();
};

}  // namespace sdk
