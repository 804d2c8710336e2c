#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Adverts: which are loaded, and how they behave for this tester.
class AdsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Adverts"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
