#pragma once
#include "base/Record.h"
#include "game/config/Config.h"

// Sound and haptics. Field names are keys of the remote configuration.
namespace game {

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
