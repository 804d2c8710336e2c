#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// What is to be done for a country.
enum class WorldMapQuestTasks {
  Undefined = 0,
  KillNumberOfEnemies = 1,
  CaptureTerritory = 2,
  UseXTimesColorPump = 3,
  GetXCoins = 4,
  FindAndUseAFeverPowerup = 5,
  FindAndUseADefencePowerup = 6,
  FindAndUseAEaglePowerup = 7,
  StayOutsideOfTheTerritory = 8,
  BecomeTheKing = 9,
  KillTheKing = 10,
  DoubleKill = 11,
  TripleKill = 12,
};
const base::EnumNames& NamesOf(WorldMapQuestTasks);

// One that can be given, in assets/tables/quests.json.
struct WorldMapQuestTaskData {
  WorldMapQuestTasks Task = WorldMapQuestTasks::Undefined;
  std::string Event = {};  // of a run, that it counts: see SingularMissionsManager::Report
  int Min = 0, Max = 0;    // how often: from Min up to Max, without it
  std::string TaskDescription = "{0} completed.", TaskProgressDescription = "{0}s";  // or the names of texts
  static const base::Record& Fields();
};

// One that was given.
struct WorldMapQuestActiveTaskData {
  WorldMapQuestTasks Task = WorldMapQuestTasks::Undefined;
  int CountryIndex = -1;
  int RequiredCount = 0, CurrentCount = 0;
  bool IsApproved = false;                                 // it counts
  std::int64_t QuestOfferDate = 0, QuestOfferEndDate = 0;  // UTC, in seconds
  bool IsClaimed = false, IsCompletedInPrevSession = false;

  WorldMapQuestActiveTaskData() = default;
  WorldMapQuestActiveTaskData(WorldMapQuestTasks task, int countryIndex, int requiredCount, int durationInMinutes);
  bool IsCompleted() const;
  double GetLeftSeconds() const;  // never below 0
  static const base::Record& Fields();
};

struct WorldMapQuestConfigData {
  bool AllowFillCountryInATask = false;
  float InitialChance = 0.25f, ChanceIncRate = 0.25f;
  int QuestOfferDurationInMins = 30, RespawnTimeInSecs = 8;
  WorldMapQuestTaskData FirstQuest;
  std::vector<WorldMapQuestTaskData> SupportedQuests;
  static const base::Record& Fields();
};

}  // namespace game
