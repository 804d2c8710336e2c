#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Rings, the trunk, and the things on them. Field names are keys of the tuning.
namespace game {

struct TrunkStyle {
  float Scale = 1;
  float Transparency = 1;
  static const base::Record& Fields();
};

// How rings bend under the ball when it lands.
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
  float OffsetFactor = 1;  // scales the distance between rings, except in mission and bonus levels
  static const base::Record& Fields();
};

// How the pieces of a broken ring fly away.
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

// If disabled, levels are built without the boosts in their files. Mission and bonus levels keep them.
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

}  // namespace game
