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
#include "game/Game.h"

namespace debugger {
using namespace game;
using Text = std::function<std::string()>;

// The lines of a page. Screen makes them; whoever has filled the page may keep and change them.
class Widget : public Component {
 public:
  virtual void Refresh() {}    // reads again what it shows
  void TryRefresh();           // the same; a value that cannot be read is logged
  virtual void DropTyped() {}  // what the tester wrote and did not send

  static constexpr float Width = 888;
};

// A text, or a name with its value.
class DebugTextPair : public Widget {
 public:
  std::function<Color()> colorOfValue;  // read again with it

  void Build(const std::string& text, Text value, bool warning);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// A name with its value, which a tap copies.
class DebugCopyLine : public Widget {
 public:
  void Build(const std::string& name, Text value, Text copied, bool warning);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// Somebody's face, and beside it what there is to say about him.
class DebugPerson : public Widget {
 public:
  void Build(const std::string& face, Text value);
  void Refresh() override;

 private:
  Text value_;
  Ref<engine::Label> shown_;
};

// A button, with a text field beside it when it needs to be told something.
class DebugButtonWithInputField : public Widget {
 public:
  void Build(const std::string& label, std::function<void()> action);
  void BuildWithInput(const std::string& label, const std::string& placeholder, std::function<void(std::string)> action,
                      Text present);
  void BuildField(const std::string& label, const std::string& placeholder, std::function<void(std::string)> action,
                  Text present);  // without a button: the end of writing counts
  // As if the tester had written it: it stays until it is sent.
  void SetInputText(const std::string& text);
  void Refresh() override;  // leaves alone what the tester writes
  void DropTyped() override { isEdited_ = false; }

 private:
  TextField& AddField(const std::string& placeholder, const engine::Layout& layout, Text present);
  Text present_;
  Ref<TextField> field_;
  bool isEdited_ = false;
};

// Several buttons beside each other.
class DebugButtonRow : public Widget {
 public:
  struct Action {
    std::string label;
    std::function<void()> run;
  };
  void Build(const std::vector<Action>& actions);
};

// A value between two buttons, which make it less and more.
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

// Something that is on or off.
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

// A line with a mark at its end, which a tap sets and takes away.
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

// One of several, of which at most one is on.
class DebugRadioButton : public DebugCheckboxButton {
 public:
  std::shared_ptr<const DebugRadioGroup> group;

  void SetValueWithoutCallingCallback(bool on) override;  // when it comes on, the others go off

 private:
  void OnTapped() override { Choose(true); }
  friend class DebugRadioGroup;
};

class DebugRadioGroup {
 public:
  std::vector<Ref<DebugRadioButton>> buttons;
  void Reset(bool callsCallbacks);
};

// A heading that shows and hides the lines that belong to it, of which some may be such headings.
class DebugHideableSection : public Widget {
 public:
  void Build(const std::string& title, bool opened);
  void Add(Component& line);  // which has an object of its own

 private:
  void Toggle();
  bool ShowsLines() const { return opened_ && Object().IsActive(); }
  void ShowLines();
  std::vector<Ref<Component>> lines_;
  Ref<Picture> caret_;
  bool opened_ = false;
};

// Empty space, with a line in its middle or without.
class DebugSeparator : public Widget {
 public:
  void Build(bool hasLine);
};

// A row of a table: a name and its values, each in a column of its own.
class DebugRowLabel : public Widget {
 public:
  void Build(const std::string& name, const std::vector<std::string>& values);
};

// The way to a page.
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
