/*
 * Starts and stops the SDK and joins its parts around the question for consent. Start connects the
 * vendors, services and tuning, then asks the player while LosePatience counts in parallel. An
 * answer leads to FinishAfterConsent, which starts analytics and then adverts; without one,
 * GoOnUnanswered lets the game begin. The steps share StartState, and since subscribers may end
 * the SDK, `started` is checked again after steps that can call them. Stop resets everything,
 * after which Start can run again.
 */
#include "sdk/facade/MorvikTevlaBehaviour.h"

#include "base/Errors.h"
#include "base/FromAnyThread.h"
#include "base/Log.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/AdMediation.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/CrashLogAdapter.h"
#include "sdk/facade/MtParamsBridge.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrMediationAdapter.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/LyrWrapper.h"

namespace sdk {
namespace {
// The key is stored on the device, so renaming it would make Start forget that earlier players had
// answered.
constexpr const char *tag = "MorvikTevlaBehaviour",
                     *answeredKey = "MorvikTevla_ConsentAnswered";  // 1 if the question was ever answered

// Failures are logged, and the next step still runs.
bool Succeeds(const char* step, const std::function<void()>& run) {
  // True means only that nothing was thrown. A step that returns early, as StartAnalytics does
  // when the SDK has ended, also counts as successful, so callers check `started` themselves.
  try {
    run();
    return true;
  } catch (...) {
    base::LogException(step);
    return false;
  }
}

void StartAnalytics(const Consent& consent) {
  MorvikAnalyticsManager::Init(RemoteTuning::Item<AnalyticsConfig>(),
                               SettingsAsset::LoadOrDefault<AnalyticsSettings>());
  if (!StartState::Get().started) return;  // a subscriber of an early event has ended the SDK
  AttributionProvider& attribution = *StartState::Get().vendors.attribution;
  // Subscribes before Initialize, so that a change reported during it is not missed.
  attribution.Changed.Add([](const Attribution&) {  // each event contains the attribution
    MorvikAnalyticsManager::TrackEvent(KelEventName::attribution_changed);
  });
  attribution.Initialize(consent);
}

// For MaxAds the provider is moved out of the vendors, so it can be taken only once per start; a
// second call would return null. For Lyr the vendors' provider stays where it is.
std::unique_ptr<AdProvider> TakeAdProvider(MediationType mediation) {
  switch (mediation) {
    case MediationType::Lyr:
      return std::make_unique<LyrMediationAdapter>();
    case MediationType::MaxAds:
      break;
  }
  return std::move(StartState::Get().vendors.ads);
}

void LetLyrTakePart(const Consent& consent) {
  // Caught here and not left to the Succeeds around StartAdverts: an exception would otherwise
  // skip MorvikAds::Initialize and mark the adverts as failed.
  try {
    LyrWrapper::Setup(LyrSetupMode::WithMediation, consent.ads);
  } catch (...) {
    AdsLog().ErrorTag("LyrMediationInitialization", "LYR setup failed; the mediation continues without LYR: {0}",
                      base::Describe(std::current_exception()));
  }
}

// Our own network serves the game alone, or takes part in another network's mediation.
void StartAdverts(const Consent& consent) {
  const MediationType mediation = RemoteTuning::Item<AdMediationConfiguration>().mediation;
  // Comes before MorvikAds::Initialize, so that LYR is set up when the mediation starts. If LYR is
  // the mediation itself, its adapter is used instead.
  if (mediation != MediationType::Lyr) LetLyrTakePart(consent);
  MorvikAds::Initialize(TakeAdProvider(mediation), consent.ads);
}

// Lets the game begin without an answer, which may come late or never. The vendors wait for it.
void GoOnUnanswered() {
  CoreLog().WarnTag(tag, "The question for consent is still open: the game begins without analytics and adverts.");
  StartState& state = StartState::Get();
  // Only the country code is filled in; the consent and success flags keep their default, false.
  state.GoOnUnanswered({.CountryCode = state.vendors.CurrentConsent().countryCode});
}

base::Routine LosePatience() {
  constexpr double patience = 5;  // seconds
  // FinishAfterConsent stops this routine: an answer after 3 seconds means that GoOnUnanswered is
  // not called from here.
  co_await engine::ForegroundSeconds(patience);
  GoOnUnanswered();
}

// Subscribers of each step may end the SDK.
void FinishAfterConsent(const Consent& consent) {
  StartState& state = StartState::Get();
  // Drops an answer that arrives after Stop, and a second one, which would start analytics and
  // adverts twice.
  if (!state.started || state.isAnswered) return;
  state.patience.Stop();
  // Saved before any subscriber runs, so the answer is remembered even if one of them ends the
  // SDK.
  engine::Preferences::Set(answeredKey, 1);
  MorvikTevlaInitCallbackResult result{.AdsConsentGranted = consent.ads,
                                       .AnalyticsConsentGranted = consent.analytics,
                                       .IsEmbargoCountry = consent.isEmbargoCountry,
                                       .IsAnalyticsEnforcementEnabled = consent.isAnalyticsEnforced,
                                       .CountryCode = consent.countryCode};
  Succeeds("a subscriber of AnalyticsConsentAnswered threw",
           [&] { MorvikTevlaBehaviour::AnalyticsConsentAnswered.Raise(consent.analytics); });
  // Stop assigns a new value to the same StartState object, so the reference stays valid and shows
  // the end of the SDK here.
  if (!state.started) return;
  result.AnalyticsProvidersInitializedSuccessfully =
      Succeeds("starting the analytics failed", [&] { StartAnalytics(consent); });
  if (!state.started) return;
  result.AdsInitializedSuccessfully = Succeeds("starting the adverts failed", [&] { StartAdverts(consent); });
  if (!state.started) return;
  const auto name = [](bool is) { return is ? "True" : "False"; };
  bool isTimeSent = false;
  Succeeds("tracking the loading time failed", [&] {
    // If this throws, isTimeSent stays false and the start-up still finishes.
    isTimeSent =
        AnalyticsManager::TrackLoadingTime("sdk_initialisation", state.startTime, TimeUtils::NowInMilliseconds());
  });
  if (!state.started) return;
  CoreLog().InfoTag(
      tag, "MT init finished after consent: analyticsProvidersOk={0}, adsOk={1}, mtInitLoadingTimeEventSent={2}",
      name(result.AnalyticsProvidersInitializedSuccessfully), name(result.AdsInitializedSuccessfully),
      name(isTimeSent));
  state.Finish(std::move(result));
}
}  // namespace

bool MorvikTevlaBehaviour::Exists() { return StartState::Get().started; }

void MorvikTevlaBehaviour::Start(Vendors vendors) {
  StartState& state = StartState::Get();
  // A second Start without a Stop between them changes nothing, and the vendors passed to it are
  // dropped.
  if (std::exchange(state.started, true)) return;
  state.startTime = TimeUtils::NowInMilliseconds();
  state.vendors = std::move(vendors);
  LyrSdk::Connect(std::move(state.vendors.lyr));
  LyrAmbit::Connect(std::move(state.vendors.ambit));
  Succeeds("starting the services failed", [] {
    CorePackage::MayAskForTime = [] { return StartState::Get().isAnswered; };  // nothing leaves the device before
    CorePackage::Bootstrap();
    // Bootstrap must come first, since the service is fetched here. Registering before
    // InitializePackages lets the adapter receive exceptions logged while the packages start.
    MorvikTevlaServices::Get<DiagnosticsService>()->Register(std::make_shared<CrashLogAdapter>());
    CorePackage::InitializePackages();
  });
  CoreLog().InfoTag(tag, "Initializing MorvikTevla v{0} on {1}", MorvikTevla::Version, tag);
  CoreLog().InfoTag(tag, "Engine version: {0}", PlatformUtils::Version());  // built with the game
  // Must precede the reading of AnalyticsConfig below.
  RemoteTuning::Load();
  // Added before Preload, so that a name set during it reaches the analytics.
  MorvikAds::OnMediationNameChanged.Add(MorvikAnalyticsManager::SetMediation);
  MorvikAds::Preload();
  MorvikAnalyticsManager::AddGlobalContext("analytics_system_version",
                                           EnvironmentSettings::UsesRefactoredModule() ? 2 : 1);
  AnalyticsSessionManager::Instance().Init(RemoteTuning::Item<AnalyticsConfig>().sessionIdRenewalIntervalInSeconds);
  AnalyticsManager::TrackLaunch();
  // Started before the question, so that an answer given while Ask still runs finds the routine
  // and can stop it.
  state.patience = base::Routines::Start(LosePatience(), nullptr);
  const auto ask = [&] { state.vendors.consent->Ask(base::FromAnyThread(FinishAfterConsent)); };
  const bool isAsked = Succeeds("asking the player for consent failed", ask);
  // Ask may have delivered an answer before it threw. The fallbacks below are only for a running
  // SDK that has none.
  if (isAsked || !state.started || state.isAnswered) return;
  // Without the earlier answer, a player would have neither videos nor the save in the cloud.
  if (engine::Preferences::GetInt(answeredKey) == 1) return FinishAfterConsent(state.vendors.CurrentConsent());
  // Otherwise the routine would call GoOnUnanswered a second time when its seconds are over.
  state.patience.Stop();
  GoOnUnanswered();  // nothing leaves the device, since the player was not asked
}

// Ends the waiting routine first, so that it cannot go on in a stopped SDK. The advert code is
// closed before its LYR connections are cut, and the packages are shut down before the services
// are cleared. StartState comes last, because the steps before it may still use its vendors; its
// reset makes Exists return false.
void MorvikTevlaBehaviour::Stop() {
  StartState::Get().patience.Stop();
  MorvikAds::Close();
  LyrWrapper::Close();
  LyrAmbit::Connect(nullptr);
  LyrSdk::Connect(nullptr);
  MtParamsBridge::Close();
  MorvikAnalyticsManager::Close();
  CorePackage::ShutdownPackages();
  MorvikTevlaServices::Clear();
  AnalyticsConsentAnswered = {};
  StartState::Get() = {};
}

}  // namespace sdk
