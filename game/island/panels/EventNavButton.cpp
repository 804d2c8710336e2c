#include "game/island/panels/EventNavButton.h"

#include "base/Text.h"
#include "engine/input/Pointer.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/VortelMaster.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

static SymbolCollectionEvent& Symbols() { return SymbolCollectionEvent::Instance(); }

void EventNavButton::OnCreated() {
  HideTooltip();
  Button::AnyClicked.Add(this, [this](Button& clicked) {
    if (&clicked != button.Get()) CloseTooltip();
  });
}
void EventNavButton::OnEnabled() {
  button->Clicked.Add(this, &EventNavButton::OnButtonClicked);
  Symbols().OnEventStarted.Add(this, &EventNavButton::OnNewEventStart);
  OnNewEventStart();
}
void EventNavButton::OnDisabled() {
  if (button) button->Clicked.Remove(this, &EventNavButton::OnButtonClicked);
  Symbols().OnEventStarted.Remove(this, &EventNavButton::OnNewEventStart);
  timerCoroutine_.Stop();
  if (tooltipRectTransform) HideTooltip();
}

void EventNavButton::OnFrame() {
  if (Pointer::WasPressed() && !Pointer::IsOverUi()) CloseTooltip();
}

void EventNavButton::OnNewEventStart() {
  buttonImage->SetSprite("icons/" + Symbols().GetCurrentSymbolEvent().iconAsString);
  StartTimer();
}

void EventNavButton::StartTimer() {
  ShowTime();
  if (!timerCoroutine_.IsRunning()) timerCoroutine_ = StartRoutine(CountDown());
}

Routine EventNavButton::CountDown() {
  for (;;) {
    co_await ForegroundSeconds(0.2);
    ShowTime();
  }
}

void EventNavButton::ShowTime() {
  BeforeTimeIsShown();
  timerText->SetText(Symbols().GetRemainingTime());
}

void EventNavButton::HideTooltip() {
  Transform& tooltip = tooltipRectTransform->Place();
  StopTweens(tooltip);
  tooltip.SetScale(0);
  tooltip.Object().SetActive(false);
}

void EventNavButton::CloseTooltip() {
  if (tooltipRectTransform && tooltipRectTransform->Object().IsActive()) ToggleTooltip();
}

void EventNavButton::ToggleTooltip() {
  Transform& tooltip = tooltipRectTransform->Place();
  const bool wasSeen = tooltip.Object().IsActive();
  StopTweens(tooltip);
  tooltip.Object().SetActive(true);
  Sequence steps;
  const Ease ease = wasSeen ? Ease::OutCubic : Ease::OutBack;  // OutBack would make the scale negative at the end
  steps.Then(tooltip.ScaleTo(wasSeen ? 0 : 1, 0.2f).Ease(ease));
  if (wasSeen) steps.Call([&tooltip] { tooltip.Object().SetActive(false); });
  steps.Play(tooltip);
}

// ---- in the second mode ----

void MasterEventNavButton::OnEnabled() {
  const VortelMasterConfig& config = Config<VortelMasterConfig>();
  const int island = PlayerInfo::Instance().currentTowerLevel + 1;
  if (island >= config.symbolEventUnlockLevel) return Object().SetActive(false);
  tooltipText->SetText(LocalizationManager::GetString("REACH_ISLAND", Format("{}", config.symbolEventUnlockLevel)));
  EventNavButton::OnEnabled();
}

void MasterEventNavButton::OnNewEventStart() {
  const bool isLocked = Config<VortelMasterConfig>().IsSymbolEventEnabled && !Symbols().IsUnlocked;
  isLocked ? EventNavButton::OnNewEventStart() : Object().SetActive(false);
}

// ---- on the map ----

void SagaEventNavButton::OnEnabled() {
  if (!Config<VortelMasterConfig>().IsMasterEnabled) return Object().SetActive(false);
  EventNavButton::OnEnabled();
}

void SagaEventNavButton::OnNewEventStart() {
  if (IsCountingDown()) Graphics::Dissolve(0.2f);  // the button may be visible
  if (Config<VortelMasterConfig>().IsSymbolEventEnabled) EventNavButton::OnNewEventStart();
}

void SagaEventNavButton::OnButtonClicked() {
  if (!Symbols().IsUnlocked) return ToggleTooltip();
  GSEvents::World().TriggerEvent("UI", "OPEN", "PanelCollectionEventClassicPopup");
}

void SagaEventNavButton::BeforeTimeIsShown() {
  if (Symbols().IsShouldEventEnd && !First<VortelMaster>()) Symbols().TriggerNextEvent();
}

}  // namespace game
