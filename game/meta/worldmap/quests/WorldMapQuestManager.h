#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/quests/WorldMapQuestTaskData.h"

namespace game {

struct WorldMapQuestSaveData {
  bool IsFirstQuestSeenByPlayer = false;
  WorldMapQuestActiveTaskData ActiveTask;  // of the level that is played; undefined in all others
  std::vector<WorldMapQuestTasks> RecentlyUsedTasks;
  float BonusChanceForTask = 0;
  static const base::Record& Fields();
};

// Knows all tasks, and holds the one for which a level is played: WorldV3QuestController gives it, and
// WorldMapQuestTaskManager counts. Lies beside them.
class WorldMapQuestManager : public SingletonMB<WorldMapQuestManager> {
 public:
  static constexpr const char* SaveKeyword = PlayerPrefsKeys::WORLD_QUESTS;
  static constexpr bool IsFeatureActive = false;  // quests of its own

  static const WorldMapQuestConfigData& Configuration();  // assets/tables/quests.json
  WorldMapQuestSaveData SaveData;
  void SaveChanges() const;
  static const WorldMapQuestTaskData* GetTaskData(WorldMapQuestTasks task);  // null when there is none of this kind
};

}  // namespace game
