/*
 * Builds a page from facts about the build and the device, a switch for AccessProcess and a choice
 * of log level. The SDK rows need an attribution vendor and the log level needs
 * DiagnosticsService; if one is absent, its part is left out. The log level has to stay last,
 * because SetupScreen returns early without that service.
 */
#include "debugger/pages/OptionsPage.h"

#include "debugger/AccessProcess.h"
#include "debugger/Screen.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/StartState.h"

namespace debugger {

static void ListSdks(Screen& screen) {
  const auto& attribution = sdk::StartState::Get().vendors.attribution;
  if (!attribution) return;
  const sdk::SdkDescription description = attribution->Describe();
  // An empty version is taken as the sign of a simulated vendor.
  screen.RowLabel(description.name, {description.version.empty() ? "simulated" : description.version});
  for (const sdk::SdkDependency& library : description.dependencies) {
    screen.RowLabel(library.name, {library.androidVersion, library.iosVersion});
  }
}

void OptionsPage::SetupScreen(Screen& screen) {
  screen.RowLabel("Version", {sdk::PlatformUtils::Version(), sdk::PlatformUtils::InstallMode()});
  screen.Label("Device", Device::Model() + ", " + Device::SystemName());
  ListSdks(screen);
  screen.CopyToClipboard("Device id in analytics", sdk::AnalyticsUserIdHelper::GetUserId);
  // HasAccess is passed twice: its result gives the first position, and the function itself lets
  // the toggle read the state again.
  screen.Toggle("Debug button and level tools", AccessProcess::HasAccess(), AccessProcess::SetAccess,
                AccessProcess::HasAccess);

  const auto diagnostics = sdk::MorvikTevlaServices::TryGet<sdk::DiagnosticsService>();
  if (!diagnostics) return;
  using enum sdk::LogVerbosity;
  screen.Separator(24);
  screen.Label("Log level, until the game ends");
  screen.CreateRadioGroup();
  for (const sdk::LogVerbosity level : {Debug, Info, Warning, Error}) {
    // The level is written only to the service object and not saved here. Each button holds its
    // own level by value, and the current one is marked without its callback, so that building the
    // page does not write to the service.
    screen.RadioButton(NameOf(level), [diagnostics, level](bool) { diagnostics->Verbosity = level; })
        .SetValueWithoutCallingCallback(diagnostics->Verbosity == level);
  }
  screen.CloseRadioGroup();
}

}  // namespace debugger
