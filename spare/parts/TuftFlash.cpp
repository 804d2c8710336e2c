/*
 * Flashes a glowing copy of a picture and lets a text fade in and out. The copy is a child that
 * fills the picture, and its visibility is controlled through the alpha of its group. Highlight
 * plays on request, while the text changes in each frame.
 */
#include "spare/parts/TuftFlash.h"

#include <algorithm>

#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

Group& TuftFlash::AddHighlight(Picture& templateImage) {
  Picture& light = templateImage.Area().AddChild<Picture>("Highlight", Layout::Fill());
  light.SetLook(templateImage);
  light.SetGlows(true);
  Group& strength = light.Object().Add<Group>();
  strength.SetAlpha(0);
  return strength;
}

void TuftFlash::OnCreated() {
  templateImage_ = Get<Picture>();
  if (templateImage_) highlightImage_ = AddHighlight(*templateImage_);
}

void TuftFlash::OnDestroyed() {
  // The highlight is a child of the picture, not part of this component, so it is removed
  // separately.
  if (highlightImage_) highlightImage_->Object().Destroy();
}

void TuftFlash::Highlight(std::function<void()> onFlashInComplete) {
  if (!highlightImage_) {  // the caller still gets its callback
    // Waits as long as the rise of a flash would take.
    if (onFlashInComplete) CallAfter(this, RealSeconds(flashUp), std::move(onFlashInComplete));
    return;
  }
  highlightImage_->SetAlpha(0);
  Sequence flash;
  flash.Then(highlightImage_->FadeTo(maxAlpha, flashUp).Ease(Ease::InQuad));
  // Placed between the two fades, so the callback runs at the brightest moment.
  if (onFlashInComplete) flash.Call(std::move(onFlashInComplete));
  flash.Then(highlightImage_->FadeTo(0, flashDown));
  flash.InRealTime().Play(this);
}

void TuftFlash::ChangeImageColor(Color color) {
  if (templateImage_) templateImage_->SetColor(color);
}

void TuftTextFlash::OnCreated() {
  text_ = Get<Label>();
  fadeIn_ = startFadingIn;
  textAlpha_ = startAlpha;
}

void TuftTextFlash::OnFrame() {
  // The step is per frame, so the speed follows the frame rate.
  textAlpha_ += fadeIn_ ? alphaChangePerFrame : -alphaChangePerFrame;
  const float end = fadeIn_ ? 1 : 0;
  // With a step of 0.1, an alpha of 0.95 would reach 1.05. It is set to 1, and the next frame
  // begins to fade out.
  if (fadeIn_ ? textAlpha_ > end : textAlpha_ < end) {
    textAlpha_ = end;
    fadeIn_ = !fadeIn_;
  }
  if (text_) text_->SetColor(Color::White.WithAlpha(textAlpha_));
}

}  // namespace game
