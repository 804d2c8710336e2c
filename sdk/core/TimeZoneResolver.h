#pragma once
#include <functional>
#include <string>

namespace sdk {

// The device's time zone by its international name. From any thread.
class TimeZoneResolver {
 public:
  static std::string GetIanaId();  // "Europe/Paris"; empty when the device does not tell
  static void Refresh();           // the player may have travelled

  static std::string Sanitize(const std::string& id);  // empty for what is no such name

  // What a phone knows: "getID" of "getDefault" of "java.util.TimeZone". Its build sets it before the core starts;
  // there is none here. Called on any thread.
  inline static std::function<std::string()> ReadAndroidZone;
};

}  // namespace sdk
