#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// How the ball moves, and which traces it leaves. Field names are keys of the tuning.
namespace game {

// How the ball falls and bounces.
struct KWGameplayTweaksConfig {
  float mcUpVelocity = 60;  // speed of a bounce
  int Gravity = 120;
  float startDrag = 1.8f;  // air damping at the top of the tower
  float finalDrag = 1.4f;  // air damping at the bottom of the tower
  bool IsNewDrag = false;  // false: the ball ignores startDrag and finalDrag
  static const base::Record& Fields();
};

// How the tower turns with the player's finger.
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
  float Duration = 2.5f;  // seconds for fading
  float Delay = 6;        // seconds before the splat fades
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

}  // namespace game
