/*
 * Chooses a localised title by the level's type. Boss and bonus titles ignore the number; the
 * other types pass it on as text.
 */
#include "game/levels/LevelTitle.h"

#include "game/common/config/LevelType.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

std::string LevelTitle(LevelType type, int number) {
  if (type == LevelType::BOSS) return LocalizationManager::GetString("BOSS_LEVEL");
  if (type == LevelType::ASRM) return LocalizationManager::GetString("BONUS_LEVEL");
  return LocalizationManager::GetString("LEVEL", std::to_string(number));
}

}  // namespace game
