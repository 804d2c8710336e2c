#pragma once
#include "base/Record.h"

namespace sdk {

// What this build has of the SDK.
struct MorvikSettings {
  bool enableStoreModule = true;   // off in China, where the game has no store
  bool enableRemoteConfig = true;  // off: everybody plays with the built-in values
  static const base::Record& Fields();
};

}  // namespace sdk
