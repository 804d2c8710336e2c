/*
 * Makes the shared pieces of the interface: text styles, panels, rows, counters, popups and small
 * looping motions. A container usually gets its painted ground first and its content afterwards,
 * so that the content lies on top; what the caller will fill or change is returned. Painters are
 * stored and run later, so they capture hues and colours by value. Many inner sizes are worked out
 * from the layout's size when the piece is built, so those layouts need real sizes rather than
 * stretched ones. The looping motions are components that start when their object is shown and
 * stop when it is hidden.
 */
#include "scenes/kit/Kit.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/Rotate.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/PopupContentScale.h"
#include "game/parts/popups/PopupTransition.h"
#include "game/parts/texts/AbbrevationUtility.h"

namespace kit {
using namespace engine;
using base::Color;
using base::Vec2;

// ---- text ----

TextStyle Title(float size, const Hue& hue) {
  // All measures grow with the size: at 100, the outline is 8.5, the drop 5.5, and the letters may
  // shrink to 50 to fit.
  return {.font = "Fredoka_700Bold",
          .size = size,
          .smallestSize = size * 0.5f,
          .outline = size * 0.085f,
          .outlineColor = hue.outline,
          .drop = size * 0.055f,
          .dropColor = hue.outline};
}
TextStyle Outlined(float size, const char* outline, const char* drop) {
  // Keeps the proportions of Title and replaces both colours that came from its default hue.
  TextStyle style = Title(size);
  style.outlineColor = Color::Hex(outline);
  style.dropColor = Color::Hex(drop);
  return style;
}
TextStyle Headline(float size) {
  TextStyle style = Outlined(size, "2A1B5E", "1B1045");
  style.bottomColor = Color::Hex("E3EAFF");
  style.bevel = size * 0.025f;
  return style;
}
TextStyle Gold(float size) {
  return {.font = "Fredoka_700Bold",
          .size = size,
          .smallestSize = size * 0.5f,
          .outline = size * 0.084f,
          .outlineColor = Color::Hex("9A2A00"),
          .drop = size * 0.084f,
          .dropColor = Color::Hex("5A1400"),
          .bottomColor = Color::Hex("FFC21F"),
          .thousands = game::AbbrevationUtility::ThousandsMark(),
          .bevel = size * 0.025f};
}
TextStyle Number(float size) {
  TextStyle style = Plain(size);
  // The quotient gives Ink again when it is multiplied by NumberTop, so this style is meant for a
  // label with the colour NumberTop. For a channel of 0.5 in NumberTop and 0.2 in Ink, it is 0.4,
  // and 0.5 * 0.4 = 0.2. No channel of NumberTop may be 0.
  style.bottomColor = {Ink.r / NumberTop.r, Ink.g / NumberTop.g, Ink.b / NumberTop.b};
  return style;
}
// Works on a copy, like Grouped, so the two can be nested around another style without changing
// the original.
TextStyle Left(TextStyle style) {
  style.align.x = 0;
  return style;
}
TextStyle Grouped(TextStyle style) {
  style.thousands = game::AbbrevationUtility::ThousandsMark();
  return style;
}
TextStyle Plain(float size) { return {.font = "Fredoka_700Bold", .size = size, .smallestSize = size * 0.5f}; }
// Takes the smallest size from the caller instead of half the size, since a text that wraps can
// gain room by breaking lines as well as by shrinking.
TextStyle Lines(float size, float smallest) {
  TextStyle style = Plain(size);
  style.smallestSize = smallest;
  style.wraps = true;
  return style;
}
TextStyle Note(float size) { return {.size = size, .smallestSize = size * 0.6f, .wraps = true}; }

Label& AddText(Rect& parent, const std::string& name, const Layout& layout, const TextStyle& style,
               const std::string& text, Color color) {
  Label& label = parent.AddChild<Label>(name, layout);
  label.SetStyle(style);
  label.SetColor(color);
  label.SetText(text);
  return label;
}
Picture& AddPicture(Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite) {
  Picture& picture = parent.AddChild<Picture>(name, layout);
  picture.SetSprite(sprite);
  return picture;
}

Drawing& AddRays(Rect& parent, const Layout& layout, float alpha) {
  Drawing& rays = parent.AddChild<Drawing>("Rays", layout);
  const Sprite* const ray = Sprite::Named("sprites/ray");
  // Without the sprite, the caller still gets a valid drawing, one that paints nothing.
  if (!ray) return rays;
  rays.SetPainter([ray, alpha](Brush& brush, Vec2 size) {
    constexpr int count = 12;
    // Each ray is as wide at its outer end as a sector of 15 degrees, half of the 30 degrees
    // between neighbours, so rays and gaps alternate evenly. In an area 400 wide, the length is
    // 200 and the width 2 * 200 * tan(7.5°), about 52.7.
    const float length = size.x / 2, width = 2 * length * std::tan(std::numbers::pi_v<float> / (2 * count));
    for (int i = 0; i < count; ++i) {
      const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / count;
      // Half a length from the centre, so that the inner end of the ray touches the centre. A turn
      // of 0 points up, and a quarter turn gives {-1, 0}, to the left.
      const Vec2 middle = size * 0.5f + Vec2{-std::sin(turn), std::cos(turn)} * (length / 2);
      const Vec2 half = {width / 2, length / 2};
      // The box is given upright and turned about its own middle by the same angle, here in
      // degrees.
      brush.Picture(middle - half, middle + half, *ray,
                    {.color = Color::White.WithAlpha(alpha), .turn = turn * 180 / std::numbers::pi_v<float>});
    }
  });
  return rays;
}

Picture& AddSunRays(Rect& parent, const Layout& layout, Color color) {
  Picture& rays = AddPicture(parent, "Rays", layout, "sprites/rays");
  rays.SetTint(color);
  return rays;
}

// ---- repeated motion ----

// Restarts each time it is shown.
class Breathing : public Component {
 public:
  float size = 1, seconds = 1;

