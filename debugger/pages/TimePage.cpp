#include "debugger/pages/TimePage.h"

#include "debugger/Screen.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace debugger {

static std::shared_ptr<sdk::ITrustedTimeService> Clock() {
  return sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
}

void TimePage::SetupScreen(Screen& screen) {
  const auto add = [this](std::int64_t seconds) {
    if (const auto clock = Clock()) {
      clock->AddDebugTime(seconds);
      added_ += seconds;
    }
  };
  screen.Label("Trusted time (UTC)", [] {
    const auto clock = Clock();
    return clock ? clock->TrustedUtcNow().ToIso().substr(0, 19) : "not started";
  });
  screen.Label("From a server", [] { return Clock() && Clock()->Trusted() ? "yes" : "no"; });
  screen.Label("Moved by testers", [this] { return Format("{} h", static_cast<double>(added_) / 3600); });
  screen.Buttons({{"+1 hour", [add] { add(3600); }}, {"+1 day", [add] { add(86'400); }}});
  screen.ButtonWithIntegerInput("Add minutes", 10, [add](int minutes) { add(std::int64_t{60} * minutes); });
  screen.Button("As it was", [this, add] { add(-added_); });
}

}  // namespace debugger
