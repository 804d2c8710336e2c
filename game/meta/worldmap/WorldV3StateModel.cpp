#include "game/meta/worldmap/WorldV3StateModel.h"

#include <algorithm>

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

}  // namespace game
