#pragma once
#include <string>

namespace debugger {
class Screen;

// A page of the debug screen. To add one, derive from this class and add it in Pages.cpp.
class CustomDebugger {
 public:
  virtual ~CustomDebugger() = default;
  virtual bool ReSetupScreenOnShown() const {
    return false;
  }  // true: SetupScreen fills the page each time, not only once
  virtual std::string GetTitle() const = 0;
  virtual int GetOrderIndex() const { return 0; }  // pages are sorted by this, then by title
  virtual void SetupScreen(Screen& screen) = 0;
  virtual bool CanDisplay() const { return true; }  // called whenever the list of pages is shown
};

}  // namespace debugger
