#include "game/common/helpers/View.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"

namespace game {

void FadingView::Init() {
  visible_ = inTransition_ = false;
  if (!group) group = Get<Group>();
  SetGroup(0, false);
}

void FadingView::ResetPresentation() {
  if (const Ref<Group> own = Get<Group>()) group = own;
  FadingView::Init();
}

void FadingView::Show() {
  Object().SetActive(true);
  StartTransition(true);
  RaiseShow();
}

void FadingView::Hide() {
  if (visible_) StartTransition(false);
  RaiseHide();
}

void FadingView::StartTransition(bool visible) {
  visible_ = visible;
  const Ref<ViewOwner> owner = FindAbove<ViewOwner>();
  if (owner && owner->OpensImmediately()) return FinishTransition();

  inTransition_ = true;
  startTime_ = Clock::GameTime();
  duration_ = visible ? fadeInDuration : fadeOutDuration;
  SetGroup(visible ? 0.0f : 1.0f, false);
}

void FadingView::OnFrame() {
  if (!inTransition_) return;
  const float elapsed = static_cast<float>(Clock::GameTime() - startTime_);
  if (elapsed >= duration_) return FinishTransition();
  const float t = elapsed / duration_;
  SetGroup(visible_ ? t : 1 - t, false);
}

void FadingView::FinishTransition() {
  inTransition_ = false;
  SetGroup(visible_ ? 1.0f : 0.0f, visible_);
  RaiseTransitionFinished();
  const bool isHidden = !visible_ && !inTransition_;  // a subscriber may have started another transition
  if (isHidden && !StaysActive()) Object().SetActive(false);
}

void FadingView::SetGroup(float alpha, bool takesInput) {
  if (!group) return;
  group->SetAlpha(alpha);
  group->SetInteractable(takesInput);
  group->SetBlocksTouches(takesInput);
}

}  // namespace game
