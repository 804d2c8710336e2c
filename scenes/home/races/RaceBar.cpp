/*
 * Builds the upright bar that shows how far the racers have got, and fits it to the home screen.
 * AddRaceBar lays out track, filling, pointers, marks, finish and faces from a few shared
 * measures, and gives them to a RaceModeRaceProgressUI, which moves and colours them. The bar is
 * returned inactive, so someone has to switch it on. AddRaceBarOnHome adds a place for it and
 * scales it down where the height is short.
 */
#include "scenes/home/races/RaceBar.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/widgets/Confetti.h"
#include "scenes/home/races/RaceFaces.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
// Measured from the middle of the bar, while 62 and 155 count from its left edge: with a width of
// 214 the track is at -45 and the rivals at 48.
constexpr float trackX = 62 - raceBarSize.x / 2, rivalX = 155 - raceBarSize.x / 2;
// The four marks are at 80, 225, 370 and 515, and the finish is one more step up, at 660 of the
// bar's 756.
constexpr float start = 80, step = 145;  // places of the marks, from the lower edge
constexpr int levels = 4;

// Anchored to the middle of the lower edge, so that `height` counts upwards from there and can be
// used directly with `start` and `step`.
Layout Along(float x, float height, Vec2 size) { return {{0.5f, 0}, {0.5f, 0}, {0.5f, 0.5f}, {x, height}, size}; }

Drawing& AddBox(Rect& parent, const char* name, const Layout& layout, const BoxStyle& style) {
  Drawing& box = parent.AddChild<Drawing>(name, layout);
  // The style is captured by value, because the painter runs after the caller's style is gone.
  box.SetPainter([style](Brush& brush, Vec2 size) { brush.Box({}, size, style); });
  return box;
}

// A pin on the track, with a line to the rival.
Rect& AddPointer(Rect& bar, const char* color) {
  constexpr float pin = 15, thickness = 10;
  // The pivot is at the left end, so widening the area draws the line to the right while the pin
  // stays on the track. At the initial width of 0 only the pin shows; it is painted around the
  // left end, from -15 to 15.
  Drawing& pointer = bar.AddChild<Drawing>("Pointer", {{0.5f, 0}, {0.5f, 0}, {0, 0.5f}, {trackX, start}, {0, 2 * pin}});
  pointer.SetPainter([paint = Color::Hex(color)](Brush& brush, Vec2 size) {
    const BoxStyle stroke = {.top = paint, .bottom = paint, .rounding = thickness / 2};
    brush.Box({0, pin - thickness / 2}, {size.x, pin + thickness / 2}, stroke);
    brush.Box({-pin, 0}, {pin, 2 * pin}, {.top = paint, .bottom = paint, .rounding = pin, .edge = 4});
  });
  return pointer.Area();
}

RaceModeRaceProgressUI::Mark AddMark(Rect& bar, float height) {
  Rect& place = bar.AddPanel("Level", Along(trackX, height, {72, 72}));
  place.AddChild<Drawing>("Edge", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({0, -5}, size, size.x / 2, 8, kit::Ink.WithAlpha(0.3f));
    brush.Box({}, size, {.rounding = size.x / 2});
  });
  Picture& ground = place.AddChild<Picture>("Ground", Layout::Fill(5));
  // Half of 72 - 2 * 5 = 62, which makes the ground a circle inside an edge of 5.
  ground.SetRounding(31);
  ground.SetMoulded(true);
  return {place, ground, kit::AddText(place, "Number", Layout::Center({58, 50}), kit::Plain(42))};
}
}  // namespace

