#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace sdk {

// A native library that an external service needs, with its version on each kind of phone.
struct SdkDependency {
  std::string name, androidVersion, iosVersion;
};

// How the debug screen lists an external service.
struct SdkDescription {
  std::string name, version;  // `version` is empty if the service is simulated
  std::vector<SdkDependency> dependencies = {};
};

// The versions of native libraries in this build, by library name. They replace the versions in an SdkDependency.
struct DependencyVersionOverrides {
  std::map<std::string, std::string> android, ios;

  bool IsEmpty() const { return android.empty() && ios.empty(); }
  std::optional<std::string> FindAndroidVersion(const std::string& name) const;
  std::optional<std::string> FindIosVersion(const std::string& name) const;
  void Apply(std::vector<SdkDependency>& dependencies) const;
};

}  // namespace sdk
