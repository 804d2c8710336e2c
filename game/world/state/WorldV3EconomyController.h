#pragma once
#include <algorithm>

#include "base/Event.h"
#include "base/Time.h"
#include "game/common/Game.h"
#include "game/common/config/CurrencyValue.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/state/WorldV3StateModel.h"

namespace sdk {
enum class ItemType;
}
namespace game {
enum class MoneyTransactionType;
enum class TransactionPlacementID;
struct CountryMilestonesContentModel;

// Countries earn coins, which can be claimed once an hour. Gems make them earn more. Add this component to the object
// of WorldV3SimulationController.
class WorldV3EconomyController : public SingletonMB<WorldV3EconomyController> {
 public:
  static constexpr int maxCountryUpgradeCount = 5;  // levels 0 to 4
  static constexpr int upgradeCost = 10;            // gems, for each level
  static constexpr double claimTimeInHours = 1;
  // Set in the scene: the coins that wait at most for a player who is away. The limit is what the countries earn in
  // `mostHours`, or `mostWaiting` coins if that is more.
  int mostHours = 1, mostWaiting = 0;

  static int GetPerCountryYield(int level) { return 10 * level + 10; }  // coins per hour
  static int GetYieldFor(const WorldV3CountryUpgradeModel& country) { return GetPerCountryYield(country.upgradeLevel); }
  static int GetNextLevelYieldFor(const WorldV3CountryUpgradeModel& country);
  static CurrencyValue GetCostFor(const WorldV3CountryUpgradeModel& country);  // for the next level
  static int GetCountryUpgradeCost(int /*level*/) { return upgradeCost; }      // in gems
  static int GetMaxCountryUpgradeCount() { return maxCountryUpgradeCount; }
  static double GetClaimTimeInHours() { return claimTimeInHours; }
  static int GetGemAmount();  // the player's gems
  // The possible prizes of the two gifts of each country, from assets/tables/world/gifts.json. A gift pays one of them.
  static const CountryMilestonesContentModel& GetPrizes();

  WorldV3ClaimStateModel& ClaimState();  // at most a second old
  int YieldPerHour() const;              // of the player's countries; WorldV3Config::baseYield without a country
  double SecondsToClaim() const;         // 0 if coins can be claimed
  int ClaimableAmount() const;
  int MostClaimable() const { return std::max(YieldPerHour() * mostHours, mostWaiting); }
  void Claim();  // pays ClaimableAmount; always restarts the hour, even if that is 0

  bool CanUpgrade(const WorldV3CountryModel& country) const;
  bool IsCompleted(const WorldV3CountryModel& country) const;  // true at the highest level
  void Upgrade(const WorldV3CountryModel& country);            // does nothing unless CanUpgrade is true
  Event<const WorldV3CountryModel&> Upgraded;

  // All payments of the world map use these functions, which also report them. Negative amounts are spent.
  static void AddCoins(int amount, TransactionPlacementID placement);
  static void AddGems(int amount, TransactionPlacementID placement);
  static void SpendCurrency(const CurrencyValue& cost, TransactionPlacementID placement);
  static void CurrencyTransactionEvent(int amount, sdk::ItemType currencyType, TransactionPlacementID placement,
                                       const std::string& subPlacement, MoneyTransactionType type);  // only reports it
  Event<CurrencyTarnel> CurrencyChange;                                                              // before a payment
  Event<CurrencyTarnel, int> OnCurrencyAmountChange;  // after a payment, with its amount

 private:
  void OnCreated() override;
  void OnStart() override { Initialize(); }
  void OnFrame() override;
  void Initialize();  // works once; also called by functions that are used before OnStart
  void RestartHour(Date from);
  void UpdateClaimState();
  static void Pay(CurrencyTarnel currency, int amount, TransactionPlacementID placement);

  bool isInitialized_ = false;
  WorldV3ClaimStateModel claimState_;
  Date lastClaim_;  // as stored
  Date counted_;    // time of the last update
};

}  // namespace game
