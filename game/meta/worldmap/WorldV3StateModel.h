#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/meta/worldmap/WorldV3CountryModel.h"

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
  static const base::Record& Fields();
};

struct WorldV3AttackPoolModel {  // rivals who share their attacks
  std::vector<WorldV3PlayerModel> players;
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
  static const base::Record& Fields();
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
