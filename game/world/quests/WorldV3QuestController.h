#pragma once
#include <optional>
#include <vector>

#include "base/Time.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/WorldV3WorldOpenModel.h"
#include "game/world/quests/WorldMapQuestTaskData.h"
#include "game/world/state/WorldV3PickableCountries.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {

// A quest: one won level wins a distant country, within a limited time.
struct WorldV3ActiveQuestModel {
  WorldV3CountryRef country;
  WorldMapQuestTasks taskModel = WorldMapQuestTasks::Undefined;  // a task of WorldMapQuestManager
  WorldMapQuestActiveTaskData taskInstance;
  bool isStarted = false, isCompleted = false;
  std::int64_t questStartDate = 0;  // UTC, in seconds

  void Start();                     // starts the time
  double RemainingSeconds() const;  // at least 0
  bool IsExpired() const;
  int HoursSinceExpired() const;  // rounded down; negative before the end
  void ClearInterval();           // the quest counts as long over, so that the next one is due
  bool CanBePlayed() const { return country && isStarted && !isCompleted && !IsExpired(); }
  static const base::Record& Fields();
};

// Offers a quest every few hours if the player owns a country.
class WorldV3QuestController : public SingletonMB<WorldV3QuestController> {
 public:
  // ---- set in the scene ----
  std::vector<WorldMapQuestTaskData> quests;  // offered in turn; empty: all tasks of WorldMapQuestManager
  float minDistanceFromPlayerCountry = 100;   // squared, in degrees

  // The latest quest, which may be over, or null. Begins a new quest if it is due.
  const WorldV3ActiveQuestModel* GetCurrentQuest();
  // Like GetCurrentQuest, but never loads or begins a quest.
  const WorldV3ActiveQuestModel* ActiveQuest() const { return activeQuest_ ? &*activeQuest_ : nullptr; }
  static int QuestDurationMinutes();
  const WorldV3CountryModel* PlayableCountry();      // the country that a quest can win now; may be null
  static const WorldV3CountryModel* QuestCountry();  // PlayableCountry of the instance, or null
  // Begins the next quest if it is due and the player owns a country. `force`: even if it is not due.
  void TrySetQuestAvailable(bool force);

  // True in a quest's level. Not stored: a program start ends it.
  bool IsQuestBeingPlayedNow() const { return isBeingPlayed_; }
  static const WorldV3ActiveQuestModel* PlayedQuest();  // null in all other levels
  void SetQuestBeingPlayedNow(bool isPlayed);
  void LeaveIfExpired();          // call before a retry: an expired quest's level must not count for another country
  bool IsQuestCompleted() const;  // the task of the current level
  void SetQuestCompleted();       // call when the quest's level is won: its task counts as done
  void ClearCurrentQuestProgress();
  void SetCompleted();  // ends the quest; call after the player has received the country

  const std::vector<WorldV3CountryRef>& QuestCountryHistory() const { return questCountryHistory_; }
  void UpdateQuestIfNecessary();  // does nothing while the world is disabled
  void OnOpenCloseWorld(bool isOpened, const WorldV3WorldOpenModel& openModel);
  void Save() const;

  // ---- for tools ----
  static void DeleteStored();  // deletes the stored quest; takes effect at the next start
  // Replace the quest: SetStored at the next start, Restore in the running program.
  static void SetStored(const WorldV3ActiveQuestModel& quest, const std::vector<WorldV3CountryRef>& history);
  void Restore(const WorldV3ActiveQuestModel& quest, const std::vector<WorldV3CountryRef>& history);

 private:
  void OnStart() override;
  void Load();
  WorldMapQuestActiveTaskData DrawTask();
  bool IsDue() const;
  const WorldV3CountryModel* DrawCountry() const;

  std::optional<WorldV3ActiveQuestModel> activeQuest_;
  std::vector<WorldV3CountryRef> questCountryHistory_;  // recent countries, which are not offered again yet
  bool isLoaded_ = false, isBeingPlayed_ = false;
  double nextSearch_ = 0;  // when to look for a country again if none was found
};

}  // namespace game
