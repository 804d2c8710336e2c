#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

void PlayerPrefsKeys::InvalidatePlayerValues() {
  VORTEL_CURRENT_LEVEL.Invalidate();
  EXOTIC_BONUS_LEVELS.Invalidate();
  EXOTIC_BONUS_WAS.Invalidate();
  EXOTIC_BONUS_CURRENT_LEVEL.Invalidate();
  EXOTIC_BOSS_LEVELS.Invalidate();
  EXOTIC_BOSS_WAS.Invalidate();
  EXOTIC_BOSS_CURRENT_LEVEL.Invalidate();
  MISSION.Invalidate();
  MISSION_WAS.Invalidate();
  BONUSEND_PLATFORMS.Invalidate();
}

}  // namespace game
