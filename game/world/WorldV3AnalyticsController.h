#pragma once
#include "game/common/helpers/OfPlayer.h"

namespace game {
struct WorldV3ActiveQuestModel;
struct WorldV3ContinentModel;
struct WorldV3CountryModel;

// Analytics events of the world map.
class WorldV3AnalyticsController {
 public:
  // The number of countries with which the next continent opens, as OnCountryCompleted last reported it; -1 before.
  inline static OfPlayer<int> LastNeededCountries = -1;

  static void OnShowActivityLog();
  static void OnQuestStarted(const WorldV3ActiveQuestModel& quest);
  static void OnQuestCompleted(const WorldV3ActiveQuestModel& quest);
  static void OnCountryCompleted(const WorldV3CountryModel& country, int owned);  // `owned`: on its continent
  static void OnCountryUpgraded(const WorldV3CountryModel& country, int level);
  static void OnContinentUnlocked(const WorldV3ContinentModel& continent);
};

}  // namespace game
