#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Names of tasks in stored data and in the table. They do not tell what the player has to do: see `Event`.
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

// A task that quests can have, from assets/tables/world/quests.json.
struct WorldMapQuestTaskData {
  WorldMapQuestTasks Task = WorldMapQuestTasks::Undefined;
  // The counted event of SingularMissionsManager::Report. Winning the quest's level also completes the task.
  std::string Event = {};
  int Min = 0, Max = 0;  // required count: Min if both are equal, else a random number from Min to Max - 1
  // Keys of texts, or texts. {0} is the required count in the first, and the count so far in the second.
  std::string TaskDescription = "{0} completed.", TaskProgressDescription = "{0}s";
  static const base::Record& Fields();
};

// A task with its progress.
struct WorldMapQuestActiveTaskData {
  WorldMapQuestTasks Task = WorldMapQuestTasks::Undefined;
  int CountryIndex = -1;
  int RequiredCount = 0, CurrentCount = 0;
  bool IsApproved = false;                                 // set for each new task; otherwise no progress counts
  std::int64_t QuestOfferDate = 0, QuestOfferEndDate = 0;  // UTC, in seconds
  bool IsClaimed = false, IsCompletedInPrevSession = false;

  WorldMapQuestActiveTaskData() = default;
  WorldMapQuestActiveTaskData(WorldMapQuestTasks task, int countryIndex, int requiredCount, int durationInMinutes);
  bool IsCompleted() const;
  double GetLeftSeconds() const;  // at least 0
  static const base::Record& Fields();
};

// The table assets/tables/world/quests.json. The game reads only `SupportedQuests`.
struct WorldMapQuestConfigData {
  bool AllowFillCountryInATask = false;
  float InitialChance = 0.25f, ChanceIncRate = 0.25f;
  int QuestOfferDurationInMins = 30, RespawnTimeInSecs = 8;
  WorldMapQuestTaskData FirstQuest;
  std::vector<WorldMapQuestTaskData> SupportedQuests;
  static const base::Record& Fields();
};

}  // namespace game
