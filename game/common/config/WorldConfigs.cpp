/*
 * Names the fields of the world map records, which are filled from two sources. The tuning
 * supplies VortelWorldMapConfig, while RemoteConfigsLoader reads the other records from the world
 * table as parts of one larger record. A renamed field must therefore be renamed in the source
 * that belongs to its record.
 */
#include "game/common/config/WorldConfigs.h"

namespace game {

// The percents and points work in pairs by their number. With the defaults, a level that ends at
// 80 percent earns 1 + 3 + 5 = 9 percent of a country, and a won level earns 19.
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
              countryFillingBasePointsFirstCountry, countryFillingGrowthRate, isUsaDividedInStates,
              mostAttacksOnUserPerDay, minimumUserCountriesBeforeAttacks)
RECORD_FIELDS(WorldV3ContinentSegmentationConfig, isEnabled, firstTimeAppearance, countriesToOwnRequirementPercentage)
RECORD_FIELDS(CountryMilestonesConfig, isEnabled, firstTimeAppearance, contentJson, overfillCoinsAmountPerPercentage,
              useSingleGift)
RECORD_FIELDS(PaintBucketInMainMenuConfig, isEnabled, firstTimeAppearance, fillAmount, gamesPlayedIntervalToShow)
RECORD_FIELDS(GoldenShieldConfig, IsEnabled, FirstTimeAppearance, DurationInSeconds)

}  // namespace game
