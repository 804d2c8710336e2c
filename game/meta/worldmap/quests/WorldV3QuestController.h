#pragma once
#include <optional>
#include <vector>

#include "base/Time.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"
#include "game/meta/worldmap/quests/WorldMapQuestTaskData.h"
#include "game/meta/worldmap/rules/WorldV3PickableCountries.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {

// A country further away that one won level brings, while the time runs.
struct WorldV3ActiveQuestModel {
  WorldV3CountryRef country;
  WorldMapQuestTasks taskModel = WorldMapQuestTasks::Undefined;  // one of WorldMapQuestManager
  WorldMapQuestActiveTaskData taskInstance;
  bool isStarted = false, isCompleted = false;
  std::int64_t questStartDate = 0;  // UTC, in seconds

  void Start();                     // its time runs from now on
  double RemainingSeconds() const;  // never below 0
  bool IsExpired() const;
  int HoursSinceExpired() const;  // whole ones; negative while it runs
  void ClearInterval();           // it is long over
  bool CanBePlayed() const { return country && isStarted && !isCompleted && !IsExpired(); }
  static const base::Record& Fields();
};

// Offers a quest every few hours to players who own a country. Lies beside the WorldV3SimulationController.
class WorldV3QuestController : public SingletonMB<WorldV3QuestController> {
 public:
  // ---- placed by the author ----
  std::vector<WorldMapQuestTaskData> quests;  // given in turn; none: all of WorldMapQuestManager
  float minDistanceFromPlayerCountry = 100;   // squared, in degrees

  // The latest one, which may be over; null when there was none. Begins a new one when it is time.
  const WorldV3ActiveQuestModel* GetCurrentQuest();
  const WorldV3ActiveQuestModel* ActiveQuest() const { return activeQuest_ ? &*activeQuest_ : nullptr; }  // as it is
  static int QuestDurationMinutes();
  const WorldV3CountryModel* PlayableCountry();  // null: there is nothing to win now
  void TrySetQuestAvailable(bool force);         // force: at once, whatever the configuration says

  // The player is in a level for it. A restart of the game ends that.
  bool IsQuestBeingPlayedNow() const { return isBeingPlayed_; }
  static const WorldV3ActiveQuestModel* PlayedQuest();  // null in all other levels
  void SetQuestBeingPlayedNow(bool isPlayed);
  void LeaveIfExpired();          // before another try: it would be too late, and is for another country
  bool IsQuestCompleted() const;  // the task of the level that he plays for it
  void SetQuestCompleted();       // that task, in an earlier session
  void ClearCurrentQuestProgress();
  void SetCompleted();  // he has won the country

  const std::vector<WorldV3CountryRef>& QuestCountryHistory() const { return questCountryHistory_; }
  void UpdateQuestIfNecessary();  // not while the world is switched off
  void OnOpenCloseWorld(bool isOpened, const WorldV3WorldOpenModel& openModel);
  void Save() const;

  // ---- for tools ----
  static void DeleteStored();  // the next start knows of none
  // For the next start, or in place of the present one.
  static void SetStored(const WorldV3ActiveQuestModel& quest, const std::vector<WorldV3CountryRef>& history);
  void Restore(const WorldV3ActiveQuestModel& quest, const std::vector<WorldV3CountryRef>& history);

 private:
  void OnStart() override;
  void Load();
  WorldMapQuestActiveTaskData DrawTask();
  bool IsDue() const;
  const WorldV3CountryModel* DrawCountry() const;

  std::optional<WorldV3ActiveQuestModel> activeQuest_;
  std::vector<WorldV3CountryRef> questCountryHistory_;  // the latest ones, which do not come again yet
  bool isLoaded_ = false, isBeingPlayed_ = false;
  double nextSearch_ = 0;  // after one that found no country
};

}  // namespace game
