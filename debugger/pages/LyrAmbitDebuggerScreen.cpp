/*
 * Fills a page with what LyrAmbit reports: the SDK state, the loaded settings, and the latest
 * placement and signals. The state, settings, placement and signals are handed over as functions
 * rather than finished texts, so they are read when a row needs its text.
 */
#include "debugger/pages/LyrAmbitDebuggerScreen.h"

#include "base/Record.h"
#include "debugger/Screen.h"
#include "engine/platform/Device.h"
#include "sdk/lyr/LyrAmbit.h"

namespace debugger {
using sdk::LyrAmbit;

static std::string YesNo(bool yes) { return yes ? "Yes" : "No"; }
static std::string Signals() { return LyrAmbit::LatestSignals().ToJson(); }
// An empty placement becomes "(none)", so that the row does not look broken.
static std::string Placement() {
  const std::string placement = LyrAmbit::LatestPlacement();
  return placement.empty() ? "(none)" : placement;
}

void LyrAmbitDebuggerScreen::SetupScreen(Screen& screen) {
  screen.Label("Status");
  screen.Label("Initialized", [] { return YesNo(LyrAmbit::IsSdkInitialized()); });
  screen.Separator(24);
  screen.Label("Abvary Settings");
  screen.Label("Enabled", [] { return YesNo(LyrAmbit::LoadedAmbitConfig().enabled); });
  screen.Label("Delay", [] { return Format("{} ms", LyrAmbit::LoadedAmbitConfig().delay); });
  screen.Separator(24);
  screen.Label("Infos");
  screen.Label("SDK Version", LyrAmbit::SDKVersion);
  screen.Label("Placement", Placement);
  screen.Label("Golden Signals", Signals);
  // Signals is called again at the press, so the copied text can be newer than the one on the
  // page.
  screen.Button("Copy Golden Signals", [] { Device::Copy(base::JsonIndented(Signals())); });
}

}  // namespace debugger
