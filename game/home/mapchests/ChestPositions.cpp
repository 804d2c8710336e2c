/*
 * Works out by plain arithmetic which levels have a chest, and hides chests that are too far
 * behind or ahead of the player.
 */
#include "game/home/mapchests/ChestPositions.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

bool ChestPositions::IsChestPosition(int levelIndex, int chestSpacing) {
  if (chestSpacing <= 0) return false;
  if (levelIndex + 1 == chestSpacing) return true;
  // With spacing 5, index 9 passes because 10 % 5 is 0; index 4 needs the check above.
  return levelIndex > chestSpacing && (levelIndex + 1) % chestSpacing == 0;
}

bool ChestPositions::ShouldShowChest(int levelIndex, bool unlocked, bool isChestPosition, int chestSpacing,
                                     int aheadRange) {
  if (!isChestPosition) return false;
  const int highest = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
  // With spacing 5, an unlocked chest at index 4 disappears once the highest index is 9.
  if (unlocked ? highest - levelIndex >= chestSpacing : levelIndex - highest > aheadRange) return false;
  const KWZRemoteConfig& config = Config<KWZRemoteConfig>();
  return config.ChestRoom && levelIndex > 2 && highest + 1 >= std::max(1, config.ChestRoomAppearLevel);
}

}  // namespace game
