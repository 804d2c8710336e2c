/*
 * Passes events of the game and its adverts to three collectors and sends what they hold to the
 * advert network as one JSON text. The collectors exist only after Initialize with consent and
 * until WithdrawConsent; without them the Collect methods do nothing. Load requests and finished
 * loads send at once, while other events wait in the collectors for the next send. A send replaces
 * all earlier signals, so SendSignals builds the complete set each time.
 */
#include "sdk/lyr/LyrSignalsCollector.h"

#include "base/Errors.h"
#include "base/Text.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/LyrSignalsUtils.h"

namespace sdk {

void LyrSignalsCollector::Initialize(bool consent, std::shared_ptr<ILyrAppContextProvider> provider,
                                     const LyrAmbitConfig& partner) {
  // The flag stays set even if the code below fails, so a later call cannot start the collectors,
  // not even with consent.
  if (std::exchange(isInitialized_, true)) return;
  // Kept without consent, too, because SendSignals still asks it for the host version.
  provider_ = std::move(provider);
  try {
    if (consent) {
      // Initialisers in braces run in the order written, so the app collector is complete before
      // the adverts collector is built from the same provider. If one of them throws, collectors_
      // stays empty and nothing is sent here.
      collectors_.emplace(Collectors{.app = LyrAppSignalsCollector(provider_),  // keep this order
                                     .ads = LyrAdsSignalsCollector(provider_),
                                     .ambit = LyrAmbitSignalsCollector(partner)});
    }
    SendSignals();
  } catch (...) {
    LyrLogger::LogError("Lyr publisher signals: initialization error: {}", base::Describe(std::current_exception()));
  }
}

void LyrSignalsCollector::WithdrawConsent() {
  // Without collectors there is nothing to withdraw, so a second call does not send again.
  if (!collectors_) return;
  // Must come before the send: SendSignals then finds no collectors and sends the versions alone,
  // which replace the full signals sent earlier.
  collectors_.reset();
  SendSignals();
}

// Values passed through `add` are left out if they are unknown or an empty text. Those assigned
// directly always get their key. AddAds follows the same pattern.
static void AddApp(Properties& signals, const LyrAppSignalsCollector& app) {
  const auto add = [&signals](const char* key, const Value& value) {
    LyrSignalsUtils::AddIfNotNull(signals, key, value);
  };
  // Asked once, so that both game counts come from the same result. Without a result both keys are
  // left out.
  const auto games = app.GameCount();
  add("ostra_version", app.OstraVersion());
  add("mtevla_version", app.HostVersion());
  add("session_id", app.SessionId());
  add("install_date", app.FirstAppLaunchDate());
  add("session_start_date", app.SessionStartDate());
  add("prev_session_start_date", app.PreviousSessionStartDate());
  add("app_open_count_since_install", app.AppOpenCountSinceInstall());
  add("session_count_since_install", app.SessionCount());
  add("kel_user_id", app.UserId());
  add("mmp_id", app.AttributionUserId());
  if (games) {
    signals["game_count_since_install"] = games->TotalSinceInstall;
    signals["game_count"] = games->SessionCount;
  }
  signals["perf_metrics"] = app.PerfMetrics();
  signals["game_count_success"] = app.GameWonCount();
  signals["play_time"] = app.PlayTime();
  signals["total_time"] = app.TimeSinceStartup();
  add("appstore_id", app.AppStoreId());
  signals["attribution"] = app.AttributionData();
}

static void AddAds(Properties& signals, const LyrAdsSignalsCollector& ads) {
  const auto add = [&signals](const char* key, const Value& value) {
    LyrSignalsUtils::AddIfNotNull(signals, key, value);
  };
  signals["fs_load_index"] = ads.AdLoadedIndex().FsIndex;
  signals["rv_load_index"] = ads.AdLoadedIndex().RvIndex;
  add("fs_count_since_install", ads.InterstitialCountSinceInstall());
  add("rv_count_since_install", ads.RewardedVideoCountSinceInstall());
  signals["fs_click_count_since_install"] = ads.InterstitialClickCountSinceInstall();
  signals["rv_click_count_since_install"] = ads.RewardedVideoClickCountSinceInstall();
  signals["rev_gen"] = ads.AdsSessionRevenue();
  signals["rev_gen_since_install"] = ads.AdsRevenueSinceInstall();
  // The three ids are independent of each other: if one is unknown, only its own key is missing.
  add("kel_impression_id", ads.AdImpressionIds().CurrentAdId);
  add("kel_fs_impression_id", ads.AdImpressionIds().FsId);
  add("kel_rv_impression_id", ads.AdImpressionIds().RvId);
  signals["count_req"] = ads.LoadRequestCount();
  signals["has_last_click"] = ads.AdsClick();
  signals["last_x_session_desc"] = ads.ActiveSessionAds();
  signals["prev_x_session_desc"] = ads.PreviousSessionAds();
  signals["first_x_session_desc"] = ads.FirstSessionsAds();
  signals["has_skip_prior_rv"] = LyrSignalsUtils::ToInt(ads.HasSkippedRv());
}

// Always contains all three versions; unknown versions are null.
static std::string VersionsAlone(const std::string& hostVersion) {
  // Doubled braces stand for single ones in the output. ToJson adds the quotes, so the first
  // member reads "plugin_version":"3.1.0", while an empty host version becomes a bare null.
  return base::Format(R"({{"plugin_version":{},"ostra_version":{},"mtevla_version":{}}})",
                      Value(LyrSdk::PluginVersion).ToJson(), Value(PlatformUtils::Version()).ToJson(),
                      TextOrNone(hostVersion).ToJson());
}

// The try block covers the whole function, so a failed send is logged and the caller, often in the
// middle of handling an advert, goes on.
void LyrSignalsCollector::SendSignals() try {
  std::string json;
  if (collectors_) {
    // The parts below write into this one object, so their keys must differ; a repeated key would
    // replace the earlier value.
    Properties signals = {{"plugin_version", LyrSdk::PluginVersion}};
    AddApp(signals, collectors_->app);
    AddAds(signals, collectors_->ads);
    signals["ambit_signals"] = collectors_->ambit.GetLatestSignals();
    json = signals.ToJson();
  } else {
    // Without a provider the version is passed as an empty text and sent as null.
    json = VersionsAlone(provider_ ? provider_->GetHostVersion() : "");
  }
  LyrSdk::SetPublisherSignals(json);
  // Set after the call, so if collecting or passing on throws, LastCollectedSignals still returns
  // the text before it.
  lastCollectedSignals_ = json;
} catch (...) {
  LyrLogger::LogError("Send Publisher Signals error: {}", base::Describe(std::current_exception()));
}

// Only recorded here, like the attribution and the performance metrics below. The data go out with
// the next load request or finished load.
void LyrSignalsCollector::CollectGameFinished(const LyrGameOutcome& game) {
  if (collectors_) collectors_->app.CollectGamePlaySignals(game);
}
void LyrSignalsCollector::CollectAttribution(const LyrAttributionData& attribution) {
  if (collectors_) collectors_->app.CollectAttributionSignals(attribution);
}
void LyrSignalsCollector::CollectPerformanceMetrics(const LyrPerfMetrics& metrics) {
  if (collectors_) collectors_->app.CollectPerfMetricsSignals(metrics);
}

// Both collectors record the request before the send, so that the signals sent already include it.
// CollectAdLoaded keeps the same order.
void LyrSignalsCollector::CollectAdLoadRequest(LyrAdFormat format, const std::string& adId) {
  if (!collectors_) return;
  collectors_->ambit.CollectAdLoadRequestSignals(adId, format);
  collectors_->ads.CollectAdLoadRequestSignals(format, adId);
  SendSignals();
}
void LyrSignalsCollector::CollectAdLoaded(LyrAdFormat format, const LyrLoadedAdData& data) {
  if (!collectors_) return;
  collectors_->ambit.CollectAdLoadedSignals(data.Id, format);
  collectors_->ads.CollectAdLoadedSignals(format, data);
  SendSignals();
}
// Does not send, so the network learns of the display with the next request or load. The same is
// true of clicks and closed adverts.
void LyrSignalsCollector::CollectAdShown(LyrAdFormat format, const std::string& adId) {
  if (!collectors_) return;
  collectors_->ambit.CollectAdShownSignals(adId, format);
  collectors_->ads.CollectAdShownSignals(format);
}
// Only the ambit collector is told; the records of the adverts collector stay as they are.
void LyrSignalsCollector::CollectAdShowFailed(LyrAdFormat format, const std::string& adId) {
  if (collectors_) collectors_->ambit.CollectAdShowFailedSignals(adId, format);
}
// An empty revenue is handed on as it is, so the adverts collector has to deal with an unknown
// amount.
void LyrSignalsCollector::CollectAdRevenuePaid(LyrAdFormat format, std::optional<double> revenue) {
  if (collectors_) collectors_->ads.CollectAdRevenueSignals(format, revenue);
}
void LyrSignalsCollector::CollectAdReviewCreativeIdGenerated(LyrAdFormat format, const std::string& reviewCreativeId) {
  if (collectors_) collectors_->ads.CollectAdReviewCreativeIdSignals(format, reviewCreativeId);
}
void LyrSignalsCollector::CollectAdPromotedAppDetected(LyrAdFormat format, const std::string& app) {
  if (collectors_) collectors_->ads.CollectAdPromotedAppSignals(format, app);
}
void LyrSignalsCollector::CollectAdClicked(LyrAdFormat format, const std::string& adId) {
  if (!collectors_) return;
  collectors_->ambit.CollectAdClickedSignals(adId, format);
  collectors_->ads.CollectAdClickedSignals(format);
}
// The ambit collector gets just the id, while the adverts collector gets the whole data, including
// the duration and the reward.
void LyrSignalsCollector::CollectAdHidden(LyrAdFormat format, const LyrClosedAdData& data) {
  if (!collectors_) return;
  collectors_->ambit.CollectAdClosedSignals(data.Id, format);
  collectors_->ads.CollectAdClosedSignals(format, data);
}

}  // namespace sdk
