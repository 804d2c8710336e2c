#include "game/config/MetaConfigs.h"

namespace game {

RECORD_FIELDS(SagaMapReworkConfig, IsEnabled)
RECORD_FIELDS(SagaMapScrollConfig, isEnabled, touchSensitivity, mouseSensitivityFactor, touchDeceleration,
              moveVelocityClamp)
RECORD_FIELDS(KWZSagaMapZoningConfig, SagaMapZoning, AppearLevel)
RECORD_FIELDS(SkipSagaMapConfig, IsEnabled)
RECORD_FIELDS(VTL_SkipSagaMapOnFirstLevels, isEnabled, levelCount)
RECORD_FIELDS(KWZMissionConfig, Mission, AppearLevel, IgnoreUnlockedAtLevel, BoosterMaxQuantity, CanRVBuyBoosters,
              RVBuyBoosterQuantity, CollectibleObjectiveCount, ShowCompleted, ShowLeaveMissionButton,
              AutoContinueWinScreen, AutoContinueWinScreenDuration, UseCustomReviveScreen,
              CustomReviveScreenOncePerLevel, UncompleteMissionsOnNoMoreBooster, OnFailFS, OnFinishFailFS,
              OnFinishWinFS, SkippableBoosterPopup)
RECORD_FIELDS(SingularMissionsConfig, IsEnabled, FirstTimeAppearLevel, MaxReward, BounceCountOverrideMinimum,
              BreakPlatformsOverrideMinimum, CompleteLevelsOverrideMinimum, ScorePointsOverrideMinimum,
              UseBoostersOverrideMinimum)
RECORD_FIELDS(VTL_SingularMissionExtensions, CollapseBufferDuration)
RECORD_FIELDS(KWZRaceModeRemoteConfig, RaceMode, RaceModeRacersMinTimePerLevel, RaceModeRacersMaxTimePerLevel,
              FreeRaceMode, RaceModeAskStart, RaceModeAskLevelCountOnRefused, RaceModeAskLevelCountOnAccepted,
              RaceModeUIDuringGameplay)
RECORD_FIELDS(ReviveAmountsConfig, MaxAmount)
RECORD_FIELDS(KWZLetterCollectionConfig, LetterCollection, FirstTimeAppearLevel, AppearLevelInterval)
RECORD_FIELDS(KWZLeagueConfig, Enabled, AbbreviateNumbers, MaxNameCharacters, UseProfilePicture, TestProgress,
              UseCTAInfoScreen)
RECORD_FIELDS(WorldLeaderboardConfig, IsEnabled, AppearLevel, StartingRank)
RECORD_FIELDS(VTL_SkinConfig, startingSkinId)
RECORD_FIELDS(SkinRewardButtons, Type)
RECORD_FIELDS(CurrencyConfig, CoinsEnabled)
RECORD_FIELDS(VortelMasterConfig, IsMasterEnabled, masterUnlockLevel, IsMasterDefault, amountEnergyReward,
              amountEnergyNOAD, timeEnergyReward, economyID, raidDataID, betMultiplierUnlockLevel,
              symbolEventUnlockLevel, IsSymbolEventEnabled, energyPacks)
RECORD_FIELDS(VortelMasterADConfig, IsMasterBannerEnabled, IsShieldBlockedRVEnabled, IsRevengeRVEnabled,
              IsStealRVEnabled)
RECORD_FIELDS(VortelMasterASMRConfig, IsAsmrEnabled)
RECORD_FIELDS(VortelMasterAutoplayConfig, IsAutoplayEnabled, IsOverrideEconomy)
RECORD_FIELDS(VortelWorldMapConfig, IsWorldMapEnabled, worldMapUnlockCount, worldMapUnlockLevel, worldMapFillPercent0,
              worldMapFillPercent1, worldMapFillPercent2, worldMapFillPercent3, worldMapFillPoint0, worldMapFillPoint1,
              worldMapFillPoint2, worldMapFillPoint3)
RECORD_FIELDS(WorldV3Config, isEnabled, firstTimeAppearance, firstTimeUserExperienceGamesCount, paintbucketFillAmount,
              stepSimulationPerGamesCount, userMaxLoseCountriesCountPerStep, opponentStartCount,
              userShieldsLostPerAttackAttempt, userShieldReplenishDurationHours, isOpponentEnabled,
              isRespawnOpponentsEnabled, opponentAttackCountPerPool, IsQuestsEnabled,
              minimumUserCountriesBeforeQuestsEnabled, questDurationMinutes, questIntervalHours, baseYield,
              yieldAddPerUpgradeLevel, opponentCountriesToBreakOff, loseCountriesWhenBreakingOff,
              levelEndPaintBucketFirstTimeAppearance, levelEndPaintbucketShowInterval, countryFillingMinimumPercentage,
              countryFillingBasePointsFirstCountry, countryFillingGrowthRate, isUsaDividedInStates)
RECORD_FIELDS(WorldV3ContinentSegmentationConfig, isEnabled, firstTimeAppearance, countriesToOwnRequirementPercentage)
RECORD_FIELDS(CountryMilestonesConfig, isEnabled, firstTimeAppearance, contentJson, overfillCoinsAmountPerPercentage,
              useSingleGift)
RECORD_FIELDS(PaintBucketInMainMenuConfig, isEnabled, firstTimeAppearance, fillAmount, gamesPlayedIntervalToShow)
RECORD_FIELDS(GoldenShieldConfig, IsEnabled, FirstTimeAppearance, DurationInSeconds)

}  // namespace game