 private:
  // The scale goes back to 1 first, because hiding the object stops the tween at whatever size it
  // had reached, and the next swing would start from there. Size and seconds are read only here,
  // so a change to them shows after the object is next enabled.
  void OnEnabled() override {
    Place().SetScale(1);
    const Tween grow = Place().ScaleTo(size, seconds).Ease(Ease::InOutSine);
    playing_ = grow.BackAndForth(Tween::Forever).InRealTime().Play(this);
  }
  void OnDisabled() override { playing_.Stop(); }
  Playback playing_;
};

void Breathe(Component& thing, float size, float seconds) {
  Breathing& breathing = thing.Object().Add<Breathing>();
  breathing.size = size;
  breathing.seconds = seconds;
}
void AddSpark(Rect& parent, base::Vec2 fromMiddle, float size) {
  Picture& star = AddPicture(parent, "Spark", Layout::Center({size, size}, fromMiddle), "sprites/spark");
  // In AddShowcase, sizes of 48, 64 and 76 give about 0.89, 0.98 and 1.06 seconds, so the sparks
  // drift apart instead of pulsing together.
  Breathe(star, 0.45f, 0.6f + 0.006f * size);  // a different rhythm for each size
}
void Breathe(Button& button) { Breathe(button, 1.04f, 0.6f); }

Rect& AddHand(Rect& parent, base::Vec2 offset) {
  Rect& hand = parent.AddPanel("Hand", Layout::Center({150, 150}, offset));
  AddPicture(hand, "Glove", Layout::Center({196, 196}, {12, -20}), "sprites/hand");
  // The panel is scaled, not the glove. Since the glove sits at {12, -20} from the panel's middle,
  // it also moves to {10.2, -17} at the smallest size, which looks like a tap.
  Breathe(hand, 0.85f, 0.45f);
  return hand;
}

// Restarts each time it is shown.
class Swiping : public Component {
  void OnEnabled() override {
    constexpr float reach = 170;
    // Needs a Group on the same object and doesn't check for it. AddDragHand adds the component to
    // one.
    Group& hand = *Get<Group>();
    Sequence swipe;
    // The jump to the left end takes no time and happens while the hand is faded out, so it can't
    // be seen from the second round on. One round takes 0.15 + 0.8 + 0.2 + 0.15 = 1.3 seconds.
    swipe.Then(hand.Area().MoveTo({-reach, 0}, 0)).Then(hand.FadeTo(1, 0.15f));
    swipe.Then(hand.Area().MoveTo({reach, 0}, 0.8f).Ease(Ease::InOutSine)).Then(hand.FadeTo(0, 0.2f)).Pause(0.15f);
    playing_ = swipe.Repeat(Tween::Forever).Play(this);
  }
  void OnDisabled() override { playing_.Stop(); }
  Playback playing_;
};

Rect& AddDragHand(Rect& parent, const Layout& layout) {
  Rect& area = parent.AddPanel("Drag", layout);
  const Color shade = Ink.WithAlpha(0.4f);
  // The track begins 26 units from the top and is 36 high; the arrows begin at 6 and are 76 high.
  // Both therefore have their middle at 44 and must be changed together.
  Picture& track = area.AddChild<Picture>("Track", Layout::Top({440, 36}, 26));
  track.SetColor(shade);
  track.SetRounding(18);
  for (const float side : {-1.0f, 1.0f}) {
    const Layout end = Layout::Top({76, 76}, 6);
    Picture& arrow = AddPicture(area, "Arrow", end, side < 0 ? "glyphs/caret-left" : "glyphs/caret-right");
    // Changes only x and keeps the height from the layout. The inner edge of an arrow is at 262 -
    // 38 = 224, just outside the track's end at 220.
    arrow.Area().SetPosition({side * 262, end.position.y});
    arrow.SetTint(shade);
  }
  Group& hand = area.AddChild<Group>("Hand", Layout::Top({180, 180}, 0));
  AddPicture(hand.Area(), "Glove", Layout::Center({220, 220}, {18, -26}), "sprites/hand");
  hand.Object().Add<Swiping>();
  return area;
}

// ---- containers ----

void PaintDisc(Brush& brush, Vec2 middle, float radius, Color color, float softness) {
  // A square whose corners are rounded by half its side is a disc.
  const Vec2 half{radius, radius};
  brush.Box(middle - half, middle + half, {.top = color, .bottom = color, .rounding = radius, .softness = softness});
}

// Has to be called before the content is added, or the ground would cover it.
Drawing& AddGround(Rect& area, Drawing::Painter painter) {
  Drawing& ground = area.AddChild<Drawing>("Ground", Layout::Fill());
  ground.SetPainter(std::move(painter));
  return ground;
}

Rect& AddPanel(Rect& parent, const std::string& name, const Layout& layout, const std::string& title, const Hue& hue) {
  Rect& panel = parent.AddPanel(name, layout);
  // The ground takes touches so that a tap on an empty part of the panel doesn't reach what lies
  // behind, such as the button of AddBackground, which would close the popup.
  AddGround(panel, [](Brush& brush, Vec2 size) { Moulded(brush).Panel({}, size); }).SetTakesTouches(true);
  if (title.empty()) return panel;
  const Vec2 top{0.5f, 1};
  // Anchored to the middle of the top edge with its own middle, so half of the ribbon stands out
  // above the panel.
  AddRibbon(panel, "Ribbon", {top, top, {0.5f, 0.5f}, {}, {}}, title, hue,
            layout.size.x - 230);  // leaves the corner to the close button
  return panel;
}

Rect& AddRibbon(Rect& parent, const std::string& name, Layout layout, const std::string& title, const Hue& hue,
                float widest) {
  const TextStyle style = Title(76, hue);
  // The ribbon follows the measured title within limits. On a panel 900 wide, the widest is 670: a
  // title of 100 gives 400, one of 300 gives 490, and one of 600 is cut to 670. std::clamp
  // requires the upper limit to be at least the lower one, so a panel with a title must be at
  // least 630 wide.
  layout.size = {std::clamp(TextBlock::Measure(title, style).x + 190, 400.0f, widest), 132};
  Rect& ribbon = parent.AddPanel(name, layout);
  AddGround(ribbon, [hue](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, hue); });
  AddText(ribbon, "Title", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {-100, -48}}, style, title);
  return ribbon;
}

