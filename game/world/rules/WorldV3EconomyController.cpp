#include "game/world/rules/WorldV3EconomyController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Table.h"
#include "game/parts/analytics/Analytics.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3AnalyticsController.h"
#include "game/world/country/CountryMilestonesController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/rules/WorldV3PersistenceController.h"

namespace game {

static WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }

void WorldV3EconomyController::OnCreated() { claimState_.SetYieldPerHour(Config<WorldV3Config>().baseYield); }
void WorldV3EconomyController::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  CurrencyValue::YieldPerHour = [self = Ref<WorldV3EconomyController>(*this)] {
    return self && WorldV3SimulationController::Instance() ? self->YieldPerHour() : Config<WorldV3Config>().baseYield;
  };
  // The first hour begins with the first program start, not with the first look at the map.
  WorldV3PersistenceController stored;
  if (Date::IsKnown()) stored.SetLastClaimDate(stored.LastClaimDate());
  World().SubscribeOnCreated(3, [self = Ref<WorldV3EconomyController>(*this)] {
    if (!self) return;
    self->RestartHour(WorldV3PersistenceController().LastClaimDate());
    self->UpdateClaimState();
  });
  World().Change.Add(this, &WorldV3EconomyController::UpdateClaimState);
}

// Handles a clock that was set back, also while the program was closed.
void WorldV3EconomyController::OnFrame() {
  const Date now = ServiceLocator::TimeProvider().UtcNow();
  if (lastClaim_ > now && Date::IsKnown()) RestartHour(lastClaim_.AsStartOfWait(now));
  if (std::abs(now.SecondsSince(counted_)) >= 1) UpdateClaimState();
}
void WorldV3EconomyController::UpdateClaimState() {
  counted_ = ServiceLocator::TimeProvider().UtcNow();
  claimState_.SetYieldPerHour(YieldPerHour());
  claimState_.SetClaimableAmount(ClaimableAmount());
  claimState_.InvokeChangeIfAny();
}

WorldV3ClaimStateModel& WorldV3EconomyController::ClaimState() {
  Initialize();
  return claimState_;
}

int WorldV3EconomyController::YieldPerHour() const {
  const WorldV3StateModel& world = World().StateModel();
  const WorldV3Config& config = Config<WorldV3Config>();
  if (!config.isEnabled || !World().IsCreated() || world.localPlayer.countries.empty()) return config.baseYield;
  int yield = 0;
  for (const WorldV3CountryUpgradeModel& known : world.countryUpgradeStates) {
    if (world.localPlayer.Owns(known.country)) yield += GetPerCountryYield(known.upgradeLevel);
  }
  return yield;
}

double WorldV3EconomyController::SecondsToClaim() const {
  const double waited = ServiceLocator::TimeProvider().UtcNow().SecondsSince(lastClaim_);
  const double hour = GetClaimTimeInHours() * 3600;
  return std::clamp(hour - waited, 0.0, hour);  // limited, since the clock may be set back
}
int WorldV3EconomyController::ClaimableAmount() const {
  if (!Config<WorldV3Config>().isEnabled || !World().IsCreated() || SecondsToClaim() > 0) return 0;
  const double hours = std::floor(ServiceLocator::TimeProvider().UtcNow().SecondsSince(lastClaim_) / 3600);
  const int yield = YieldPerHour();
  return std::max(yield, static_cast<int>(std::min(yield * hours, static_cast<double>(MostClaimable()))));
}

void WorldV3EconomyController::RestartHour(Date from) {
  lastClaim_ = from;
  claimState_.SetLastClaim(from.ToLocal());
  WorldV3PersistenceController().SetLastClaimDate(from);
}
void WorldV3EconomyController::Claim() {
  Initialize();
  const int coins = ClaimableAmount();
  RestartHour(ServiceLocator::TimeProvider().UtcNow());
  AddCoins(coins, TransactionPlacementID::IDLE_EARNINGS);
  UpdateClaimState();
}

// ---- upgrades ----

int WorldV3EconomyController::GetNextLevelYieldFor(const WorldV3CountryUpgradeModel& country) {
  return GetPerCountryYield(country.upgradeLevel + 1);
}
CurrencyValue WorldV3EconomyController::GetCostFor(const WorldV3CountryUpgradeModel& country) {
  return {CurrencyTarnel::Vortel_GEM, GetCountryUpgradeCost(country.upgradeLevel)};
}
int WorldV3EconomyController::GetGemAmount() { return CurrencyManager::GetGem(); }

