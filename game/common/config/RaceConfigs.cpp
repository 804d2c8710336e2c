/*
 * Lists the fields of the single record that sets the pace of the racers and when a race is
 * offered.
 */
#include "game/common/config/RaceConfigs.h"

namespace game {

RECORD_FIELDS(KWZRaceModeRemoteConfig, RaceMode, RaceModeRacersMinTimePerLevel, RaceModeRacersMaxTimePerLevel,
              FreeRaceMode, RaceModeAskStart, RaceModeAskLevelCountOnRefused, RaceModeAskLevelCountOnAccepted,
              RaceModeUIDuringGameplay)

}  // namespace game
