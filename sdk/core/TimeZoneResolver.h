#pragma once
#include <string>

namespace sdk {

// The device's time zone by its international name. From any thread.
class TimeZoneResolver {
 public:
  static std::string GetIanaId();  // "Europe/Paris"; empty when the device does not tell
  static void Refresh();           // the player may have travelled

  static std::string Sanitize(const std::string& id);  // empty for what is no such name
};

}  // namespace sdk