static void PaintStage(Brush& brush, Vec2 size, const Hue& hue) {
  brush.Box({}, size, {.top = hue.bottom, .bottom = Mix(hue.top, Color::White, 0.4f), .rounding = 52, .light = 0.25f});
  const Vec2 middle = size * 0.5f;
  // The discs lie on top of each other, so their faint white adds up and the stage gets brighter
  // towards the middle. With a height of 400, the radii are 110, 150 and 190.
  for (const float share : {0.55f, 0.75f, 0.95f}) {
    PaintDisc(brush, middle, middle.y * share, Color::White.WithAlpha(0.12f));
  }
  PaintDisc(brush, middle, middle.y * 0.72f, Color::Hex("FFE4C4").WithAlpha(0.85f), size.y / 4);
}
Rect& AddStage(Rect& panel, const Layout& layout, const Hue& hue) {
  Rect& stage = panel.AddPanel("Stage", layout);
  // The hue is captured by value, because the reference belongs to the caller and may be gone when
  // the stage is painted.
  AddGround(stage, [hue](Brush& brush, Vec2 size) { PaintStage(brush, size, hue); });
  return stage;
}
Rect& AddShowcase(Rect& panel, const Layout& layout, const Hue& hue) {
  Rect& stage = AddStage(panel, layout, hue);
  const Vec2 size = layout.size;
  Picture& rays = AddSunRays(stage, Layout::Center({size.y, size.y}), Color::White.WithAlpha(0.4f));
  rays.Object().Add<game::Rotate>().eulerAngles = {0, 0, 8};
  // Places are parts of the stage's size from its middle: on 800 x 400, this spark is at {-328,
  // 112}.
  AddSpark(stage, {size.x * -0.41f, size.y * 0.28f}, 64);
  AddSpark(stage, {size.x * 0.42f, size.y * 0.2f}, 76);
  AddSpark(stage, {size.x * -0.38f, size.y * -0.3f}, 48);
  return stage;
}

