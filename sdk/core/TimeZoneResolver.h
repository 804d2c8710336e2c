#pragma once
#include <functional>
#include <string>

namespace sdk {

// The device's time zone by its international name. Thread-safe.
class TimeZoneResolver {
 public:
  static std::string GetIanaId();  // "Europe/Paris"; empty if unknown
  static void Refresh();           // call when the player may have travelled

  // Returns `id` without surrounding spaces; empty if it is "Local" or has spaces inside. Checks no list of names.
  static std::string Sanitize(const std::string& id);

  // Returns the result of java.util.TimeZone.getDefault().getID() on an Android phone. Builds for phones must set it
  // before the core starts; here it is null. Called on any thread.
  inline static std::function<std::string()> ReadAndroidZone;
};

}  // namespace sdk
