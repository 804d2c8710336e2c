#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The trusted clock (Timestamp of sdk::ITrustedTimeService), which testers can move to see later events, and the SDK's
// date (UtcNow of the same service), to which testers can add an offset.
class TimePage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Time"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
