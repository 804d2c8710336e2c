/*
 * Finds a country code from the first source that IsCountry accepts: the result of the SDK's
 * start, then the device's locale, then a web service. Get only subscribes; the search runs in the
 * callback of the SDK. RefreshSaved builds on Get and leaves the stored code alone when the answer
 * is empty.
 */
#include "game/parts/namesandphotos/CountryCodeProvider.h"

#include <algorithm>
#include <stdexcept>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/Http.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using Found = std::function<void(const std::string& code)>;
constexpr double longestAnswer = 3;  // seconds

RECORD_FIELDS(CountryLookupSettings, address)
RECORD_FIELDS(FreeIpApiModel, ipVersion, ipAddress, latitude, longitude, countryName, countryCode, timeZone, zipCode,
              cityName, regionName)

// Web services write "-" or "ZZ" for an unknown country.
static base::SharedTask<> FindInWeb(Found found) {
  const std::string code = (co_await CountryCodeProvider::AskWeb()).countryCode;
  found(CountryCodeProvider::IsCountry(code) ? code : "");
}

base::SharedTask<FreeIpApiModel> CountryCodeProvider::AskWeb() {
  return AskWeb(sdk::SettingsAsset::LoadOrDefault<CountryLookupSettings>().address);
}

// The address is taken by value because the coroutine may suspend: a reference to the temporary
// settings of the overload above would dangle.
base::SharedTask<FreeIpApiModel> CountryCodeProvider::AskWeb(std::string address) {
  if (address.empty()) co_return {};
  if (!address.starts_with("https://")) {
    base::LogError("The country look-up needs an https address, not {}", address);
    co_return {};
  }
  FreeIpApiModel answer;
  try {
    const sdk::HttpResponse reply = co_await sdk::Http::Send({.url = address, .timeoutSeconds = longestAnswer});
    if (!reply.IsSuccess()) throw base::HttpError(std::to_string(reply.status));
    if (!base::FromJson(reply.body, answer)) throw std::invalid_argument("the answer is no JSON object");
  } catch (const std::exception& error) {
    // Failures of the request, the status or the parsing end here, so callers get a model and no
    // exception.
    base::LogError("Request error [{}, {}]", address, error.what());
  }
  co_return answer;
}

bool CountryCodeProvider::IsCountry(const std::string& locale) {
  const auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
  // "FR" and "fr" pass, "-" fails by its length, and "zz" fails because the comparison ignores
  // case.
  return locale.size() == 2 && std::ranges::all_of(locale, isLetter) && !base::IsSameInAnyCase(locale, "ZZ");
}

void CountryCodeProvider::Get(Found found) {
  sdk::MorvikTevla::SubscribeOnInitFinishedEvent(
      std::function([found = base::Given(std::move(found), "found")](const sdk::MorvikTevlaInitCallbackResult& sdk) {
        if (IsCountry(sdk.CountryCode)) return found(sdk.CountryCode);
        const std::string locale = sdk::PrivacyUtils::GetLocale();
        if (IsCountry(locale)) return found(locale);
        // The request waits for the consent, and `found` is copied because it must outlive this
        // callback.
        sdk::MorvikTevla::WhenConsentIsKnown([found] { sdk::Forget(FindInWeb(found)); });
      }));
}

void CountryCodeProvider::RefreshSaved(const std::string& prefsKey) {
  Get([prefsKey](const std::string& code) {
    if (!code.empty()) engine::Preferences::Set(prefsKey, code);
  });
}

}  // namespace game
