#include "engine/ui/Moulded.h"

namespace engine {
using base::Color;
using base::Vec2;

namespace {
Hue MakeHue(const char* top, const char* bottom, const char* lip, const char* outline) {
  return {Color::Hex(top), Color::Hex(bottom), Color::Hex(lip), Color::Hex(outline)};
}
const Color INK = Color::Hex("2A1B5E");
Color White(float alpha) { return Color::White.WithAlpha(alpha); }

float Lip(Vec2 size) { return std::max(8.0f, size.y * 0.085f); }
}  // namespace

const Hue Hue::Mango = MakeHue("FFD33D", "FF9A16", "C85A00", "9A4300");   // orange
const Hue Hue::Leaf = MakeHue("7BE56A", "35BE55", "16843A", "0F6230");    // green
const Hue Hue::Grape = MakeHue("A57BFF", "7442F0", "4A1FB8", "37148F");   // violet
const Hue Hue::Lagoon = MakeHue("45E0DA", "12AFC4", "067A94", "06566E");  // turquoise
const Hue Hue::Coral = MakeHue("FF8BA0", "F8436F", "B61A4A", "8C0F3A");   // red
const Hue Hue::Milk = MakeHue("FFFFFF", "F1ECFF", "BDB2E6", "5B4BC4");    // white

void Moulded::Shadow(Vec2 from, Vec2 size, float rounding, float softness, Color color) {
  brush_.Box(from, from + size, {.top = color, .bottom = color, .rounding = rounding, .softness = softness});
}

void Moulded::Face(Vec2 from, Vec2 size, float lip, float rounding, const Hue& hue, float pressed) {
  brush_.Box(from, from + Vec2{size.x, size.y - lip}, {.top = hue.lip, .bottom = hue.lip, .rounding = rounding});
  const Vec2 face = from + Vec2{0, lip * (1 - pressed)};
  brush_.Box(face, face + Vec2{size.x, size.y - lip},
             {.top = hue.top, .bottom = hue.bottom, .rounding = rounding, .light = 0.55f, .shade = 0.10f});
}

Vec2 Moulded::FaceCentre(Vec2 size, float pressed) {
  const float lip = Lip(size);
  return {size.x / 2, (size.y - lip) / 2 + lip * (1 - pressed)};
}

void Moulded::Button(Vec2 from, Vec2 size, const Hue& hue, float pressed, bool glint) {
  const float height = size.y, lip = Lip(size), rounding = height * 0.36f;
  Shadow(from + Vec2{4, -14}, size - Vec2{8, 0}, rounding, 16, INK.WithAlpha(0.38f));
  Face(from, size, lip, rounding, hue, pressed);
  const float top = from.y + height - lip * pressed;
  const Vec2 glossTop = {from.x + size.x - height * 0.10f, top - height * 0.075f};
  brush_.Box({from.x + height * 0.10f, glossTop.y - (height - lip) * 0.40f}, glossTop,
             {.top = White(0.26f), .bottom = White(0.04f), .rounding = rounding * 0.72f});
  if (glint) Glint({from.x + height * 0.30f, top - height * 0.15f}, height * 0.22f);
}

// Paints a dash and a dot. `from` is the upper left of the dash.
void Moulded::Glint(Vec2 from, float length) {
  constexpr float turn = 12.6f;
  const Vec2 dash = {length, length * 0.36f}, middle = from + Vec2{dash.x / 2, -dash.y / 2};
  const BoxStyle style{.top = White(0.9f), .bottom = White(0.9f), .rounding = dash.y / 2, .turn = turn};
  brush_.Box(middle - dash * 0.5f, middle + dash * 0.5f, style);
  const float radius = length * 0.15f;
  const Vec2 dot = middle + Vec2{-0.78f * length, -0.304f * length};
  brush_.Box(dot - Vec2{radius, radius}, dot + Vec2{radius, radius}, style);
}

void Moulded::RoundButton(Vec2 from, float width, const Hue& hue, float pressed) {
  Shadow(from + Vec2{2, -10}, {width - 4, width}, width / 2, 12, INK.WithAlpha(0.34f));
  Face(from, {width, width}, width * 0.07f, width / 2, hue, pressed);
}

void Moulded::Panel(Vec2 from, Vec2 size) {
  constexpr float rounding = 72, lip = 14;
  Shadow(from + Vec2{6, -26}, size - Vec2{12, 0}, rounding, 34, Color::Hex("150A3C").WithAlpha(0.55f));
  brush_.Box(from, from + size - Vec2{0, lip},
             {.top = Color::Hex("C9BDEB"), .bottom = Color::Hex("B3A4E0"), .rounding = rounding});
  brush_.Box(from + Vec2{0, lip}, from + size, {.bottom = Color::Hex("FFF9EF"), .rounding = rounding, .edge = 8});
}

void Moulded::Ribbon(Vec2 from, Vec2 size, const Hue& hue) {
  const float rounding = size.y * 0.42f;
  const Vec2 face = size - Vec2{0, 6};
  Shadow(from - Vec2{0, 12}, size, rounding, 14, INK.WithAlpha(0.35f));
  const Vec2 side = from - Vec2{0, 6}, front = from + Vec2{0, 6};
  brush_.Box(side, side + face, {.top = hue.lip, .bottom = hue.lip, .rounding = rounding});
  brush_.Box(front, front + face,
             {.top = hue.top, .bottom = hue.bottom, .rounding = rounding, .edge = 7, .light = 0.4f, .shade = 0.1f});
}

void Moulded::Row(Vec2 from, Vec2 size) {
  brush_.Box(from, from + size, {.top = Color::Hex("F4EEFF"), .bottom = Color::Hex("ECE4FD"), .rounding = 44});
}

// Dark fields have a pale edge, to be visible in front of a dark sky.
static BoxStyle DarkField(Vec2 size, float top, float bottom) {
  return {.top = INK.WithAlpha(top),
          .bottom = INK.WithAlpha(bottom),
          .rounding = size.y / 2,
          .edge = 4,
          .edgeColor = Color::Hex("D9CFFF").WithAlpha(0.55f)};
}
void Moulded::Purse(Vec2 from, Vec2 size) {
  Shadow(from - Vec2{0, 6}, size, size.y / 2, 10, INK.WithAlpha(0.25f));
  brush_.Box(from, from + size, DarkField(size, 0.86f, 0.76f));
}
void Moulded::Groove(Vec2 from, Vec2 size) { brush_.Box(from, from + size, DarkField(size, 0.55f, 0.45f)); }

void Moulded::Badge(Vec2 from, Vec2 size) {
  Shadow(from - Vec2{0, 4}, size, size.y / 2, 6, INK.WithAlpha(0.35f));
  brush_.Box(from, from + size,
             {.top = Color::Hex("FF6C86"), .bottom = Color::Hex("E92B57"), .rounding = size.y / 2, .edge = 5});
}

void Moulded::Toggle(Vec2 from, Vec2 size, float on) {
  const Color top = Mix(Color::Hex("C4BBDF"), Color::Hex("2FB84F"), on);
  const Color bottom = Mix(Color::Hex("D9D2EE"), Color::Hex("63D968"), on);
  brush_.Box(from, from + size, {.top = top, .bottom = bottom, .rounding = size.y / 2});
  const float inset = size.y * 0.095f, width = size.y - 2 * inset;
  const Vec2 knob = from + Vec2{inset + (size.x - size.y) * on, inset}, knobSize = {width, width};
  Shadow(knob - Vec2{0, 6}, knobSize, width / 2, 8, INK.WithAlpha(0.35f));
  brush_.Box(knob, knob + knobSize, {.bottom = Color::Hex("ECE7FB"), .rounding = width / 2, .shade = 0.08f});
}

void Moulded::Bar(Vec2 from, Vec2 size, float share, float inset, std::optional<Color> color) {
  brush_.Box(from, from + size, {.top = Color::Hex("D9CFF3"), .bottom = Color::Hex("E6DEF9"), .rounding = size.y / 2});
  if (share <= 0) return;
  const float height = size.y - 2 * inset;
  const Vec2 start = from + Vec2{inset, inset};
  const Vec2 end = start + Vec2{std::max(height, (size.x - 2 * inset) * std::min(share, 1.0f)), height};
  brush_.Box(start, end,
             {.top = color.value_or(Color::Hex("FFE169")),
              .bottom = color.value_or(Hue::Mango.bottom),
              .rounding = height / 2,
              .light = 0.5f,
              .shade = 0.12f});
  brush_.Box(start, end, {.top = White(0.2f), .rounding = height / 2, .stripes = 64});
}

}  // namespace engine
