#include "debugger/DebugWidgets.h"

#include <algorithm>
#include <utility>

#include "debugger/HyperLinkOpener.h"
#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "scenes/kit/Kit.h"

namespace debugger {

namespace {
constexpr float margin = 32;  // the distance of the content to both ends of a row

Rect& AreaOf(const Widget& widget) { return *widget.Get<Rect>(); }

// The part of a line between two shares of its width, with a gap at its end.
Layout Part(float from, float to, float gap = 0) { return {{from, 0}, {to, 1}, {0, 0.5f}, {}, {-gap, 0}}; }
Layout CaretPlace() { return {{1, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {-margin - 26, 0}, {52, 52}}; }
TextStyle Right(TextStyle style) {
  style.align.x = 1;
  return style;
}
TextStyle OneLine(float size) {
  TextStyle style = kit::Left(kit::Plain(size));
  style.smallestSize = size * 0.4f;
  return style;
}

// For the layout of a line: empty if the value cannot be read. Refresh logs the reason.
std::string TextNow(const Text& value) {
  try {
    return value();
  } catch (...) {
    return "";
  }
}
}  // namespace

void Widget::TryRefresh() {
  try {
    Refresh();
  } catch (...) {
    LogException(LogName());
  }
}

// ---- texts ----

void DebugTextPair::Build(const std::string& text, Text value, bool warning) {
  constexpr float letters = 36, line = 48;
  Rect& area = AreaOf(*this);
  value_ = std::move(value);
  if (text.empty() || !value_) {
    shown_ = kit::AddText(area, "Text", Layout::Fill(), kit::Left(kit::Note(letters)), text, kit::Soft);
    if (text.find("<link=") != text.npos) shown_->Object().Add<HyperLinkOpener>();
  } else {
    const float width = TextBlock::Measure(text, OneLine(letters)).x;
    const bool isLong = width + TextBlock::Measure(TextNow(value_), OneLine(letters)).x > Width - margin;
    TextStyle style = Right(OneLine(letters));
    style.wraps = isLong;
    if (isLong) area.SetSize({Width, 3 * line});
    kit::AddText(area, "Text", isLong ? Layout::Top({Width, line}, 0) : Layout::Fill(), OneLine(letters), text,
                 kit::Soft);
    const Layout beside = {{0, 0}, {1, 1}, {1, 0.5f}, {}, {-width - margin, 0}};  // values may get longer
    shown_ = kit::AddText(area, "Value", isLong ? Layout::Bottom({Width, 2 * line}, 0) : beside, style, "", kit::Ink);
  }
  if (warning) shown_->SetColor(Hue::Coral.lip);
  TryRefresh();
}
void DebugTextPair::Refresh() {
  if (value_) shown_->SetText(TextBlock::Plain(value_()));
  if (colorOfValue) shown_->SetColor(colorOfValue());
}

void DebugCopyLine::Build(const std::string& name, Text value, Text copied, bool warning) {
  constexpr float end = 150;  // width of the copy mark
  Rect& row = kit::AddRow(AreaOf(*this), name, Layout::Fill(), Hue::Lagoon);
  kit::AddText(row, "Name", {{0, 0.5f}, {1, 1}, {0, 0.5f}, {margin, -4}, {-margin - end, 0}}, OneLine(34), name,
               kit::Soft);
  shown_ = kit::AddText(row, "Value", {{0, 0}, {1, 0.5f}, {0, 0.5f}, {margin, 6}, {-margin - end, 0}}, OneLine(36), "",
                        warning ? Hue::Coral.lip : kit::Ink);
  kit::AddText(row, "Hint", Layout::At({1, 0.5f}, {end, 60}, {margin, 0}), Right(OneLine(36)), "Copy", Hue::Lagoon.lip);
  value_ = std::move(value);
  row.Object().Add<Button>().Clicked.Add(this,
                                         [copied = copied ? std::move(copied) : value_] { Device::Copy(copied()); });
  TryRefresh();
}
void DebugCopyLine::Refresh() { shown_->SetText(TextBlock::Plain(value_())); }

void DebugPerson::Build(const std::string& face, Text value) {
  constexpr float width = 96;
  Rect& area = AreaOf(*this);
  value_ = std::move(value);
  kit::AddAvatar(area, "Face", Layout::At({0, 0.5f}, {width, width}, {6, 0}), face);
  TextStyle style = kit::Left(kit::Note(34));
  style.smallestSize = 14;
  const Layout beside = {{0, 0}, {1, 1}, {1, 0.5f}, {}, {-width - margin, 0}};
  shown_ = kit::AddText(area, "Text", beside, style, "", kit::Soft);
  TryRefresh();
}
void DebugPerson::Refresh() { shown_->SetText(TextBlock::Plain(value_())); }

void DebugRowLabel::Build(const std::string& name, const std::vector<std::string>& values) {
  Rect& area = AreaOf(*this);
  kit::AddText(area, "Name", Part(0, 0.45f, 16), OneLine(34), name, kit::Soft);
  const float width = 0.55f / static_cast<float>(std::max<std::size_t>(values.size(), 1));
  float from = 0.45f;
  for (const std::string& value : values) {
    kit::AddText(area, "Value", Part(from, from + width, 8), Right(OneLine(34)), value, kit::Ink);
    from += width;
  }
}

void DebugSeparator::Build(bool hasLine) {
  if (!hasLine) return;
  Picture& line = AreaOf(*this).AddChild<Picture>("Line", {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {}, {0, 4}});
  line.SetColor(kit::Muted.WithAlpha(0.4f));
  line.SetRounding(2);
}

// ---- buttons and fields ----

void DebugButtonWithInputField::Build(const std::string& label, std::function<void()> action) {
  const Layout all = Layout::Center({Width, AreaOf(*this).GetLayout().size.y});
  kit::AddButton(AreaOf(*this), label, all, Hue::Lagoon, label).Clicked.Add(this, std::move(action));
}

TextField& DebugButtonWithInputField::AddField(const std::string& placeholder, const Layout& layout, Text present) {
  Rect& ground = kit::AddRow(AreaOf(*this), "Field", layout, Hue::Lagoon);
  TextField& field = ground.AddChild<TextField>(placeholder, Layout::Fill(margin));
  field.SetStyle(OneLine(40), kit::Ink);
  field.SetHint(placeholder);
  field.Changed.Add(this, [this](const std::string&) { isEdited_ = true; });
  field_ = field;
  present_ = std::move(present);
  TryRefresh();
  return field;
}

void DebugButtonWithInputField::BuildWithInput(const std::string& label, const std::string& placeholder,
                                               std::function<void(std::string)> action, Text present) {
  const float height = AreaOf(*this).GetLayout().size.y, width = Width * 0.55f;
  AddField(placeholder, Part(0, 0.45f, 20), std::move(present));
  engine::Button& button =
      kit::AddButton(AreaOf(*this), label, Layout::At({1, 0.5f}, {width, height}, {}), Hue::Lagoon, label);
  const Ref<engine::Label> caption = button.Object().FindBelow<engine::Label>();
  TextStyle style = caption->Style();
  if (TextBlock::Measure(label, style).x > 1.5f * width) {  // two lines, to stay readable
    style.size = 34;
    style.wraps = true;
    caption->SetStyle(style);
  }
  button.Clicked.Add(this, [this, action = std::move(action)] {
    isEdited_ = false;
    action(field_->Text());
    Refresh();
  });
}

void DebugButtonWithInputField::BuildField(const std::string& label, const std::string& placeholder,
                                           std::function<void(std::string)> action, Text present) {
  kit::AddText(AreaOf(*this), "Text", Part(0, 0.45f, 16), OneLine(38), label, kit::Ink);
  AddField(placeholder, Part(0.45f, 1), std::move(present))
      .Ended.Add(this, [this, action = std::move(action)](const std::string& text) {
        if (std::exchange(isEdited_, false)) action(text);
        Refresh();
      });
}

void DebugButtonWithInputField::SetInputText(const std::string& text) {
  if (!field_) return;
  isEdited_ = true;
  field_->SetText(text);
}
void DebugButtonWithInputField::Refresh() {
  if (present_ && field_ && !isEdited_ && !field_->IsWriting()) field_->SetText(present_());
}

void DebugButtonRow::Build(const std::vector<Action>& actions) {
  constexpr float gap = 16;
  const float count = static_cast<float>(actions.size()), width = (Width - gap * (count - 1)) / count;
  float left = 0;
  for (const Action& action : actions) {
    const Layout place = Layout::At({0, 0.5f}, {width, AreaOf(*this).GetLayout().size.y}, {left, 0});
    kit::AddButton(AreaOf(*this), action.label, place, Hue::Lagoon, action.label).Clicked.Add(this, action.run);
    left += width + gap;
  }
}

void DebugStepper::Build(Text value, std::function<void(int)> change) {
  value_ = std::move(value);
  change_ = std::move(change);
  Rect& row = kit::AddRow(AreaOf(*this), "Row", Layout::Fill());
  shown_ = kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {margin, 0}, {-280, 0}}, OneLine(42), "", kit::Ink);
  const std::string text = TextNow(value_), name = text.substr(0, text.find(' '));  // "Coins less"
  const auto add = [&](const char* which, float right, const char* glyph, int direction) {
    kit::AddRoundButton(row, name + which, Layout::At({1, 0.5f}, {88, 88}, {right, 0}), Hue::Lagoon, glyph)
        .Clicked.Add(this, [this, direction] { Change(direction); });
  };
  add(" less", 124, "glyphs/minus", -1);
  add(" more", 16, "glyphs/plus", 1);
  TryRefresh();
}
void DebugStepper::Change(int direction) {
  change_(direction);
  Refresh();
}

