#pragma once
#include <memory>

#include "debugger/Widgets.h"

namespace debugger {

// For fields that want a whole number: passes it on, and nothing else.
std::function<void(std::string text)> WithNumber(std::function<void(int number)> action);

// A page of the debug screen. It is filled from the top down: each call adds a line and gives it back.
//
//   screen.Label("Coins", [] { return Format("{}", CurrencyManager::GetCurrency()); });
//   screen.Button("Add 1k Coins", [] { CurrencyManager::AddCurrency(1000); });
//
// What is given as a function is read again and again while the page is shown.
class Screen : public Component {
 public:
  // How it stands in the list of pages.
  std::string image = "glyphs/hammer", title;
  Hue imageColor = Hue::Grape;
  int orderIndex = 0;
  Ref<Screen> mainSubScreen;  // is shown in its place, when it consists of several

  // ---- to read ----
  DebugTextPair& Label(const std::string& text);
  DebugTextPair& Label(const std::string& text, const std::string& value);
  DebugTextPair& Label(const std::string& text, Text value, bool warning = false);
  DebugTextPair& Label(Text value);
  // A tap copies the value, or the other text when there is one.
  DebugCopyLine& CopyToClipboard(const std::string& label, const std::string& value);
  DebugCopyLine& CopyToClipboard(const std::string& label, Text value, Text copied = nullptr, bool warning = false);
  DebugRowLabel& RowLabel(const std::string& name, const std::vector<std::string>& values);
  DebugPerson& Person(const std::string& face, Text value);

  // ---- to press and to write ----
  DebugButtonWithInputField& Button(const std::string& label, std::function<void()> action);
  DebugButtonRow& Buttons(const std::vector<DebugButtonRow::Action>& actions);   // on one line
  DebugStepper& Stepper(Text value, std::function<void(int direction)> change);  // by -1 and 1
  DebugButtonWithInputField& ButtonWithInput(const std::string& label, const std::string& placeholder,
                                             std::function<void(std::string text)> action, Text present = nullptr);
  DebugButtonWithInputField& ButtonWithIntegerInput(const std::string& label, int initial,
                                                    std::function<void(int number)> action,
                                                    std::function<int()> present = nullptr);
  DebugButtonWithInputField& InputField(const std::string& label, const std::string& placeholder,
                                        std::function<void(std::string text)> action, Text present = nullptr);
  DebugToggleButton& Toggle(const std::string& label, bool initial, std::function<void(bool)> action,
                            std::function<bool()> present = nullptr);
  DebugCheckboxButton& CheckboxButton(const std::string& label, std::function<void(bool)> action);
  // Two beside each other.
  DebugMenuItemButton& MenuItem(const std::string& name, const std::string& picture, const Hue& hue,
                                std::function<void()> action, std::function<int()> badge = nullptr);

  // ---- how they belong together ----
  DebugSeparator& Separator(int height);
  DebugSeparator& Space(int height);
  DebugHideableSection& OpenFoldout(const std::string& name, bool opened);  // the lines up to CloseFoldout
  void CloseFoldout();
  DebugRadioGroup& CreateRadioGroup();  // the radio buttons up to CloseRadioGroup
  DebugRadioButton& RadioButton(const std::string& label, std::function<void(bool)> action);
  void CloseRadioGroup() { group_ = nullptr; }
  void ResetRadioGroups(bool callsCallbacks);

  void ClearDisplay();    // removes all lines
  void RefreshWidgets();  // at once, in place of what was typed and not sent, too

 private:
  void OnCreated() override;
  void OnEnabled() override { ReadAgain(); }
  void OnFrame() override;
  void ReadAgain();
  template <class T>
  T& Add(const std::string& name, float height);

  Ref<Rect> content_, menuLine_;
  std::vector<Ref<Widget>> widgets_;
  Ref<DebugHideableSection> foldout_;
  std::vector<std::shared_ptr<DebugRadioGroup>> groups_;
  DebugRadioGroup* group_ = nullptr;  // that is being filled
  double nextRefresh_ = 0;
};

}  // namespace debugger
