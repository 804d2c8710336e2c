#include "sdk/lyr/LyrAdsSignalsCollector.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/KelEvent.h"

namespace sdk {
using engine::Preferences;

RECORD_FIELDS(LyrAdData, Id, Placement, AdNetwork, Cpm, CreativeId, ReviewCreativeId, IsShown, IsClicked, Duration,
              IsSkipped, Date, PromotedAppId)
RECORD_FIELDS(LyrAdsAmount, FsAmount, RvAmount)

static const std::string firstKey = "first_ad_sessions_key", sessionKey = "prev_ad_session_key",
                         revenueKey = "total_ads_revenue_key", fsClicksKey = "fs_click_count_key",
                         rvClicksKey = "rv_click_count_key";

template <class T>
static T Stored(const std::string& key) {
  T value;
  if (const std::string json = Preferences::GetText(key); !json.empty()) base::FromJsonValue(json, value);
  return value;
}
template <class T>
static void Store(const std::string& key, const T& value) {
  Preferences::Set(key, base::JsonOf(value));
}

static Value KnownOrNone(auto number) { return number < 0 ? Value() : Value(number); }

Properties LyrAdData::ToSignals() const {
  return {{"placement", Placement},
          {"crea_id", TextOrNone(CreativeId)},
          {"review_crea_id", TextOrNone(ReviewCreativeId)},
          {"ad_network", TextOrNone(AdNetwork)},
          {"cpm", KnownOrNone(Cpm)},
          {"date", TextOrNone(Date)},
          {"duration", KnownOrNone(Duration)},
          {"is_shown", IsShown ? 1 : 0},
          {"is_clicked", KnownOrNone(IsClicked)},
          {"is_skipped", KnownOrNone(IsSkipped)},
          {"promoted_app_id", TextOrNone(PromotedAppId)}};
}

void LyrAdData::Update(const LyrAdData& newer) {
  for (const auto text :
       {&LyrAdData::AdNetwork, &LyrAdData::CreativeId, &LyrAdData::ReviewCreativeId, &LyrAdData::PromotedAppId}) {
    if ((this->*text).empty()) this->*text = newer.*text;
  }
  for (const auto number : {&LyrAdData::IsClicked, &LyrAdData::Duration, &LyrAdData::IsSkipped}) {
    if (this->*number < 0) this->*number = newer.*number;
  }
  if (Cpm < 0) Cpm = newer.Cpm;
  Date = newer.Date;
  IsShown = newer.IsShown;
}

LyrAdsSignalsCollector::LyrAdsSignalsCollector()
    : first_(Stored<std::vector<LyrAdData>>(firstKey)),
      previous_(Stored<std::vector<LyrAdData>>(sessionKey)),
      totalRevenue_(Stored<LyrAdsAmount>(revenueKey)) {
  fs_.clicks = Preferences::GetInt(fsClicksKey);
  rv_.clicks = Preferences::GetInt(rvClicksKey);
}

void LyrAdsSignalsCollector::Collect(const AdReport& report) {
  Latest& latest = Of(report.format);
  switch (report.moment) {
    case AdMoment::LoadRequested:
      ++requests_;
      requestedId_ = latest.requestedId = report.impressionId;
      return;
    case AdMoment::Loaded:
      return CollectLoaded(report);
    case AdMoment::Impression:
      if (report.ad.revenue) latest.cpm = *report.ad.revenue;
      return;
    case AdMoment::Shown:
      latest.isClicked = false;
      latest.reviewCreativeId.clear();
      if (report.format == AdFormat::RewardedVideo) wasSkipped_ = false;
      return;
    case AdMoment::Clicked:
      latest.isClicked = true;
      ++latest.clicks;
      return;
    case AdMoment::Reviewed:
      latest.reviewCreativeId = report.reviewCreativeId;
      return;
    case AdMoment::Closed:
      return CollectClosed(report);
    case AdMoment::ShowFailed:
      return;
  }
}

void LyrAdsSignalsCollector::CollectPromotedApp(AdFormat format, const std::string& app) {
  Of(format).promotedApp = app;
}

static LyrAdData DataOf(const AdReport& report) {
  LyrAdData ad;
  ad.Id = report.impressionId;
  ad.Placement = report.format == AdFormat::Interstitial ? "fs" : "rv";
  ad.AdNetwork = report.ad.network;
  ad.CreativeId = report.ad.creative;
  ad.Date = KelEvent::ToIsoFormat(base::Date::UtcNow());
  return ad;
}

void LyrAdsSignalsCollector::CollectLoaded(const AdReport& report) {
  ++Of(report.format).loadIndex;
  LyrAdData ad = DataOf(report);
  ad.Cpm = report.ad.revenue.value_or(-1);
  Keep(ad);
}

void LyrAdsSignalsCollector::CollectClosed(const AdReport& report) {
  Latest& latest = Of(report.format);
  const bool isInterstitial = report.format == AdFormat::Interstitial;
  wasSkipped_ = !report.wasRewarded;
  LyrAdData ad = DataOf(report);
  ad.IsShown = true;
  ad.Duration = report.durationMs / 1000;
  ad.IsSkipped = !isInterstitial && wasSkipped_;
  ad.IsClicked = latest.isClicked;
  ad.Cpm = latest.cpm;
  ad.ReviewCreativeId = latest.reviewCreativeId;
  ad.PromotedAppId = std::exchange(latest.promotedApp, "");
  totalRevenue_.Of(report.format) += latest.cpm;
  sessionRevenue_.Of(report.format) += latest.cpm;
  Keep(ad);
  Store(revenueKey, totalRevenue_);
  Preferences::Set(isInterstitial ? fsClicksKey : rvClicksKey, latest.clicks);
}

void LyrAdsSignalsCollector::Keep(const LyrAdData& ad) {
  const auto update = [&ad](std::vector<LyrAdData>& list) {
    const auto known = std::ranges::find(list, ad.Id, &LyrAdData::Id);
    if (known != list.end()) known->Update(ad);
    return known != list.end();
  };
  if (!update(session_)) {
    if (session_.size() == capacity) session_.erase(session_.begin());
    session_.push_back(ad);
  }
  Store(sessionKey, session_);
  if (!update(first_)) {
    if (first_.size() >= capacity) return;
    first_.push_back(ad);
  }
  Store(firstKey, first_);
}

static std::vector<Properties> ToSignals(const std::vector<LyrAdData>& ads) {
  std::vector<Properties> list;
  for (const LyrAdData& ad : ads) list.push_back(ad.ToSignals());
  return list;
}

void LyrAdsSignalsCollector::AddSignals(Properties& signals) const {
  signals["fs_load_index"] = fs_.loadIndex;
  signals["rv_load_index"] = rv_.loadIndex;
  signals["fs_count_since_install"] = MorvikAds::Interstitial::CountSinceInstall();
  signals["rv_count_since_install"] = MorvikAds::RewardedVideo::CountSinceInstall();
  signals["fs_click_count_since_install"] = fs_.clicks;
  signals["rv_click_count_since_install"] = rv_.clicks;
  signals["rev_gen"] = sessionRevenue_.ToSignals();
  signals["rev_gen_since_install"] = totalRevenue_.ToSignals();
  signals["kel_impression_id"] = TextOrNone(requestedId_);
  signals["kel_fs_impression_id"] = TextOrNone(fs_.requestedId);
  signals["kel_rv_impression_id"] = TextOrNone(rv_.requestedId);
  signals["count_req"] = requests_;
  signals["has_last_click"] = Properties{{"fs", fs_.isClicked ? 1 : 0}, {"rv", rv_.isClicked ? 1 : 0}};
  signals["last_x_session_desc"] = ToSignals(session_);
  signals["prev_x_session_desc"] = ToSignals(previous_);
  signals["first_x_session_desc"] = ToSignals(first_);
  signals["has_skip_prior_rv"] = wasSkipped_ ? 1 : 0;
}

}  // namespace sdk
