#include "game/save/PendingLocalReset.h"

#include "base/Log.h"
#include "engine/platform/Preferences.h"

namespace game {

bool PendingLocalReset::IsPending() { return engine::Preferences::GetInt("VTL_PendingLocalReset") != 0; }
void PendingLocalReset::ApplyIfPending() {
  if (IsPending()) base::NotBuilt("progress that is erased or put back at the start");
}

}  // namespace game
