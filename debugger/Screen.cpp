/*
 * Fills a scrolling page with debug lines and keeps them up to date. Lines go through Add, which
 * creates a widget, puts it below the others and records it in `widgets_`; menu items do this
 * themselves because two share a line. The open foldout and radio group are kept as current state,
 * so the order of calls decides what belongs to what. OnFrame then follows the length of the stack
 * and has the awake widgets read their values again at intervals.
 */
#include "debugger/Screen.h"

#include <stdexcept>
#include <utility>

#include "base/ParseNumber.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Stack.h"
#include "scenes/kit/Kit.h"

namespace debugger {

namespace {
constexpr float textHeight = 52, buttonHeight = 108, rowHeight = 100;
constexpr double timeBetweenRefreshes = 0.25;

// Wraps the text at the width of a line and adds 10 units of space: a measured height of 130 gives
// 140, while 40 gives 52, the least height of a text line.
float HeightOf(const std::string& text) {
  TextBlock block;
  block.Set(text, kit::Note(36), {Widget::Width, 10'000});
  return std::max(block.Size().y + 10, textHeight);
}
}  // namespace

std::function<void(std::string)> WithNumber(std::function<void(int)> action) {
  // Other texts are dropped without a message, as are whole numbers beyond the range of int, such
  // as "3000000000".
  return [action = std::move(action)](const std::string& text) {
    const auto number = base::ParseWhole(text);
    if (number && std::in_range<int>(*number)) action(static_cast<int>(*number));
  };
}

void Screen::OnCreated() {
  content_ = Get<ScrollArea>()->Content();
  Stack& stack = content_->Object().Add<Stack>();
  stack.gap = 14;
  stack.margin = 20;
}

void Screen::OnFrame() {
  const float length = content_->Get<Stack>()->Length();
  // Lines can be added or removed at any time, so the scroll length follows the stack here instead
  // of in each method that changes it.
  if (Get<ScrollArea>()->Length() != length) Get<ScrollArea>()->SetLength(length);
  if (Clock::ForegroundTime() >= nextRefresh_) ReadAgain();
}

// Differs from ReadAgain in two ways: it discards typed text first, and it also updates widgets
// that are not awake. The next timed refresh stays as planned.
void Screen::RefreshWidgets() {
  for (const Ref<Widget>& widget : widgets_) {
    if (!widget) continue;
    widget->DropTyped();
    widget->TryRefresh();
  }
}

void Screen::ReadAgain() {
  // OnEnabled gets here too, so showing the page refreshes it at once and puts off the next timed
  // refresh by a quarter of a second.
  nextRefresh_ = Clock::ForegroundTime() + timeBetweenRefreshes;
  for (const Ref<Widget>& widget : widgets_) {
    if (widget && widget->IsAwake()) widget->TryRefresh();
  }
}

void Screen::ClearDisplay() {
  widgets_.clear();
  // A copy of the list, since destroying a line may change the children of `content_`.
  const std::vector<Transform*> lines = content_->Place().Children();
  for (Transform* line : lines) line->Object().Destroy();
  Get<ScrollArea>()->SetOffset(0);
  groups_.clear();
  // `foldout_` and `menuLine_` would otherwise still refer to destroyed lines, and `group_` to a
  // group that the cleared list no longer keeps alive.
  CloseFoldout();
  CloseRadioGroup();
}

template <class T>
T& Screen::Add(const std::string& name, float height) {
  T& widget = content_->AddPanel(name, Layout::Center({Widget::Width, height})).Object().Add<T>();
  widgets_.emplace_back(widget);
  // Also runs for the heading of a nested foldout, because OpenFoldout changes `foldout_` only
  // afterwards; the inner section thus belongs to the outer one.
  if (foldout_) foldout_->Add(widget);
  menuLine_ = nullptr;  // puts the next menu item below this line
  return widget;
}

// ---- texts ----

DebugTextPair& Screen::Label(const std::string& text) {
  DebugTextPair& line = Add<DebugTextPair>("Line", HeightOf(text));
  line.Build(text, nullptr, false);
  return line;
}
DebugTextPair& Screen::Label(const std::string& text, const std::string& value) {
  return Label(text, [value] { return value; });
}
DebugTextPair& Screen::Label(const std::string& text, Text value, bool warning) {
  DebugTextPair& line = Add<DebugTextPair>("Line", textHeight);
  line.Build(text, std::move(value), warning);
  return line;
}
DebugTextPair& Screen::Label(Text value) { return Label("", std::move(value)); }

DebugCopyLine& Screen::CopyToClipboard(const std::string& label, const std::string& value) {
  return CopyToClipboard(label, [value] { return value; });
}
DebugCopyLine& Screen::CopyToClipboard(const std::string& label, Text value, Text copied, bool warning) {
  DebugCopyLine& line = Add<DebugCopyLine>("Line", buttonHeight);
  line.Build(label, std::move(value), std::move(copied), warning);
  return line;
}

DebugRowLabel& Screen::RowLabel(const std::string& name, const std::vector<std::string>& values) {
  DebugRowLabel& line = Add<DebugRowLabel>("Line", textHeight);
  line.Build(name, values);
  return line;
}

DebugPerson& Screen::Person(const std::string& face, Text value) {
  constexpr float height = 140;  // the name, and at least two lines
  DebugPerson& line = Add<DebugPerson>("Line", height);
  line.Build(face, std::move(value));
  return line;
}

// ---- buttons and fields ----

DebugButtonWithInputField& Screen::Button(const std::string& label, std::function<void()> action) {
  DebugButtonWithInputField& line = Add<DebugButtonWithInputField>("Line", buttonHeight);
  line.Build(label, std::move(action));
  return line;
}
DebugButtonRow& Screen::Buttons(const std::vector<DebugButtonRow::Action>& actions) {
  DebugButtonRow& line = Add<DebugButtonRow>("Line", buttonHeight);
  line.Build(actions);
  return line;
}
DebugStepper& Screen::Stepper(Text value, std::function<void(int)> change) {
  DebugStepper& line = Add<DebugStepper>("Line", rowHeight);
  line.Build(std::move(value), std::move(change));
  return line;
}
DebugButtonWithInputField& Screen::ButtonWithInput(const std::string& label, const std::string& placeholder,
                                                   std::function<void(std::string)> action, Text present) {
  DebugButtonWithInputField& line = Add<DebugButtonWithInputField>("Line", buttonHeight);
  line.BuildWithInput(label, placeholder, std::move(action), std::move(present));
  return line;
}
DebugButtonWithInputField& Screen::ButtonWithIntegerInput(const std::string& label, int initial,
                                                          std::function<void(int)> action,
                                                          std::function<int()> present) {
  Text shown = nullptr;
  // With `present`, the field shows its result and `initial` is ignored. Without it, `initial` is
  // written once: 5 puts "5" into the field.
  if (present) shown = [present = std::move(present)] { return Format("{}", present()); };
  DebugButtonWithInputField& line = ButtonWithInput(label, "number...", WithNumber(std::move(action)), shown);
  if (!shown) line.SetInputText(Format("{}", initial));
  return line;
}
DebugButtonWithInputField& Screen::InputField(const std::string& label, const std::string& placeholder,
                                              std::function<void(std::string)> action, Text present) {
  DebugButtonWithInputField& line = Add<DebugButtonWithInputField>("Line", rowHeight);
  line.BuildField(label, placeholder, std::move(action), std::move(present));
  return line;
}

DebugToggleButton& Screen::Toggle(const std::string& label, bool initial, std::function<void(bool)> action,
                                  std::function<bool()> present) {
  DebugToggleButton& line = Add<DebugToggleButton>("Line", rowHeight);
  line.Build(label, initial, std::move(action), std::move(present));
  return line;
}
DebugCheckboxButton& Screen::CheckboxButton(const std::string& label, std::function<void(bool)> action) {
  DebugCheckboxButton& line = Add<DebugCheckboxButton>("Line", rowHeight);
  line.Build(label, std::move(action));
  return line;
}
DebugMenuItemButton& Screen::MenuItem(const std::string& name, const std::string& picture, const Hue& hue,
                                      std::function<void()> action, std::function<int()> badge) {
  // Two halves and the 14 between them fill the width of a line.
  constexpr float height = 104, width = (Widget::Width - 14) / 2;
  // The first item finds no line and starts one, the second finds one child and joins it on the
  // right, and the third finds two and starts the next line.
  const bool isSecond = menuLine_ && menuLine_->Place().Children().size() == 1;
  if (!isSecond) {
    menuLine_ = content_->AddPanel("Line", Layout::Center({Widget::Width, height}));
    // The foldout gets the whole line once, with its first item; the second item comes along
    // inside it.
    if (foldout_) foldout_->Add(*menuLine_);
  }
  const Layout half = Layout::At({isSecond ? 1.0f : 0.0f, 0.5f}, {width, height}, {});
  DebugMenuItemButton& item = menuLine_->AddPanel("Item", half).Object().Add<DebugMenuItemButton>();
  item.Build(name, picture, hue, std::move(action), std::move(badge));
  // Bypasses Add, which would give the item a full line and clear `menuLine_`, so the item has to
  // be recorded here to be refreshed.
  widgets_.emplace_back(item);
  return item;
}

// ---- groups ----

DebugSeparator& Screen::Separator(int height) {
  DebugSeparator& line = Add<DebugSeparator>("Separator", static_cast<float>(height));
  line.Build(true);
  return line;
}
DebugSeparator& Screen::Space(int height) { return Add<DebugSeparator>("Space", static_cast<float>(height)); }

void Screen::CloseFoldout() {
  foldout_ = nullptr;
  menuLine_ = nullptr;  // starts a new line for the next menu item
}
DebugHideableSection& Screen::OpenFoldout(const std::string& name, bool opened) {
  DebugHideableSection& section = Add<DebugHideableSection>("Line", rowHeight);
  section.Build(name, opened);
  foldout_ = section;
  return section;
}

DebugRadioGroup& Screen::CreateRadioGroup() {
  // The pointer stays valid when `groups_` grows, because the vector moves its shared pointers and
  // not the groups.
  group_ = groups_.emplace_back(std::make_shared<DebugRadioGroup>()).get();
  return *group_;
}
DebugRadioButton& Screen::RadioButton(const std::string& label, std::function<void(bool)> action) {
  if (!group_) {
    throw std::logic_error("Trying to create a new radio button without a group. Call 'CreateRadioGroup' before");
  }
  DebugRadioButton& line = Add<DebugRadioButton>("Line", rowHeight);
  // The last group is the one in `group_`, because only CreateRadioGroup sets that pointer to a
  // group, and it appends the group at the same time.
  line.group = groups_.back();
  line.Build(label, std::move(action));
  group_->buttons.emplace_back(line);
  return line;
}
void Screen::ResetRadioGroups(bool callsCallbacks) {
  const auto groups = groups_;  // a copy, because a callback may fill the page again
  for (const auto& group : groups) group->Reset(callsCallbacks);
}

}  // namespace debugger
