/*
 * Lists the fields of the records for graphics, light and camera, and tells whether a graphics
 * effect is to be used. An effect needs both its own switch in ImprovedGraphicsConfig and the
 * feature ImprovedGraphics, which is read from FeatureManager at the time of the call. The answer
 * can therefore change although the record stays the same. IsEnabled of the record is not read by
 * these functions.
 */
#include "game/common/config/LookConfigs.h"

#include "game/common/config/FeatureManager.h"

namespace game {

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

static bool WithFeature(bool field) { return field && FeatureManager::Config().ImprovedGraphics; }
bool ImprovedGraphicsConfig::UseImprovedGameplayGraphics() const {
  // The field is tested first, so FeatureManager is not asked while the field is false.
  return WithFeature(ImprovedGameplayGraphicsEnabled);
}
bool ImprovedGraphicsConfig::UseImprovedGameplayGraphicsV2() const {
  return WithFeature(ImprovedGameplayGraphicsV2Enabled);
}
bool ImprovedGraphicsConfig::HasImprovedGameplayGraphics() const {
  // One of the two versions is enough. With the default record the first is false and the second
  // is true, so the result is the state of the feature.
  return UseImprovedGameplayGraphics() || UseImprovedGameplayGraphicsV2();
}
// FogEnabled is false by default, so there is no fog even when the feature is on; CloudsEnabled is
// true, so clouds follow the feature.
bool ImprovedGraphicsConfig::UseFog() const { return WithFeature(FogEnabled); }
bool ImprovedGraphicsConfig::UseClouds() const { return WithFeature(CloudsEnabled); }
bool ImprovedGraphicsConfig::UseFlatShading() const { return WithFeature(FlatShadingEnabled); }
bool ImprovedGraphicsConfig::UseClassicBgParticles() const { return WithFeature(ClassicBgParticlesEnabled); }

}  // namespace game
