/*
 * Gives each record of the finish its list of fields, to go with the static Fields() that its
 * struct declares in the header.
 */
#include "game/common/config/LevelEndConfigs.h"

namespace game {

RECORD_FIELDS(BonusEndConfig, IsEnabled, FirstTimeAppearLevel, OverrideFor30Platforms)
RECORD_FIELDS(BonusEndContinue, IsEnabled, AutoHide, CloseType)
RECORD_FIELDS(BonusEndProgress, IsEnabled, StartSteps, IncreaseSteps)
RECORD_FIELDS(BonusEndRace, IsEnabled)
RECORD_FIELDS(EndPlatformBreakConfig, IsEnabled, CanBounce, CanBreakThrough, UseGeneratedFinishPlatform)
RECORD_FIELDS(VTL_LevelFinishFeelConfig, enabled)

}  // namespace game
