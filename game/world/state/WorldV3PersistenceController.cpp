#include "game/world/state/WorldV3PersistenceController.h"

#include <algorithm>
#include <exception>

#include "base/Log.h"
#include "base/Record.h"
#include "game/world/ServiceLocator.h"
#include "game/world/state/WorldV3SaveFile.h"

namespace game {

const WorldV3CountryModel* WorldV3PersistenceController::CurrentCountry() const {
  return WorldV3Atlas::Find(CurrentCountryCode());
}
float WorldV3PersistenceController::CurrentCountryProgress() const {
  const float stored = GetFloat("CurrentCountryProgress");
  return stored > 0 ? std::min(stored, 1.0f) : 0;  // also for NaN
}
void WorldV3PersistenceController::SetCurrentCountryProgress(float progress) {
  SetFloat("CurrentCountryProgress", std::clamp(progress, 0.0f, 1.0f));
}

constexpr const char *stealingKey = "CurrentStealingFromOpponent", *nobody = "null";

std::optional<WorldV3PlayerModel> WorldV3PersistenceController::CurrentStealingFromOpponent() const {
  const std::string json = WorldV3SaveFile::Get(stealingKey);
  WorldV3PlayerModel rival;
  if (json.empty() || json == nobody || !base::FromJson(json, rival)) return {};
  rival.DropLostCountries();
  return rival;
}
void WorldV3PersistenceController::SetCurrentStealingFromOpponent(const WorldV3PlayerModel* rival) {
  WorldV3SaveFile::Set(stealingKey, rival ? base::ToJson(*rival) : nobody);
}

base::Date WorldV3PersistenceController::GetDate(const std::string& key) const {
  const base::Date now = ServiceLocator::TimeProvider().UtcNow();
  try {
    return base::Date::FromUnixSeconds(GetLong(key, now.UnixSeconds()));
  } catch (const std::exception& error) {
    base::LogWarning("the stored time '{}' of the world map cannot be read, and the present time is used: {}", key,
                     error.what());
    return now;
  }
}
void WorldV3PersistenceController::SetDate(const std::string& key, base::Date date) const {
  SetLong(key, (date.In() == base::Date::Zone::Local ? date.FromLocal() : date).UnixSeconds());
}

}  // namespace game
