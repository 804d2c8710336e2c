#pragma once
#include <string>

namespace sdk {

// The folders for lasting data. `CompressedFileSystem` writes files below the primary root, and a second copy of each
// below the shadow root.
class PersistenceRoots {
 public:
  static std::string Primary();
  static std::string Shadow();                   // empty without second copies, and before Configure
  static void Configure(bool enableShadowCopy);  // false deletes existing copies

  static constexpr const char* ShadowDirectoryName = "MorvikShadow";
};

}  // namespace sdk
