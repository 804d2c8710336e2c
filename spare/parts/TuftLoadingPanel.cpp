#include "spare/parts/TuftLoadingPanel.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"

namespace game {

// Hides the panel, unless it is already in use. May run before the first frame.
void TuftLoadingPanel::Begin() {
  if (std::exchange(hasBegun_, true)) return;
  SetAlpha(0);
  ShowContent(false);
}

float TuftLoadingPanel::Alpha() const { return fadeContent ? fadeContent->Alpha() : 0; }
void TuftLoadingPanel::SetAlpha(float alpha) {
  if (fadeContent) fadeContent->SetAlpha(alpha);
}
void TuftLoadingPanel::ShowContent(bool visible) {
  if (content) content->SetActive(visible);
}

// Raises the events of an interrupted fade, too: a caller may wait for them.
void TuftLoadingPanel::EndFade() {
  Begin();
  const float alpha = Alpha();
  std::exchange(fade_, {}).Finish();
  fade_.Stop();  // a subscriber may have started another fade
  asyncFade_.Next();
  SetAlpha(alpha);
}

void TuftLoadingPanel::Show(bool visible) {
  EndFade();
  SetAlpha(visible ? 1 : 0);
  ShowContent(visible);
}
void TuftLoadingPanel::TurnOn() {
  Show(true);
  TurnOnComplete.Raise(*this);
}
void TuftLoadingPanel::TurnOff() {
  Show(false);
  TurnOffComplete.Raise(*this);
}

Tween TuftLoadingPanel::FadeTo(float alpha, const AnimationSettings& settings) {
  return Change(Alpha(), alpha, settings.duration, [this](double now) { SetAlpha(static_cast<float>(now)); })
      .Ease(settings.easeType);
}

void TuftLoadingPanel::FadeIn() {
  EndFade();
  if (Alpha() < 1) ShowContent(false);  // an interrupted fade has shown it
  Sequence fade;
  fade.Then(FadeTo(1, fadeInSettings));
  fade.Call([this] {
    ShowContent(true);
    FadeInComplete.Raise(*this);
  });
  fade_ = fade.Play(this);
  FadeInStart.Raise(*this);
}

void TuftLoadingPanel::FadeOut() {
  EndFade();
  ShowContent(false);
  Sequence fade;
  fade.Then(FadeTo(0, fadeOutSettings));
  fade.Call([this] { FadeOutComplete.Raise(*this); });
  fade_ = fade.Play(this);
  FadeOutStart.Raise(*this);
}

// Static, since the caller may start or continue the routine after the panel was destroyed.
Routine TuftLoadingPanel::FadeAsync(Ref<TuftLoadingPanel> self, bool in) {
  if (!self) co_return;
  EndFade();
  const Turn::Moment mine = asyncFade_.Now();
  (in ? FadeInStart : FadeOutStart).Raise(*this);
  const auto [duration, easeType] = in ? fadeInSettings : fadeOutSettings;
  for (float asyncDuration = 0; mine && asyncDuration < duration;) {
    asyncDuration += Clock::RealFrameTime();
    const float share = Evaluate(easeType, std::min(asyncDuration / duration, 1.0f), 0);
    SetAlpha(in ? share : 1 - share);
    co_await NextFrame();
  }
  if (self) (in ? FadeInComplete : FadeOutComplete).Raise(*this);
}

}  // namespace game
