#include "game/meta/worldmap/WorldV3PersistenceController.h"

#include <algorithm>
#include <exception>

#include "base/Log.h"

namespace game {

void WorldV3PersistenceController::SetCurrentCountryProgress(float progress) {
  SetFloat("CurrentCountryProgress", std::clamp(progress, 0.0f, 1.0f));
}
base::Date WorldV3PersistenceController::LastClaimDate() const {
  const base::Date now = base::Date::UtcNow();
  try {
    return base::Date::FromUnixSeconds(GetLong("LastClaimDate", now.UnixSeconds()));
  } catch (const std::exception& error) {
    base::LogWarning("the hour of the last claim cannot be read: {}", error.what());
    return now;
  }
}

}  // namespace game
