// Buttons and other controls of Kit.h.
#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/parts/popups/BoundPopupView.h"
#include "scenes/kit/Kit.h"

namespace kit {
using namespace engine;
using base::Color;
using base::Vec2;

namespace {
// Replaces a button's own hue while the button can't be used, both for the face and for outlines
// in its content.
const Hue STONE{Color::Hex("E9E6FF"), Color::Hex("C9C3EE"), Color::Hex("9A91CC"), Color::Hex("6C62A8")};

// The visible part of a button: a face that sinks when pressed, with the content on it. Has an object of its own, so
// that animations can scale the button's object.
class ButtonLook : public Component {
 public:
  Hue hue;
  bool round = false, glint = false;
  base::Ref<Drawing> face;
  base::Ref<Rect> content;

  // Called through the painter that AddLook sets, so it reads hue, round and glint anew at each
  // painting. A round button takes its diameter from the width alone and has no glint.
  void Paint(Brush& brush, Vec2 size) {
    const Hue& shown = interactable_ ? hue : STONE;
    if (round) return Moulded(brush).RoundButton({}, size.x, shown, pressed_);
    Moulded(brush).Button({}, size, shown, pressed_, glint);
  }

  // Runs when the button is pressed or released. Earlier tweens are stopped first, since a release
  // during the 0.06 seconds of sinking would otherwise leave two pairs of tweens working on the
  // same values. Pressing is quick and plain, while the release takes 0.18 seconds and overshoots
  // a little.
  void Follow(bool held) {
    StopTweens(this);
    const float seconds = held ? 0.06f : 0.18f;
    TweenTo(*this, &ButtonLook::Pressed, &ButtonLook::SetPressed, held ? 1.0f : 0.0f, seconds).InRealTime().Play(this);
    const Tween spring = Place().ScaleTo(held ? 0.96f : 1.0f, seconds);
    spring.Ease(held ? Ease::OutQuad : Ease::OutBack).InRealTime().Play(this);
    if (!IsAwake()) FinishTweens(this);  // its popup closed while the button was pressed: resets it for the next time
  }

  // Swaps only colours that equal the outline of the state being left, so white letters stay white
  // while their outline changes. Letters in the outline's own colour, as on a milk button, change
  // too. Enabling a button that is already enabled looks for the outline of STONE, finds none and
  // leaves the texts as they are.
  void SetInteractable(bool interactable) {
    interactable_ = interactable;
    face->Repaint();
    const Color from = interactable ? STONE.outline : hue.outline, to = interactable ? hue.outline : STONE.outline;
    for (const base::Ref<Label>& label : content->Object().FindAllBelow<Label>()) {
      TextStyle style = label->Style();
      if (style.outlineColor == from) style.outlineColor = to;
      if (style.dropColor == from) style.dropColor = to;
      label->SetStyle(style);
      if (label->Color() == from) label->SetColor(to);
    }
    for (const base::Ref<Picture>& picture : content->Object().FindAllBelow<Picture>()) {
      // Sets the alpha instead of multiplying it, so repeated calls don't fade the picture
      // further.
      picture->SetColor(picture->Color().WithAlpha(interactable ? 1 : 0.6f));
    }
  }

 private:
  void OnDisabled() override { FinishTweens(this); }  // resets a button that has closed its own popup
  float Pressed() const { return pressed_; }
  // Each step of the tween repaints the face and moves the content along with it. The content
  // fills the button, so its offset is the face's centre minus the middle of the area: with a size
  // of 200 x 100 and a face centred at {100, 53}, the content moves up by 3.
  void SetPressed(float pressed) {
    pressed_ = pressed;
    face->Repaint();
    const Vec2 size = face->Area().Size();
    content->SetPosition(Moulded::FaceCentre(size, pressed) - size * 0.5f);
  }

