#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// Which level comes next, how long and how hard it is. Field names are keys of the tuning.
namespace game {

// ---- Choice of levels ----

// The map, its chests, and the levels between ordinary levels.
struct KWZRemoteConfig {
  bool SagaMap = true;
  int SagaMapLevelGroupIndex = 17;
  bool ChestRoom = true;
  int ChestRoomAppearLevel = 8;
  bool BossLevels = true;
  bool BonusLevels = true;
  static const base::Record& Fields();
};

// Where bonus and boss levels come; see ExoticLevelSchedule.
struct KWZExoticLevelsRemoteConfig {
  int ExoticLevelsStart = 10;
  int ExoticLevelsSeparation = 5;
  int ASMRgroupIndex = 1;
  int BOSSgroupIndex = 1;
  int ASMRMinimumLevel = 1;
  int BossMinimumLevel = 1;
  static const base::Record& Fields();
};

struct KWZThematicsLevelsConfig {
  bool FirstLevel = false;
  bool AllBonusLevels = false;
  int FirstLevelGroupIndex = 9;
  int AllBonusLevelGroupIndex = 10;
  static const base::Record& Fields();
};

struct KWZHandMadeLevels20to30 {
  bool Enabled = true;
  int HandMadeLevelGroupIndex = 18;
  int From = 18;
  int To = 30;
  static const base::Record& Fields();
};

struct KWZHandMadeLevels31to40 {
  bool Enabled = true;
  int HandMadeLevelGroupIndex = 19;
  int From = 29;
  int To = 40;
  static const base::Record& Fields();
};

struct ZNT_LevelsTest {
  bool Enabled = false;
  int LevelGroupindex = 22;
  int From = 1;
  int To = 10;
  static const base::Record& Fields();
};

// Lets the dynamic difficulty change levels. Levels that have both LevelData and classic rings (PlatformData) are then
// built from the LevelData.
struct VTL_DataDrivenLevelsConfig {
  bool isEnabled = false;
  static const base::Record& Fields();
};

// ---- Length and difficulty ----

struct LevelLength {
  float Factor = 1;  // scales the number of rings; does not shorten bonus and mission levels
  static const base::Record& Fields();
};

struct KWZNewLevelsConfig {
  // Distance between two rings while IsNewPlatformOffset is on. Bonus and mission levels keep their own distances.
  int platformOffset = 15;
  bool IsNewPlatformOffset = false;
  static const base::Record& Fields();
};

struct ClassicPoolsDifficultyConfig {
  bool Enabled = false;
  int CurveLevelOffset = 0;
  float HardRingMultiplier = 1;
  float MinimumEasyRingShare = 0;
  float LengthMultiplier = 1;
  static const base::Record& Fields();
};

// Makes levels easier for players that struggle, and harder for players that win easily.
struct VTL_DynamicDifficultyConfig {
  bool isEnabled = false;
  bool newUsersOnly = true;
  int fromLevel = 2;
  int toLevel = 100000;
  bool adaptive = true;
  int earlyLevelsTo = 20;
  int pityFailsEarly = 1;
  int pityFailsLate = 2;
  int historyLength = 8;
  int gracePeriod = 3;
  float nearMissProgress = 0.75f;
  float raiseTrend = -0.5f;
  float lowerTrend = 0.75f;
  int maxAssist = 3;
  int staticAssist = 0;
  int staticFromLevel = 2;
  int staticToLevel = 23;
  float easyTarget1 = 0.1f;
  float easyTarget2 = 0.3f;
  float easyTarget3 = 0.5f;
  float hardTarget1 = 0.1f;
  float hardTarget2 = 0.25f;
  float hardTarget3 = 0.5f;
  float hardPoints1 = 0.05f;
  float hardPoints2 = 0.1f;
  float hardPoints3 = 0.15f;
  float bonusHardPoints1 = 0.03f;
  float bonusHardPoints2 = 0.06f;
  float bonusHardPoints3 = 0.1f;
  std::string easyOrder = "obstacles,edgeSpikes,gap,spikes,fever";
  std::string hardOrder = "spikes,edgeSpikes,gap,obstacles";
  std::string bonusHardOrder = "gap,spikes,edgeSpikes,obstacles";
  std::string mode = "priority";
  float deathRingBonus = 1.5f;
  int feverRings = 4;
  float feverWindowAt = 0.1f;
  int maxChallenge = 0;
  int challengeFromLevel = 10;
  float challengeMaxScore = 0.38f;
  static const base::Record& Fields();
};

}  // namespace game
