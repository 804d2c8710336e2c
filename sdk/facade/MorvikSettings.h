#pragma once
#include "base/Record.h"

namespace sdk {

// Which parts of the SDK this build uses.
struct MorvikSettings {
  bool enableStoreModule = true;   // false in the build for China, see MorvikTevla::IsChinaApp
  bool enableRemoteConfig = true;  // false: all players get the built-in values
  static const base::Record& Fields();
};

}  // namespace sdk
