#pragma once
#include <string>

#include "engine/platform/Files.h"

namespace sdk {

// The folders for lasting data. The shadow root holds second copies of the files below the primary one; it is empty
// where the device offers no second place for them.
struct PersistenceRoots {
  static std::string Primary() { return engine::Files::PlayerFolder(); }
  static std::string Shadow() { return ""; }
};

}  // namespace sdk