Rect& AddRow(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue) {
  Rect& row = parent.AddPanel(name, layout);
  // Compares addresses, so only Hue::Grape itself gets the moulded row. A copy of it would get the
  // pale box, like the other hues.
  if (&hue == &Hue::Grape) {
    AddGround(row, [](Brush& brush, Vec2 size) { Moulded(brush).Row({}, size); });
  } else {
    const BoxStyle pale{
        .top = Mix(Color::White, hue.bottom, 0.17f), .bottom = Mix(Color::White, hue.bottom, 0.25f), .rounding = 44};
    AddGround(row, [pale](Brush& brush, Vec2 size) { brush.Box({}, size, pale); });
  }
  return row;
}

static void PaintTile(Brush& brush, Vec2 size, const Hue& hue) {
  constexpr float lip = 6, rounding = 32;
  // Two boxes of the same size, the front one raised by the lip. The back one therefore shows only
  // as a strip 6 units high at the bottom.
  brush.Box({}, size - Vec2{0, lip}, {.top = hue.lip, .bottom = hue.lip, .rounding = rounding});
  brush.Box({0, lip}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = rounding, .light = 0.5f, .shade = 0.1f});
}
Rect& AddTile(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue, const std::string& sprite) {
  Rect& tile = parent.AddPanel(name, layout);
  AddGround(tile, [hue](Brush& brush, Vec2 size) { PaintTile(brush, size, hue); });
  const float width = layout.size.x * 0.62f;
  // Raised by 3, half of the lip, to sit in the middle of the front and not of the whole tile.
  if (!sprite.empty()) AddPicture(tile, "Icon", Layout::Center({width, width}, {0, 3}), sprite);
  return tile;
}

// A switch shrinks while pressed, like a button.
class SwitchLook : public Component {
 public:
  // The new value doesn't matter: switching on and off play the same motion. A quick second tap
  // stops the first motion and continues from the present scale.
  void Squeeze(bool) {
    StopTweens(this);
    Sequence press;
    press.Then(Place().ScaleTo(0.9f, 0.08f)).Then(Place().ScaleTo(1, 0.08f).Ease(Ease::OutBack));
    press.InRealTime().Play(this);
  }

 private:
  void OnDisabled() override { FinishTweens(this); }  // restores its size for the next time
};

Toggle& AddSwitch(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                  const std::string& sprite, const std::string& text) {
  constexpr Vec2 size{152, 84};
  constexpr float toMiddle = 104;  // from the right edge
  Rect& row = AddRow(parent, name, layout);
  // The whole row can be tapped, but only the switch in it shrinks.
  const Vec2 middle{1 - toMiddle / layout.size.x, 0.5f};
  // The toggle fills the row, but its pivot is the middle of the painted switch, so scaling
  // shrinks it around that point. For a row 900 wide, the pivot is at 1 - 104 / 900, about 0.884.
  Toggle& toggle = row.AddChild<Toggle>("Switch", {.from = {0, 0}, .to = {1, 1}, .pivot = middle});
  toggle.SetPainter([size](Brush& brush, Vec2 area, float on) {
    // The switch spans 180 to 28 units from the right edge, which is 104 plus and minus half of
    // 152. Height is centred: in an area 120 high, it starts at 18.
    Moulded(brush).Toggle({area.x - toMiddle - size.x / 2, (area.y - size.y) / 2}, size, on);
  });
  AddTile(row, "Tile", Layout::At({0, 0.5f}, {100, 100}, {32, 0}), hue, sprite);
  // The text starts at 166, after the tile that ends at 132, and stops 230 units before the right
  // edge, which leaves 50 to the switch. Changing the tile or the switch means changing these
  // numbers too.
  AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {166, 0}, {-396, -20}}, Left(Lines(58, 29)), text, Ink);
  toggle.Changed.Add(&toggle.Object().Add<SwitchLook>(), &SwitchLook::Squeeze);
  return toggle;
}

