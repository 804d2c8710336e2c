#include "game/world/quests/WorldMapQuestTaskManager.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/world/WorldMapController.h"
#include "game/world/quests/WorldMapQuestManager.h"

namespace game {

static WorldMapQuestActiveTaskData* Holder() {
  const auto manager = WorldMapQuestManager::Instance();
  return manager ? &manager->SaveData.ActiveTask : nullptr;
}

void WorldMapQuestTaskManager::OnStart() {
  SingularMissionsManager::Reported.Add(this, &WorldMapQuestTaskManager::AddProgress);
}

void WorldMapQuestTaskManager::AddProgress(std::string_view event, int count) {
  if (!IsThereAnApprovedTaskInGame() || IsTaskCompleted()) return;
  WorldMapQuestActiveTaskData& task = *Holder();
  const WorldMapQuestTaskData* const data = WorldMapQuestManager::GetTaskData(task.Task);
  if (event == "COMPLETE_LEVELS") {
    task.CurrentCount = task.RequiredCount;
  } else if (data && IsSameInAnyCase(event, data->Event)) {
    task.CurrentCount += std::min(count, task.RequiredCount - task.CurrentCount);
  } else {
    return;
  }
  if (IsTaskCompleted()) WorldMapController::StoreWin();  // the program may end before the player is home
  OnWorldMapQuestTaskProgressUpdated.Raise();
}

bool WorldMapQuestTaskManager::IsThereATask() const {
  return Holder() && Holder()->Task != WorldMapQuestTasks::Undefined;
}
bool WorldMapQuestTaskManager::IsThereAnApprovedTaskInGame() const { return IsThereATask() && Holder()->IsApproved; }
bool WorldMapQuestTaskManager::IsTaskCompleted() const {
  return IsThereAnApprovedTaskInGame() && Holder()->IsCompleted();
}
int WorldMapQuestTaskManager::GetTaskCurrentProgress() const {
  if (!IsThereAnApprovedTaskInGame()) return 0;
  return Holder()->IsCompletedInPrevSession ? Holder()->RequiredCount : Holder()->CurrentCount;
}
int WorldMapQuestTaskManager::GetTaskRequirement() const {
  return IsThereAnApprovedTaskInGame() ? Holder()->RequiredCount : 0;
}

std::string WorldMapQuestTaskManager::Describe(const WorldMapQuestActiveTaskData& task,
                                               const std::string WorldMapQuestTaskData::* text) {
  const WorldMapQuestTaskData* const data = WorldMapQuestManager::GetTaskData(task.Task);
  if (!data) return "";
  const std::string pattern = LocalizationManager::GetStringOr(data->*text, data->*text);
  const bool isProgress = text == &WorldMapQuestTaskData::TaskProgressDescription;
  const bool isWhole = !isProgress || task.IsCompletedInPrevSession;
  return Format(pattern, isWhole ? task.RequiredCount : task.CurrentCount, task.RequiredCount);
}
std::string WorldMapQuestTaskManager::GetActiveTaskDescription() const {
  return Holder() ? Describe(*Holder(), &WorldMapQuestTaskData::TaskDescription) : "";
}
std::string WorldMapQuestTaskManager::GetActiveTaskProgressDescription() const {
  return Holder() ? Describe(*Holder(), &WorldMapQuestTaskData::TaskProgressDescription) : "";
}
double WorldMapQuestTaskManager::GetLeftTimeForTheTask() const {
  return IsThereATask() ? Holder()->GetLeftSeconds() : 0;
}

}  // namespace game
