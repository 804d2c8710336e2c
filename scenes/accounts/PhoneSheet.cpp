/*
 * Builds a dimmed layer with a white sheet inside it on the given canvas, and opens it with a pop.
 * The sheet is a child of the layer, so switching the layer's object shows or hides both, and
 * owners close it by switching that object off.
 */
#include "scenes/accounts/PhoneSheet.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Orders.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

PhoneSheet::PhoneSheet(Canvas& canvas, float height, const std::string& title, const std::string& note) {
  canvas.SetOrder(CanvasOrder::Adverts);
  Picture& dimmed = canvas.Area().AddChild<Picture>("Screen", Layout::Fill());
  dimmed.SetColor(Color::Black.WithAlpha(0.55f));
  // Keeps touches beside the sheet from reaching what lies below.
  dimmed.SetTakesTouches(true);
  dimmed.Object().SetActive(false);
  screen = dimmed.Object();

  Drawing& white = dimmed.Area().AddChild<Drawing>("Sheet", Layout::Center({960, height}));
  white.SetPainter([](Brush& brush, Vec2 size) { brush.Box({}, size, {.rounding = 48}); });
  white.SetTakesTouches(true);
  sheet = white.Area();
  kit::AddText(*sheet, "Title", Layout::Top({880, 80}, 60), kit::Plain(64), title, kit::Ink);
  kit::AddText(*sheet, "Game", Layout::Top({880, 50}, 150), kit::Note(38), note, kit::Soft);
}

void PhoneSheet::Open() const {
  screen->SetActive(true);
  kit::PopIn(*sheet);
}

}  // namespace scenes
