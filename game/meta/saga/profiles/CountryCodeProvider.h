#pragma once
#include <functional>
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace game {

// In assets/settings/.
struct CountryLookupSettings {
  std::string address;  // answers with a FreeIpApiModel; only https; empty: nobody is asked

  static const base::Record& Fields();
};

// Where a service in the web thinks the player is. What it does not know is empty.
struct FreeIpApiModel {
  std::string ipVersion, ipAddress, latitude, longitude, timeZone, zipCode, cityName;
  std::string countryName, countryCode;  // "France", "FR"
  std::string regionName;                // "New York"

  static const base::Record& Fields();
};

// Finds the player's country, such as "FR": what the SDK knows, else the country of the device's language, else what a
// service in the web thinks. Nobody waits for it: screens show the last known one. Main thread only.
class CountryCodeProvider {
 public:
  static void Get(std::function<void(const std::string& code)> found);  // empty when nobody knows

  // Stores it as a text preference. What was there stays when nobody knows.
  static void RefreshSaved(const std::string& prefsKey);

  static bool IsCountry(const std::string& locale);  // not a code for "unknown"
  static base::SharedTask<FreeIpApiModel> AskWeb();  // the service of the settings; answers after 3 seconds at most
  static base::SharedTask<FreeIpApiModel> AskWeb(std::string address);
};

}  // namespace game
