#include "scenes/kit/Kit.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace kit {
using namespace engine;
using base::Color;
using base::Vec2;

// ---- text ----

TextStyle Title(float size, const Hue& hue) {
  return {.font = "Fredoka_700Bold",
          .size = size,
          .smallestSize = size * 0.5f,
          .outline = size * 0.085f,
          .outlineColor = hue.outline,
          .drop = size * 0.055f,
          .dropColor = hue.outline};
}
TextStyle Gold(float size) {
  return {.font = "Fredoka_700Bold",
          .size = size,
          .smallestSize = size * 0.5f,
          .outline = size * 0.084f,
          .outlineColor = Color::Hex("9A2A00"),
          .drop = size * 0.084f,
          .dropColor = Color::Hex("5A1400"),
          .bottomColor = Color::Hex("FFC21F")};
}
TextStyle Plain(float size) { return {.font = "Fredoka_700Bold", .size = size, .smallestSize = size * 0.5f}; }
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

// ---- buttons ----

namespace {

// The moving face of a button, and the spring of the whole.
class PressedLook : public Component {
 public:
  base::Ref<Drawing> face;
  base::Ref<Rect> content;  // what lies on the face
  float Pressed() const { return pressed_; }
  void SetPressed(float pressed) {
    pressed_ = pressed;
    if (face) face->Repaint();
    if (content) content->SetPosition(Moulded::FaceCentre(face->Area().Size(), pressed) - face->Area().Size() * 0.5f);
  }
  void Follow(bool held) {
    StopTweens(this);
    TweenTo(*this, &PressedLook::Pressed, &PressedLook::SetPressed, held ? 1.0f : 0.0f, held ? 0.06f : 0.18f)
        .InRealTime()
        .Play(this);
    const Tween spring = Place().ScaleTo(held ? 0.96f : 1.0f, held ? 0.06f : 0.18f);
    spring.Ease(held ? Ease::OutQuad : Ease::OutBack).InRealTime().Play(this);
  }

 private:
  float pressed_ = 0;
};

PressedLook& AddLook(Button& button, Drawing::Painter (*painter)(PressedLook&, const Hue&, bool), const Hue& hue,
                     bool plain) {
  PressedLook& look = button.Object().Add<PressedLook>();
  Drawing& face = button.Area().AddChild<Drawing>("Face", Layout::Fill());
  look.face = face;
  face.SetPainter(painter(look, hue, plain));
  look.content = button.Area().AddPanel("Content", Layout::Fill());
  button.HeldChanged.Add(&look, &PressedLook::Follow);
  return look;
}

Drawing::Painter PaintButton(PressedLook& look, const Hue& hue, bool plain) {
  return [&look, &hue, plain](Brush& brush, Vec2 size) {
    Moulded(brush).Button({}, size, hue, look.Pressed(), plain && size.y >= 130);
  };
}
Drawing::Painter PaintRound(PressedLook& look, const Hue& hue, bool) {
  return [&look, &hue](Brush& brush, Vec2 size) { Moulded(brush).RoundButton({}, size.x, hue, look.Pressed()); };
}
}  // namespace

Button& AddButton(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue, const std::string& text,
                  const std::string& sprite) {
  Button& button = parent.AddChild<Button>(name, layout);
  PressedLook& look = AddLook(button, PaintButton, hue, sprite.empty());
  const float height = layout.size.y, icon = height * 0.62f;
  const bool milk = &hue == &Hue::Milk;
  TextStyle style = Title(height * 0.46f, hue);
  if (milk) style.outline = style.drop = 0;
  const Color color = milk ? hue.outline : Color::White;
  const float gap = text.empty() ? 0 : height * 0.1f, room = sprite.empty() ? 0 : icon + gap;
  const float space = layout.size.x - height * 0.4f - room;
  const float width = std::min(TextBlock::Measure(text, style).x + style.outline * 2, space);
  AddText(*look.content, "Text", Layout::Center({space, height * 0.8f}, {room / 2, 0}), style, text, color);
  if (!sprite.empty()) {
    AddPicture(*look.content, "Icon", Layout::Center({icon, icon}, {-(width + gap) / 2, 0}), sprite);
  }
  return button;
}

Button& AddRoundButton(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                       const std::string& sprite) {
  Button& button = parent.AddChild<Button>(name, layout);
  PressedLook& look = AddLook(button, PaintRound, hue, false);
  const float icon = layout.size.x * (sprite.starts_with("glyphs/") ? 0.56f : 0.7f);
  Picture& picture = AddPicture(*look.content, "Icon", Layout::Center({icon, icon}), sprite);
  if (&hue == &Hue::Milk && sprite.starts_with("glyphs/")) {
    picture.SetTints(true);
    picture.SetColor(hue.outline);
  }
  return button;
}

void Breathe(Button& button) {
  const Tween grow = button.Place().ScaleTo(1.04f, 0.6f).Ease(Ease::InOutSine);
  grow.BackAndForth(Tween::Forever).InRealTime().Play(&button);
}

// ---- what holds things ----

static Drawing& AddGround(Rect& area, Drawing::Painter painter) {
  Drawing& ground = area.AddChild<Drawing>("Ground", Layout::Fill());
  ground.SetPainter(std::move(painter));
  return ground;
}

Rect& AddPanel(Rect& parent, const std::string& name, const Layout& layout, const std::string& title, const Hue& hue) {
  Rect& panel = parent.AddPanel(name, layout);
  AddGround(panel, [](Brush& brush, Vec2 size) { Moulded(brush).Panel({}, size); }).SetTakesTouches(true);
  if (title.empty()) return panel;
  const TextStyle style = Title(70, hue);
  const float width = std::clamp(TextBlock::Measure(title, style).x + 150, 400.0f, layout.size.x - 160);
  const Vec2 top{0.5f, 1};
  Rect& ribbon = panel.AddPanel("Ribbon", {top, top, {0.5f, 0.5f}, {}, {width, 124}});
  AddGround(ribbon, [&hue](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, hue); });
  AddText(ribbon, "Title", Layout::Fill(24), style, title);
  return panel;
}

Rect& AddRow(Rect& parent, const std::string& name, const Layout& layout) {
  Rect& row = parent.AddPanel(name, layout);
  AddGround(row, [](Brush& brush, Vec2 size) { Moulded(brush).Row({}, size); });
  return row;
}

Label& AddPurse(Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite) {
  Rect& purse = parent.AddPanel(name, layout);
  AddGround(purse, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  const float height = layout.size.y, icon = height * 1.28f;
  const Vec2 left{0, 0.5f};
  AddPicture(purse, "CoinIcon", {left, left, {0.5f, 0.5f}, {height * 0.33f, 0}, {icon, icon}}, sprite + "!");
  const Layout rest{{0, 0}, {1, 1}, {0.5f, 0.5f}, {height * 0.36f, 0}, {-height * 1.1f, 0}};
  return AddText(purse, "Amount", rest, Plain(height * 0.61f), "0");
}

Label& AddBadge(Rect& parent, const std::string& name, const Layout& layout) {
  Rect& badge = parent.AddPanel(name, layout);
  AddGround(badge, [](Brush& brush, Vec2 size) { Moulded(brush).Badge({}, size); });
  return AddText(badge, "Count", Layout::Fill(6), Plain(layout.size.y * 0.62f), "1");
}

Slider& AddBar(Rect& parent, const std::string& name, const Layout& layout, float inset) {
  Slider& bar = parent.AddChild<Slider>(name, layout);
  bar.SetInset(inset);
  return bar;
}

}  // namespace kit
