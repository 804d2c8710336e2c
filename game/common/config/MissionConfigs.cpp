/*
 * Lists the fields of the records for the missions with their own levels and for the small
 * missions.
 */
#include "game/common/config/MissionConfigs.h"

namespace game {

// Limits::Apply bounds some of these numbers after they are configured. For example, a
// BoosterMaxQuantity of 3 becomes 5, so that the largest prize of a mission still fits.
RECORD_FIELDS(KWZMissionConfig, Mission, AppearLevel, IgnoreUnlockedAtLevel, BoosterMaxQuantity, CanRVBuyBoosters,
              RVBuyBoosterQuantity, CollectibleObjectiveCount, ShowCompleted, ShowLeaveMissionButton,
              AutoContinueWinScreen, AutoContinueWinScreenDuration, UseCustomReviveScreen,
              CustomReviveScreenOncePerLevel, UncompleteMissionsOnNoMoreBooster, OnFailFS, OnFinishFailFS,
              OnFinishWinFS, SkippableBoosterPopup)
RECORD_FIELDS(SingularMissionsConfig, IsEnabled, FirstTimeAppearLevel, MaxReward, BounceCountOverrideMinimum,
              BreakPlatformsOverrideMinimum, CompleteLevelsOverrideMinimum, ScorePointsOverrideMinimum,
              UseBoostersOverrideMinimum)
RECORD_FIELDS(VTL_SingularMissionExtensions, CollapseBufferDuration)

}  // namespace game
