#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The two clocks of sdk::ITrustedTimeService. Testers can move the trusted time (Timestamp) to see later events, and
// add an offset to the device's date (UtcNow).
class TimePage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Time"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
