#include "sdk/core/TimeZoneResolver.h"

#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <optional>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace {
std::recursive_mutex mutex;  // recursive: a log subscriber may ask for the zone, and gets an empty one
std::optional<std::string> resolved;

std::string ReadPhoneZone() try {
  return TimeZoneResolver::ReadAndroidZone ? TimeZoneResolver::ReadAndroidZone() : "";
} catch (...) {
  CoreLog().WarnTag("TimeZoneResolver", "Failed to read Android time zone: {}",
                    base::MessageOf(std::current_exception()));
  return "";
}

// Returns the name behind the link of the system's time zone.
std::string ReadLocalZone() {
  if (const char* setting = std::getenv("TZ"); setting && *setting) return setting;
  constexpr auto link = "/etc/localtime";
  std::error_code error;
  if (!std::filesystem::is_symlink(link, error)) return "";
  const std::string path = std::filesystem::read_symlink(link, error).string();
  if (error) CoreLog().WarnTag("TimeZoneResolver", "Failed to read local time zone: {}", error.message());
  const std::size_t start = path.find("zoneinfo/");
  return start == path.npos ? "" : path.substr(start + 9);
}
}  // namespace

std::string TimeZoneResolver::Sanitize(const std::string& id) {
  const std::string_view name = base::Trim(id);
  return name == "Local" || name.find(' ') != name.npos ? "" : std::string(name);
}

std::string TimeZoneResolver::GetIanaId() {
  const std::lock_guard lock(mutex);
  if (!resolved) {
    resolved = "";
    resolved = Sanitize(ReadPhoneZone());
    if (resolved->empty()) resolved = Sanitize(ReadLocalZone());
  }
  return *resolved;
}

void TimeZoneResolver::Refresh() {
  const std::lock_guard lock(mutex);
  tzset();
  resolved.reset();
}

}  // namespace sdk
