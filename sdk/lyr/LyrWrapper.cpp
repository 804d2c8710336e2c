#include "sdk/lyr/LyrWrapper.h"

#include <memory>

#include "base/Letters.h"
#include "base/Ref.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrPreferences.h"
#include "sdk/lyr/LyrPublisherSignals.h"
#include "sdk/lyr/LyrSdk.h"

namespace sdk {
namespace {

// What the advert was for; empty when the player did not say it.
std::string PromotedApp(const AdIncident& incident) {
  const bool isNamed = incident.reportReasons.find("USER_DEFINED_APP") != std::string::npos &&
                       !base::IsSameInAnyCase(incident.userDefinedApplication, "Unknown");
  return isNamed ? incident.userDefinedApplication : "";
}

struct Listener : base::Referable {
  Listener() {
    AdEvents::Reported.Add(this, LyrPublisherSignals::OnAdEvent);
    AdEvents::IncidentReported.Add(this, [](const AdIncident& incident) {
      const std::string app = PromotedApp(incident);
      if (incident.impressionId.empty() || app.empty()) return;
      LyrPublisherSignals::OnAdPromotedAppDetectedEvent(incident.format, app);
    });
    AnalyticsManager::GameFinished.Add(this, [](int milliseconds, bool won) {
      LyrPublisherSignals::OnGameFinishedEvent({.durationSeconds = milliseconds / 1000, .won = won});
    });
    AnalyticsManager::PerformanceTracked.Add(this, [](int bad, int terrible) {
      LyrPublisherSignals::OnTrackPerformanceMetricsEvent({.badFrames = bad, .terribleFrames = terrible});
    });
    if (const auto& attribution = StartState::Get().vendors.attribution) {
      attribution->Changed.Add(this, LyrPublisherSignals::OnAttributionChangedEvent);
    }
  }
};
std::unique_ptr<Listener> listener;
bool isInitialized = false;

LyrAmbitConfiguration PartnerConfiguration() {
  const bool isOld = !RemoteTuning::Has("LyrAmbitConfiguration") && RemoteTuning::Has("AmbitConfiguration");
  return isOld ? RemoteTuning::Item<AmbitConfiguration>() : RemoteTuning::Item<LyrAmbitConfiguration>();
}
}  // namespace

void LyrWrapper::Setup(LyrSetupMode mode, bool consent, Parameters parameters) {
  if (std::exchange(isInitialized, true)) return;
  LyrPublisherSignals::Initialize(consent, PartnerConfiguration());
  if (consent) listener = std::make_unique<Listener>();
  LyrSdk::SetTestAdsEnabled(LyrPreferences::IsTestAdsEnabled());
  LyrSdk::SetDebugModeEnabled(LyrPreferences::IsDebugModeEnabled());
  parameters["tcf_mode"] = consent ? "1" : "2";
  for (const auto& [key, value] : parameters) LyrSdk::SetSdkParameter(key, value);
  if (mode == LyrSetupMode::Standalone) LyrSdk::Initialize();
}

void LyrWrapper::Close() {
  listener.reset();
  isInitialized = false;
  LyrPublisherSignals::Close();
}

}  // namespace sdk
