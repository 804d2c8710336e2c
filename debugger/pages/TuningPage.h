#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// All values of the game's tuning: a list of the records, and the fields of the chosen record.
class TuningPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Tuning"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;

 private:
  void AddList(Screen& screen);
  void AddRecord(Screen& screen);
  void Show(Screen& screen, const std::string& record);

  std::string record_;  // empty while the list is shown
  std::string search_;  // filters the list by name
};

}  // namespace debugger
