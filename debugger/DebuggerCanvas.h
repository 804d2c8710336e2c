#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "debugger/CustomDebugger.h"
#include "game/common/Game.h"

namespace debugger {
using namespace game;
class Screen;

// The debug screen: the list of its pages, and the open page. The game is paused behind it.
class DebuggerCanvas : public Component {
 public:
  static Ref<DebuggerCanvas> Instance() { return instance_; }  // also while it is closed

  void Open();   // shows the reason instead if this device may not open the debug screen
  void Close();  // does nothing if it is closed
  bool IsOpen() const;

  // Called whenever the list of pages is shown, to add content above the list.
  std::vector<std::function<void(Screen& home)>> atTop;

 private:
  void OnCreated() override;
  void OnDestroyed() override;
  void HearBackKey();
  void GoBack();
  void ShowHome();
  void Show(CustomDebugger& page);
  void ShowScreen(Ref<Screen> screen);
  Screen& AddScreen(const std::string& title);
  Screen& ScreenOf(const CustomDebugger& page);
  void Refuse(const std::string& reason);

  inline static Ref<DebuggerCanvas> instance_;
  std::vector<std::unique_ptr<CustomDebugger>> pages_;
  std::map<const CustomDebugger*, Ref<Screen>> screens_;
  std::set<const CustomDebugger*> filled_;  // pages that were shown
  Ref<GameObject> canvas_, refusal_;
  Ref<Rect> sheet_, title_;
  Ref<Button> back_;
  Ref<Screen> home_, shown_;
};

}  // namespace debugger
