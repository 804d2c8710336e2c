#include "sdk/facade/MorvikTevlaBehaviour.h"

#include "base/Log.h"
#include "sdk/ads/AdMediation.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MtParamsBridge.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrMediationAdapter.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/LyrWrapper.h"

namespace sdk {
namespace {
// A step that fails is logged, and the next one still runs.
bool Succeeds(const char* step, const std::function<void()>& run) {
  try {
    run();
    return true;
  } catch (...) {
    base::LogException(step);
    return false;
  }
}

MediationType ChosenMediation() { return RemoteTuning::Item<AdMediationConfiguration>().mediation; }

void StartAnalytics(const Consent& consent) {
  MorvikAnalyticsManager::SetMediation(ChosenMediation() == MediationType::Lyr ? "lyr" : "maxads");
  MorvikAnalyticsManager::Init(RemoteTuning::Item<AnalyticsConfig>(),
                               SettingsAsset::LoadOrDefault<AnalyticsSettings>());
  StartState::Get().vendors.attribution->Initialize(consent);
}

// Our own network serves the game alone, or takes part where another one chooses.
void StartAdverts(const Consent& consent) {
  if (ChosenMediation() == MediationType::Lyr) {
    return MorvikAds::Initialize(std::make_unique<LyrMediationAdapter>(), consent.ads);
  }
  try {
    LyrWrapper::Setup(LyrSetupMode::WithMediation, consent.ads);
  } catch (const std::exception& error) {
    AdsLog().ErrorTag("LyrMediationInitialization", "LYR setup failed; the mediation continues without LYR: {0}",
                      error.what());
  }
  MorvikAds::Initialize(std::move(StartState::Get().vendors.ads), consent.ads);
}

void FinishAfterConsent(const Consent& consent) {
  StartState& state = StartState::Get();
  if (!state.started || state.result) return;
  MorvikTevlaInitCallbackResult result{.AdsConsentGranted = consent.ads,
                                       .AnalyticsConsentGranted = consent.analytics,
                                       .IsEmbargoCountry = consent.isEmbargoCountry,
                                       .IsAnalyticsEnforcementEnabled = consent.isAnalyticsEnforced,
                                       .CountryCode = consent.countryCode};
  result.AnalyticsProvidersInitializedSuccessfully =
      Succeeds("start of the analytics", [&] { StartAnalytics(consent); });
  result.AdsInitializedSuccessfully = Succeeds("start of the adverts", [&] { StartAdverts(consent); });
  CoreLog().InfoTag("MorvikTevlaBehaviour", "MT init finished after consent: analyticsProvidersOk={0}, adsOk={1}",
                    result.AnalyticsProvidersInitializedSuccessfully, result.AdsInitializedSuccessfully);
  Succeeds("loading time", [&] {
    AnalyticsManager::TrackLoadingTime("sdk_initialisation", state.startTime, TimeUtils::NowInMilliseconds());
  });
  state.Finish(std::move(result));
}
}  // namespace

bool MorvikTevlaBehaviour::Exists() { return StartState::Get().started; }

void MorvikTevlaBehaviour::Start(Vendors vendors) {
  StartState& state = StartState::Get();
  if (std::exchange(state.started, true)) return;
  state.startTime = TimeUtils::NowInMilliseconds();
  state.vendors = std::move(vendors);
  LyrSdk::Connect(std::move(state.vendors.lyr));
  LyrAmbit::Connect(std::move(state.vendors.ambit));
  Succeeds("start of the services", [] {
    CorePackage::Bootstrap();
    CorePackage::InitializePackages();
  });
  RemoteTuning::Load();
  const bool isRefactored = RemoteTuning::Item<AnalyticsRefactorRemoteConfig>().useRefactoredModule;
  MorvikAnalyticsManager::AddGlobalContext("analytics_system_version", isRefactored ? 2 : 1);
  AnalyticsSessionManager::Instance().Init(RemoteTuning::Item<AnalyticsConfig>().sessionIdRenewalIntervalInSeconds);
  AnalyticsManager::TrackLaunch();
  if (!Succeeds("question for consent", [&] { state.vendors.consent->Ask(FinishAfterConsent); })) {
    FinishAfterConsent({});
  }
}

void MorvikTevlaBehaviour::Stop() {
  MorvikAds::Close();
  LyrWrapper::Close();
  LyrAmbit::Connect(nullptr);
  LyrSdk::Connect(nullptr);
  MtParamsBridge::Close();
  MorvikAnalyticsManager::Close();
  CorePackage::ShutdownPackages();
  MorvikTevlaServices::Clear();
  StartState::Get() = {};
}

}  // namespace sdk
