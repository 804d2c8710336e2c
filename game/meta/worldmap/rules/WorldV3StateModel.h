#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Time.h"
#include "game/config/CurrencyValue.h"
#include "game/meta/worldmap/rules/WorldV3CountryModel.h"

namespace game {

// The player, or a made-up rival.
struct WorldV3PlayerModel {
  static constexpr int mostShields = 3;
  int id = 0;  // of the player; rivals count up from 1
  std::string playerName, profilePicture;
  bool isLocalPlayer = false;
  std::vector<WorldV3CountryRef> countries;  // in the order in which he took them
  int shields = mostShields;                 // a country with a shield costs an attack instead of falling
  bool isInLead = false;

  bool Owns(const WorldV3CountryModel* country) const;
  void DropLostCountries();  // after reading: those that the game no longer has
  // What he may take next, from `start` or from the latest of his countries that has any: up to ten, the nearest first.
  // The country of a running quest is kept for the player.
  std::vector<const WorldV3CountryModel*> GetPickableCountries(bool excludePlayerCurrentFillingCountry,
                                                               bool excludeLockedContinents,
                                                               bool alsoOfQuest = false) const;
  std::vector<const WorldV3CountryModel*> GetPickableCountries(const WorldV3CountryModel& start,
                                                               bool excludePlayerCurrentFillingCountry,
                                                               bool excludeLockedContinents) const;
  void FireShieldsChangedByCountry(const WorldV3CountryModel& country) const;  // tells WorldV3SimulationController
  static const base::Record& Fields();
};

struct WorldV3AttackPoolModel {  // rivals who share their attacks
  std::vector<WorldV3PlayerModel> players;

  void AddPlayer(WorldV3PlayerModel player) { players.push_back(std::move(player)); }
  void RemovePlayer(int id);
  int TotalCountryCount() const;
  static const base::Record& Fields();
};

enum class WorldV3AttackLogEntryTypes { Attack = 0, Takeover = 1, AttackGoldenShield = 2 };
const base::EnumNames& NamesOf(WorldV3AttackLogEntryTypes);

struct WorldV3AttackLogEntryModel {
  WorldV3CountryRef country;
  WorldV3PlayerModel player;
  WorldV3AttackLogEntryTypes type = WorldV3AttackLogEntryTypes::Attack;
  bool animateEntrance = false;
  static const base::Record& Fields();
};

// Of a country that the player has taken once; it stays when he loses the country.
struct WorldV3CountryUpgradeModel {
  WorldV3CountryRef country;
  int upgradeLevel = 0;
  int capturedCountryCount = 0;  // how many he had before

  int CurrentYield() const;  // coins an hour
  int UpgradeYield() const;  // with the next upgrade
  CurrencyValue UpgradeCost() const;
  bool IsCompleted() const;  // nothing is left to upgrade
  void Upgrade() const;      // nothing happens without the gems, or when it is completed
  static const base::Record& Fields();
};

// What the player's countries have earned. It is never stored: see WorldV3EconomyController.
class WorldV3ClaimStateModel {
 public:
  base::Event<> Change;

  int YieldPerHour() const { return yieldPerHour_; }
  int ClaimableAmount() const { return claimableAmount_; }
  base::Date LastClaim() const { return lastClaim_; }  // on the device's clock
  void SetYieldPerHour(int coins) { Set(yieldPerHour_, coins); }
  void SetClaimableAmount(int coins) { Set(claimableAmount_, coins); }
  void SetLastClaim(base::Date moment) { Set(lastClaim_, moment); }
  void InvokeChangeIfAny();  // after the setters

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

// The whole world, as it is stored.
struct WorldV3StateModel {
  int playerIdCounter = 0;
  WorldV3PlayerModel localPlayer;
  std::int64_t lastShieldReplenishedDate = 0;  // UTC, in seconds
  std::vector<WorldV3AttackPoolModel> attackPools;
  std::vector<WorldV3AttackLogEntryModel> attackLogPendingEntries, attackLogHistoryEntries;  // oldest first
  std::vector<WorldV3CountryUpgradeModel> countryUpgradeStates;
  std::vector<std::string> unlockedContinents;  // ids, in the order of their opening
  int roundCount = 0;
  static const base::Record& Fields();
};

}  // namespace game
