#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"

namespace debugger {

// What remote tuning says about this screen.
struct DebuggerAccess {
  std::vector<std::string> testDevices;  // by the name that analytics gives them: it stands in the settings
  std::string publishedVersion;          // that the store has; empty while nobody knows
  static const base::Record& Fields();
};

// Who may see the debug screen. The two flags stay between starts: they are set when it is opened for the first time.
class AccessProcess {
 public:
  static bool IsTrusted();                   // it was opened on this device
  static bool HasAccess();                   // its button is wanted
  static void SetTrustedUser(bool trusted);  // and access with it
  static void SetAccess(bool access);
  static bool ShowsEntries() { return HasAccess() && IsTrusted(); }  // the button, and what else only testers see
  inline static base::Event<> Changed;

  // Whether it may be opened here at all.
  struct Facts {
    std::string installMode = {};  // see sdk::PlatformUtils
    std::string version = {};
    bool isTuned = true;
    bool isTestDevice = false, isOnline = true;
    std::string publishedVersion = {};
  };
  enum class Answer { Open, Unregistered, Offline };
  static Answer Ask(const Facts& facts);
  static Facts Present();
};

}  // namespace debugger