// ---- switches ----

void DebugToggleButton::Build(const std::string& label, bool on, std::function<void(bool)> action,
                              std::function<bool()> present) {
  Rect& row = kit::AddRow(AreaOf(*this), "Row", Layout::Fill());
  kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {margin, 0}, {-240, 0}}, OneLine(40), label, kit::Ink);
  toggle_ = row.AddChild<Toggle>(label, Layout::At({1, 0.5f}, {130, 72}, {margin, 0}));
  toggle_->SetOn(on);
  if (action) toggle_->Changed.Add(this, std::move(action));  // null for pages that only show a state
  present_ = std::move(present);
}
void DebugToggleButton::Refresh() {
  if (present_ && toggle_->IsOn() != present_()) toggle_->SetOn(!toggle_->IsOn());
}

void DebugCheckboxButton::Build(const std::string& label, std::function<void(bool)> action) {
  action_ = std::move(action);
  Rect& row = kit::AddRow(AreaOf(*this), label, Layout::Fill());
  kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {margin, 0}, {-160, 0}}, OneLine(40), label, kit::Ink);
  Rect& box = row.AddPanel("Box", Layout::At({1, 0.5f}, {64, 64}, {margin, 0}));
  box.AddChild<Drawing>("Ground", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.rounding = size.y / 2, .edge = 6, .edgeColor = kit::Muted});
  });
  mark_ = kit::AddPicture(box, "Mark", Layout::Fill(10), "glyphs/check-fat");
  mark_->SetTint(Hue::Leaf.lip);
  mark_->Object().SetActive(false);
  row.Object().Add<Button>().Clicked.Add(this, [this] { OnTapped(); });
}
void DebugCheckboxButton::SetValueWithoutCallingCallback(bool on) {
  isOn_ = on;
  mark_->Object().SetActive(on);
}
void DebugCheckboxButton::Choose(bool on) {
  SetValueWithoutCallingCallback(on);
  if (action_) action_(on);
}

