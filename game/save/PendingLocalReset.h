#pragma once
#include "base/Log.h"
#include "engine/platform/Preferences.h"

namespace game {

// Changes of the player's progress that wait for the next start: erasing it, or what the cloud has brought back.
class PendingLocalReset {
 public:
  static constexpr const char* Key = "VTL_PendingLocalReset";  // what waits, or 0

  static void ApplyIfPending() {
    if (engine::Preferences::GetInt(Key) != 0) base::NotBuilt("a reset of the progress at the start");
  }
};

}  // namespace game
