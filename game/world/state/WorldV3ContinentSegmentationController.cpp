#include "game/world/state/WorldV3ContinentSegmentationController.h"

#include <algorithm>
#include <iterator>

#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/world/WorldV3AnalyticsController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3PersistenceController.h"

namespace game {

namespace {
float Distance(const WorldV3ContinentModel& a, const WorldV3ContinentModel& b) {
  return WayOnGlobe(a.Nearest(b.Middle()), b.Nearest(a.Middle())).Length();
}
WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }

std::vector<const WorldV3CountryModel*> CountriesOf(const std::vector<const WorldV3ContinentModel*>& continents) {
  std::vector<const WorldV3CountryModel*> all;
  for (const WorldV3ContinentModel* continent : continents)
    std::ranges::copy(continent->Countries(), std::back_inserter(all));
  return all;
}
}  // namespace

void WorldV3ContinentSegmentationController::OnCreated() {
  World().SubscribeOnCreated(2, [self = Ref<WorldV3ContinentSegmentationController>(*this)] {
    if (self) self->OnWorldCreated();
  });
}

bool WorldV3ContinentSegmentationController::IsActive() {
  return Config<WorldV3ContinentSegmentationConfig>().isEnabled;
}
Ref<WorldV3ContinentSegmentationController> WorldV3ContinentSegmentationController::IfActive() {
  return IsActive() ? Instance() : nullptr;
}

std::vector<const WorldV3ContinentModel*> WorldV3ContinentSegmentationController::GetUnlockedContinents() const {
  std::vector<const WorldV3ContinentModel*> open;
  for (const std::string& id : World().StateModel().unlockedContinents) {
    if (const WorldV3ContinentModel* const continent = WorldV3Atlas::FindContinent(id)) open.push_back(continent);
  }
  return open;
}
bool WorldV3ContinentSegmentationController::IsAllContinentsUnlocked() const {
  return !IsActive() || GetUnlockedContinents().size() >= WorldV3Atlas::Continents().size();
}
bool WorldV3ContinentSegmentationController::IsCountryUnlocked(const WorldV3CountryModel& country) const {
  const std::vector<std::string>& open = World().StateModel().unlockedContinents;
  return !IsActive() || (country.Continent && std::ranges::find(open, country.Continent->id) != open.end());
}

std::vector<const WorldV3CountryModel*> WorldV3ContinentSegmentationController::GetAllUnlockedCountries() const {
  return IsActive() ? CountriesOf(GetUnlockedContinents()) : WorldV3Atlas::ActiveCountries();
}
std::vector<const WorldV3CountryModel*> WorldV3ContinentSegmentationController::GetAllLockedCountries() const {
  if (!IsActive()) return {};
  const auto open = GetUnlockedContinents();
  std::vector<const WorldV3ContinentModel*> locked = WorldV3Atlas::Continents();
  std::erase_if(locked, [&open](const auto* continent) { return std::ranges::find(open, continent) != open.end(); });
  return CountriesOf(locked);
}

int WorldV3ContinentSegmentationController::GetCurrentCountryCount() const {
  return static_cast<int>(World().LocalPlayer().countries.size());
}
int WorldV3ContinentSegmentationController::GetTargetCountryCount() const {
  if (IsAllContinentsUnlocked()) return static_cast<int>(WorldV3Atlas::ActiveCountries().size());
  // A share above 1 could never be reached.
  const float share = std::min(Config<WorldV3ContinentSegmentationConfig>().countriesToOwnRequirementPercentage, 1.0f);
  return RoundToInt(static_cast<float>(GetAllUnlockedCountries().size()) * share);
}

const WorldV3ContinentModel* WorldV3ContinentSegmentationController::GetNextUnlockableContinent() const {
  const auto open = GetUnlockedContinents();
  const WorldV3ContinentModel* next = nullptr;
  if (!IsActive() || open.empty()) return next;
  for (const WorldV3ContinentModel* continent : WorldV3Atlas::Continents()) {
    if (std::find(open.begin(), open.end(), continent) != open.end()) continue;
    if (!next || Distance(*open.back(), *continent) < Distance(*open.back(), *next)) next = continent;
  }
  return next;
}

WorldV3PendingContinentUnlockModel WorldV3ContinentSegmentationController::ShouldUnlockNextContinent(bool canForce) {
  if (IsAllContinentsUnlocked()) return {};
  const int target = GetTargetCountryCount();
  const bool isForced = canForce && forceUnlockContinent;
  if (isForced) DebugOwnAllCountriesUntilUnlockRequirementMet(true);
  const int current = GetCurrentCountryCount();
  return {isForced || current >= target ? GetNextUnlockableContinent() : nullptr, current, target};
}

std::optional<WorldV3PendingContinentUnlockModel> WorldV3ContinentSegmentationController::TryUnlockNextContinent(
    bool isCountryCompleted) {
  if (!isCountryCompleted || !IsActive()) return {};
  const WorldV3PendingContinentUnlockModel next = ShouldUnlockNextContinent(true);
  if (!next.continent) return {};
  UnlockContinentAndSave(next.continent);
  return next;
}

void WorldV3ContinentSegmentationController::UnlockContinentAndSave(const WorldV3ContinentModel* continent) {
  if (!continent) return;
  std::vector<std::string>& open = World().ChangeState().unlockedContinents;
  if (std::find(open.begin(), open.end(), continent->id) != open.end()) return;
  WorldV3AnalyticsController::OnContinentUnlocked(*continent);
  open.push_back(continent->id);
  World().Save();
}

void WorldV3ContinentSegmentationController::DebugOwnAllCountriesUntilUnlockRequirementMet(bool minusOne) {
  if (IsAllContinentsUnlocked()) return;
  const int target = GetTargetCountryCount() - (minusOne ? 1 : 0);
  const WorldV3CountryModel* const filling = WorldV3PersistenceController().CurrentCountry();
  for (const WorldV3CountryModel* country : GetAllUnlockedCountries()) {
    if (GetCurrentCountryCount() >= target) break;
    if (country != filling) World().SetCountryOwner(*country, &World().ChangeState().localPlayer);
  }
  World().Save();
}

// Continents where the player has a country are open.
void WorldV3ContinentSegmentationController::OnWorldCreated() {
  if (!IsActive()) return;
  std::vector<const WorldV3CountryModel*> here(World().LocalPlayer().countries.begin(),
                                               World().LocalPlayer().countries.end());
  here.push_back(WorldV3PersistenceController().CurrentCountry());
  for (const WorldV3CountryModel* country : here) UnlockContinentAndSave(country ? country->Continent : nullptr);
  // A continent that opens with the latest country is announced later, with that country.
  if (!WorldV3PersistenceController().UnfinishedCountryCode().empty()) return;
  UnlockContinentAndSave(ShouldUnlockNextContinent(false).continent);
}

}  // namespace game
