#include "game/world/quests/WorldMapQuestGameUI.h"

#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/texts/ClockText.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"

namespace game {

void WorldMapQuestGameUI::OnCreated() {
  place_ = ContentArea->Position();
  timeColor_ = TXTCountdown->Color();
}
void WorldMapQuestGameUI::OnStart() {
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) { OnPhaseChanged(phase); });
  if (const auto tasks = Expected<WorldMapQuestTaskManager>()) {
    tasks->OnWorldMapQuestTaskProgressUpdated.Add(this, &WorldMapQuestGameUI::TryShowState);
  }
}
void WorldMapQuestGameUI::OnEnabled() {
  const auto phases = FSMManager::Instance();
  OnPhaseChanged(phases ? phases->CurrentPhase : GamePhase::MAIN_MENU);
}

void WorldMapQuestGameUI::OnPhaseChanged(GamePhase phase) {
  const bool isInLevel = phase == GamePhase::MAIN_MENU || phase == GamePhase::GAME || phase == GamePhase::BONUSEND;
  if (!isInLevel) return CloseState();
  isWide_ = phase == GamePhase::MAIN_MENU || (isWide_ && !minimizesInRun);
  TryShowState();
}
void WorldMapQuestGameUI::CloseState() {
  if (GOCointainer) GOCointainer->SetActive(false);
  timer_.Stop();
  minimizing_.Stop();
}

void WorldMapQuestGameUI::TryShowState() {
  const auto tasks = WorldMapQuestTaskManager::Instance();
  if (!tasks || !tasks->IsThereAnApprovedTaskInGame()) return CloseState();
  const bool isDone = tasks->IsTaskCompleted(), isShown = GOCointainer->IsActive();
  const double progress = tasks->GetTaskCurrentProgress(), share = isDone ? 1 : progress / tasks->GetTaskRequirement();
  GOCointainer->SetActive(true);
  const WorldV3ActiveQuestModel* const quest = WorldV3QuestController::PlayedQuest();
  if (flag && quest) flag->SetSprite(quest->country->Flag());
  if (!isDone || !isShown) GOTickIfCompleted->SetActive(false);
  TXTDescription->SetText(tasks->GetActiveTaskDescription());
  TXTProgress->SetText(isDone ? "" : tasks->GetActiveTaskProgressDescription());
  StopTweens(IMGProgress);
  const auto fill = [this](double now) { IMGProgress->SetValue(static_cast<float>(now)); };
  Sequence()
      .Then(Change(isShown ? IMGProgress->Value() : 0, share, FillupAnimationDur, fill))
      .Call([this, isDone] { GOTickIfCompleted->SetActive(isDone); })
      .Play(IMGProgress);
  if (!isDone && !minimizesInRun) isWide_ = true;
  SetWide(isWide_);
  minimizing_.Stop();
  if (isDone && isWide_)
    minimizing_ = CallAfter(this, Seconds(KeepVisibleTillSecs), [this] { SetWide(isWide_ = false); });
  timer_.Stop();
  timer_ = StartRoutine(UpdateTimer());
}

void WorldMapQuestGameUI::SetWide(bool isWide) {
  TXTDescription->Object().SetActive(isWide);
  TXTProgress->Object().SetActive(!isWide || !minimizesInRun);
  resizing_.Stop();
  const float width = isWide ? ShownSize : MinimizedSize;
  if (ContentArea->Size().x == width) return;
  const auto resize = [this](double now) { ContentArea->SetSize({static_cast<float>(now), ContentArea->Size().y}); };
  resizing_ = Sequence()
                  .Then(Change(ContentArea->Size().x, width, SizeChangeDuration, resize))
                  .With(ContentArea->MoveTo(place_ - Vec2{0, isWide ? 0 : minimizedDrop}, SizeChangeDuration))
                  .Play(this);
}

Routine WorldMapQuestGameUI::UpdateTimer() {
  while (const auto tasks = WorldMapQuestTaskManager::Instance()) {
    const int left = static_cast<int>(tasks->GetLeftTimeForTheTask());
    const bool isDone = tasks->IsTaskCompleted();
    TXTCountdown->SetColor(isDone ? doneColor.value_or(timeColor_) : timeColor_);
    TXTCountdown->SetText(isDone ? LocalizationManager::GetString("DONE") : ClockText(left));
    co_await ForegroundSeconds(0.5);
  }
}

}  // namespace game
