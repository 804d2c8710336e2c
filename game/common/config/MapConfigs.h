#pragma once
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// The map of levels. Field names are keys of the tuning.
namespace game {

struct SagaMapReworkConfig {
  bool IsEnabled = true;
  static const base::Record& Fields();
};

struct SagaMapScrollConfig {
  bool isEnabled = false;
  float touchSensitivity = 0.15f;
  float mouseSensitivityFactor = 0.5f;
  float touchDeceleration = 0.965f;
  std::vector<float> moveVelocityClamp = {-1.3f, 1.3f};  // lowest and highest scroll speed, in world units per 1/60 s
  static const base::Record& Fields();
};

struct KWZSagaMapZoningConfig {
  bool SagaMapZoning = false;
  int AppearLevel = 0;
  static const base::Record& Fields();
};

struct SkipSagaMapConfig {
  bool IsEnabled = false;
  static const base::Record& Fields();
};

struct VTL_SkipSagaMapOnFirstLevels {
  bool isEnabled = false;
  int levelCount = 1;
  static const base::Record& Fields();
};

}  // namespace game