bool WorldV3EconomyController::IsCompleted(const WorldV3CountryModel& country) const {
  return World().GetCountryUpgradeState(country).IsCompleted();
}
bool WorldV3EconomyController::CanUpgrade(const WorldV3CountryModel& country) const {
  return World().LocalPlayer().Owns(&country) && !IsCompleted(country) &&
         GetGemAmount() >= GetCostFor(World().GetCountryUpgradeState(country)).Quantity();
}

void WorldV3EconomyController::Upgrade(const WorldV3CountryModel& country) {
  if (!CanUpgrade(country)) return;
  SpendCurrency(GetCostFor(World().GetCountryUpgradeState(country)), TransactionPlacementID::MAP_UPGRADE);
  WorldV3AnalyticsController::OnCountryUpgraded(country, ++World().GetCountryUpgradeState(country).upgradeLevel);
  World().Save();
  UpdateClaimState();
  Upgraded.Raise(country);
}

// ---- coins and gems ----

void WorldV3EconomyController::AddCoins(int amount, TransactionPlacementID placement) {
  Pay(CurrencyTarnel::Vortel_COIN, amount, placement);
}
void WorldV3EconomyController::AddGems(int amount, TransactionPlacementID placement) {
  Pay(CurrencyTarnel::Vortel_GEM, amount, placement);
}
void WorldV3EconomyController::SpendCurrency(const CurrencyValue& cost, TransactionPlacementID placement) {
  Pay(cost.Currency(), -cost.Quantity(), placement);
}

void WorldV3EconomyController::Pay(CurrencyTarnel currency, int amount, TransactionPlacementID placement) {
  const auto economy = Instance();
  const bool isGem = currency == CurrencyTarnel::Vortel_GEM;
  if (economy) economy->CurrencyChange.Raise(currency);
  if (isGem) CurrencyManager::AddGem(amount);
  if (currency == CurrencyTarnel::Vortel_COIN) CurrencyManager::AddCurrency(amount);
  if (economy) economy->OnCurrencyAmountChange.Raise(currency, amount);
  CurrencyTransactionEvent(amount, isGem ? sdk::ItemType::hard_currency : sdk::ItemType::soft_currency, placement, "",
                           MoneyTransactionType::GAMEPLAY);
}

void WorldV3EconomyController::CurrencyTransactionEvent(int amount, sdk::ItemType currencyType,
                                                        TransactionPlacementID placement,
                                                        const std::string& subPlacement, MoneyTransactionType type) {
  const bool isGem = currencyType == sdk::ItemType::hard_currency;
  Analytics::ItemTransactionEvent(
      {.item = isGem ? TransactionItemID::GEM : TransactionItemID::COIN,
       .currencyType = currencyType,
       .amount = static_cast<double>(amount),
       .playLevel = Base::currentLevel(),
       .balance = static_cast<double>(isGem ? CurrencyManager::GetGem() : CurrencyManager::GetCurrency()),
       .placement = placement,
       .subPlacement = subPlacement,
       .type = type});
}

// ---- gifts ----

namespace {
enum class WorldPrizeCurrency { COIN = 0, GEM = 1 };
ENUM_NAMES(WorldPrizeCurrency, COIN, GEM)
struct WorldPrize {
  WorldPrizeCurrency currencyType = WorldPrizeCurrency::COIN;
  float chance = 0;  // 0.5 is 50 %
  int quantity = 0;
  static const base::Record& Fields();
};
struct WorldPrizeData {
  std::vector<WorldPrize> Prizes;
  static const base::Record& Fields();
};
RECORD_FIELDS(WorldPrize, currencyType, chance, quantity)
RECORD_FIELDS(WorldPrizeData, Prizes)
}  // namespace

const CountryMilestonesContentModel& WorldV3EconomyController::GetPrizes() {
  static const CountryMilestonesContentModel content = [] {
    CountryMilestonesGiftContentModel gift;
    for (const WorldPrize& one : ReadTable<WorldPrizeData>("tables/world/gifts.json").Prizes) {
      const bool isGem = one.currencyType == WorldPrizeCurrency::GEM;
      const CurrencyTarnel currency = isGem ? CurrencyTarnel::Vortel_GEM : CurrencyTarnel::Vortel_COIN;
      gift.prizes.push_back({.chance = static_cast<int>(one.chance * 100), .prize = {currency, one.quantity}});
    }
    return CountryMilestonesContentModel{{gift, gift}};
  }();
  return content;
}

}  // namespace game
