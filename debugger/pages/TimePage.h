#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The game's protected clock, which testers can move to see later events, and the tester's offset of the device clock.
class TimePage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Time"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
