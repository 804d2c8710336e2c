#pragma once
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// Colours, light, camera and the quality of the picture. Field names are keys of the tuning.
namespace game {

struct ImprovedGraphicsConfig {
  bool IsEnabled = true;
  bool ImprovedGameplayGraphicsEnabled = false;
  bool ImprovedGameplayGraphicsV2Enabled = true;
  bool FogEnabled = false;
  bool CloudsEnabled = true;
  bool FlatShadingEnabled = false;
  float FlatShadingShininess = 24;
  bool ClassicBgParticlesEnabled = false;
  float BgParticleAlpha = 0.35f;
  float BgParticleRate = 2;
  float BgGradientRange = 1;

  // These functions return false if the feature ImprovedGraphics is off in FeatureManager.
  bool UseImprovedGameplayGraphics() const;
  bool UseImprovedGameplayGraphicsV2() const;
  bool HasImprovedGameplayGraphics() const;
  bool UseFog() const;
  bool UseClouds() const;
  bool UseFlatShading() const;
  bool UseClassicBgParticles() const;
  static const base::Record& Fields();
};

struct GraphicSettingsConfig {
  bool bonusEndMultipliersOnPlatforms = true;
  bool dynamicSunlight = true;
  bool useColoredBonusEndMultiplierLabels = false;
  bool worldSpacePlayerTrail = false;
  bool smoothPlayerTrail = false;
  bool bonusEndBlinkLabel = true;
  bool bonusEndBlinkPlatform = false;
  static const base::Record& Fields();
};

struct ColorSchemesConfig {
  int colorSchemeIndex = 4;  // index of the collection of colour schemes
  static const base::Record& Fields();
};

struct GameBackgroundConfig {
  int Index = 1;
  static const base::Record& Fields();
};

struct MainCameraConfig {
  std::vector<float> InitialAngle = {33, 0, 0};
  std::vector<float> InitialPosition = {0, 39, -50};
  bool DirLightAttached = true;
  float OffsetY = 23;  // height above the ball
  float FOV = 58;
  static const base::Record& Fields();
};

// Tilts the camera of the run down by this angle, and raises it.
struct KWZHighAngleCameraConfig {
  bool HighAngleCamera = true;
  int Angle = 13;
  int VerticalOffset = 10;
  static const base::Record& Fields();
};

// Shadows. AdaptiveShadows switches them on for devices with at least the memory, cores and speed below.
struct KWZAutoQualitySettingsConfig {
  bool AutoQualitySettings = false;
  int QualityLevel = 0;
  bool AdaptiveShadows = false;
  int ShadowDistance = 120;
  std::vector<float> ShadowLightEuler = {50, 330, 0};
  int MinRamMB = 6000;
  int MinCores = 8;
  float MinCpuGhz = 2.2f;
  bool DetachShadowLight = true;
  bool ForceLightAngle = false;
  static const base::Record& Fields();
};

}  // namespace game
