#pragma once
#include <string>

#include "base/Record.h"
#include "game/common/config/Config.h"

// The map of the world. Field names are keys: for VortelWorldMapConfig in the tuning, for all other records in
// assets/tables/world/world.json.
namespace game {

// When the world map opens, and how much of a country each level fills. The player earns each worldMapFillPoint, in
// percent of the country, by completing the worldMapFillPercent of the same number. The points add up: a won level
// earns all four.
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
  // Above 0: on the day after the player has won a country, rivals attack up to this many times, even without a common
  // border, and never at other times. 0: rivals attack the neighbours of their own countries in each step of the
  // simulation.
  int mostAttacksOnUserPerDay = 0;
  int minimumUserCountriesBeforeAttacks = 0;  // countries that the player must own before these daily attacks begin
  static const base::Record& Fields();
};

struct WorldV3ContinentSegmentationConfig {
  bool isEnabled = true;
  int firstTimeAppearance = 0;
  // Share of the countries on the open continents that the player must own before the next continent opens.
  float countriesToOwnRequirementPercentage = 0.75f;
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
