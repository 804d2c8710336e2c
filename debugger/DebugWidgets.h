#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "game/common/Game.h"

namespace debugger {
using namespace game;
using Text = std::function<std::string()>;

// The lines of a page. Screen creates them; the caller may keep and change them.
class Widget : public Component {
 public:
  virtual void Refresh() {}    // reads the shown value again
  void TryRefresh();           // the same, but logs an exception
  virtual void DropTyped() {}  // lets the next refresh replace text that the tester has typed but not sent

  static constexpr float Width = 888;
};

// A text, or a name with its value.
class DebugTextPair : public Widget {
 public:
  std::function<Color()> colorOfValue;  // read with each refresh

  void Build(const std::string& text, Text value, bool warning);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// A name with its value. A tap copies the text that `copied` returns, or the value if `copied` is null.
class DebugCopyLine : public Widget {
 public:
  void Build(const std::string& name, Text value, Text copied, bool warning);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// A player's face, with some text beside it.
class DebugPerson : public Widget {
 public:
  void Build(const std::string& face, Text value);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// A button, with a text field beside it if the action needs input.
class DebugButtonWithInputField : public Widget {
 public:
  void Build(const std::string& label, std::function<void()> action);
  void BuildWithInput(const std::string& label, const std::string& placeholder, std::function<void(std::string)> action,
                      Text present);
  void BuildField(const std::string& label, const std::string& placeholder, std::function<void(std::string)> action,
                  Text present);  // no button: calls `action` when the tester has changed the text and ends writing
  // Sets the text as if the tester had typed it: it stays until it is sent.
  void SetInputText(const std::string& text);
  void Refresh() override;  // keeps text that is not sent yet
  void DropTyped() override { isEdited_ = false; }

 private:
  TextField& AddField(const std::string& placeholder, const engine::Layout& layout, Text present);
  Text present_;
  Ref<TextField> field_;
  bool isEdited_ = false;
};

// Several buttons in a row.
class DebugButtonRow : public Widget {
 public:
  struct Action {
    std::string label;
    std::function<void()> run;
  };
  void Build(const std::vector<Action>& actions);
};

// A value between two buttons that decrease and increase it.
class DebugStepper : public Widget {
 public:
  void Build(Text value, std::function<void(int direction)> change);
  void Refresh() override { shown_->SetText(value_()); }

 private:
  void Change(int direction);
  Text value_;
  std::function<void(int)> change_;
  Ref<engine::Label> shown_;
};

// A switch.
class DebugToggleButton : public Widget {
 public:
  void Build(const std::string& label, bool on, std::function<void(bool)> action, std::function<bool()> present);
  bool IsOn() const { return toggle_->IsOn(); }
  void SetValueWithoutNotify(bool on) { toggle_->SetOn(on); }
  void Refresh() override;

 private:
  std::function<bool()> present_;
  Ref<Toggle> toggle_;
};

// A line with a check mark, which a tap sets and removes.
class DebugCheckboxButton : public Widget {
 public:
  void Build(const std::string& label, std::function<void(bool)> action);
  bool IsOn() const { return isOn_; }
  virtual void SetValueWithoutCallingCallback(bool on);

 protected:
  virtual void OnTapped() { Choose(!isOn_); }
  void Choose(bool on);

 private:
  std::function<void(bool)> action_;
  Ref<Picture> mark_;
  bool isOn_ = false;
};

class DebugRadioGroup;

// An option of a group in which at most one is on.
class DebugRadioButton : public DebugCheckboxButton {
 public:
  std::shared_ptr<const DebugRadioGroup> group;

  void SetValueWithoutCallingCallback(bool on) override;  // switches the others off

 private:
  void OnTapped() override { Choose(true); }
  friend class DebugRadioGroup;
};

class DebugRadioGroup {
 public:
  std::vector<Ref<DebugRadioButton>> buttons;
  void Reset(bool callsCallbacks);
};

// A heading that shows and hides the lines below it, which may include further headings.
class DebugHideableSection : public Widget {
 public:
  void Build(const std::string& title, bool opened);
  void Add(Component& line);  // `line` must have its own object

 private:
  void Toggle();
  bool ShowsLines() const { return opened_ && Object().IsActive(); }
  void ShowLines();
  std::vector<Ref<Component>> lines_;
  Ref<Picture> caret_;
  bool opened_ = false;
};

// Empty space, with or without a line in its middle.
class DebugSeparator : public Widget {
 public:
  void Build(bool hasLine);
};

// A row of a table: a name and one value for each column.
class DebugRowLabel : public Widget {
 public:
  void Build(const std::string& name, const std::vector<std::string>& values);
};

// An entry in the list of pages.
class DebugMenuItemButton : public Widget {
 public:
  void Build(const std::string& title, const std::string& image, const Hue& hue, std::function<void()> action,
             std::function<int()> badge);
  void Refresh() override;

 private:
  std::function<int()> badge_;
  Ref<engine::Label> count_;
};

}  // namespace debugger
