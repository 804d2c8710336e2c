#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the state, the settings and the latest report of Ambit. This partner of our advert network reports the phone's
// surroundings.
class LyrAmbitDebuggerScreen : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Ambit Debugger"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
