/*
 * Lists the fields of the records that shape the map of levels: its look, its scrolling, its zones
 * and when it is skipped.
 */
#include "game/common/config/MapConfigs.h"

namespace game {

RECORD_FIELDS(SagaMapReworkConfig, IsEnabled)
RECORD_FIELDS(SagaMapScrollConfig, isEnabled, touchSensitivity, mouseSensitivityFactor, touchDeceleration,
              moveVelocityClamp)
RECORD_FIELDS(KWZSagaMapZoningConfig, SagaMapZoning, AppearLevel)
RECORD_FIELDS(SkipSagaMapConfig, IsEnabled)
RECORD_FIELDS(VTL_SkipSagaMapOnFirstLevels, isEnabled, levelCount)

}  // namespace game
