#pragma once
#include <cstdint>
#include <string>

namespace sdk {

struct PrivacyUtils {
  static std::string GetLocale();  // the country of the device's language settings, such as "US"; may be empty
};

struct DeviceUtils {
  // ---- for callers outside this game ----
  static bool HasBottomSafeArea();  // despite the name, true if the screen has a notch at the top
};

struct TimeUtils {
  static std::int64_t NowInMilliseconds();

  // ---- for callers outside this game ----
  static std::int64_t NowAsTimeStamp();  // Unix seconds
};

}  // namespace sdk
