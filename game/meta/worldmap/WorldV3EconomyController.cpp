#include "game/meta/worldmap/WorldV3EconomyController.h"

#include <algorithm>

#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/master/data/Analytics.h"
#include "game/meta/worldmap/WorldV3AnalyticsController.h"
#include "game/meta/worldmap/WorldV3PersistenceController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "game/save/CurrencyManager.h"
#include "game/tower/Base.h"

namespace game {

static WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }

void WorldV3EconomyController::OnStart() {
  CurrencyValue::YieldPerHour = [self = Ref<WorldV3EconomyController>(*this)] {
    return self && WorldV3SimulationController::Instance() ? self->YieldPerHour() : Config<WorldV3Config>().baseYield;
  };
  // The first hour begins with the game, long before the player sees the map.
  WorldV3PersistenceController stored;
  if (Date::IsKnown()) stored.SetLastClaimDate(stored.LastClaimDate());
  World().SubscribeOnCreated(3, [self = Ref<WorldV3EconomyController>(*this)] {
    if (!self) return;
    self->RestartHour(WorldV3PersistenceController().LastClaimDate());
  });
}

// The clock was wrong, and has been put right: now, or while the game was closed.
void WorldV3EconomyController::OnFrame() {
  const Date now = Date::UtcNow();
  if (lastClaim_ > now && Date::IsKnown()) RestartHour(now);
}

int WorldV3EconomyController::YieldPerHour() const {
  const WorldV3StateModel& world = World().StateModel();
  if (!World().IsCreated() || world.localPlayer.countries.empty()) return Config<WorldV3Config>().baseYield;
  int yield = 0;
  for (const WorldV3CountryUpgradeModel& known : world.countryUpgradeStates) {
    if (world.localPlayer.Owns(known.country)) yield += GetPerCountryYield(known.upgradeLevel);
  }
  return yield;
}

double WorldV3EconomyController::SecondsToClaim() const {
  const double waited = Date::UtcNow().SecondsSince(lastClaim_);
  constexpr double hour = claimTimeInHours * 3600;
  return std::clamp(hour - waited, 0.0, hour);  // also when the clock was put back
}
int WorldV3EconomyController::ClaimableAmount() const {
  return World().IsCreated() && SecondsToClaim() <= 0 ? YieldPerHour() : 0;
}

void WorldV3EconomyController::RestartHour(Date from) {
  lastClaim_ = from;
  WorldV3PersistenceController().SetLastClaimDate(from);
}
void WorldV3EconomyController::Claim() {
  const int coins = ClaimableAmount();
  RestartHour(Date::UtcNow());
  if (coins > 0) AddCoins(coins, TransactionPlacementID::IDLE_EARNINGS);
}

bool WorldV3EconomyController::IsCompleted(const WorldV3CountryModel& country) const {
  return World().GetCountryUpgradeState(country).upgradeLevel >= maxCountryUpgradeCount - 1;
}
bool WorldV3EconomyController::CanUpgrade(const WorldV3CountryModel& country) const {
  return World().LocalPlayer().Owns(&country) && !IsCompleted(country) && CurrencyManager::GetGem() >= upgradeCost;
}

void WorldV3EconomyController::Upgrade(const WorldV3CountryModel& country) {
  if (!CanUpgrade(country)) return;
  AddGems(-upgradeCost, TransactionPlacementID::MAP_UPGRADE);
  WorldV3AnalyticsController::OnCountryUpgraded(country, ++World().GetCountryUpgradeState(country).upgradeLevel);
  World().Save();
  Upgraded.Raise(country);
}

void WorldV3EconomyController::AddCoins(int amount, TransactionPlacementID placement) {
  CurrencyManager::AddCurrency(amount);
  Analytics::ItemTransactionEvent({.item = TransactionItemID::COIN,
                                   .amount = static_cast<double>(amount),
                                   .playLevel = Base::currentLevel(),
                                   .balance = static_cast<double>(CurrencyManager::GetCurrency()),
                                   .placement = placement});
}
void WorldV3EconomyController::AddGems(int amount, TransactionPlacementID placement) {
  CurrencyManager::AddGem(amount);
  Analytics::ItemTransactionEvent({.item = TransactionItemID::GEM,
                                   .currencyType = sdk::ItemType::hard_currency,
                                   .amount = static_cast<double>(amount),
                                   .playLevel = Base::currentLevel(),
                                   .balance = static_cast<double>(CurrencyManager::GetGem()),
                                   .placement = placement});
}

}  // namespace game
