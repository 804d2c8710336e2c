#include "game/home/greetings/SurveyPopupView.h"

#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "game/home/greetings/SurveyPopupState.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Parts.h"

namespace game {
constexpr const char* SurveyUrl = "https://example.com/survey";
constexpr float PANEL_APPEAR_TIME = 0.5f, PANEL_OVERSHOOT = 2;
constexpr float MAYBE_LATER_DELAY = 1.5f, MAYBE_LATER_FADE_TIME = 0.3f;

void SurveyPopupView::OnInitialize() {
  if (okButton) okButton->Clicked.Add(this, &SurveyPopupView::OnClickOk);
  if (maybeLaterButton) maybeLaterButton->Clicked.Add(this, &SurveyPopupView::OnClickMaybeLater);
  decorations_ = Object().FindAllBelow<TweenAnimation>();
}

void SurveyPopupView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);  // the sound of every popup that grows
  RestartInRealTime(decorations_);
  SetLaterThere(false);
  Sequence steps;
  if (panel) {
    panel->Place().SetScale({0, 0, 1});
    steps.Then(panel->Place().ScaleTo(1, PANEL_APPEAR_TIME).Ease(Ease::OutBack, PANEL_OVERSHOOT));
  }
  steps.Call([this, request] {
    SetInteractable(okButton, true);  // the scene may have disabled it
    CompleteOpen(request);
  });
  steps.Pause(MAYBE_LATER_DELAY);
  if (maybeLaterGroup) steps.Then(maybeLaterGroup->FadeTo(1, MAYBE_LATER_FADE_TIME));
  steps.Call([this] { SetLaterThere(true); });
  steps.InRealTime().Play(this);
}

void SurveyPopupView::OnRelease(PopupCompletion) {
  StopTweens(this);
  if (panel) panel->Place().SetScale(1);
  if (maybeLaterGroup) maybeLaterGroup->SetAlpha(0);
  DORewind(decorations_);
}

void SurveyPopupView::SetLaterThere(bool there) {
  if (!maybeLaterGroup) return;
  maybeLaterGroup->SetAlpha(there ? 1 : 0);
  maybeLaterGroup->SetInteractable(there);
  maybeLaterGroup->SetBlocksTouches(there);
}

bool SurveyPopupView::IsOpen() const { return Handle() && Handle()->State == PopupState::Open; }
void SurveyPopupView::OnClickMaybeLater() {
  if (IsOpen()) RequestClose();
}
void SurveyPopupView::OnBackKey() {
  if (!maybeLaterGroup || maybeLaterGroup->IsInteractable()) OnClickMaybeLater();
}

void SurveyPopupView::OnClickOk() {
  if (!IsOpen()) return;
  SurveyPopupState::MarkTaken();
  Device::OpenUrl(SurveyUrl);
  Handle()->Close(true);
}

}  // namespace game