void DebugRadioButton::SetValueWithoutCallingCallback(bool on) {
  for (const Ref<DebugRadioButton>& other : group->buttons) {
    if (on && other && other->IsOn()) other->DebugCheckboxButton::SetValueWithoutCallingCallback(false);
  }
  DebugCheckboxButton::SetValueWithoutCallingCallback(on);
}
void DebugRadioGroup::Reset(bool callsCallbacks) {
  for (const Ref<DebugRadioButton>& button : buttons) {
    if (!button || !button->IsOn()) continue;
    if (callsCallbacks) {
      button->Choose(false);
    } else {
      button->SetValueWithoutCallingCallback(false);
    }
  }
}

// ---- headings ----

void DebugHideableSection::Build(const std::string& title, bool opened) {
  opened_ = opened;
  Rect& row = kit::AddRow(AreaOf(*this), title, Layout::Fill(), Hue::Mango);
  kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {margin, 0}, {-160, 0}}, OneLine(42), title, kit::Ink);
  caret_ = kit::AddPicture(row, "Caret", CaretPlace(), "glyphs/caret-right");
  caret_->SetTint(kit::Ink);
  caret_->Place().SetLocalRotation(Rotation::Euler(0, 0, opened ? -90 : 0));
  row.Object().Add<Button>().Clicked.Add(this, &DebugHideableSection::Toggle);
}
void DebugHideableSection::Add(Component& line) {
  lines_.emplace_back(line);
  line.Object().SetActive(ShowsLines());
}
void DebugHideableSection::Toggle() {
  opened_ = !opened_;
  caret_->Place().SetLocalRotation(Rotation::Euler(0, 0, opened_ ? -90 : 0));
  ShowLines();
}
void DebugHideableSection::ShowLines() {
  for (const Ref<Component>& line : lines_) {
    if (!line) continue;
    line->Object().SetActive(ShowsLines());
    // their values are old: hidden lines are not refreshed
    if (const auto widget = line->Get<Widget>()) widget->TryRefresh();
    if (const auto section = line->Get<DebugHideableSection>()) section->ShowLines();
  }
}

void DebugMenuItemButton::Build(const std::string& title, const std::string& image, const Hue& hue,
                                std::function<void()> action, std::function<int()> badge) {
  Rect& row = kit::AddRow(AreaOf(*this), title, Layout::Fill());
  kit::AddTile(row, "Tile", Layout::At({0, 0.5f}, {72, 72}, {20, 0}), hue, image);
  kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0, 0.5f}, {108, 0}, {-130, 0}}, OneLine(38), title, kit::Ink);
  row.Object().Add<Button>().Clicked.Add(this, std::move(action));
  badge_ = std::move(badge);
  if (badge_) count_ = kit::AddBadge(row, "Badge", Layout::At({1, 1}, {56, 56}, {-8, -8}));
  TryRefresh();
}
void DebugMenuItemButton::Refresh() {
  if (!badge_) return;
  const int count = badge_();
  count_->SetText(Format("{}", count));
  count_->Place().Parent()->Object().SetActive(count > 0);
}

}  // namespace debugger
