#pragma once
#include <string>

#include "engine/platform/Files.h"

namespace sdk {

// The folders for lasting data. The shadow root holds second copies of the files below the primary one.
struct PersistenceRoots {
  static std::string Primary() { return engine::Files::PlayerFolder(); }
  static std::string Shadow() { return Primary() + "/copies"; }
};

}  // namespace sdk
