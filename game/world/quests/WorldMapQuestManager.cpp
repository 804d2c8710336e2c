#include "game/world/quests/WorldMapQuestManager.h"

#include <algorithm>

#include "game/common/helpers/SavedRecord.h"
#include "game/common/helpers/Table.h"

namespace game {
RECORD_FIELDS(WorldMapQuestSaveData, IsFirstQuestSeenByPlayer, ActiveTask, RecentlyUsedTasks, BonusChanceForTask)

const WorldMapQuestConfigData& WorldMapQuestManager::Configuration() {
  static const WorldMapQuestConfigData& table = ReadTable<WorldMapQuestConfigData>("tables/world/quests.json");
  return table;
}

void WorldMapQuestManager::SaveChanges() const { SavedRecord::Write(SaveKeyword, SaveData); }

const WorldMapQuestTaskData* WorldMapQuestManager::GetTaskData(WorldMapQuestTasks task) {
  const std::vector<WorldMapQuestTaskData>& all = Configuration().SupportedQuests;
  const auto found = std::ranges::find(all, task, &WorldMapQuestTaskData::Task);
  return found == all.end() ? nullptr : &*found;
}

}  // namespace game
