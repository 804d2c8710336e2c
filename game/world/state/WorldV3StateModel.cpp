#include "game/world/state/WorldV3StateModel.h"

#include <algorithm>
#include <utility>

#include "game/common/helpers/Expected.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3PickableCountries.h"

namespace game {

ENUM_NAMES(WorldV3AttackLogEntryTypes, Attack, Takeover, AttackGoldenShield)
RECORD_FIELDS(WorldV3PlayerModel, id, playerName, profilePicture, isLocalPlayer, countries, shields, isInLead)
RECORD_FIELDS(WorldV3AttackPoolModel, players)
RECORD_FIELDS(WorldV3AttackLogEntryModel, country, player, type, animateEntrance)
RECORD_FIELDS(WorldV3CountryUpgradeModel, country, upgradeLevel, capturedCountryCount)
RECORD_FIELDS(WorldV3StateModel, playerIdCounter, localPlayer, lastShieldReplenishedDate, attackPools,
              attackLogPendingEntries, attackLogHistoryEntries, countryUpgradeStates, unlockedContinents, roundCount)

bool WorldV3PlayerModel::Owns(const WorldV3CountryModel* country) const {
  return std::any_of(countries.begin(), countries.end(),
                     [country](const WorldV3CountryRef& owned) { return owned.model == country; });
}

void WorldV3PlayerModel::DropLostCountries() {
  std::erase_if(countries, [](const WorldV3CountryRef& country) { return !country.model; });
}

static auto IsPickable(const WorldV3PlayerModel& player, bool excludeFilling, bool excludeLocked, bool alsoOfQuest) {
  const WorldV3CountryModel* const filling = excludeFilling ? WorldV3PersistenceController().CurrentCountry() : nullptr;
  const WorldV3CountryModel* const quest = alsoOfQuest ? nullptr : WorldV3QuestController::QuestCountry();
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  return [=, &player](const WorldV3CountryModel& country) {
    if (!country.IsActive() || player.Owns(&country) || &country == quest || &country == filling) return false;
    return !excludeLocked || !continents || continents->IsCountryUnlocked(country);
  };
}
WorldV3Countries WorldV3PlayerModel::GetPickableCountries(bool excludePlayerCurrentFillingCountry,
                                                          bool excludeLockedContinents, bool alsoOfQuest,
                                                          bool onlyLarge) const {
  const auto isPickable = IsPickable(*this, excludePlayerCurrentFillingCountry, excludeLockedContinents, alsoOfQuest);
  return game::GetPickableCountries(
      *this, [&](const WorldV3CountryModel& country) { return !(onlyLarge && country.isTiny) && isPickable(country); });
}
WorldV3Countries WorldV3PlayerModel::GetPickableCountries(const WorldV3CountryModel& start,
                                                          bool excludePlayerCurrentFillingCountry,
                                                          bool excludeLockedContinents) const {
  return game::GetPickableCountries(
      start, IsPickable(*this, excludePlayerCurrentFillingCountry, excludeLockedContinents, false));
}

void WorldV3PlayerModel::FireShieldsChangedByCountry(const WorldV3CountryModel& country) const {
  if (const auto world = Expected<WorldV3SimulationController>()) world->ShieldsChange.Raise(country);
}

void WorldV3AttackPoolModel::RemovePlayer(int id) {
  std::erase_if(players, [id](const WorldV3PlayerModel& player) { return player.id == id; });
}
int WorldV3AttackPoolModel::TotalCountryCount() const {
  std::size_t count = 0;
  for (const WorldV3PlayerModel& player : players) count += player.countries.size();
  return static_cast<int>(count);
}

using Economy = WorldV3EconomyController;
int WorldV3CountryUpgradeModel::CurrentYield() const { return Economy::GetYieldFor(*this); }
int WorldV3CountryUpgradeModel::UpgradeYield() const { return Economy::GetNextLevelYieldFor(*this); }
CurrencyValue WorldV3CountryUpgradeModel::UpgradeCost() const { return Economy::GetCostFor(*this); }
bool WorldV3CountryUpgradeModel::IsCompleted() const {
  return upgradeLevel >= Economy::GetMaxCountryUpgradeCount() - 1;
}
void WorldV3CountryUpgradeModel::Upgrade() const {
  if (const auto economy = Expected<Economy>(); economy && country) economy->Upgrade(*country);
}

void WorldV3ClaimStateModel::InvokeChangeIfAny() {
  if (std::exchange(isDirty_, false)) Change.Raise();
}

}  // namespace game
