#pragma once
#include <functional>
#include <string>

namespace sdk {

// The device's time zone by its international name. Thread-safe.
class TimeZoneResolver {
 public:
  static std::string GetIanaId();  // "Europe/Paris"; empty if unknown
  static void Refresh();           // call when the player may have travelled

  static std::string Sanitize(const std::string& id);  // empty if `id` is not such a name

  // Reads an Android phone's time zone: "getID" of "getDefault" of "java.util.TimeZone". Set by phone builds before the
  // core starts; null here. Called on any thread.
  inline static std::function<std::string()> ReadAndroidZone;
};

}  // namespace sdk
