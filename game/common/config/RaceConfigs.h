#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Races. Field names are keys of the tuning.
namespace game {

struct KWZRaceModeRemoteConfig {
  bool RaceMode = true;
  float RaceModeRacersMinTimePerLevel = 180;  // seconds
  float RaceModeRacersMaxTimePerLevel = 360;
  bool FreeRaceMode = true;
  int RaceModeAskStart = 6;
  int RaceModeAskLevelCountOnRefused = 5;
  int RaceModeAskLevelCountOnAccepted = 15;
  bool RaceModeUIDuringGameplay = true;
  static const base::Record& Fields();
};

}  // namespace game