Label& AddPurse(Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite) {
  Rect& purse = parent.AddPanel(name, layout);
  AddGround(purse, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  // The coin is larger than the purse on purpose of the layout: at a height of 100 it is 128 wide,
  // centred at 33, and covers -31 to 97.
  const float height = layout.size.y, icon = height * 1.28f;
  const Vec2 left{0, 0.5f};
  AddPicture(purse, "CoinIcon", {left, left, {0.5f, 0.5f}, {height * 0.33f, 0}, {icon, icon}}, sprite + "!");
  // At a height of 100, the text is 120 narrower than the purse and moved right by 43, so it
  // begins at 103, just after the coin, and ends 17 before the right edge.
  const Layout rest{{0, 0}, {1, 1}, {0.5f, 0.5f}, {height * 0.43f, 0}, {-height * 1.2f, 0}};  // beside the coin
  return AddText(purse, "Amount", rest, Grouped(Plain(height * 0.61f)), "0");
}

Label& AddCoinPrize(Rect& parent, const Layout& layout) {
  Rect& strip = parent.AddPanel("Strip", layout);
  AddGround(strip, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("FFE6A8"), .bottom = Color::Hex("FFD98A"), .rounding = 44});
  });
  Rect& coins = strip.AddPanel("Coins", Layout::Fill());
  // The upper coin is added first, so the two lower ones overlap it.
  for (const Vec2 place : {Vec2{-150, 34}, Vec2{-198, -10}, Vec2{-102, -10}}) {
    AddPicture(coins, "Coin", Layout::Center({110, 110}, place), "icons/coin!");
  }
  return AddText(coins, "Amount", Layout::Center({400, 140}, {110, 0}), Gold(104), "", GoldTop);
}

Picture& AddAvatar(Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite) {
  Rect& ring = parent.AddPanel(name, layout);
  AddGround(ring, [](Brush& brush, Vec2 size) {
    // Half the width as rounding makes a circle only if the layout is square.
    const float rounding = size.x / 2;
    Moulded(brush).Shadow({0, -8}, size, rounding, 12, Ink.WithAlpha(0.3f));
    brush.Box({}, size, {.top = FaceTop, .bottom = FaceBottom, .rounding = rounding, .edge = size.x * 0.07f});
  });
  // Reaches the edge, since pictures of faces have a background of their own.
  const float width = layout.size.x * 0.86f;
  // The share of 0.86 is what the edge of 0.07 on both sides leaves free. At a width of 200, the
  // edge takes 14 on each side and the face 172. Change both together, or a gap opens or the edge
  // gets covered.
  Picture& face = AddPicture(ring, "Face", Layout::Center({width, width}), sprite);
  face.SetRounding(width / 2);
  return face;
}

Label& AddBadge(Rect& parent, const std::string& name, const Layout& layout) {
  Rect& badge = parent.AddPanel(name, layout);
  AddGround(badge, [](Brush& brush, Vec2 size) { Moulded(brush).Badge({}, size); });
  return AddText(badge, "Count", Layout::Fill(6), Plain(layout.size.y * 0.62f), "1");
}

// The arrow is a place on the tip in parts of its size: {0.5, 0} is the middle of the lower edge,
// and a y of 0.5 means one of the sides.
Label& AddTip(Rect& parent, const std::string& name, const Layout& layout, const std::string& text, Vec2 arrow) {
  constexpr float rounding = 34;
  const Color white = Color::White, pale = Color::Hex("F4EEFF");
  Rect& tip = parent.AddPanel(name, layout);
  Rect& bubble = tip.AddPanel("Bubble", Layout::Fill());
  AddGround(bubble, [=](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -12}, size - Vec2{8, 0}, rounding, 16, Ink.WithAlpha(0.45f));
    brush.Box({}, size, {.top = white, .bottom = pale, .rounding = rounding});
  });
  // The middle of the square lies on the bubble's edge. Turned by 45 degrees, it shows one corner
  // outside, and the rest blends into the bubble.
  Drawing& point = tip.AddChild<Drawing>("Arrow", {arrow, arrow, {0.5f, 0.5f}, {}, {40, 40}});
  // Matches the bubble's gradient where the arrow is attached: pale at y = 0, white at y = 1 and
  // halfway between at the sides.
  point.SetPainter([color = Mix(pale, white, arrow.y)](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = color, .bottom = color, .rounding = 9, .turn = 45});
  });
  // At the side, the arrow covers part of the text's area.
  const Vec2 besideArrow = arrow.y == 0.5f ? Vec2{-72, -32} : Vec2{-32, -32};
  // The negative size leaves 16 units on every side, or 36 at the left and right when the arrow is
  // at a side, where it reaches inwards by up to 28.
  return AddText(bubble, "Text", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, besideArrow}, Lines(42, 26), text, Ink);
}