  // 0 is a raised face, 1 a fully sunk one.
  float pressed_ = 0;
  bool interactable_ = true;
};

// Adds the visible part below the button and connects it to the button's events. The face comes
// before the content so that the content is drawn on top of it.
ButtonLook& AddLook(Button& button, const Hue& hue) {
  Rect& body = button.Area().AddPanel("Body", Layout::Fill());
  ButtonLook& look = body.Object().Add<ButtonLook>();
  look.hue = hue;
  look.face = body.AddChild<Drawing>("Face", Layout::Fill());
  // The painter keeps a reference to the look, which belongs to the parent of the face, so the two
  // disappear together.
  look.face->SetPainter([&look](Brush& brush, Vec2 size) { look.Paint(brush, size); });
  look.content = body.AddPanel("Content", Layout::Fill());
  const Vec2 size = button.Area().GetLayout().size;
  // The content needs its place on the raised face from the start, because SetPressed runs only
  // once the button is first held.
  look.content->SetPosition(Moulded::FaceCentre(size) - size * 0.5f);
  button.HeldChanged.Add(&look, &ButtonLook::Follow);
  button.InteractableChanged.Add(&look, &ButtonLook::SetInteractable);
  return look;
}
// Tints white pictures on a white button, where they would be invisible.
void TintGlyph(Picture& picture, const std::string& sprite, const Hue& hue) {
  // Other pictures keep their own colours.
  if (!sprite.starts_with("glyphs/")) return;
  picture.SetTint(hue.outline);
}

// A picture and a text side by side, centred together even when the text changes. A hidden picture takes no space.
class Caption : public Element {
 public:
  base::Ref<Label> label;
  // Stays null for a caption without a picture.
  base::Ref<Picture> icon;

