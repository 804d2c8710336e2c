#pragma once
#include <functional>
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace game {

// In assets/settings/.
struct CountryLookupSettings {
  std::string address;  // answers with {"countryCode": "FR"}; only https; empty: nobody is asked

  static const base::Record& Fields();
};

// Finds the player's country, such as "FR": what the SDK knows, else the country of the device's language, else what a
// service in the web thinks. Nobody waits for it: screens show the last known one. Main thread only.
class CountryCodeProvider {
 public:
  static void Get(std::function<void(const std::string& code)> found);  // empty when nobody knows

  // Stores it as a text preference. What was there stays when nobody knows.
  static void RefreshSaved(const std::string& prefsKey);

  static bool IsCountry(const std::string& locale);                  // not a code for "unknown"
  static base::SharedTask<std::string> AskWeb(std::string address);  // after 3 seconds at most; empty without an answer
};

}  // namespace game
