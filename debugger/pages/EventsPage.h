#pragma once
#include <deque>
#include <set>

#include "base/Event.h"
#include "debugger/CustomDebugger.h"

namespace debugger {

// The latest 1000 analytics events since the start of the game, and whether they were sent. The tester can copy them.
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
    std::string state = "waits";  // later "sent", or the error of the latest attempt
  };
  void Mark(const std::vector<std::string>& lines, const std::string& error);
  std::string Export() const;  // only events with the chosen names

  std::deque<Recorded> recorded_;  // the latest events
  std::set<std::string> chosen_;
  base::Subscription listening_, sending_;
};

}  // namespace debugger
