#include "game/ui/kits/TuftLoadingPanel.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"

namespace game {

// Hidden, until somebody asks for it. That may be before its first frame.
void TuftLoadingPanel::Begin() {
  if (std::exchange(hasBegun_, true)) return;
  fadeContent->SetAlpha(0);
  content->SetActive(false);
}

// One that is overtaken has ended, too: somebody may wait for it.
void TuftLoadingPanel::EndFade() {
  Begin();
  const float alpha = fadeContent->Alpha();
  FinishTweens(this);
  StopTweens(this);  // what a subscriber has begun at that end
  fadeContent->SetAlpha(alpha);
}

void TuftLoadingPanel::Show(bool visible) {
  EndFade();
  fadeContent->SetAlpha(visible ? 1 : 0);
  content->SetActive(visible);
}
void TuftLoadingPanel::TurnOn() {
  Show(true);
  TurnOnComplete.Raise(*this);
}
void TuftLoadingPanel::TurnOff() {
  Show(false);
  TurnOffComplete.Raise(*this);
}

void TuftLoadingPanel::FadeIn() {
  EndFade();
  Sequence fade;
  fade.Then(fadeContent->FadeTo(1, fadeInSettings.duration).Ease(fadeInSettings.easeType));
  fade.Call([this] {
    content->SetActive(true);
    FadeInComplete.Raise(*this);
  });
  fade.Play(this);
  FadeInStart.Raise(*this);
}

void TuftLoadingPanel::FadeOut() {
  EndFade();
  content->SetActive(false);
  Sequence fade;
  fade.Then(fadeContent->FadeTo(0, fadeOutSettings.duration).Ease(fadeOutSettings.easeType));
  fade.Call([this] { FadeOutComplete.Raise(*this); });
  fade.Play(this);
  FadeOutStart.Raise(*this);
}

Routine TuftLoadingPanel::FadeInAsync() {
  FadeInStart.Raise(*this);
  co_await Fade(fadeInSettings, true);
  FadeInComplete.Raise(*this);
}
Routine TuftLoadingPanel::FadeOutAsync() {
  FadeOutStart.Raise(*this);
  co_await Fade(fadeOutSettings, false);
  FadeOutComplete.Raise(*this);
}

// These would leave what there is between seen and unseen.
static Ease WithoutOvershoot(Ease ease) {
  if (ease == Ease::InBack) return Ease::InCubic;
  if (ease == Ease::OutBack) return Ease::OutCubic;
  return ease == Ease::InOutBack ? Ease::InOutCubic : ease;
}

Routine TuftLoadingPanel::Fade(AnimationSettings settings, bool in) {
  for (float time = 0; time < settings.duration;) {
    time += Clock::RealFrameTime();
    const float share = Evaluate(WithoutOvershoot(settings.easeType), std::min(time / settings.duration, 1.0f));
    fadeContent->SetAlpha(in ? share : 1 - share);
    co_await NextFrame();
  }
}

}  // namespace game
