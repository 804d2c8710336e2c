#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/quests/WorldMapQuestTaskData.h"

namespace game {

struct WorldMapQuestSaveData {
  bool IsFirstQuestSeenByPlayer = false;
  WorldMapQuestActiveTaskData ActiveTask;  // of the current level; WorldMapQuestTasks::Undefined outside of quests
  std::vector<WorldMapQuestTasks> RecentlyUsedTasks;
  float BonusChanceForTask = 0;
  static const base::Record& Fields();
};

// Knows all tasks, and holds the task of the current level. WorldV3QuestController sets this task, and
// WorldMapQuestTaskManager counts its progress.
class WorldMapQuestManager : public SingletonMB<WorldMapQuestManager> {
 public:
  static constexpr const char* SaveKeyword = "WorldMapQuestSave";
  static constexpr bool IsFeatureActive = false;  // unused: WorldV3QuestController gives all quests

  static const WorldMapQuestConfigData& Configuration();  // from assets/tables/world/quests.json
  WorldMapQuestSaveData SaveData;
  void SaveChanges() const;
  static const WorldMapQuestTaskData* GetTaskData(WorldMapQuestTasks task);  // null if there is no such task
};

}  // namespace game
