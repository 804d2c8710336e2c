#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace sdk {

// A library of the phone that the service of another needs, with its version on each kind of phone.
struct SdkDependency {
  std::string name, androidVersion, iosVersion;
};

// How the debug screen lists a service of others.
struct SdkDescription {
  std::string name, version;  // empty for one that is simulated
  std::vector<SdkDependency> dependencies = {};
};

// Versions, by the names of libraries, that a build has in place of those that the service was made for.
struct DependencyVersionOverrides {
  std::map<std::string, std::string> android, ios;

  bool IsEmpty() const { return android.empty() && ios.empty(); }
  std::optional<std::string> FindAndroidVersion(const std::string& name) const;
  std::optional<std::string> FindIosVersion(const std::string& name) const;
  void Apply(std::vector<SdkDependency>& dependencies) const;
};

}  // namespace sdk
