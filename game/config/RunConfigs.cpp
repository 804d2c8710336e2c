#include "game/config/RunConfigs.h"

#include "game/flow/FeatureManager.h"

namespace game {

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
RECORD_FIELDS(BonusEndConfig, IsEnabled, FirstTimeAppearLevel, OverrideFor30Platforms)
RECORD_FIELDS(BonusEndContinue, IsEnabled, AutoHide, CloseType)
RECORD_FIELDS(BonusEndProgress, IsEnabled, StartSteps, IncreaseSteps)
RECORD_FIELDS(BonusEndRace, IsEnabled)
RECORD_FIELDS(EndPlatformBreakConfig, IsEnabled, CanBounce, CanBreakThrough, UseGeneratedFinishPlatform)
RECORD_FIELDS(VTL_LevelFinishFeelConfig, enabled)
RECORD_FIELDS(VTL_ScoreStreak, levelScore, tierPlatforms, tierColors, multiplierScore, multiplierBankDelay)
RECORD_FIELDS(ComboTextRaritiesConfig, Enabled)
RECORD_FIELDS(VTL_SimplerUIConfig_Extensions, ScoreTextOnPlatformPass, ShowHighScore)
RECORD_FIELDS(KWZLifeSystemConfig, EnabledForBOSS, EnabledForNormal, StartLives, HitVignette)
RECORD_FIELDS(EndlessModeConfig, IsEnabled, ColorSwitch, SetAsDefaultState, WorldChange)
RECORD_FIELDS(ImprovedGraphicsConfig, IsEnabled, ImprovedGameplayGraphicsEnabled, ImprovedGameplayGraphicsV2Enabled,
              FogEnabled, CloudsEnabled, FlatShadingEnabled, FlatShadingShininess, ClassicBgParticlesEnabled,
              BgParticleAlpha, BgParticleRate, BgGradientRange)
RECORD_FIELDS(GraphicSettingsConfig, bonusEndMultipliersOnPlatforms, dynamicSunlight,
              useColoredBonusEndMultiplierLabels, worldSpacePlayerTrail, smoothPlayerTrail, bonusEndBlinkLabel,
              bonusEndBlinkPlatform)
RECORD_FIELDS(ColorSchemesConfig, colorSchemeIndex)
RECORD_FIELDS(GameBackgroundConfig, Index)
RECORD_FIELDS(MainCameraConfig, InitialAngle, InitialPosition, DirLightAttached, OffsetY, FOV)
RECORD_FIELDS(KWZHighAngleCameraConfig, HighAngleCamera, Angle, VerticalOffset)
RECORD_FIELDS(KWZAutoQualitySettingsConfig, AutoQualitySettings, QualityLevel, AdaptiveShadows, ShadowDistance,
              ShadowLightEuler, MinRamMB, MinCores, MinCpuGhz, DetachShadowLight, ForceLightAngle)
RECORD_FIELDS(SoundsList, ListNumber, RotatingSound, FeverBreakSound, PassPitchFactor)
RECORD_FIELDS(SoundConfig, IsEnabled, IsOn)
RECORD_FIELDS(HapticConfig, IsEnabled, ON, FORCE_ON)
RECORD_FIELDS(HapticsV1Config, IsEnabled, AndroidHapticCooldown)

static bool WithFeature(bool field) { return field && FeatureManager::Config().ImprovedGraphics; }
bool ImprovedGraphicsConfig::UseImprovedGameplayGraphics() const {
  return WithFeature(ImprovedGameplayGraphicsEnabled);
}
bool ImprovedGraphicsConfig::UseImprovedGameplayGraphicsV2() const {
  return WithFeature(ImprovedGameplayGraphicsV2Enabled);
}
bool ImprovedGraphicsConfig::HasImprovedGameplayGraphics() const {
  return UseImprovedGameplayGraphics() || UseImprovedGameplayGraphicsV2();
}
bool ImprovedGraphicsConfig::UseFog() const { return WithFeature(FogEnabled); }
bool ImprovedGraphicsConfig::UseClouds() const { return WithFeature(CloudsEnabled); }
bool ImprovedGraphicsConfig::UseFlatShading() const { return WithFeature(FlatShadingEnabled); }
bool ImprovedGraphicsConfig::UseClassicBgParticles() const { return WithFeature(ClassicBgParticlesEnabled); }

}  // namespace game
