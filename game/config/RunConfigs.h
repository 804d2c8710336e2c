#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/config/Config.h"

// How a level runs, looks and sounds. Field names are keys of the remote configuration.
namespace game {

// ---- The ball ----

// How the ball falls and bounces.
struct KWGameplayTweaksConfig {
  float mcUpVelocity = 60;  // of a bounce
  int Gravity = 120;
  float startDrag = 1.8f;  // air damping at the top of the tower
  float finalDrag = 1.4f;  // at its bottom
  bool IsNewDrag = false;
  static const base::Record& Fields();
};

// How the view follows the finger.
struct PlayerControlls {
  float sensitivty = 1;
  float damping = 999;
  static const base::Record& Fields();
};

// The shape that touches rings.
struct VTL_BallConfigs {
  int colliderType = 0;  // 0: a sphere, otherwise a capsule
  static const base::Record& Fields();
};

// How the ball spins while it falls.
struct VTL_BallRotationRotation {
  bool rotateBallOnFalling = false;
  float spinEulerXMin = 0.5f;
  float spinEulerXMax = 1.5f;
  float spinEulerYMin = 0;
  float spinEulerYMax = 0;
  float spinEulerZMin = 0;
  float spinEulerZMax = 0;
  float feverSpinMultiplier = 3;
  float feverSpinDuration = 1.5f;
  static const base::Record& Fields();
};

// How the ball squashes on landing and stretches in the air.
struct VTL_BallAnimation {
  bool BallSquashAnimationEnabled = false;
  bool BallStretchAnimationEnabled = false;
  bool VTLSplashEnabled = false;
  float bounceSquashScaleHorizontal = 3;
  float bounceSquashScaleVertical = 0.25f;
  float maxAirStretchScaleHorizontal = 0.82f;
  float maxAirStretchScaleVertical = 1.45f;
  float airStretchResponse = 12;
  float bounceSquashOutDuration = 0.15f;
  float bounceProbeDistance = 2;
  static const base::Record& Fields();
};

struct VTL_BallVFX {
  int vfxVariant = 0;  // which set of fever effects
  static const base::Record& Fields();
};

// The splats that the ball leaves on rings.
struct SplashParticleConfig {
  float YOffset = 1.55f;
  float Duration = 2.5f;  // of the fading, in seconds
  float Delay = 6;        // seconds before it fades
  bool PersistentDecals = false;
  int MaxDecals = 20;
  static const base::Record& Fields();
};

struct NewSplatterVisualsConfig {
  bool IsEnabled = true;
  bool UnifiedProjectorSplash = false;
  static const base::Record& Fields();
};

struct FeverVFXConfig {
  bool EnableColorTweening = false;
  static const base::Record& Fields();
};

// The shake when a ring breaks in fever.
struct FeverCameraShakeConfig {
  bool IsEnabled = false;
  int Type = 0;  // a ShakeType
  float Intensity = 0.35f;
  float Duration = 0.18f;
  float Frequency = 25;
  static const base::Record& Fields();
};

// ---- The tower ----

struct TrunkStyle {
  float Scale = 1;
  float Transparency = 1;
  static const base::Record& Fields();
};

// How rings give way under the ball.
struct PlatformBounceConfig {
  bool fullPlatformBounce = false;
  bool IsEnabled = true;
  float AmplitudeMult = 1.5f;
  float XRadius = 10;
  float YRadius = 5;
  float ZRadius = 10;
  float BounceSpeed = 5;
  static const base::Record& Fields();
};

struct BallNewAnimationConfig {
  bool NewBouncingPlatforms = false;
  static const base::Record& Fields();
};

struct PlatformSpawnConfig {
  float OffsetFactor = 1;  // scales the distance from ring to ring
  static const base::Record& Fields();
};

// How the pieces of a broken ring fly.
struct PlatformDestructConfig {
  float DestructYForce = 1;
  float Duration = 1;
  float ChunkFanOut = 20;
  float CameraFanOut = 100;
  float SpinMultiplier = 1;
  static const base::Record& Fields();
};

struct StartPlatformDestroyableConfig {
  bool IsEnabled = true;
  static const base::Record& Fields();
};

struct BoostPowerUpNewModelConfig {
  bool IsEnabled = true;
  static const base::Record& Fields();
};

struct FeverBoosterArrowConfig {
  bool IsEnabled = true;
  static const base::Record& Fields();
};

// Coins in the gaps of rings.
struct CoinsCollecting {
  bool IsEnabled = false;
  int LayersInPlatform = 1;
  float DeltaOffset = 7;
  float FreqPerPlatform = 0.5f;
  int Value = 1;
  static const base::Record& Fields();
};

// ---- The end of a level ----

// The steps below the finish that multiply the score.
struct BonusEndConfig {
  bool IsEnabled = true;
  int FirstTimeAppearLevel = 0;
  bool OverrideFor30Platforms = true;
  static const base::Record& Fields();
};

// The offer to go on when the ball stops there.
struct BonusEndContinue {
  bool IsEnabled = false;
  bool AutoHide = false;
  int CloseType = 0;
  static const base::Record& Fields();
};

struct BonusEndProgress {
  bool IsEnabled = false;
  int StartSteps = 4;
  int IncreaseSteps = 3;
  static const base::Record& Fields();
};

struct BonusEndRace {
  bool IsEnabled = false;
  static const base::Record& Fields();
};

// The ball breaks through the finish.
struct EndPlatformBreakConfig {
  bool IsEnabled = false;
  bool CanBounce = true;
  bool CanBreakThrough = false;
  bool UseGeneratedFinishPlatform = false;
  static const base::Record& Fields();
};

// Slow motion, shakes and bursts at the finish.
struct VTL_LevelFinishFeelConfig {
  bool enabled = false;
  static const base::Record& Fields();
};

// ---- Score, lives and modes ----

// Points that pile up in a row and are banked together.
struct VTL_ScoreStreak {
  bool levelScore = false;
  std::vector<int> tierPlatforms = {1, 3, 5, 7, 9};  // rings in a row that reach each tier
  std::vector<std::string> tierColors = {"#1BB9A8", "#1FE62F", "#0070FF", "#7F00FF", "rainbow"};
  bool multiplierScore = false;
  float multiplierBankDelay = 0.5f;
  static const base::Record& Fields();
};

struct ComboTextRaritiesConfig {
  bool Enabled = false;
  static const base::Record& Fields();
};

struct VTL_SimplerUIConfig_Extensions {
  bool ScoreTextOnPlatformPass = false;
  bool ShowHighScore = false;
  static const base::Record& Fields();
};

// Hits that the ball survives within a level.
struct KWZLifeSystemConfig {
  bool EnabledForBOSS = true;
  bool EnabledForNormal = false;
  int StartLives = 3;
  bool HitVignette = true;
  static const base::Record& Fields();
};

struct EndlessModeConfig {
  bool IsEnabled = false;
  bool ColorSwitch = false;
  bool SetAsDefaultState = false;
  bool WorldChange = false;
  static const base::Record& Fields();
};

// ---- Look ----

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

  // Each also needs the feature flag ImprovedGraphics.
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
  int colorSchemeIndex = 4;  // which collection of colour schemes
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

// Tilts the camera of the run down by this angle and raises it.
struct KWZHighAngleCameraConfig {
  bool HighAngleCamera = true;
  int Angle = 13;
  int VerticalOffset = 10;
  static const base::Record& Fields();
};

// Shadows, and the devices that get them.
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

// ---- Sound and haptics ----

struct SoundsList {
  int ListNumber = 0;
  bool RotatingSound = false;
  bool FeverBreakSound = false;
  float PassPitchFactor = 1;  // how fast the pitch climbs from ring to ring
  static const base::Record& Fields();
};

struct SoundConfig {
  bool IsEnabled = true;  // the settings offer the switch
  bool IsOn = true;       // until the player decides
  static const base::Record& Fields();
};

struct HapticConfig {
  bool IsEnabled = true;  // the settings offer the switch
  bool ON = true;         // until the player decides
  bool FORCE_ON = false;
  static const base::Record& Fields();
};

struct HapticsV1Config {
  bool IsEnabled = false;
  float AndroidHapticCooldown = 0.25f;  // least seconds between two
  static const base::Record& Fields();
};

}  // namespace game
