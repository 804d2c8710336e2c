/*
 * Shows the played quest during a level, with its flag and either a countdown or a tick. Phase
 * changes drive it: OnPhaseChanged decides on visibility, and TryShowState sets up the parts, the
 * width and a fresh timer.
 */
#include "game/meta/worldmap/WorldMapQuestGameUI.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/FSMManager.h"
#include "game/meta/worldmap/WorldV3QuestController.h"

namespace game {

void WorldMapQuestGameUI::OnStart() {
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) { OnPhaseChanged(phase); });
  const auto phases = FSMManager::Instance();
  // The event reports only later changes, so the present phase is applied by hand.
  OnPhaseChanged(phases ? phases->CurrentPhase : GamePhase::MAIN_MENU);
}

void WorldMapQuestGameUI::OnPhaseChanged(GamePhase phase) {
  const bool isInLevel = phase == GamePhase::MAIN_MENU || phase == GamePhase::GAME || phase == GamePhase::BONUSEND;
  GOCointainer->SetActive(isInLevel && WorldV3QuestController::PlayedQuest());
  // TryShowState dereferences the played quest, so it must not run without one.
  if (GOCointainer->IsActive()) {
    TryShowState(phase);
  } else {
    timer_.Stop();
  }
}

void WorldMapQuestGameUI::TryShowState(GamePhase phase) {
  const WorldV3ActiveQuestModel& quest = *WorldV3QuestController::PlayedQuest();
  const bool isWide = phase == GamePhase::MAIN_MENU, isWon = phase == GamePhase::BONUSEND;
  flag->SetSprite(quest.country->Flag());
  GOTickIfCompleted->SetActive(isWon);
  TXTCountdown->Object().SetActive(!isWon);
  TXTDescription->Object().SetActive(isWide);
  resizing_.Stop();
  // Starts from the present width, so an interrupted change goes on without a jump.
  resizing_ = Change(ContentArea->Size().x, isWide ? ShownSize : MinimizedSize, SizeChangeDuration, [this](double to) {
                const auto width = static_cast<float>(to);
                ContentArea->SetSize({width, ContentArea->Size().y});
                // Runs from 0 at ShownSize to -minimizedDrop at MinimizedSize. With sizes 300 and
                // 200, a width of 250 gives half the drop. The two sizes must differ.
                ContentArea->SetPosition({0, minimizedDrop * (width - ShownSize) / (ShownSize - MinimizedSize)});
              }).Play(this);
  timer_.Stop();
  timer_ = StartRoutine(UpdateTimer());
}

Routine WorldMapQuestGameUI::UpdateTimer() {
  // Looks the quest up again after each wait, since it may have ended meanwhile; then the routine
  // ends too.
  while (const WorldV3ActiveQuestModel* const quest = WorldV3QuestController::PlayedQuest()) {
    // Fractions are cut off: 125.9 seconds show as "02:05".
    const int left = static_cast<int>(quest->RemainingSeconds());
    TXTCountdown->SetText(Format("{:02}:{:02}", left / 60, left % 60));
    co_await RealSeconds(0.5);
  }
}

}  // namespace game
