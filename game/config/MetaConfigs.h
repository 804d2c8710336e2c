#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/config/Config.h"

// What the player does between levels. Field names are keys of the remote configuration.
namespace game {

// ---- Map ----

struct SagaMapReworkConfig {
  bool IsEnabled = true;
  static const base::Record& Fields();
};

struct SagaMapScrollConfig {
  bool isEnabled = false;
  float touchSensitivity = 0.15f;
  float mouseSensitivityFactor = 0.5f;
  float touchDeceleration = 0.965f;
  std::vector<float> moveVelocityClamp = {-1.3f, 1.3f};  // least, most
  static const base::Record& Fields();
};

struct KWZSagaMapZoningConfig {
  bool SagaMapZoning = false;
  int AppearLevel = 0;
  static const base::Record& Fields();
};

struct SkipSagaMapConfig {
  bool IsEnabled = false;
  static const base::Record& Fields();
};

struct VTL_SkipSagaMapOnFirstLevels {
  bool isEnabled = false;
  int levelCount = 1;
  static const base::Record& Fields();
};

// ---- Missions and race ----

// Missions, and the boosters that they use.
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

// One small task at a time, beside the levels.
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
  float CollapseBufferDuration = 2;  // seconds
  static const base::Record& Fields();
};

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

struct ReviveAmountsConfig {
  int MaxAmount = 1;  // revives in one level
  static const base::Record& Fields();
};

// ---- Collections, leagues, skins ----

struct KWZLetterCollectionConfig {
  bool LetterCollection = true;
  int FirstTimeAppearLevel = 1;
  int AppearLevelInterval = 0;
  static const base::Record& Fields();
};

struct KWZLeagueConfig {
  bool Enabled = true;
  bool AbbreviateNumbers = true;
  int MaxNameCharacters = 9;
  bool UseProfilePicture = true;
  bool TestProgress = false;
  bool UseCTAInfoScreen = false;
  static const base::Record& Fields();
};

struct WorldLeaderboardConfig {
  bool IsEnabled = true;
  int AppearLevel = 0;
  int StartingRank = 15000;
  static const base::Record& Fields();
};

struct VTL_SkinConfig {
  int startingSkinId = -1;  // none
  static const base::Record& Fields();
};

struct SkinRewardButtons {
  int Type = 2;
  static const base::Record& Fields();
};

struct CurrencyConfig {
  bool CoinsEnabled = true;
  static const base::Record& Fields();
};

// ---- Master mode ----

struct VortelMasterConfig {
  bool IsMasterEnabled = false;
  int masterUnlockLevel = 15;
  bool IsMasterDefault = false;
  int amountEnergyReward = 10;
  int amountEnergyNOAD = 50;
  int timeEnergyReward = 21600;  // seconds
  std::string economyID = "col_default2";
  std::string raidDataID = "Raid_default";
  int betMultiplierUnlockLevel = 2;
  int symbolEventUnlockLevel = 2;
  bool IsSymbolEventEnabled = true;
  std::vector<int> energyPacks = {25, 70, 200, 400, 1200, 2800};
  static const base::Record& Fields();
};

struct VortelMasterADConfig {
  bool IsMasterBannerEnabled = true;
  bool IsShieldBlockedRVEnabled = false;
  bool IsRevengeRVEnabled = false;
  bool IsStealRVEnabled = false;
  static const base::Record& Fields();
};

struct VortelMasterASMRConfig {
  bool IsAsmrEnabled = false;
  static const base::Record& Fields();
};

struct VortelMasterAutoplayConfig {
  bool IsAutoplayEnabled = false;
  bool IsOverrideEconomy = true;
  static const base::Record& Fields();
};

// ---- World map ----

