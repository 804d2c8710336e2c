/*
 * Shows the two clocks of the trusted time service and changes each with its own buttons. The rows
 * and buttons ask for the service when they run, so the page can be built before the service
 * exists. Until then the rows show a substitute text and the buttons do nothing.
 */
#include "debugger/pages/TimePage.h"

#include "debugger/Screen.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace debugger {

static std::shared_ptr<sdk::ITrustedTimeService> Clock() {
  return sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
}

void TimePage::SetupScreen(Screen& screen) {
  // Wraps a change of the clock into a button action that first checks for the service. The change
  // is captured by value, because the action outlives SetupScreen.
  const auto call = [](auto change) {
    return [change] {
      if (const auto clock = Clock()) change(*clock);
    };
  };
  using Time = sdk::ITrustedTimeService;
  screen.Label("Trusted time (UTC)", [] {
    const auto clock = Clock();
    return clock ? clock->ToString(clock->Timestamp(), "%Y-%m-%dT%H:%M:%S") : "not started";
  });
  screen.Label("From a server", [] { return Clock() && Clock()->Trusted() ? "yes" : "no"; });
  screen.Label("Changed by testers", [] { return Clock() && Clock()->DebugUsed() ? "yes" : "no"; });
  screen.Buttons({{"+1 hour", call([](Time& clock) { clock.DEBUG_addHours(1); })},
                  {"+1 day", call([](Time& clock) { clock.DEBUG_addHours(24); })}});
  screen.ButtonWithIntegerInput("Add minutes", 10, [](int minutes) {
    // The factor 60.0 makes the product a double, so a large input cannot overflow an int. The
    // default of 10 minutes gives 600 seconds.
    if (const auto clock = Clock()) clock->DEBUG_addTime(60.0 * minutes);
  });
  screen.Button("Reset the trusted time", call([](Time& clock) { clock.DEBUG_resetTime(); }));

  screen.Label("SDK's date (local)", [] { return Clock() ? Clock()->LocalNow().ToText() : "not started"; });
  // The toggle starts as off if there is no clock.
  screen.Toggle("Add the offset to this date", Clock() && Clock()->DebugOverrideDateTime(), [](bool on) {
    if (const auto clock = Clock()) clock->SetDebugOverrideDateTime(on);
  });
  // One day is 24 * 3600 = 86,400 seconds.
  screen.Buttons({{"Offset +1 day", call([](Time& clock) { clock.IncreaseOffset(86'400); })},
                  {"No offset", call([](Time& clock) { clock.ResetOffset(); })}});
}

}  // namespace debugger