 private:
  void Arranges(Vec2 size) override {
    // The label is null between the creation of the caption and its filling. After that, the work
    // is repeated only when the size or the text differs from the last time.
    if (!label || (size == size_ && label->Text() == text_)) return;
    size_ = size;
    text_ = label->Text();
    const bool hasIcon = icon && icon->Object().IsActive();
    const float height = label->Style().size, width = hasIcon ? icon->Area().GetLayout().size.x : 0;
    // Without a text, both the gap and the used width are 0, which puts the picture exactly in the
    // middle.
    const float gap = hasIcon && !text_.empty() ? height * 0.25f : 0;
    const float space = size.x - size.y * 0.4f - width - gap;
    // A text too long for its space counts as exactly that wide, so the picture is not pushed out
    // of the button.
    const float used = text_.empty() ? 0 : std::min(label->TextSize().x + label->Style().outline * 2, space);
    // Text and picture are moved in opposite directions, so that together they are centred. In an
    // area of 400 x 100 with letters of 40 and a picture of 50, the gap is 10 and the space 400 -
    // 40 - 50 - 10 = 300. A text 140 wide is centred at 30 and covers -40 to 100; the picture is
    // centred at -75 and covers -100 to -50. The whole covers -100 to 100.
    label->Area().SetLayout(Layout::Center({space, size.y * 0.8f}, {(width + gap) / 2, 0}));
    if (icon) icon->Area().SetPosition({-(used + gap) / 2, 0});
  }
  std::string text_;
  Vec2 size_;
};

// As parts of the button's height.
struct CaptionSize {
  float letters, picture;
};
// Milk is recognised by its address, here and in FillCaption, so callers must pass Hue::Milk
// itself: a copy with the same colours would get the larger letters. At a height of 100, a glyph
// is 48 high and other pictures are 62.
CaptionSize UsualSize(const Hue& hue, const std::string& sprite) {
  return {&hue == &Hue::Milk ? 0.4f : 0.46f, sprite.starts_with("glyphs/") ? 0.48f : 0.62f};
}

// On milk the letters take the colour of the outline and lose outline and drop, since white
// letters would not show on the white face.
Label& FillCaption(Rect& face, float height, const Hue& hue, const std::string& text, const std::string& sprite,
                   CaptionSize share) {
  const bool milk = &hue == &Hue::Milk;
  TextStyle style = Title(height * share.letters, hue);
  if (milk) style.outline = style.drop = 0;
  Caption& caption = face.Object().Add<Caption>();
  caption.label = AddText(face, "Text", Layout::Fill(), style, text, milk ? hue.outline : Color::White);
  if (sprite.empty()) return *caption.label;
  const Vec2 size{height * share.picture, height * share.picture};
  caption.icon = AddPicture(face, "Icon", Layout::Center(size), sprite);
  if (milk) TintGlyph(*caption.icon, sprite, hue);
  return *caption.label;
}

// Letters and picture are sized from the height in the layout, so it has to be a real height and
// not the difference of a stretched layout. A height of 130 with the usual size gives letters of
// 59.8.
Button& AddCaptioned(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                     const std::string& text, const std::string& sprite, CaptionSize share) {
  Button& button = parent.AddChild<Button>(name, layout);
  ButtonLook& look = AddLook(button, hue);
  // No glint on buttons on which callers place other pictures.
  look.glint = sprite.empty() && !text.empty() && layout.size.y >= 130;
  FillCaption(*look.content, layout.size.y, hue, text, sprite, share);
  return button;
}
}  // namespace

Label& AddCaption(Rect& face, float height, const Hue& hue, const std::string& text, const std::string& sprite) {
  return FillCaption(face, height, hue, text, sprite, UsualSize(hue, sprite));
}

Button& AddButton(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue, const std::string& text,
                  const std::string& sprite) {
  return AddCaptioned(parent, name, layout, hue, text, sprite, UsualSize(hue, sprite));
}

Button& AddRoundButton(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                       const std::string& sprite) {
  Button& button = parent.AddChild<Button>(name, layout);
  ButtonLook& look = AddLook(button, hue);
  // Can be set after AddLook because the painter reads it only when it paints.
  look.round = true;
  const float icon = layout.size.x * (sprite.starts_with("glyphs/") ? 0.56f : 0.7f);
  Picture& picture = AddPicture(*look.content, "Icon", Layout::Center({icon, icon}), sprite);
  if (&hue == &Hue::Milk) TintGlyph(picture, sprite, hue);
  return button;
}

Label& AddEventButton(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                      const std::string& sprite, const std::string& text) {
  Button& button = AddRoundButton(parent, name, layout, hue, sprite);
  // The icon is the only picture of the button so far, and its parent is the content panel. A
  // ground placed there sinks and shrinks with the face when the button is pressed. This lookup
  // has to come before other pictures are added.
  Rect& content = *button.Object().FindBelow<Picture>()->Place().Parent()->Get<Rect>();
  Picture& ground = content.AddChild<Picture>("Ground", Layout::Center({layout.size.x, 40}, {0, -68}));
  ground.SetColor(Ink.WithAlpha(0.88f));
  ground.SetRounding(20);
  TextStyle style = Note(28);
  style.wraps = false;
  return AddText(ground.Area(), "Text", Layout::Fill(6), style, text);
}

// Only for buttons made by the functions above: the look is dereferenced without a check. The
// repaint is needed because assigning the hue alone draws nothing.
void SetHue(Button& button, const Hue& hue) {
  ButtonLook& look = *button.Object().FindBelow<ButtonLook>();
  look.hue = hue;
  look.face->Repaint();
}

Button& AddPriceButton(Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite,
                       const std::string& price) {
  Button& button = AddCaptioned(parent, name, layout, Hue::Leaf, price, sprite + "!", {0.58f, 0.72f});
  Label& digits = *button.Object().FindBelow<Label>();
  // Takes the label's present style and adds only the mark for thousands, so size and outline stay
  // as the caption set them.
  digits.SetStyle(Grouped(digits.Style()));
  return button;
}
Button& AddCloseButton(Rect& panel) {
  // The centre of the button lies 26 units inside the panel's upper right corner. With a size of
  // 112, it therefore stands out by 56 - 26 = 30 units at the top and at the side.
  const Layout corner{{1, 1}, {1, 1}, {0.5f, 0.5f}, {-26, -26}, {112, 112}};
  Button& close = AddRoundButton(panel, "Close", corner, Hue::Coral, "glyphs/x");
  // Inside a popup, the button also becomes the popup's back button. The panel must already be
  // below the popup at this point, or nothing is found and only the button itself is added.
  if (const auto popup = panel.FindAbove<game::BoundPopupView>()) popup->backButton = close;
  return close;
}

}  // namespace kit
