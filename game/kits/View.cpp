#include "game/kits/View.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"

namespace game {

void FadingView::Init() { ResetPresentation(); }

void FadingView::ResetPresentation() {
  m_Visible = m_InTransition = false;
  if (!m_Group) m_Group = Get<Group>();
  SetGroup(0, false);
}

void FadingView::Show() {
  Object().SetActive(true);
  StartTransition(true);
  RaiseShow();
}

void FadingView::Hide() {
  if (m_Visible) StartTransition(false);
  RaiseHide();
}

void FadingView::StartTransition(bool visible) {
  m_Visible = visible;
  const Ref<ViewOwner> owner = FindAbove<ViewOwner>();
  if (owner && owner->OpensImmediately()) return FinishTransition();

  m_InTransition = true;
  m_StartTime = Clock::GameTime();
  m_Duration = visible ? m_FadeInDuration : m_FadeOutDuration;
  SetGroup(visible ? 0.0f : 1.0f, false);
}

void FadingView::OnFrame() {
  if (!m_InTransition) return;
  const float elapsed = static_cast<float>(Clock::GameTime() - m_StartTime);
  if (elapsed >= m_Duration) return FinishTransition();
  const float t = elapsed / m_Duration;
  SetGroup(m_Visible ? t : 1 - t, false);
}

void FadingView::FinishTransition() {
  m_InTransition = false;
  SetGroup(m_Visible ? 1.0f : 0.0f, m_Visible);
  RaiseTransitionFinished();
  if (!m_Visible) Object().SetActive(false);
}

void FadingView::SetGroup(float alpha, bool takesInput) {
  if (!m_Group) return;
  m_Group->SetAlpha(alpha);
  m_Group->SetInteractable(takesInput);
  m_Group->SetBlocksTouches(takesInput);
}

}  // namespace game
