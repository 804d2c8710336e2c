#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The server's features for the player: battle pass, daily rewards, quest, tournament, offers, gifts, settings.
class LiveFeaturesPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Live features"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