RaceModeRaceProgressUI& AddRaceBar(Rect& parent, const Layout& layout) {
  Rect& bar = parent.AddPanel("Race bar", layout);
  kit::AddGround(bar, [](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -12}, size - Vec2{8, 0}, 70, 18, kit::Ink.WithAlpha(0.4f));
    brush.Box({}, size, {.bottom = Color::Hex("EFE8FF"), .rounding = 70, .edge = 6});
  });
  constexpr float length = levels * step;
  // The track is longer than the way at both ends: it covers 50 to 670, the filling 80 to 660. So
  // an empty filling ends at the first mark and a full one at the finish.
  AddBox(bar, "Track", Along(trackX, start + length / 2 - 10, {42, length + 40}),
         {.top = Color::Hex("D9CFF3"), .bottom = Color::Hex("D0C4F0"), .rounding = 21});

  RaceModeRaceProgressUI& race = bar.Object().Add<RaceModeRaceProgressUI>();
  race.secondsToSetUp = 0;
  race.leastDistance = 80;
  race.fullDistance = 104;
  race.lowest = 50;
  race.uppermost = raceBarSize.y - 50;
  race.completeColor = Color::Hex("FFA826");
  race.notCompleteColor = Color::Hex("F1EEFF");
  race.completeNumberColor = Color::White;
  race.notCompleteNumberColor = Color::Hex("5B4BC4");
  race.playerSlider = bar.AddChild<Picture>("Way", Along(trackX, start + length / 2, {30, length}));
  race.playerSlider->SetColor(Color::Hex("FFB02A"));
  race.playerSlider->SetMoulded(true);
  race.playerSlider->SetRounding(15);
  race.playerSlider->SetFilling(Picture::Filling::Up);
  // Added before the marks, whose numbers must stay readable.
  for (const char* color : rivalColors) race.pointers.push_back(AddPointer(bar, color));
  for (int i = 0; i < levels; ++i) race.levels.push_back(AddMark(bar, start + step * static_cast<float>(i)));
  race.levels.front().background->SetColor(race.completeColor);
  Rect& finish = bar.AddPanel("Finish", Along(trackX, start + length, {10, 10}));
  kit::AddPicture(finish, "Flag", Layout::Center({124, 124}, {10, 28}), "icons/chequered-flag!");
  // The fifth entry has neither background nor number, so code that goes through `levels` must
  // allow for null there.
  race.levels.push_back({finish, nullptr, nullptr});

  // The index links a rival's face to the pointer of the same colour. The player is added after
  // the rivals and so is drawn over them.
  for (int i = 0; i < Race::RacerCount; ++i) {
    race.racersView.push_back(AddRival(bar, "Rival", Along(rivalX, start, {98, 98}), i));
  }
  race.player = AddRacingPlayer(bar, "You", Along(trackX, start, {100, 100}));
  // The flag's picture lies in a panel with its white paper, so the parent is switched off to hide
  // both.
  race.player->flag->Place().Parent()->Object().SetActive(false);  // no room for the player's own flag
  race.raceFirstOverFX = finish.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  race.raceFirstOverFX->count = 50;
  bar.Object().SetActive(false);
  return race;
}

RaceModeRaceProgressUI& AddRaceBarOnHome(Rect& screen, float size, float fromBelow) {
  constexpr float buttons = 570;  // lower edge of the buttons, from the upper edge of the screen
  const float height = Canvas::ScreenSize().y;
  // Takes the wanted scale unless the space between the buttons and `fromBelow` is too low. With a
  // height of 1500 and `fromBelow` 232 it is 698 / 756, about 0.92.
  size = std::min(size, (height - buttons - fromBelow) / raceBarSize.y);
  // The bar stays in the middle of the screen unless it would reach the buttons, and then moves
  // down just enough. In the example it moves by 750 - 570 - 349 = -169, so it fills 232 to 930
  // exactly; at 1920 it stays at 0.
  const float fromMiddle = std::min(height / 2 - buttons - raceBarSize.y * size / 2, 0.0f);
  Rect& place = screen.AddPanel("Race", Layout::At({0, 0.5f}, raceBarSize * size, {20, fromMiddle}));
  RaceModeRaceProgressUI& bar = AddRaceBar(place, Layout::Center(raceBarSize));
  // Scaling keeps all inner measures of the bar valid; the place around it already has the scaled
  // size.
  bar.Place().SetScale(size);
  return bar;
}

}  // namespace scenes
