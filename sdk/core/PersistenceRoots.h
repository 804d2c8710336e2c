#pragma once
#include <string>

namespace sdk {

// The folders for lasting data. The shadow root holds second copies of the files below the primary root.
class PersistenceRoots {
 public:
  static std::string Primary();
  static std::string Shadow();                   // empty without second copies, and before Configure
  static void Configure(bool enableShadowCopy);  // false deletes existing copies

  static constexpr const char* ShadowDirectoryName = "MorvikShadow";
};

}  // namespace sdk
