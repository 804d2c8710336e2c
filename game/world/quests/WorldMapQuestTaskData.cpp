#include "game/world/quests/WorldMapQuestTaskData.h"

#include <algorithm>

#include "base/Time.h"
#include "game/world/ServiceLocator.h"

namespace game {
using namespace base;

ENUM_NAMES(WorldMapQuestTasks, Undefined, KillNumberOfEnemies, CaptureTerritory, UseXTimesColorPump, GetXCoins,
           FindAndUseAFeverPowerup, FindAndUseADefencePowerup, FindAndUseAEaglePowerup, StayOutsideOfTheTerritory,
           BecomeTheKing, KillTheKing, DoubleKill, TripleKill)
RECORD_FIELDS(WorldMapQuestTaskData, Task, Event, Min, Max, TaskDescription, TaskProgressDescription)
RECORD_FIELDS(WorldMapQuestActiveTaskData, Task, CountryIndex, RequiredCount, CurrentCount, IsApproved, QuestOfferDate,
              QuestOfferEndDate, IsClaimed, IsCompletedInPrevSession)
RECORD_FIELDS(WorldMapQuestConfigData, AllowFillCountryInATask, InitialChance, ChanceIncRate, QuestOfferDurationInMins,
              RespawnTimeInSecs, FirstQuest, SupportedQuests)

WorldMapQuestActiveTaskData::WorldMapQuestActiveTaskData(WorldMapQuestTasks task, int countryIndex, int requiredCount,
                                                         int durationInMinutes)
    : Task(task),
      CountryIndex(countryIndex),
      RequiredCount(requiredCount),
      QuestOfferDate(ServiceLocator::TimeProvider().UtcNow().UnixSeconds()),
      QuestOfferEndDate(QuestOfferDate + durationInMinutes * std::int64_t{60}) {}

bool WorldMapQuestActiveTaskData::IsCompleted() const {
  return IsApproved && (CurrentCount >= RequiredCount || IsCompletedInPrevSession);
}
double WorldMapQuestActiveTaskData::GetLeftSeconds() const {
  const std::int64_t left = QuestOfferEndDate - ServiceLocator::TimeProvider().UtcNow().UnixSeconds();
  return static_cast<double>(std::max(std::min(left, QuestOfferEndDate - QuestOfferDate), std::int64_t{0}));
}

}  // namespace game
