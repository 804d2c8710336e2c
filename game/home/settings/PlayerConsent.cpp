#include "game/home/settings/PlayerConsent.h"

#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "sdk/analytics/DeviceUtils.h"

namespace game {

static constexpr const char *adsKey = "PrivacyAdsAllowed", *analyticsKey = "PrivacyAnalyticsAllowed";

void PlayerConsent::AllowAds(bool allowed) { Preferences::Set(adsKey, int{allowed}); }
void PlayerConsent::AllowAnalytics(bool allowed) { Preferences::Set(analyticsKey, int{allowed}); }

sdk::Consent PlayerConsent::Current() const {
  return {.ads = Preferences::GetInt(adsKey, 1) == 1,
          .analytics = Preferences::GetInt(analyticsKey, 1) == 1,
          .countryCode = sdk::PrivacyUtils::GetLocale()};
}

void PlayerConsent::Ask(std::function<void(sdk::Consent)> answered) {
  base::MainThread::Post([answered = std::move(answered), consent = Current()] { answered(consent); });
}

void PlayerConsent::ShowSettings(std::function<void()> closed) {
  const auto request = GamePopupRequests::ShowAbove(GamePopupRequests::Privacy);
  if (!request || request->IsCompleted()) return closed();
  request->Completed.Add([closed = std::move(closed)](PopupHandle &) { closed(); });
}

}  // namespace game
