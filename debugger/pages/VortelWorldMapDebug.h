#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Countries, continents and rivals of the world map.
class VortelWorldMapDebug : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }  // the rivals may have changed
  std::string GetTitle() const override { return "VortelWorldDebug"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
