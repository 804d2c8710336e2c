#include "game/world/quests/WorldMapQuestGameOver.h"

#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"

namespace game {

void WorldMapQuestGameOver::OnEnabled() {
  const auto tasks = WorldMapQuestTaskManager::Instance();
  const bool hasTask = tasks && tasks->IsThereAnApprovedTaskInGame();
  GOContainer->SetActive(hasTask);
  if (!hasTask) return;
  const bool isDone = tasks->IsTaskCompleted();
  const WorldV3ActiveQuestModel* const quest = WorldV3QuestController::PlayedQuest();
  if (flag && quest) flag->SetSprite(quest->country->Flag());
  TXTDescription->SetText(tasks->GetActiveTaskDescription());
  TXTProgress->SetText(isDone ? "" : tasks->GetActiveTaskProgressDescription());
  GOThickWhenCompleted->SetActive(false);
  GOReviveToCompleteText->SetActive(!isDone);
  const double progress = tasks->GetTaskCurrentProgress(), share = isDone ? 1 : progress / tasks->GetTaskRequirement();
  const auto fill = [this](double now) { ProgressFillUp->SetValue(static_cast<float>(now)); };
  Sequence()
      .Then(Change(0, share, FillupAnimationDur, fill))
      .Call([this, isDone] { GOThickWhenCompleted->SetActive(isDone); })
      .InRealTime()
      .Play(this);
}

}  // namespace game
