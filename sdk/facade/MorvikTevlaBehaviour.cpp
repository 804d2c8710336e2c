#include "sdk/facade/MorvikTevlaBehaviour.h"

#include "base/Log.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/StartState.h"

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

void FinishAfterConsent(const Consent& consent) {
  StartState& state = StartState::Get();
  MorvikTevlaInitCallbackResult result{.AdsConsentGranted = consent.ads,
                                       .AnalyticsConsentGranted = consent.analytics,
                                       .IsEmbargoCountry = consent.isEmbargoCountry,
                                       .IsAnalyticsEnforcementEnabled = consent.isAnalyticsEnforced,
                                       .CountryCode = consent.countryCode};
  result.AnalyticsProvidersInitializedSuccessfully =
      Succeeds("start of the attribution", [&] { state.vendors.attribution->Initialize(consent); });
  result.AdsInitializedSuccessfully =
      Succeeds("start of the adverts", [&] { MorvikAds::Initialize(std::move(state.vendors.ads), consent.ads); });
  state.Finish(std::move(result));
}

void CountLaunch() {
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  storage.IncrementAppLaunchCount();
  if (storage.IsFirstAppLaunch()) storage.SaveFirstAppLaunchDate();
}
}  // namespace

bool MorvikTevlaBehaviour::Exists() { return StartState::Get().started; }

void MorvikTevlaBehaviour::Start(Vendors vendors) {
  StartState& state = StartState::Get();
  if (std::exchange(state.started, true)) return;
  state.vendors = std::move(vendors);
  AnalyticsSessionManager::Instance().Init(300);
  CountLaunch();
  RemoteTuning::Load();
  state.vendors.consent->Ask(FinishAfterConsent);
}

void MorvikTevlaBehaviour::Stop() {
  MorvikAds::Close();
  StartState::Get() = {};
}

}  // namespace sdk
