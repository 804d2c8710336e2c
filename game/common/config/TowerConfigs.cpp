/*
 * Names the fields of the records for rings, trunk, boosts and coins, so that the tuning can fill
 * them by key. A member added to a struct in the header must also be listed here.
 */
#include "game/common/config/TowerConfigs.h"

namespace game {

RECORD_FIELDS(TrunkStyle, Scale, Transparency)
RECORD_FIELDS(PlatformBounceConfig, fullPlatformBounce, IsEnabled, AmplitudeMult, XRadius, YRadius, ZRadius,
              BounceSpeed)
RECORD_FIELDS(BallNewAnimationConfig, NewBouncingPlatforms)
RECORD_FIELDS(PlatformSpawnConfig, OffsetFactor)
RECORD_FIELDS(PlatformDestructConfig, DestructYForce, Duration, ChunkFanOut, CameraFanOut, SpinMultiplier)
RECORD_FIELDS(StartPlatformDestroyableConfig, IsEnabled)
RECORD_FIELDS(BoostPowerUpNewModelConfig, IsEnabled)
RECORD_FIELDS(FeverBoosterArrowConfig, IsEnabled)
RECORD_FIELDS(CoinsCollecting, IsEnabled, LayersInPlatform, DeltaOffset, FreqPerPlatform, Value)

}  // namespace game
