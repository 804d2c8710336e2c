#include "sdk/lyr/LyrAdsSignalsCollector.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrSignalsStorage.h"
#include "sdk/lyr/LyrSignalsUtils.h"

namespace sdk {

static const std::string firstKey = "first_ad_sessions_key", sessionKey = "prev_ad_session_key",
                         revenueKey = "total_ads_revenue_key", fsClicksKey = "fs_click_count_key",
                         rvClicksKey = "rv_click_count_key";

LyrAdsSignalsCollector::LyrAdsSignalsCollector(std::shared_ptr<ILyrAppContextProvider> provider)
    : provider_(std::move(provider)),
      first_(LyrSignalsStorage::GetAdsSession(firstKey)),
      previous_(LyrSignalsStorage::GetAdsSessionAsDictionary(sessionKey)),
      totalRevenue_(LyrSignalsStorage::GetAdsRevenue(revenueKey)) {
  fs_.clicks = LyrSignalsStorage::GetAdsCount(fsClicksKey);
  rv_.clicks = LyrSignalsStorage::GetAdsCount(rvClicksKey);
}

static std::optional<std::string> KnownOrNone(const std::string& text) {
  return text.empty() ? std::nullopt : std::optional(text);
}

// Creates the record from the data of a loaded or closed advert.
static LyrAdData DataOf(LyrAdFormat format, const auto& told) {
  LyrAdData ad;
  ad.Id = KnownOrNone(told.Id);
  ad.Placement = format == LyrAdFormat::Interstitial ? "fs" : "rv";
  ad.AdNetwork = KnownOrNone(told.AdNetwork);
  ad.CreativeId = KnownOrNone(told.CreativeId);
  ad.Date = LyrSignalsUtils::ToIsoFormat(base::Date::UtcNow());
  return ad;
}

void LyrAdsSignalsCollector::CollectAdLoadRequestSignals(LyrAdFormat format, const std::string& adId) {
  ++loadRequestCount_;
  impressionIds_.CurrentAdId = adId;
  (format == LyrAdFormat::Interstitial ? impressionIds_.FsId : impressionIds_.RvId) = adId;
}

void LyrAdsSignalsCollector::CollectAdLoadedSignals(LyrAdFormat format, const LyrLoadedAdData& data) try {
  LyrAdData ad = DataOf(format, data);
  ad.Cpm = data.Revenue;
  ++Of(format).loadIndex;
  Merge(ad);
} catch (...) {
  LyrLogger::LogError("Build Ads Publisher Signals error: {}", base::Describe(std::current_exception()));
}

void LyrAdsSignalsCollector::CollectAdShownSignals(LyrAdFormat format) {
  Of(format).isClicked = false;
  Of(format).reviewCreativeId.clear();
  if (format == LyrAdFormat::RewardedVideo) isSkipped_ = false;
}
void LyrAdsSignalsCollector::CollectAdClickedSignals(LyrAdFormat format) {
  Of(format).isClicked = true;
  ++Of(format).clicks;
}
void LyrAdsSignalsCollector::CollectAdRevenueSignals(LyrAdFormat format, std::optional<double> revenue) {
  if (revenue) Of(format).cpm = *revenue;
}
void LyrAdsSignalsCollector::CollectAdReviewCreativeIdSignals(LyrAdFormat format, const std::string& reviewCreativeId) {
  if (!reviewCreativeId.empty()) Of(format).reviewCreativeId = reviewCreativeId;
}
void LyrAdsSignalsCollector::CollectAdPromotedAppSignals(LyrAdFormat format, const std::string& app) {
  if (!app.empty()) Of(format).promotedApp = app;
}

void LyrAdsSignalsCollector::CollectAdClosedSignals(LyrAdFormat format, const LyrClosedAdData& data) try {
  Latest& latest = Of(format);
  const bool isInterstitial = format == LyrAdFormat::Interstitial;
  isSkipped_ = !data.WasRewarded.value_or(false);
  LyrAdData ad = DataOf(format, data);
  ad.IsShown = true;
  ad.Duration = data.DurationSeconds;
  ad.IsSkipped = !isInterstitial && isSkipped_;
  ad.IsClicked = latest.isClicked;
  ad.Cpm = latest.cpm;
  ad.ReviewCreativeId = KnownOrNone(latest.reviewCreativeId);
  ad.PromotedAppId = KnownOrNone(std::exchange(latest.promotedApp, ""));
  totalRevenue_.Of(format) += latest.cpm;
  sessionRevenue_.Of(format) += latest.cpm;
  Merge(ad);
  LyrSignalsStorage::SaveAdsRevenue(revenueKey, totalRevenue_);
  LyrSignalsStorage::SaveAdsCount(isInterstitial ? fsClicksKey : rvClicksKey, latest.clicks);
} catch (...) {
  LyrLogger::LogError("Build Ads Publisher Signals error: {}", base::Describe(std::current_exception()));
}

void LyrAdsSignalsCollector::Merge(const LyrAdData& ad) {
  constexpr std::size_t capacity = LyrSignalsConstants::SESSION_CAPACITY;
  const auto update = [&ad](std::vector<LyrAdData>& list) {
    const auto known = std::ranges::find(list, ad.Id, &LyrAdData::Id);
    if (known != list.end()) known->Update(ad);
    return known != list.end();
  };
  if (!update(session_)) {
    if (session_.size() == capacity) session_.erase(session_.begin());
    session_.push_back(ad);
  }
  LyrSignalsStorage::SaveAdsSession(sessionKey, session_);
  if (!update(first_)) {
    if (first_.size() >= capacity) return;
    first_.push_back(ad);
  }
  LyrSignalsStorage::SaveAdsSession(firstKey, first_);
}

std::vector<Properties> LyrAdsSignalsCollector::FirstSessionsAds() const {
  return LyrSignalsUtils::ToDictionaryList(first_);
}
std::vector<Properties> LyrAdsSignalsCollector::ActiveSessionAds() const {
  return LyrSignalsUtils::ToDictionaryList(session_);
}
std::optional<int> LyrAdsSignalsCollector::InterstitialCountSinceInstall() const {
  return provider_ ? provider_->GetInterstitialAdCountSinceInstall() : std::nullopt;
}
std::optional<int> LyrAdsSignalsCollector::RewardedVideoCountSinceInstall() const {
  return provider_ ? provider_->GetRewardedVideoAdCountSinceInstall() : std::nullopt;
}
Properties LyrAdsSignalsCollector::AdsClick() const {
  return {{"fs", LyrSignalsUtils::ToInt(fs_.isClicked)}, {"rv", LyrSignalsUtils::ToInt(rv_.isClicked)}};
}

}  // namespace sdk
