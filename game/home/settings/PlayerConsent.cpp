#include "game/home/settings/PlayerConsent.h"

#include <algorithm>
#include <string_view>

#include "base/Letters.h"
#include "base/MainThread.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/home/settings/ConsentScreen.h"
#include "game/parts/namesandphotos/CountryCodeProvider.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace game {

constexpr const char* PolicyUrl = "https://example.com/privacy";
static constexpr const char *adsKey = "PrivacyAdsAllowed", *analyticsKey = "PrivacyAnalyticsAllowed";

static std::string Country() {
  return PlayerConsent::Debug::country.empty() ? sdk::PrivacyUtils::GetLocale() : PlayerConsent::Debug::country;
}

// True in the European Economic Area with its distant regions, in the United Kingdom and in Switzerland, and if the
// country is unknown.
static bool NeedsConsent(const std::string& country) {
  static constexpr std::string_view countries[] = {"AT", "AX", "BE", "BG", "CH", "CY", "CZ", "DE", "DK", "EE",
                                                   "ES", "FI", "FR", "GB", "GF", "GP", "GR", "HR", "HU", "IE",
                                                   "IS", "IT", "LI", "LT", "LU", "LV", "MF", "MQ", "MT", "NL",
                                                   "NO", "PL", "PT", "RE", "RO", "SE", "SI", "SK", "YT"};
  return !CountryCodeProvider::IsCountry(country) || std::ranges::binary_search(countries, base::ToUpper(country));
}

void PlayerConsent::AllowAds(bool allowed) { Preferences::Set(adsKey, int{allowed}); }
void PlayerConsent::AllowAnalytics(bool allowed) {
  Preferences::Set(analyticsKey, int{allowed});
  if (!allowed) sdk::MorvikAnalyticsManager::DeleteWaiting();
}
void PlayerConsent::ShowPolicy() { Device::OpenUrl(PolicyUrl); }

sdk::Consent PlayerConsent::Current() const {
  const std::string country = Country();
  const int unanswered = NeedsConsent(country) ? 0 : 1;
  return {.ads = Preferences::GetInt(adsKey, unanswered) == 1,
          .analytics = Preferences::GetInt(analyticsKey, unanswered) == 1,
          .countryCode = country};
}

void PlayerConsent::Ask(std::function<void(sdk::Consent)> answered) {
  const auto answer = [answered = std::move(answered)] { answered(PlayerConsent().Current()); };
  const bool isAnswered = Preferences::Has(adsKey) && Preferences::Has(analyticsKey);
  const Ref<ConsentScreen> screen = ConsentScreen::Instance();
  if (isAnswered || !screen || !NeedsConsent(Country())) return base::MainThread::Post(answer);
  screen->Open(answer);
}

void PlayerConsent::ShowSettings(std::function<void()> closed) {
  const auto request = GamePopupRequests::ShowAbove(GamePopupRequests::Privacy);
  if (!request || request->IsCompleted()) return closed();
  request->Completed.Add([closed = std::move(closed)](PopupHandle&) { closed(); });
}

}  // namespace game
