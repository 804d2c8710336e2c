/*
 * Answers questions about the app by forwarding them to the part of the game that owns the fact,
 * such as the analytics storage, the session manager or the advert counters. The only value kept
 * here is the attribution id, so the other forwarded answers can change between calls.
 */
#include "sdk/lyr/LyrAppContextProvider.h"

#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/CorePackage.h"
#include "sdk/facade/StartState.h"

namespace sdk {

static const AnalyticsStorageHelper& Storage() { return AnalyticsStorageHelper::Instance(); }
static const KelSessionInfo& Session() { return AnalyticsSessionManager::Instance().SessionInfo(); }

std::string LyrAppContextProvider::GetHostVersion() { return CorePackage().Version(); }
std::optional<base::Date> LyrAppContextProvider::GetFirstAppLaunchDate() { return Storage().GetFirstAppLaunchDate(); }
std::optional<int> LyrAppContextProvider::GetAppLaunchCount() { return Storage().GetAppLaunchCount(); }
std::optional<int> LyrAppContextProvider::GetGameCount() { return Storage().GetGameCount(); }
std::string LyrAppContextProvider::GetUserId() { return AnalyticsUserIdHelper::GetUserId(); }

// Asks the attribution vendor only while the kept id is empty. Before the vendor exists the result
// is empty, and a later call tries again; a non-empty id stays for the life of this object.
std::string LyrAppContextProvider::GetAttributionUserId() {
  const auto& attribution = StartState::Get().vendors.attribution;
  if (attributionUserId_.empty() && attribution) {
    StartState::SendSafely([&] { attributionUserId_ = attribution->Current().userId; });
  }
  return attributionUserId_;
}

std::string LyrAppContextProvider::GetSessionId() { return Session().id; }
std::optional<int> LyrAppContextProvider::GetSessionCountSinceInstall() { return Session().count; }
std::optional<int> LyrAppContextProvider::GetInterstitialAdCountSinceInstall() {
  return MorvikAds::Interstitial::CountSinceInstall();
}
std::optional<int> LyrAppContextProvider::GetRewardedVideoAdCountSinceInstall() {
  return MorvikAds::RewardedVideo::CountSinceInstall();
}

}  // namespace sdk
