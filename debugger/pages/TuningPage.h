#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Every number that tunes the game: a list of the records, and the fields of one.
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

  std::string record_;  // empty: the list
  std::string search_;  // a part of the names in the list
};

}  // namespace debugger
