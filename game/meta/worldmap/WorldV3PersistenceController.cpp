#include "game/meta/worldmap/WorldV3PersistenceController.h"

#include <algorithm>

namespace game {

void WorldV3PersistenceController::SetCurrentCountryProgress(float progress) {
  SetFloat("CurrentCountryProgress", std::clamp(progress, 0.0f, 1.0f));
}
base::Date WorldV3PersistenceController::LastClaimDate() const {
  return base::Date::FromUnixSeconds(GetLong("LastClaimDate", base::Date::UtcNow().UnixSeconds()));
}

}  // namespace game
