#pragma once
#include <memory>

#include "debugger/DebugWidgets.h"

namespace debugger {

// For fields that need a whole number. Calls `action` only if the text is a whole number.
std::function<void(std::string text)> WithNumber(std::function<void(int number)> action);

// A page of the debug screen. Each call adds a line below the others and returns it.
//
//   screen.Label("Coins", [] { return Format("{}", CurrencyManager::GetCurrency()); });
//   screen.Button("Add 1k Coins", [] { CurrencyManager::AddCurrency(1000); });
//
// Values given as functions are read repeatedly while the page is shown.
class Screen : public Component {
 public:
  // Its entry in the list of pages.
  std::string image = "glyphs/hammer", title;
  Hue imageColor = Hue::Grape;
  int orderIndex = 0;
  Ref<Screen> mainSubScreen;  // shown instead of this screen, for a page with several screens

  // ---- texts ----
  DebugTextPair& Label(const std::string& text);
  DebugTextPair& Label(const std::string& text, const std::string& value);
  DebugTextPair& Label(const std::string& text, Text value, bool warning = false);
  DebugTextPair& Label(Text value);
  // A tap copies the value, or the result of `copied` if that is given.
  DebugCopyLine& CopyToClipboard(const std::string& label, const std::string& value);
  DebugCopyLine& CopyToClipboard(const std::string& label, Text value, Text copied = nullptr, bool warning = false);
  DebugRowLabel& RowLabel(const std::string& name, const std::vector<std::string>& values);
  DebugPerson& Person(const std::string& face, Text value);

  // ---- buttons and fields ----
  DebugButtonWithInputField& Button(const std::string& label, std::function<void()> action);
  DebugButtonRow& Buttons(const std::vector<DebugButtonRow::Action>& actions);   // on one line
  DebugStepper& Stepper(Text value, std::function<void(int direction)> change);  // `direction` is -1 or 1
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
  // Two of these share a line.
  DebugMenuItemButton& MenuItem(const std::string& name, const std::string& picture, const Hue& hue,
                                std::function<void()> action, std::function<int()> badge = nullptr);

  // ---- groups ----
  DebugSeparator& Separator(int height);
  DebugSeparator& Space(int height);
  DebugHideableSection& OpenFoldout(const std::string& name, bool opened);  // contains all lines until CloseFoldout
  void CloseFoldout();                                                      // also closes the foldouts around it
  DebugRadioGroup& CreateRadioGroup();  // contains all radio buttons until CloseRadioGroup
  DebugRadioButton& RadioButton(const std::string& label, std::function<void(bool)> action);
  void CloseRadioGroup() { group_ = nullptr; }
  void ResetRadioGroups(bool callsCallbacks);

  void ClearDisplay();    // removes all lines
  void RefreshWidgets();  // updates all lines now; fields with a `present` also lose typed text that was not sent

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
  DebugRadioGroup* group_ = nullptr;  // the group being filled
  double nextRefresh_ = 0;
};

}  // namespace debugger
