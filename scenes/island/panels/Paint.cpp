/*
 * Draws bars, a switch and backgrounds from plain rounded boxes, without keeping any state between
 * calls. Each painter gets the size of its area and paints from back to front: first the shadow,
 * then the body, then any track and fill, since later boxes cover earlier ones. The bars share
 * PaintFill for the moving part, and a deeper layer has its rounding reduced by its inset, which
 * keeps the curves parallel.
 */
#include "scenes/island/panels/Paint.h"

#include <algorithm>

#include "scenes/kit/Kit.h"

namespace scenes {
using namespace engine;
using base::Color;
using base::Vec2;

namespace {
const Color white = Color::White;

struct Fill {
  Color top, bottom;
  float inset, rounding, stripes;
};

// The bars pass a rounding of half the height less the inset, which is exactly half the height of
// the fill, so its ends are half circles.
void PaintFill(Brush& brush, Vec2 size, float share, const Fill& fill) {
  if (share <= 0) return;
  const Vec2 from{fill.inset, fill.inset};
  const float height = size.y - 2 * fill.inset;
  // A fill shorter than its height could not hold both round ends, so the least length is a full
  // circle. In a bar of 600 by 60 with inset 8 the fill is 44 high and 584 long when full; a share
  // of 0.05 would give 29 and is raised to 44. Shares above 1 stop at 584.
  const float length = std::max(height, (size.x - 2 * fill.inset) * std::min(share, 1.0f));
  const Vec2 to = from + Vec2{length, height};
  brush.Box(from, to,
            {.top = fill.top, .bottom = fill.bottom, .rounding = fill.rounding, .light = 0.5f, .shade = 0.12f});
  if (fill.stripes > 0)
    brush.Box(from, to, {.top = white.WithAlpha(0.2f), .rounding = fill.rounding, .stripes = fill.stripes});
}

void PaintBox(Brush& brush, Vec2 size, float inset, const BoxStyle& style) {
  brush.Box({inset, inset}, size - Vec2{inset, inset}, style);
}
}  // namespace

// ---- bars ----

void PaintEventBar(Brush& brush, Vec2 size, float share) {
  const float round = size.y / 2;
  Moulded(brush).Shadow({0, -8}, size, round, 12, kit::Ink.WithAlpha(0.35f));
  PaintBox(brush, size, 0, {.top = white, .bottom = Color::Hex("F1ECFF"), .rounding = round});
  PaintBox(brush, size, 8, {.top = Color::Hex("D9CFF3"), .bottom = Color::Hex("E6DEF9"), .rounding = round - 8});
  PaintFill(brush, size, share, {Color::Hex("8DEB72"), Hue::Leaf.bottom, 8, round - 8, 64});
}

void PaintJackpotBar(Brush& brush, Vec2 size, float share) {
  const float round = size.y / 2;
  Moulded(brush).Shadow({6, -20}, size - Vec2{12, 0}, round, 26, Color::Hex("150A3C").WithAlpha(0.55f));
  // The same shape 14 lower, painted before the frame, so that only a strip of it shows beneath as
  // the thickness of the bar.
  brush.Box({0, -14}, {size.x, size.y - 14}, {.top = Hue::Mango.lip, .bottom = Hue::Mango.lip, .rounding = round});
  PaintBox(brush, size, 0,
           {.top = Color::Hex("FFE58A"),
            .bottom = Color::Hex("FFB21E"),
            .rounding = round,
            .edge = 7,
            .light = 0.4f,
            .shade = 0.1f});
  const Color brown = Color::Hex("6A2A00").WithAlpha(0.85f), lighter = Color::Hex("8A3A00").WithAlpha(0.85f);
  PaintBox(brush, size, 20, {.top = brown, .bottom = lighter, .rounding = round - 20});
  // The track begins at 20 and the fill at 28, which leaves 8 of brown around it. The bar must be
  // higher than 56, or no height is left for the fill.
  PaintFill(brush, size, share, {Color::Hex("9DF08A"), Color::Hex("2FB84F"), 28, round - 28, 64});
}

void PaintEnergyBar(Brush& brush, Vec2 size, float share) {
  const Color dark = Color::Hex("2A0F78");
  PaintBox(brush, size, 0, {.top = dark.WithAlpha(0.55f), .bottom = dark.WithAlpha(0.42f), .rounding = size.y / 2});
  // Zero stripes make PaintFill skip its second box.
  PaintFill(brush, size, share, {Color::Hex("FFE169"), Hue::Mango.bottom, 6, size.y / 2 - 6, 0});
}

// ---- the bottom bar ----

void PaintAutoPlay(Brush& brush, Vec2 size, float on) {
  const Hue green{Color::Hex("E4FBE2"), Color::Hex("A9E8B4"), Hue::Leaf.bottom, Hue::Leaf.lip};
  const Hue& off = Hue::Milk;
  // Each colour is mixed separately, so values of `on` between 0 and 1 give a smooth change. The
  // outline stays that of the white state.
  Moulded(brush).Button(
      {}, size,
      {Mix(off.top, green.top, on), Mix(off.bottom, green.bottom, on), Mix(off.lip, green.lip, on), off.outline},
      0.5f * on);
}

void PaintDock(Brush& brush, Vec2 size) {
  Moulded(brush).Shadow({0, 6}, size, 56, 26, kit::Ink.WithAlpha(0.4f));
  PaintBox(brush, size, 0, {.top = white, .bottom = Color::Hex("F2EDFF"), .rounding = 56, .edge = 6});
}

void PaintDockTab(Brush& brush, Vec2 size) {
  Moulded(brush).Shadow({0, -10}, size, 60, 16, kit::Ink.WithAlpha(0.3f));
  PaintBox(brush, size, 0,
           {.top = Hue::Grape.top, .bottom = Hue::Grape.bottom, .rounding = 60, .edge = 8, .light = 0.4f});
}

void PaintPill(Brush& brush, Vec2 size) {
  // Up to a height of 150 the ends are half circles; higher cards keep corners of 75 and get
  // straight sides.
  const float round = std::min(size.y / 2, 75.0f);
  Moulded(brush).Shadow({0, -10}, size, round, 16, kit::Ink.WithAlpha(0.35f));
  PaintBox(brush, size, 0, {.top = white, .bottom = Color::Hex("F1ECFF"), .rounding = round});
}

}  // namespace scenes
