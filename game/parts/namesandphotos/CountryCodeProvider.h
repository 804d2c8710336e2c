#pragma once
#include <functional>
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace game {

// The settings of CountryCodeProvider::AskWeb, from a file in assets/settings/.
struct CountryLookupSettings {
  std::string address;  // https only; answers with a FreeIpApiModel; empty: no request

  static const base::Record& Fields();
};

// The player's location by a web service. Unknown values may be empty, "-" or "ZZ".
struct FreeIpApiModel {
  std::string ipVersion, ipAddress, latitude, longitude, timeZone, zipCode, cityName;
  std::string countryName, countryCode;  // such as "France", "FR"
  std::string regionName;                // such as "New York"

  static const base::Record& Fields();
};

// Finds the player's country code, such as "FR": from the SDK, the device's language, or a web service. Never blocks:
// screens show the last known country. Main thread only.
class CountryCodeProvider {
 public:
  static void Get(std::function<void(const std::string& code)> found);  // the code is empty if unknown

  // Stores the country code as a text preference, unless it is unknown.
  static void RefreshSaved(const std::string& prefsKey);

  static bool IsCountry(const std::string& locale);  // true for two letters, except "ZZ", which means unknown

  // Each takes 3 seconds at most. Without an address, uses that of the settings.
  static base::SharedTask<FreeIpApiModel> AskWeb();
  static base::SharedTask<FreeIpApiModel> AskWeb(std::string address);
};

}  // namespace game
