/*
 * Builds the round faces of a race's participants, each with a coloured ring and a small flag.
 * AddFace does the common work and returns a PlayerProfileView with its picture and flag set;
 * AddRival picks the ring's colour, and AddRacingPlayer puts the player's picture on a background.
 * The name label is left to the caller.
 */
#include "scenes/home/races/RaceFaces.h"

#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

// A rounded area in this colour, with a soft shadow.
static void AddDisc(Rect& parent, const char* name, const Layout& layout, float rounding, Color color) {
  parent.AddChild<Drawing>(name, layout).SetPainter([=](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({0, -5}, size, rounding, size.y * 0.08f, kit::Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.top = color, .bottom = color, .rounding = rounding});
  });
}

static PlayerProfileView& AddFace(Rect& parent, const std::string& name, const Layout& layout, const char* ring) {
  Rect& area = parent.AddPanel(name, layout);
  // Needs a layout with a fixed width, since all measures follow from it. For 100 the ring is 4 +
  // 3.5 = 7.5 thick and the face 85 wide.
  const float width = layout.size.x, inside = width - 2 * (4 + width * 0.035f);
  AddDisc(area, "Ring", Layout::Fill(), width / 2, Color::Hex(ring));
  PlayerProfileView& racer = area.Object().Add<PlayerProfileView>();
  racer.picture = area.AddChild<Picture>("Face", Layout::Center({inside, inside}));
  racer.picture->SetRounding(inside / 2);

  // The fixed parts keep the flag readable on small faces: it is 42 wide on a face of 100, but
  // only about 63 on one of 178.
  const float across = 15 + width * 0.27f, edge = 2.5f + width * 0.018f;
  const Vec2 size = {across, across * 0.74f}, paper = size + Vec2{edge, edge} * 2;
  Rect& flag = area.AddPanel("Flag", Layout::Center(paper, {width * 0.325f, -width * 0.37f}));
  AddDisc(flag, "Paper", Layout::Fill(), across * 0.2f + edge * 0.8f, Color::White);
  racer.flag = flag.AddChild<Picture>("Picture", Layout::Center(size));
  racer.flag->SetRounding(across * 0.17f);
  return racer;
}

// `rival` is an unchecked index into `rivalColors`, so it must be from 0 to 3.
PlayerProfileView& AddRival(Rect& parent, const std::string& name, const Layout& layout, int rival) {
  return AddFace(parent, name, layout, rivalColors[rival]);
}

PlayerProfileView& AddRacingPlayer(Rect& parent, const std::string& name, const Layout& layout) {
  PlayerProfileView& player = AddFace(parent, name, layout, playerColor);
  // The player's picture is smaller, with a background of its own.
  Rect& face = player.picture->Area();
  const float width = face.GetLayout().size.x;
  kit::AddGround(face, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = kit::FaceTop, .bottom = kit::FaceBottom, .rounding = size.x / 2});
  });
  // From here on `picture` means this inner one. The first picture stays behind it and only
  // carries the background.
  player.picture = face.AddChild<Picture>("Face", Layout::Center({width * 0.76f, width * 0.76f}));
  player.picture->SetRounding(width * 0.38f);
  return player;
}

}  // namespace scenes
