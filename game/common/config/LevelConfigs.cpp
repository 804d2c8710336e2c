/*
 * Lists the members of the level tuning records for base::Record: which levels appear and where,
 * how long they are and how hard. The code holds no level logic; it only makes the members
 * reachable by name, for example for ConfigTexts.
 */
#include "game/common/config/LevelConfigs.h"

namespace game {

// Spelling and case must follow each struct, and they differ between similar records:
// ZNT_LevelsTest has LevelGroupindex, the handmade levels have HandMadeLevelGroupIndex, and some
// switches are called isEnabled, others Enabled. Making them uniform would also change the keys of
// the tuning.
RECORD_FIELDS(KWZRemoteConfig, SagaMap, SagaMapLevelGroupIndex, ChestRoom, ChestRoomAppearLevel, BossLevels,
              BonusLevels)
RECORD_FIELDS(KWZExoticLevelsRemoteConfig, ExoticLevelsStart, ExoticLevelsSeparation, ASMRgroupIndex, BOSSgroupIndex,
              ASMRMinimumLevel, BossMinimumLevel)
RECORD_FIELDS(KWZThematicsLevelsConfig, FirstLevel, AllBonusLevels, FirstLevelGroupIndex, AllBonusLevelGroupIndex)
RECORD_FIELDS(KWZHandMadeLevels20to30, Enabled, HandMadeLevelGroupIndex, From, To)
RECORD_FIELDS(KWZHandMadeLevels31to40, Enabled, HandMadeLevelGroupIndex, From, To)
RECORD_FIELDS(ZNT_LevelsTest, Enabled, LevelGroupindex, From, To)
RECORD_FIELDS(VTL_DataDrivenLevelsConfig, isEnabled)
RECORD_FIELDS(LevelLength, Factor)
RECORD_FIELDS(KWZNewLevelsConfig, platformOffset, IsNewPlatformOffset)
RECORD_FIELDS(ClassicPoolsDifficultyConfig, Enabled, CurveLevelOffset, HardRingMultiplier, MinimumEasyRingShare,
              LengthMultiplier)
RECORD_FIELDS(VTL_DynamicDifficultyConfig, isEnabled, newUsersOnly, fromLevel, toLevel, adaptive, earlyLevelsTo,
              pityFailsEarly, pityFailsLate, historyLength, gracePeriod, nearMissProgress, raiseTrend, lowerTrend,
              maxAssist, staticAssist, staticFromLevel, staticToLevel, easyTarget1, easyTarget2, easyTarget3,
              hardTarget1, hardTarget2, hardTarget3, hardPoints1, hardPoints2, hardPoints3, bonusHardPoints1,
              bonusHardPoints2, bonusHardPoints3, easyOrder, hardOrder, bonusHardOrder, mode, deathRingBonus,
              feverRings, feverWindowAt, maxChallenge, challengeFromLevel, challengeMaxScore)

}  // namespace game
