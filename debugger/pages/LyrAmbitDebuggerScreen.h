#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the state, the settings and the latest signals of Ambit. Our advert network asks this partner's library for
// signals about the phone's surroundings.
class LyrAmbitDebuggerScreen : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Ambit Debugger"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
