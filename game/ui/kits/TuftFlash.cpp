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
  templateImage = Get<Picture>();
  if (templateImage) highlightImage = AddHighlight(*templateImage);
}

void TuftFlash::Highlight(std::function<void()> onFlashInComplete) {
  if (!highlightImage) return;
  const Color color = highlightImage->Color();
  highlightImage->SetColor(color.WithAlpha(0));
  Sequence flash;
  flash.Then(highlightImage->ColorTo(color.WithAlpha(maxAlpha), flashUp).Ease(Ease::InQuad));
  if (onFlashInComplete) flash.Call(std::move(onFlashInComplete));
  flash.Then(highlightImage->ColorTo(color.WithAlpha(0), flashDown));
  flash.Play(this);
}

void TuftFlash::ChangeImageColor(Color color) {
  if (templateImage) templateImage->SetColor(color);
}

void TuftTextFlash::OnCreated() {
  text = Get<Label>();
  fadeIn = startFadingIn;
  textAlpha = startAlpha;
}

void TuftTextFlash::OnFrame() {
  textAlpha += fadeIn ? alphaChangePerFrame : -alphaChangePerFrame;
  if (textAlpha < 0 || textAlpha > 1) fadeIn = !fadeIn;
  textAlpha = std::clamp(textAlpha, 0.0f, 1.0f);
  if (text) text->SetColor(Color::White.WithAlpha(textAlpha));
}

}  // namespace game
