/*
 * Names the tunable fields of the sound and haptics records; their defaults are in the header.
 */
#include "game/common/config/SoundConfigs.h"

namespace game {

RECORD_FIELDS(SoundsList, ListNumber, RotatingSound, FeverBreakSound, PassPitchFactor)
RECORD_FIELDS(SoundConfig, IsEnabled, IsOn)
RECORD_FIELDS(HapticConfig, IsEnabled, ON, FORCE_ON)
RECORD_FIELDS(HapticsV1Config, IsEnabled, AndroidHapticCooldown)

}  // namespace game