Label& AddCount(Rect& parent, const std::string& name, const Layout& layout) {
  Rect& count = parent.AddPanel(name, layout);
  AddGround(count, [](Brush& brush, Vec2 size) {
    const Hue& hue = Hue::Leaf;
    Moulded(brush).Shadow({0, -4}, size, size.y / 2, 6, Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = size.y / 2, .edge = 5});
  });
  TextStyle digits = Title(layout.size.y * 0.58f, Hue::Leaf);
  return AddText(count, "Count", Layout::Fill(6), digits, "1");
}

void AddTick(Rect& parent, const Layout& layout) {
  Rect& tick = parent.AddPanel("Tick", layout);
  AddGround(tick, [](Brush& brush, Vec2 size) {
    const Hue& hue = Hue::Leaf;
    brush.Box({}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = size.x / 2, .edge = size.x * 0.1f});
  });
  // Smaller than the space inside the edge, which takes a tenth of the width on each side.
  const float width = layout.size.x * 0.56f;
  AddPicture(tick, "Picture", Layout::Center({width, width}), "glyphs/check-fat");
}

Slider& AddBar(Rect& parent, const std::string& name, const Layout& layout, float inset) {
  Slider& bar = parent.AddChild<Slider>(name, layout);
  bar.SetInset(inset);
  return bar;
}

// ---- popups ----

Rect& AddPopup(GameObject& object) {
  // The outer group is on the popup's own object and the inner one holds the content. The
  // transition targets only the inner one, so what is added directly to the outer rect is not part
  // of its motion.
  Rect& screen = object.Add<Group>().Area();
  object.Add<game::BoundPopupView>();
  Rect& content = screen.AddChild<Group>("Content", Layout::Fill()).Area();
  content.Object().Add<game::PopupTransition>().target = content.Place();
  return content;
}

Rect& AddShrinking(Rect& screen, float height) {
  // The component sits on an outer rect and acts on the inner one, which is returned. Only what is
  // added to the returned rect belongs to the scaled content.
  game::PopupContentScale& scale = screen.AddChild<game::PopupContentScale>("Size", Layout::Fill());
  scale.matchWidthOrHeight = height;
  scale.largest = 1;
  Rect& content = scale.Area().AddPanel("Content", Layout::Fill());
  scale.content = content;
  return content;
}

void AddBackground(Rect& screen) {
  // The negative inset extends the button 600 units past each edge, so taps beside the screen's
  // rect count too. Add it before the panels, or it would lie above them and take their touches.
  Button& background = screen.AddChild<Button>("Background", Layout::Fill(-600));
  // Looks for the popup only when clicked and doesn't check the result, so the screen must be
  // below a PopupView by then. A tap takes the same path as the back key.
  background.Clicked.Add(&background, [&background] { background.FindAbove<game::PopupView>()->OnBackKey(); });
}

// ---- motion ----

Playback PopIn(Rect& area, float delay) {
  // Uses the group that is already there, so repeated calls don't add a second one.
  const base::Ref<Group> own = area.Get<Group>();
  Group& group = own ? *own : area.Object().Add<Group>();
  // The scale and the fade belong to two components, so both have to be stopped. Otherwise an
  // unfinished earlier call would go on changing the values set below.
  StopTweens(area.Place());
  StopTweens(group);
  // The start values are set at once and not after the delay, so the area stays invisible while it
  // waits.
  area.Place().SetScale(0.85f);
  group.SetAlpha(0);
  Sequence steps;
  // Both tweens carry the same delay and start together. With a delay of 0.1, the fade ends at
  // 0.22 seconds and the scale, after a slight overshoot, at 0.38.
  steps.Then(area.Place().ScaleTo(1, 0.28f).Ease(Ease::OutBack, 1.4f).Delay(delay));
  steps.With(group.FadeTo(1, 0.12f).Delay(delay));
  return steps.InRealTime().Play(area);
}

}  // namespace kit
