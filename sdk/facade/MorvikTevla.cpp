#include "sdk/facade/MorvikTevla.h"

#include "base/Log.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/StartState.h"

namespace sdk {

StartState& StartState::Get() {
  static StartState state;
  return state;
}

void StartState::Finish(MorvikTevlaInitCallbackResult wanted) {
  result = std::move(wanted);
  std::exchange(initFinished, {}).Raise(*result);
}

const MorvikTevla::InitResult* MorvikTevla::FinishedResult() {
  const auto& result = StartState::Get().result;
  return result ? &*result : nullptr;
}
base::Event<const MorvikTevla::InitResult&>& MorvikTevla::InitFinished() { return StartState::Get().initFinished; }

void MorvikTevla::WarnWhenTooEarly(const char* item) {
  if (FinishedResult()) return;
  base::LogWarning(
      "[AbvaryStudioReader] MorvikTevla.GetItemOrDefault<{}> was called before Abvary finished initializing, so it "
      "returns the previous session's cached configuration. Wait for MorvikTevla.SubscribeOnInitFinishedEvent, or "
      "check MorvikTevla.IsAbvaryReady, before reading. If reading last-session configuration early is intentional, "
      "use MorvikTevla.EarlyAbvary instead.",
      item);
}

std::string MorvikTevla::GetPlayerCohortName() { return "Default"; }

void MorvikTevla::ShowBanner(std::function<void(bool)> shown) { MorvikAds::Banner::Show(std::move(shown)); }
void MorvikTevla::HideBanner() { MorvikAds::Banner::Hide(); }
base::Event<>& MorvikTevla::BannerClicked() { return MorvikAds::Banner::Clicked(); }

void MorvikTevla::ShowInterstitial(std::function<void(bool)> completed, bool ignoreConditions,
                                   const std::string& placement) {
  MorvikAds::Interstitial::Show(std::move(completed), ignoreConditions, placement);
}
bool MorvikTevla::IsInterstitialAvailable() { return MorvikAds::Interstitial::IsLoaded(); }
bool MorvikTevla::AreInterstitialDisplayConditionsMet() { return MorvikAds::Interstitial::AreDisplayConditionsMet(); }

void MorvikTevla::ShowRewardedVideo(std::function<void(bool)> completed, const std::string& placement) {
  MorvikAds::RewardedVideo::Show(std::move(completed), placement);
}
bool MorvikTevla::IsRewardedVideoAvailable() { return MorvikAds::RewardedVideo::IsAvailable(); }
void MorvikTevla::OnRewardedVideoButtonShown(const std::string& placement) {
  MorvikAds::RewardedVideo::ButtonShown(placement);
}
base::Event<bool>& MorvikTevla::RewardedVideoLoaded() { return MorvikAds::RewardedVideo::AvailabilityChanged(); }

void MorvikTevla::OnGameStarted(const std::string& level, const Properties& properties) {
  OnGameStarted({.level = level, .eventContextProperties = properties});
}
void MorvikTevla::OnGameStarted(const GameStartedParameters& parameters) {
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  storage.UpdateCurrentLevel(parameters.level);
  storage.IncrementGameCount();
  storage.ResetRewardedWatchedPerGame();
  base::NotBuilt("analytics events");
}
void MorvikTevla::OnGameFinished(bool levelComplete, float score, const std::string& level,
                                 const Properties& properties) {
  OnGameFinished({.level = level, .status = levelComplete, .score = score, .eventContextProperties = properties});
}
void MorvikTevla::OnGameFinished(const GameFinishedParameters& parameters) {
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  if (parameters.status) storage.IncrementSuccessfulGameCount();
  storage.UpdateGameHighestScore(parameters.score);
  MorvikAds::CountGame();
}
void MorvikTevla::OnItemTransaction(const ItemTransactionParameters&) { base::NotBuilt("analytics events"); }
void MorvikTevla::TrackCustomEventWithContext(const std::string&, const Properties&, const std::string&,
                                              const std::vector<AnalyticsProvider>&) {
  base::NotBuilt("analytics events");
}
void MorvikTevla::TrackFunnel(const std::string&, const std::string&, const Properties&) {
  base::NotBuilt("analytics events");
}
void MorvikTevla::StartTrackScenePerformance(const std::string&) { base::NotBuilt("performance events"); }
void MorvikTevla::StopTrackScenePerformance() {}
void MorvikTevla::OnGameInteractable() {}
void MorvikTevla::SetGamingId(const std::string&) {}
void MorvikTevla::LogException(const std::exception& error) { base::LogError("{}", error.what()); }

void MorvikTevla::ShowGDPRSettings(std::function<void()> closed) {
  const auto& consent = StartState::Get().vendors.consent;
  const auto end = closed ? std::move(closed) : [] {};
  if (consent) {
    consent->ShowSettings(end);
  } else {
    end();
  }
}
void MorvikTevla::RequestGdprApplicability(std::function<void(bool)> answer) { answer(true); }
void MorvikTevla::GetAdjustId(std::function<void(std::string)> answer) {
  if (const auto& attribution = StartState::Get().vendors.attribution) attribution->RequestDeviceId(std::move(answer));
}
bool MorvikTevla::IsChinaApp() { return false; }

}  // namespace sdk
