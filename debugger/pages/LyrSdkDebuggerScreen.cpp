/*
 * Builds a page that shows whether LyrSdk is initialized, switches its test modes and selects how
 * SimulatedLyr answers. The toggles start from LyrPreferences and write to both LyrPreferences and
 * LyrSdk. The selected answer is shared state in SimulatedLyr::Debug::answers, which the radio
 * buttons read and write.
 */
#include "debugger/pages/LyrSdkDebuggerScreen.h"

#include "debugger/Screen.h"
#include "engine/platform/Device.h"
#include "sdk/lyr/LyrPreferences.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/SimulatedLyr.h"

namespace debugger {
using sdk::LyrPreferences;
using sdk::LyrSdk;
using sdk::SimulatedLyr;

void LyrSdkDebuggerScreen::SetupScreen(Screen& screen) {
  screen.Label("Status");
  screen.Label("LYR Initialized", [] { return LyrSdk::IsSdkInitialized() ? "Yes" : "No"; });
  screen.Separator(24);
  screen.Label("Debug Settings");
  // Both writes are needed: the page reads the preference when it is built again, and LyrSdk gets
  // the new value directly.
  screen.Toggle("Enable Test Ads", LyrPreferences::IsTestAdsEnabled(), [](bool on) {
    LyrPreferences::SetIsTestAdsEnabled(on);
    LyrSdk::SetTestAdsEnabled(on);
  });
  screen.Toggle("Enable Debug Mode", LyrPreferences::IsDebugModeEnabled(), [](bool on) {
    LyrPreferences::SetIsDebugModeEnabled(on);
    LyrSdk::SetDebugModeEnabled(on);
  });
  screen.Button("Copy SDK Info", [] {
    // Without a report the clipboard keeps its content.
    if (const auto report = LyrSdk::LogSdkStateSnapshot()) Device::Copy(*report);
  });

  screen.Separator(24);
  screen.Label("The simulated network answers");
  screen.CreateRadioGroup();
  // The current answer is marked without its callback, so that building the page assigns nothing.
  const auto add = [&screen](const char* label, SimulatedLyr::Answers answers) {
    screen.RadioButton(label, [answers](bool) { SimulatedLyr::Debug::answers = answers; })
        .SetValueWithoutCallingCallback(SimulatedLyr::Debug::answers == answers);
  };
  add("well", SimulatedLyr::Answers::Well);
  add("late", SimulatedLyr::Answers::Late);
  add("never", SimulatedLyr::Answers::Never);
  add("wrongly", SimulatedLyr::Answers::Wrongly);
  add("has no adverts", SimulatedLyr::Answers::None);
  screen.CloseRadioGroup();
}

}  // namespace debugger
