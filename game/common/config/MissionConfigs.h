#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Missions with levels of their own, and small missions. Field names are keys of the tuning.
namespace game {

// Missions with levels of their own, and the boosters that the player wins in them.
struct KWZMissionConfig {
  bool Mission = false;
  int AppearLevel = 0;
  bool IgnoreUnlockedAtLevel = false;
  int BoosterMaxQuantity = 50;
  bool CanRVBuyBoosters = false;
  int RVBuyBoosterQuantity = 1;
  int CollectibleObjectiveCount = 15;
  bool ShowCompleted = true;
  bool ShowLeaveMissionButton = true;
  bool AutoContinueWinScreen = false;
  float AutoContinueWinScreenDuration = 3;
  bool UseCustomReviveScreen = true;
  bool CustomReviveScreenOncePerLevel = false;
  bool UncompleteMissionsOnNoMoreBooster = false;
  bool OnFailFS = true;
  bool OnFinishFailFS = true;
  bool OnFinishWinFS = true;
  bool SkippableBoosterPopup = false;
  static const base::Record& Fields();
};

// Small missions during the usual levels, such as "bounce 50 times". One mission runs at a time.
struct SingularMissionsConfig {
  bool IsEnabled = true;
  int FirstTimeAppearLevel = 4;
  int MaxReward = 1000;
  int BounceCountOverrideMinimum = 50;
  int BreakPlatformsOverrideMinimum = 25;
  int CompleteLevelsOverrideMinimum = 1;
  int ScorePointsOverrideMinimum = 500;
  int UseBoostersOverrideMinimum = 1;
  static const base::Record& Fields();
};

struct VTL_SingularMissionExtensions {
  // In seconds. When a run begins, the small mission disappears, but not before it was visible for this time.
  float CollapseBufferDuration = 2;
  static const base::Record& Fields();
};

}  // namespace game
