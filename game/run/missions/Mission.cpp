/*
 * Names the fields and reward types of a mission for records, and builds its translated title from
 * `missionName`.
 */
#include "game/run/missions/Mission.h"

#include <cctype>

#include "game/parts/texts/LocalizationManager.h"

namespace game {

ENUM_NAMES(MissionRewardType, Shield, Fever, MidasHand)
RECORD_FIELDS(Mission, unlockedAtLevel, missionName, rewardType, rewardQuantity, levelScriptableObject, missionUIVisual,
              uniqueID)

std::string Mission::Title() const { return LocalizationManager::GetStringOr(TitleKey(), missionName); }

// For example, "Gem Rush" gives "MISSION_GEM_RUSH".
std::string Mission::TitleKey() const {
  std::string key = "MISSION_";
  for (const char letter : missionName) {
    // std::toupper is undefined for negative values other than EOF, hence the cast to unsigned
    // char.
    key += letter == ' ' ? '_' : static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  }
  return key;
}

}  // namespace game
