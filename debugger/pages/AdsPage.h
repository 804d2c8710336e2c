#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows which adverts are loaded. Has switches that change how adverts behave on this device.
class AdsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Adverts"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
