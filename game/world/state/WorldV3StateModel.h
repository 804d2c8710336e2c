#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Time.h"
#include "game/common/config/CurrencyValue.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {

// The player, or a generated rival.
struct WorldV3PlayerModel {
  static constexpr int mostShields = 3;
  int id = 0;  // 0 for the player; rivals count from 1
  std::string playerName, profilePicture;
  bool isLocalPlayer = false;
  std::vector<WorldV3CountryRef> countries;  // in the order of taking
  int shields = mostShields;                 // attacks on the player break shields first, then take countries
  bool isInLead = false;

  bool Owns(const WorldV3CountryModel* country) const;
  void DropLostCountries();  // call after reading: drops countries that do not exist any more
  // The countries that can be taken next: up to ten, roughly by distance. Searches from `start`, or from the latest own
  // country that gives any result. Without `alsoOfQuest`, leaves out the country of a running quest; with `onlyLarge`,
  // tiny countries.
  std::vector<const WorldV3CountryModel*> GetPickableCountries(bool excludePlayerCurrentFillingCountry,
                                                               bool excludeLockedContinents, bool alsoOfQuest = false,
                                                               bool onlyLarge = false) const;
  std::vector<const WorldV3CountryModel*> GetPickableCountries(const WorldV3CountryModel& start,
                                                               bool excludePlayerCurrentFillingCountry,
                                                               bool excludeLockedContinents) const;
  // Raises WorldV3SimulationController::ShieldsChange.
  void FireShieldsChangedByCountry(const WorldV3CountryModel& country) const;
  static const base::Record& Fields();
};

// Rivals that share a limited number of attacks in each step of the simulation.
struct WorldV3AttackPoolModel {
  std::vector<WorldV3PlayerModel> players;

  void AddPlayer(WorldV3PlayerModel player) { players.push_back(std::move(player)); }
  int TotalCountryCount() const;
  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void RemovePlayer(int id);
};

enum class WorldV3AttackLogEntryTypes { Attack = 0, Takeover = 1, AttackGoldenShield = 2 };
const base::EnumNames& NamesOf(WorldV3AttackLogEntryTypes);

struct WorldV3AttackLogEntryModel {
  WorldV3CountryRef country;
  WorldV3PlayerModel player;
  WorldV3AttackLogEntryTypes type = WorldV3AttackLogEntryTypes::Attack;
  bool animateEntrance = false;
  bool IsLoss() const { return type == WorldV3AttackLogEntryTypes::Takeover; }  // the player has lost the country
  static const base::Record& Fields();
};

// For each country that the player has ever owned. Kept if the country is lost.
struct WorldV3CountryUpgradeModel {
  WorldV3CountryRef country;
  int upgradeLevel = 0;
  int capturedCountryCount = 0;  // number of other countries that the player owned when this one was won

  int CurrentYield() const;  // coins per hour
  bool IsCompleted() const;  // true at the highest level
  void Upgrade() const;      // see WorldV3EconomyController::Upgrade
  static const base::Record& Fields();

  // ---- for callers outside this game ----
  int UpgradeYield() const;  // after the next upgrade
  CurrencyValue UpgradeCost() const;
};

// What the player's countries have earned. Not stored: see WorldV3EconomyController.
class WorldV3ClaimStateModel {
 public:
  base::Event<> Change;

  int YieldPerHour() const { return yieldPerHour_; }
  int ClaimableAmount() const { return claimableAmount_; }
  base::Date LastClaim() const { return lastClaim_; }  // local time
  void SetYieldPerHour(int coins) { Set(yieldPerHour_, coins); }
  void SetClaimableAmount(int coins) { Set(claimableAmount_, coins); }
  void SetLastClaim(base::Date moment) { Set(lastClaim_, moment); }
  void InvokeChangeIfAny();  // call it after the setters

 private:
  template <class T>
  void Set(T& value, T wanted) {
    if (value == wanted) return;
    value = wanted;
    isDirty_ = true;
  }
  int yieldPerHour_ = 0, claimableAmount_ = 0;
  base::Date lastClaim_;
  bool isDirty_ = false;
};

// The whole stored world.
struct WorldV3StateModel {
  int playerIdCounter = 0;
  WorldV3PlayerModel localPlayer;
  std::int64_t lastShieldReplenishedDate = 0;  // UTC, in seconds
  std::vector<WorldV3AttackPoolModel> attackPools;
  std::vector<WorldV3AttackLogEntryModel> attackLogPendingEntries, attackLogHistoryEntries;  // the oldest first
  std::vector<WorldV3CountryUpgradeModel> countryUpgradeStates;
  std::vector<std::string> unlockedContinents;  // ids, in the order of opening
  int roundCount = 0;
  static const base::Record& Fields();
};

}  // namespace game
