/*
 * Lists the members of the ball's tuning records for base::Record, so that generic code can read,
 * write and name them without knowing the types.
 */
#include "game/common/config/BallConfigs.h"

namespace game {

// The names must match the struct members exactly, odd spellings included, since they also serve
// as keys. A new member needs an entry here too, or code that goes through Fields() does not see
// it.
RECORD_FIELDS(KWGameplayTweaksConfig, mcUpVelocity, Gravity, startDrag, finalDrag, IsNewDrag)
RECORD_FIELDS(PlayerControlls, sensitivty, damping)
RECORD_FIELDS(VTL_BallConfigs, colliderType)
RECORD_FIELDS(VTL_BallRotationRotation, rotateBallOnFalling, spinEulerXMin, spinEulerXMax, spinEulerYMin, spinEulerYMax,
              spinEulerZMin, spinEulerZMax, feverSpinMultiplier, feverSpinDuration)
RECORD_FIELDS(VTL_BallAnimation, BallSquashAnimationEnabled, BallStretchAnimationEnabled, VTLSplashEnabled,
              bounceSquashScaleHorizontal, bounceSquashScaleVertical, maxAirStretchScaleHorizontal,
              maxAirStretchScaleVertical, airStretchResponse, bounceSquashOutDuration, bounceProbeDistance)
RECORD_FIELDS(VTL_BallVFX, vfxVariant)
RECORD_FIELDS(SplashParticleConfig, YOffset, Duration, Delay, PersistentDecals, MaxDecals)
RECORD_FIELDS(NewSplatterVisualsConfig, IsEnabled, UnifiedProjectorSplash)
RECORD_FIELDS(FeverVFXConfig, EnableColorTweening)
RECORD_FIELDS(FeverCameraShakeConfig, IsEnabled, Type, Intensity, Duration, Frequency)

}  // namespace game
