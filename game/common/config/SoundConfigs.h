#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Sound and haptics. Field names are keys of the tuning.
namespace game {

struct SoundsList {
  int ListNumber = 0;
  bool RotatingSound = false;
  bool FeverBreakSound = false;
  float PassPitchFactor = 1;  // how fast the pitch rises from ring to ring
  static const base::Record& Fields();
};

struct SoundConfig {
  bool IsEnabled = true;  // the settings screen shows the switch
  bool IsOn = true;       // default until the player changes the setting
  static const base::Record& Fields();
};

struct HapticConfig {
  bool IsEnabled = true;  // the settings screen shows the switch
  bool ON = true;         // default until the player changes the setting
  bool FORCE_ON = false;
  static const base::Record& Fields();
};

struct HapticsV1Config {
  bool IsEnabled = false;
  float AndroidHapticCooldown = 0.25f;  // shortest time between two vibrations, in seconds
  static const base::Record& Fields();
};

}  // namespace game
