#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The clock that the player cannot move: testers can, to see what comes later.
class TimePage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Time"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;

 private:
  std::int64_t added_ = 0;  // seconds
};

}  // namespace debugger
