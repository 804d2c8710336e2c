#include "sdk/lyr/LyrWrapper.h"

#include <memory>

#include "base/Letters.h"
#include "base/Ref.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrPreferences.h"
#include "sdk/lyr/LyrPublisherSignals.h"
#include "sdk/lyr/LyrSdk.h"

namespace sdk {
namespace {

// Returns what the advert promoted; empty if the player has not said it.
std::string PromotedApp(const AdIncident& incident) {
  const bool isNamed = incident.reportReasons.find("USER_DEFINED_APP") != std::string::npos &&
                       !base::IsSameInAnyCase(incident.userDefinedApplication, "Unknown");
  return isNamed ? incident.userDefinedApplication : "";
}

void OnAdReport(const AdReport& report) {
  using Signals = LyrPublisherSignals;
  const AdFormat format = report.format;
  const std::string& id = report.impressionId;
  const MorvikAdInfo& ad = report.ad;
  switch (report.moment) {
    case AdMoment::LoadRequested:
      return Signals::OnAdLoadRequestEvent(format, id);
    case AdMoment::Loaded:
      return Signals::OnAdLoadedEvent(format, {id, ad.network, ad.revenue, ad.creative});
    case AdMoment::LoadFailed:
      return;
    case AdMoment::Impression:
      return Signals::OnAdRevenuePaidEvent(format, id, ad.revenue);
    case AdMoment::Shown:
      return Signals::OnAdShowEvent(format, id);
    case AdMoment::ShowFailed:
      return Signals::OnAdShowFailedEvent(format, id);
    case AdMoment::Clicked:
      return Signals::OnAdClickedEvent(format, id);
    case AdMoment::Reviewed:
      return Signals::OnAdReviewCreativeIdGeneratedEvent(format, id, report.reviewCreativeId);
    case AdMoment::Closed:
      return Signals::OnAdHiddenEvent(
          format, {id, ad.network, ad.revenue, ad.creative, report.durationMs / 1000, report.wasRewarded});
  }
}

void OnAttribution(const Attribution& attribution) {
  const auto known = [](const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); };
  LyrPublisherSignals::OnAttributionChangedEvent(
      {.Network = known(attribution.network),
       .Campaign = known(attribution.campaign),
       .CostType = known(attribution.costType),
       .CostAmount = attribution.costAmount < 0 ? std::nullopt : std::optional(attribution.costAmount),
       .CostCurrency = known(attribution.costCurrency)});
}

struct Listener : base::Referable {
  Listener() {
    AdEvents::Reported.Add(this, OnAdReport);
    AdEvents::IncidentReported.Add(this, [](const AdIncident& incident) {
      const std::string app = PromotedApp(incident);
      if (incident.impressionId.empty() || app.empty()) return;
      LyrPublisherSignals::OnAdPromotedAppDetectedEvent(incident.format, incident.impressionId, app);
    });
    AnalyticsManager::GameFinished.Add(this, [](int milliseconds, bool won) {
      LyrPublisherSignals::OnGameFinishedEvent({.DurationSeconds = milliseconds / 1000, .Won = won});
    });
    AnalyticsManager::PerformanceTracked.Add(this, [](int bad, int terrible) {
      LyrPublisherSignals::OnTrackPerformanceMetricsEvent({.BadFrames = bad, .TerribleFrames = terrible});
    });
    if (const auto& attribution = StartState::Get().vendors.attribution) attribution->Changed.Add(this, OnAttribution);
  }
};
std::unique_ptr<Listener> listener;
bool isInitialized = false;

const char* TcfMode(bool consent) { return consent ? "1" : "2"; }

LyrAmbitConfig PartnerConfiguration() {
  const bool isOld = !RemoteTuning::Has("LyrAmbitConfiguration") && RemoteTuning::Has("AmbitConfiguration");
  if (isOld) return RemoteTuning::Item<AmbitConfiguration>().ToConfig();
  return RemoteTuning::Item<LyrAmbitConfiguration>().ToConfig();
}
}  // namespace

void LyrWrapper::Setup(LyrSetupMode mode, bool consent, Parameters parameters) {
  if (std::exchange(isInitialized, true)) return;
  LyrPublisherSignals::Initialize(consent, std::make_shared<LyrAppContextProvider>(), PartnerConfiguration());
  if (consent) listener = std::make_unique<Listener>();
  LyrSdk::SetTestAdsEnabled(LyrPreferences::IsTestAdsEnabled());
  LyrSdk::SetDebugModeEnabled(LyrPreferences::IsDebugModeEnabled());
  parameters["tcf_mode"] = TcfMode(consent);
  for (const auto& [key, value] : parameters) LyrSdk::SetSdkParameter(key, value.ToText());
  if (mode == LyrSetupMode::Standalone) LyrSdk::Initialize();
}

void LyrWrapper::ChangeConsent(bool consent) {
  if (!isInitialized) return;
  if (!consent) LyrPublisherSignals::WithdrawConsent();  // first, so that a failure of the plug-in cannot prevent it
  LyrSdk::SetSdkParameter("tcf_mode", TcfMode(consent));
}

void LyrWrapper::Close() {
  listener.reset();
  isInitialized = false;
  LyrPublisherSignals::Close();
}

}  // namespace sdk
