#include "game/ui/kits/TuftFlash.h"

#include <algorithm>

#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

Picture& TuftFlash::AddHighlight(Picture& templateImage) {
  Picture& light = templateImage.Area().AddChild<Picture>("Highlight", Layout::Fill());
  light.SetLook(templateImage);
  light.SetGlows(true);
  light.SetColor(templateImage.Color().WithAlpha(0));
  return light;
}

void TuftFlash::OnCreated() {
  templateImage_ = Get<Picture>();
  if (templateImage_) highlightImage_ = AddHighlight(*templateImage_);
}

void TuftFlash::OnDestroyed() {
  if (highlightImage_) highlightImage_->Object().Destroy();
}

void TuftFlash::Highlight(std::function<void()> onFlashInComplete) {
  if (!highlightImage_) {  // whoever waits for it goes on all the same
    if (onFlashInComplete) CallAfter(this, Seconds(flashUp), std::move(onFlashInComplete));
    return;
  }
  const Color color = highlightImage_->Color();
  highlightImage_->SetColor(color.WithAlpha(0));
  Sequence flash;
  flash.Then(highlightImage_->ColorTo(color.WithAlpha(maxAlpha), flashUp).Ease(Ease::InQuad));
  if (onFlashInComplete) flash.Call(std::move(onFlashInComplete));
  flash.Then(highlightImage_->ColorTo(color.WithAlpha(0), flashDown));
  flash.Play(this);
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
  textAlpha_ += fadeIn_ ? alphaChangePerFrame : -alphaChangePerFrame;
  const float end = fadeIn_ ? 1 : 0;
  if (fadeIn_ ? textAlpha_ > end : textAlpha_ < end) {
    textAlpha_ = end;
    fadeIn_ = !fadeIn_;
  }
  if (text_) text_->SetColor(Color::White.WithAlpha(textAlpha_));
}

}  // namespace game
