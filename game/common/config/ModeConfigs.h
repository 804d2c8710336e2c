#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// Score, lives, revives and the endless tower. Field names are keys of the tuning.
namespace game {

// Collects the points of rings that the ball passes in a row. They are added to the score when the ball lands.
struct VTL_ScoreStreak {
  bool levelScore = false;
  std::vector<int> tierPlatforms = {1, 3, 5, 7, 9};  // number of rings in a row for each tier
  std::vector<std::string> tierColors = {"#1FE62F", "#1BB9A8", "#0070FF", "#7F00FF", "rainbow"};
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

// Lives in a level. Each deadly hit costs one; the hit that costs the last one ends the run.
struct KWZLifeSystemConfig {
  bool EnabledForBOSS = true;
  bool EnabledForNormal = false;
  int StartLives = 3;
  bool HitVignette = true;
  static const base::Record& Fields();
};

struct ReviveAmountsConfig {
  int MaxAmount = 1;  // revives in one level
  static const base::Record& Fields();
};

struct EndlessModeConfig {
  bool IsEnabled = false;
  bool ColorSwitch = false;
  bool SetAsDefaultState = false;
  bool WorldChange = false;
  static const base::Record& Fields();
};

}  // namespace game
