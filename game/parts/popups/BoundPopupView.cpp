/*
 * Runs a popup whose content comes from a scene, from filling it to releasing it. OnPrepare keeps
 * the scene's data and applies it, OnOpen shows the world stages and tells the scene, and
 * OnRelease stops all motion and gives the data back. data_ is set between OnPrepare and the end
 * of OnRelease, and the other steps test it to notice an early end.
 */
#include "game/parts/popups/BoundPopupView.h"

#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupTransition.h"
#include "game/parts/popups/PopupWorldStage.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace game {
using Data = ScenePopupBindings::ScenePopupData;

bool BoundPopupView::OpensImmediately() const { return Handle() && Handle()->IsImmediate; }

void BoundPopupView::OnPrepare(const std::any& given) {
  // This form of any_cast gives null unless the value is exactly a shared_ptr to Data.
  const auto* present = std::any_cast<std::shared_ptr<Data>>(&given);
  if (!present) throw std::invalid_argument("Scene popup requires current scene bindings.");
  data_ = *present;
  // The scene or the owner may be gone by now. Then nothing is applied and no stage is prepared.
  if (!data_->scene || !data_->owner) return Handle()->Cancel();
  ScenePopupBindings::Apply(*data_, Object());
  for (const Ref<PopupWorldStage>& stage : worldStages) {
    if (stage) stage->Prepare(*this);
  }
}

void BoundPopupView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  for (const Ref<PopupWorldStage>& stage : worldStages) {
    if (stage && stage->activateOnOpen) stage->Object().SetActive(true);
  }
  // The local copy keeps the data alive during the call even if OnRelease clears data_.
  if (const auto present = data_) ScenePopupBindings::Open(*present);  // the scene may close the popup immediately
  if (!data_ || request->State != PopupState::Opening) return;
  const Ref<PopupTransition> spring = FindBelow<PopupTransition>();
  if (spring && !OpensImmediately()) spring->Play(true);
  // Does not wait for the transition: the popup counts as open while the animation still plays.
  CompleteOpen(request);
}

void BoundPopupView::OnPresentationChanged(const PopupPresentationState& state) {
  for (const Ref<PopupWorldStage>& stage : worldStages) {
    if (stage) stage->SetPresentation(state);
  }
}

void BoundPopupView::OnLateFrame() {
  if (!visibilityRoot || visibilityRoot->IsActive()) return;
  // Only an open popup asks to be closed, so a hidden root has no effect during the opening or
  // after the closing has begun.
  if (Handle() && Handle()->State == PopupState::Open) RequestClose();
}

// Deactivates the popup first: its parts then end their own animations, and the next use starts at rest.
void BoundPopupView::OnRelease(PopupCompletion completion) {
  ReleaseStages();
  Object().SetActive(false);
  for (const Ref<Component>& part : Object().FindAllBelow<Component>()) {
    part->StopRoutines();
    StopTweens(part);
  }
  for (const Ref<Particles>& particles : Object().FindAllBelow<Particles>()) particles->Clear();
  if (!data_) return;
  // Cleared last: components in the popup may ask its scene for the next popup.
  const std::shared_ptr<void> ended(nullptr, [this](void*) { data_ = nullptr; });
  // The deleter of `ended` runs at the end of the scope although its pointer is null, so data_ is
  // also cleared if Release throws.
  ScenePopupBindings::Release(*data_, completion);
}

void BoundPopupView::ReleaseStages() {
  for (const Ref<PopupWorldStage>& stage : worldStages) {
    if (stage) stage->Release();
  }
}

void BoundPopupView::OnBackKey() {
  if (!backButton || !backButton->IsAwake() || !backButton->IsInteractable()) return;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);  // only a touch raises Button::AnyClicked
  // Runs the subscribers of the button's Clicked, so the back key needs no closing logic of its
  // own.
  backButton->Clicked.Raise();
}

}  // namespace game
