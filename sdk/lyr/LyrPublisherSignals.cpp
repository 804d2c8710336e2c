#include "sdk/lyr/LyrPublisherSignals.h"

#include <optional>

#include "sdk/core/CorePackage.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/lyr/LyrAdsSignalsCollector.h"
#include "sdk/lyr/LyrSdk.h"

namespace sdk {
namespace {
struct Collectors {
  LyrAppSignalsCollector app;
  LyrAdsSignalsCollector ads;
};
struct State {
  bool isInitialized = false;
  std::optional<Collectors> collectors;  // only with consent
  std::string last;
};
State& state = *new State;

void Send(const Properties& signals) {
  state.last = signals.ToJson();
  LyrSdk::SetPublisherSignals(state.last);
}

void SendAll() {
  Properties signals = {{"plugin_version", LyrSdk::PluginVersion}};
  state.collectors->app.AddSignals(signals);
  state.collectors->ads.AddSignals(signals);
  signals["ambit_signals"] = LyrAmbit::GetLatestSignals();
  Send(signals);
}

// What the partner is told about it; none for what does not interest him.
const char* TriggerOf(AdMoment moment) {
  switch (moment) {
    case AdMoment::LoadRequested:
      return "ad_load_request";
    case AdMoment::Loaded:
      return "ad_loaded";
    case AdMoment::Shown:
      return "ad_shown";
    case AdMoment::ShowFailed:
      return "ad_show_failed";
    case AdMoment::Clicked:
      return "ad_clicked";
    case AdMoment::Closed:
      return "ad_closed";
    case AdMoment::Impression:
    case AdMoment::Reviewed:
      return nullptr;
  }
  return nullptr;
}
}  // namespace

void LyrPublisherSignals::Initialize(bool consent, const LyrAmbitConfiguration& partner) {
  if (std::exchange(state.isInitialized, true)) return;
  if (!consent) {
    return Send({{"plugin_version", LyrSdk::PluginVersion},
                 {"ostra_version", PlatformUtils::Version()},
                 {"mtevla_version", CorePackage().Version()}});
  }
  state.collectors.emplace();
  LyrAmbit::Initialize(partner);
  SendAll();
}

void LyrPublisherSignals::Close() { state = {}; }
std::string LyrPublisherSignals::GetLastCollectedSignals() { return state.last; }

void LyrPublisherSignals::OnGameFinishedEvent(const LyrGameOutcome& game) {
  if (state.collectors) state.collectors->app.Collect(game);
}
void LyrPublisherSignals::OnTrackPerformanceMetricsEvent(const LyrPerfMetrics& metrics) {
  if (state.collectors) state.collectors->app.Collect(metrics);
}
void LyrPublisherSignals::OnAttributionChangedEvent(const Attribution& attribution) {
  if (state.collectors) state.collectors->app.Collect(attribution);
}

void LyrPublisherSignals::OnAdEvent(const AdReport& report) {
  if (!state.collectors) return;
  if (const char* trigger = TriggerOf(report.moment)) {
    const char* placement = report.format == AdFormat::Interstitial ? "interstitial" : "rv";
    LyrAmbit::RefreshSignal(trigger, report.impressionId, placement);
    if (report.moment == AdMoment::Closed) LyrAmbit::RefreshSignal("before_bid_request", "unknown", placement);
  }
  state.collectors->ads.Collect(report);
  if (report.moment == AdMoment::LoadRequested || report.moment == AdMoment::Loaded) SendAll();
}

void LyrPublisherSignals::OnAdPromotedAppDetectedEvent(AdFormat format, const std::string& app) {
  if (state.collectors) state.collectors->ads.CollectPromotedApp(format, app);
}

}  // namespace sdk
