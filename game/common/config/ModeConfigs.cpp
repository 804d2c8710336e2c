/*
 * Lists the fields of the records for score, combo texts, lives, revives and the endless tower.
 */
#include "game/common/config/ModeConfigs.h"

namespace game {

// By default tierPlatforms and tierColors both have five entries; the entry at one index describes
// the same tier in both.
RECORD_FIELDS(VTL_ScoreStreak, levelScore, tierPlatforms, tierColors, multiplierScore, multiplierBankDelay)
RECORD_FIELDS(ComboTextRaritiesConfig, Enabled)
RECORD_FIELDS(VTL_SimplerUIConfig_Extensions, ScoreTextOnPlatformPass, ShowHighScore)
RECORD_FIELDS(KWZLifeSystemConfig, EnabledForBOSS, EnabledForNormal, StartLives, HitVignette)
RECORD_FIELDS(ReviveAmountsConfig, MaxAmount)
RECORD_FIELDS(EndlessModeConfig, IsEnabled, ColorSwitch, SetAsDefaultState, WorldChange)

}  // namespace game
