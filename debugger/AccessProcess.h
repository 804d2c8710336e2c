#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"

namespace debugger {

// The remote settings for access to the debug screen.
struct DebuggerAccess {
  std::vector<std::string> testDevices;  // the ids of devices, see sdk::AnalyticsUserIdHelper
  std::string publishedVersion;          // the latest version in the store; empty if unknown
  static const base::Record& Fields();
};

// Decides whether a device can open the debug screen. Stores two flags: the device is trusted, and the debug button
// (DebugAccessButton) is switched on. Each opening of the debug screen sets both.
class AccessProcess {
 public:
  static bool IsTrusted();                   // the debug screen was opened on this device
  static bool HasAccess();                   // the debug button is switched on, see OptionsPage
  static void SetTrustedUser(bool trusted);  // also calls SetAccess with the same value
  static void SetAccess(bool access);
  // True if the debug button and other tools for testers are shown.
  static bool ShowsEntries() { return HasAccess() && IsTrusted(); }
  inline static base::Event<> Changed;

  // The facts that decide whether the debug screen may be opened.
  struct Facts {
    std::string installMode = {};  // see sdk::PlatformUtils
    std::string version = {};
    bool isTuned = true;  // the tuning is switched on, and has a file (engine::Files::TuningFile)
    bool isTestDevice = false, isOnline = true;
    std::string publishedVersion = {};
  };
  enum class Answer { Open, Unregistered, Offline };
  static Answer Ask(const Facts& facts);
  static Facts Present();
};

}  // namespace debugger
