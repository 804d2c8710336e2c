#pragma once
#include <deque>
#include <set>

#include "base/Event.h"
#include "debugger/CustomDebugger.h"

namespace debugger {

// The analytics events since the start of the game, to be copied, and what became of them.
class EventsPage : public CustomDebugger {
 public:
  EventsPage();
  ~EventsPage() override;
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Events"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;

 private:
  struct Recorded {
    std::string name, line;
    std::string state = "waits";  // then "sent", or the error of the latest try
  };
  void Mark(const std::vector<std::string>& lines, const std::string& error);
  std::string Export() const;  // the events of the chosen names

  std::deque<Recorded> recorded_;  // the latest ones
  std::set<std::string> chosen_;
  base::Subscription listening_, sending_;
};

}  // namespace debugger
