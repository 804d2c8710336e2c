#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// What happens at the finish. Field names are keys of the tuning.
namespace game {

// The platforms below the finish that multiply the score.
struct BonusEndConfig {
  bool IsEnabled = true;
  int FirstTimeAppearLevel = 0;
  bool OverrideFor30Platforms = true;
  static const base::Record& Fields();
};

// The offer to continue when the ball stops on a platform that multiplies the score.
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

// The finish breaks when the ball lands on it.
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

}  // namespace game
