#pragma once
#include <string>

namespace sdk {

// The folders for lasting data. The shadow root holds second copies of the files below the primary one.
class PersistenceRoots {
 public:
  static std::string Primary();
  static std::string Shadow();  // empty without second copies, as it is until Configure
  static void Configure(bool enableShadowCopy);

  static constexpr const char* ShadowDirectoryName = "MorvikShadow";
};

}  // namespace sdk
