#pragma once
#include <string>
#include <string_view>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/quests/WorldMapQuestTaskData.h"

namespace game {

// Counts events of a run for the quest's task, and describes its progress. Winning the quest's level also completes the
// task, whatever the count is. WorldMapQuestManager holds the task.
class WorldMapQuestTaskManager : public SingletonMB<WorldMapQuestTaskManager> {
 public:
  Event<> OnWorldMapQuestTaskProgressUpdated;

  bool IsThereATask() const;
  bool IsThereAnApprovedTaskInGame() const;
  bool IsTaskCompleted() const;
  int GetTaskCurrentProgress() const;
  int GetTaskRequirement() const;
  std::string GetActiveTaskDescription() const;  // empty without a task
  std::string GetActiveTaskProgressDescription() const;
  double GetLeftTimeForTheTask() const;  // in seconds
  // Describes any task in the player's language. `text` is the member to use: TaskDescription or
  // TaskProgressDescription.
  static std::string Describe(const WorldMapQuestActiveTaskData& task, const std::string WorldMapQuestTaskData::* text);

 private:
  void OnStart() override;
  void AddProgress(std::string_view event, int count);
};

}  // namespace game
