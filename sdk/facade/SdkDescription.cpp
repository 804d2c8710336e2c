/*
 * Looks up library versions separately for Android and iOS, and writes those it finds over the
 * versions in a list of dependencies.
 */
#include "sdk/facade/SdkDescription.h"

namespace sdk {

static std::optional<std::string> Find(const std::map<std::string, std::string>& versions, const std::string& name) {
  const auto found = versions.find(name);
  return found == versions.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> DependencyVersionOverrides::FindAndroidVersion(const std::string& name) const {
  return Find(android, name);
}
std::optional<std::string> DependencyVersionOverrides::FindIosVersion(const std::string& name) const {
  return Find(ios, name);
}

// A platform without an entry keeps its version: if only `android` has the name, iosVersion stays.
// Entries without a matching dependency are ignored.
void DependencyVersionOverrides::Apply(std::vector<SdkDependency>& dependencies) const {
  for (SdkDependency& library : dependencies) {
    library.androidVersion = FindAndroidVersion(library.name).value_or(library.androidVersion);
    library.iosVersion = FindIosVersion(library.name).value_or(library.iosVersion);
  }
}

}  // namespace sdk
