/*
 * Animates a button in code, with one routine for each press, release and glare sweep. HeldChanged
 * of the Button leads to Pressed and Released, which scale the object along a curve and shift the
 * content. The glare runs separately in an endless routine, and glareShowing_ ensures that
 * ShowGlare, called from both OnEnabled and Enable, starts it once. All movement is measured from
 * the values that SetDefaultState stores, so OnCreated calls it before it listens to the button.
 */
#include "spare/parts/VortelKitButton.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {
constexpr int pressFrames = 8, releaseFrames = 10, sweepFrames = 40;
constexpr double sweepPause = 2;

// Call this only while the button is at rest. During a press, it would store the animated scale
// and the shifted content as the new look at rest.
void VortelKitButton::SetDefaultState() {
  startingScale_ = Place().Scale();
  size_ = Get<Rect>()->Size();
  if (content) startingContentAnchor_ = content->Position();
}

void VortelKitButton::OnCreated() {
  SetDefaultState();
  const Ref<Button> button = Get<Button>();
  if (!button) return;
  button->HeldChanged.Add(this, [this](bool held) {
    // A release is handled even if the component is not awake, so that the content returns to its
    // place. A press is ignored then.
    if (!held) return Released();
    if (IsAwake()) Pressed();
  });
}

void VortelKitButton::OnEnabled() {
  if (glare) glare->Object().SetActive(false);
  if (glareEnabled) ShowGlare();
}
void VortelKitButton::OnDisabled() {
  // This also clears glareShowing_. If the flag stayed set, ShowGlare would return early at the
  // next OnEnabled and no sweep would start.
  HideGlare();
  pressing_.Stop();
  releasing_.Stop();
  if (animateScale) Place().SetScale(startingScale_);
}

// ---- the press ----

void VortelKitButton::Pressed() {
  pressing_.Stop();
  if (animateScale && IsAwake()) pressing_ = StartRoutine(Follow(pressCurve, pressFrames));
  OffsetContent(true);
}
void VortelKitButton::Released() {
  releasing_.Stop();
  if (animateScale && IsAwake()) releasing_ = StartRoutine(Follow(releaseCurve, releaseFrames));
  OffsetContent(false);
}

// The curve is passed by value, so the coroutine keeps its own copy between frames, and changing
// pressCurve or releaseCurve does not affect a running animation.
Routine VortelKitButton::Follow(Curve curve, int frames) {
  if (curve.Keys().empty()) co_return;
  // The last step is included, so that the animation ends at exactly 1 on the curve: a press reads
  // it at 0, 1/8, 2/8 and so on up to 8/8.
  for (int i = 0; i <= frames; ++i) {
    Place().SetScale(startingScale_ * curve.At(static_cast<float>(i) / static_cast<float>(frames)));
    co_await NextFrame();
  }
}

void VortelKitButton::OffsetContent(bool pressed) {
  if (content) content->SetPosition(startingContentAnchor_ - Vec2{0, pressed ? offsetWhenPressed : 0});
}

// ---- the glare ----

void VortelKitButton::ShowGlare() {
  // The flag is set in the last test, so a call refused for a missing glare or a sleeping
  // component does not block a later one.
  if (!glare || !IsAwake() || std::exchange(glareShowing_, true)) return;
  glare->Object().SetActive(true);
  sweeping_ = StartRoutine(Sweep());
}
void VortelKitButton::HideGlare() {
  if (!std::exchange(glareShowing_, false)) return;
  sweeping_.Stop();
  if (glare) glare->Object().SetActive(false);
}

Routine VortelKitButton::Sweep() {
  while (true) {
    for (int i = 0; i <= sweepFrames; ++i) {
      // The factor runs from -1 to 1: for a button 300 wide, x goes from -300 through 0 at step 20
      // to 300, where the glare waits during the pause.
      glare->Place().SetLocalPosition({size_.x * (2 * static_cast<float>(i) / sweepFrames - 1), 0, 0});
      co_await NextFrame();
    }
    co_await Seconds(sweepPause);
  }
}

// ---- the whole button ----

bool VortelKitButton::interactable() const {
  const Ref<Button> button = Get<Button>();
  return button && button->IsInteractable();
}
void VortelKitButton::SetInteractable(bool interactable) {
  if (const Ref<Button> button = Get<Button>()) button->SetInteractable(interactable);
}

void VortelKitButton::Enable() {
  SetInteractable(true);
  SetAlpha(1);
  if (glareEnabled) ShowGlare();
}
void VortelKitButton::Disable(bool dim) {
  SetInteractable(false);
  SetAlpha(dim ? 0.7f : 1);
  HideGlare();
}

void VortelKitButton::SetAlpha(float alpha) {
  if (buttonFront) buttonFront->SetColor(buttonFront->Color().WithAlpha(alpha));
  if (buttonIcon) buttonIcon->SetColor(buttonIcon->Color().WithAlpha(alpha));
  if (buttonText) buttonText->SetColor(buttonText->Color().WithAlpha(alpha));
}

}  // namespace game
