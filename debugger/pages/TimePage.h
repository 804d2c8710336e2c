#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The clock that the player cannot move: testers can, to see what comes later. And what they add to the device's clock.
class TimePage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Time"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