// When the world map opens, and how much of a country each level fills.
struct VortelWorldMapConfig {
  bool IsWorldMapEnabled = false;
  int worldMapUnlockCount = 1;
  int worldMapUnlockLevel = 0;
  float worldMapFillPercent0 = 0;
  float worldMapFillPercent1 = 35;
  float worldMapFillPercent2 = 75;
  float worldMapFillPercent3 = 100;
  float worldMapFillPoint0 = 1;
  float worldMapFillPoint1 = 3;
  float worldMapFillPoint2 = 5;
  float worldMapFillPoint3 = 10;
  static const base::Record& Fields();
};

// Countries, rivals and quests.
struct WorldV3Config {
  bool isEnabled = true;
  int firstTimeAppearance = 0;
  int firstTimeUserExperienceGamesCount = 3;
  float paintbucketFillAmount = 0.15f;
  int stepSimulationPerGamesCount = 9;
  int userMaxLoseCountriesCountPerStep = 1;
  int opponentStartCount = 6;
  int userShieldsLostPerAttackAttempt = 1;
  int userShieldReplenishDurationHours = 3;
  bool isOpponentEnabled = false;
  bool isRespawnOpponentsEnabled = false;
  int opponentAttackCountPerPool = 1;
  bool IsQuestsEnabled = false;
  int minimumUserCountriesBeforeQuestsEnabled = 1;
  int questDurationMinutes = 15;
  int questIntervalHours = 6;
  int baseYield = 10;
  int yieldAddPerUpgradeLevel = 5;
  int opponentCountriesToBreakOff = 15;
  int loseCountriesWhenBreakingOff = 5;
  int levelEndPaintBucketFirstTimeAppearance = 0;
  int levelEndPaintbucketShowInterval = 0;
  float countryFillingMinimumPercentage = 0.03f;
  int countryFillingBasePointsFirstCountry = 1000;
  float countryFillingGrowthRate = 1.2f;
  bool isUsaDividedInStates = false;
  static const base::Record& Fields();
};

struct WorldV3ContinentSegmentationConfig {
  bool isEnabled = true;
  int firstTimeAppearance = 0;
  float countriesToOwnRequirementPercentage = 0.75f;  // of the open continents, before the next one opens
  static const base::Record& Fields();
};

struct CountryMilestonesConfig {
  bool isEnabled = true;
  int firstTimeAppearance = 0;
  std::string contentJson =
      R"({"gifts":[)"
      R"({"prizes":[)"
      R"({"chance":50,"prize":{"c":"CO_Multiplier","q":25}},{"chance":0,"prize":{"c":"GE","q":6}},)"
      R"({"chance":30,"prize":{"c":"CO_Multiplier","q":5}},{"chance":0,"prize":{"c":"GE","q":3}},)"
      R"({"chance":20,"prize":{"c":"CO_Multiplier","q":75}},{"chance":0,"prize":{"c":"SK","q":1}})"
      R"(]},)"
      R"({"prizes":[)"
      R"({"chance":45,"prize":{"c":"CO_Multiplier","q":25}},{"chance":4,"prize":{"c":"GE","q":6}},)"
      R"({"chance":25,"prize":{"c":"CO_Multiplier","q":5}},{"chance":10,"prize":{"c":"GE","q":3}},)"
      R"({"chance":15,"prize":{"c":"CO_Multiplier","q":75}},{"chance":1,"prize":{"c":"SK","q":1}})"
      R"(]})"
      R"(]})";
  int overfillCoinsAmountPerPercentage = 1;
  bool useSingleGift = false;
  static const base::Record& Fields();
};

struct PaintBucketInMainMenuConfig {
  bool isEnabled = true;
  int firstTimeAppearance = 4;
  float fillAmount = 0.15f;  // share of a country
  int gamesPlayedIntervalToShow = 0;
  static const base::Record& Fields();
};

struct GoldenShieldConfig {
  bool IsEnabled = true;
  int FirstTimeAppearance = 0;
  int DurationInSeconds = 259200;
  static const base::Record& Fields();
};

}  // namespace game
