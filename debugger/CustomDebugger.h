#pragma once
#include <string>

namespace debugger {
class Screen;

// A page of the debug screen. To add one, derive from it and name it in Pages.cpp.
class CustomDebugger {
 public:
  virtual ~CustomDebugger() = default;
  virtual bool ReSetupScreenOnShown() const { return false; }  // filled anew whenever it is shown
  virtual std::string GetTitle() const = 0;
  virtual int GetOrderIndex() const { return 0; }  // lower ones come first, equal ones by their titles
  virtual void SetupScreen(Screen& screen) = 0;
  virtual bool CanDisplay() const { return true; }  // asked whenever the list of pages is shown
};

}  // namespace debugger
