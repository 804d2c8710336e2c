#pragma once
#include <string>

namespace sdk {

// The folders for lasting data. The shadow root holds second copies of the files below the primary one.
class PersistenceRoots {
 public:
  static std::string Primary();
  static std::string Shadow();                   // empty without second copies, as it is until Configure
  static void Configure(bool enableShadowCopy);  // without them, those that are there go

  static constexpr const char* ShadowDirectoryName = "MorvikShadow";
};

}  // namespace sdk
