#include "game/world/WorldV3AnalyticsController.h"

#include <algorithm>
#include <utility>

#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

static void Send(const char* name, const sdk::Properties& properties = {}) {
  sdk::MorvikTevla::TrackCustomEventWithContext(name, properties);
}
static std::string ContinentOf(const WorldV3CountryModel& country) {
  return country.Continent ? country.Continent->id : "";
}

void WorldV3AnalyticsController::OnShowActivityLog() { Send("worldv3_activitylog_show"); }
void WorldV3AnalyticsController::OnQuestStarted(const WorldV3ActiveQuestModel& quest) {
  Send("worldv3_quest_start", {{"questType", NameOf(quest.taskInstance.Task)}});
}
void WorldV3AnalyticsController::OnQuestCompleted(const WorldV3ActiveQuestModel& quest) {
  Send("worldv3_quest_end", {{"questType", NameOf(quest.taskInstance.Task)}});
}

void WorldV3AnalyticsController::OnCountryCompleted(const WorldV3CountryModel& country, int owned) {
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  const auto world = WorldV3SimulationController::Instance();
  const int current = world ? static_cast<int>(world->LocalPlayer().countries.size()) : 0;
  const int target = continents ? continents->GetTargetCountryCount() : 0;
  LastNeededCountries = current == LastNeededCountries ? current : target;
  const std::size_t size = country.Continent ? country.Continent->Countries().size() : 0;
  Send("worldv3_country_completed",
       {{"countrycode", country.code},
        {"continentid", ContinentOf(country)},
        {"continent_size", static_cast<float>(owned) / static_cast<float>(std::max<std::size_t>(size, 1))},
        {"total_completed_countries", current},
        {"next_continent_to_unlock", *LastNeededCountries}});
}

void WorldV3AnalyticsController::OnCountryUpgraded(const WorldV3CountryModel& country, int level) {
  Send("worldv3_country_upgraded",
       {{"countryCode", country.code}, {"continentid", ContinentOf(country)}, {"upgradeLevel", level}});
}
void WorldV3AnalyticsController::OnContinentUnlocked(const WorldV3ContinentModel& continent) {
  Send("worldv3_continent_unlocked", {{"continentid", continent.id}});
}

}  // namespace game
