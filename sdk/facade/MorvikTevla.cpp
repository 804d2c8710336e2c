/*
 * Forwards the game's calls to the adverts, analytics, tuning and consent code. The class holds no
 * data of its own: the start-up result, the vendors, the consent answer and the waiting calls are
 * in StartState, which MorvikTevlaBehaviour fills and resets. Work that must not send before the
 * player's answer goes through WhenConsentIsKnown, which runs it at once or queues it. Level
 * reports and changes of consent reach the vendors through StartState::SendSafely, so that a
 * failing vendor does not disturb the game.
 */
#include "sdk/facade/MorvikTevla.h"

#include <memory>
#include <utility>

#include "base/Errors.h"
#include "base/FromAnyThread.h"
#include "base/Log.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/AbTest.h"
#include "sdk/facade/MorvikSettings.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrWrapper.h"

namespace sdk {

// The pointer leads into StartState and must not be kept, since MorvikTevlaBehaviour::Stop resets
// that state.
const MorvikTevla::InitResult* MorvikTevla::FinishedResult() {
  const auto& result = StartState::Get().result;
  return result ? &*result : nullptr;
}
base::Event<const MorvikTevla::InitResult&>& MorvikTevla::InitFinished() { return StartState::Get().initFinished; }

// Stays silent for types in the namespace sdk, and in builds without remote tuning, where players
// get the built-in values and waiting would change nothing.
void MorvikTevla::WarnWhenTooEarly(const std::type_info& type, const char* item) {
  if (base::TypeName(type).starts_with("sdk::")) return;
  if (!SettingsAsset::LoadOrDefault<MorvikSettings>().enableRemoteConfig) return;
  base::LogWarning(
      "[AbvaryStudioReader] MorvikTevla.GetItemOrDefault<{}> was called before Abvary finished initializing, so it "
      "returns the previous session's cached configuration. Wait for MorvikTevla.SubscribeOnInitFinishedEvent, or "
      "check MorvikTevla.IsAbvaryReady, before reading. If reading last-session configuration early is intentional, "
      "use MorvikTevla.EarlyAbvary instead.",
      item);
}

// Reads through EarlyAbvary, so it also works before the start-up has ended; the name may then
// still be that of the previous session's configuration.
std::string MorvikTevla::GetPlayerCohortName() {
  const std::string name = EarlyAbvary::GetItemOrDefault<AbTest>().cohortName;
  return name.empty() ? "Default" : name;
}

void MorvikTevla::ShowBanner(std::function<void(bool)> shown) { MorvikAds::Banner::Show(std::move(shown)); }
void MorvikTevla::HideBanner() { MorvikAds::Banner::Hide(); }
base::Event<>& MorvikTevla::BannerClicked() { return MorvikAds::Banner::Clicked(); }

// Replaces an empty callback.
static std::function<void(bool)> OrNobody(std::function<void(bool)> completed) {
  // Calling an empty std::function throws std::bad_function_call, so the advert code is given one
  // that does nothing.
  if (completed) return completed;
  return [](bool) {};
}

void MorvikTevla::ShowInterstitial(std::function<void(bool)> completed, bool ignoreConditions,
                                   const std::string& placement) {
  MorvikAds::Interstitial::Show(OrNobody(std::move(completed)), ignoreConditions, placement);
}
bool MorvikTevla::IsInterstitialAvailable() { return MorvikAds::Interstitial::IsLoaded(); }
bool MorvikTevla::AreInterstitialDisplayConditionsMet() { return MorvikAds::Interstitial::AreDisplayConditionsMet(); }

void MorvikTevla::ShowRewardedVideo(std::function<void(bool)> completed, const std::string& placement) {
  MorvikAds::RewardedVideo::Show(OrNobody(std::move(completed)), placement);
}
bool MorvikTevla::IsRewardedVideoAvailable() { return MorvikAds::RewardedVideo::IsAvailable(); }
void MorvikTevla::OnRewardedVideoButtonShown(const std::string& placement) {
  MorvikAds::RewardedVideo::ButtonShown(placement);
}
base::Event<bool>& MorvikTevla::RewardedVideoLoaded() { return MorvikAds::RewardedVideo::AvailabilityChanged(); }

// Adds the level to crash reports, unless the player has switched off "Usage data".
static void ReportLevel(const std::string& level) {
  const Vendors& vendors = StartState::Get().vendors;
  const auto& reports = vendors.crashReports;
  // Without permission the level is set to an empty text instead of being skipped; otherwise one
  // reported while sharing was allowed would stay in place.
  if (reports) StartState::SendSafely([&] { reports->SetLevel(vendors.MayShareUsage() ? level : ""); });
}

void MorvikTevla::OnGameStarted(const std::string& level, const Properties& properties) {
  OnGameStarted({.level = level, .eventContextProperties = properties});
}
void MorvikTevla::OnGameStarted(const GameStartedParameters& parameters) {
  // A call that comes too early is only logged as an error; the level is still reported and
  // tracked below.
  if (!FinishedResult()) {
    CoreLog().ErrorTag(
        "MorvikTevla",
        "OnGameStarted is called too early. Please subscribe to MorvikTevla.SubscribeOnInitFinishedEvent and wait "
        "until the Morvik Tevla is initialized.");
  }
  ReportLevel(parameters.level);
  AnalyticsManager::TrackGameStarted(parameters);
}
void MorvikTevla::OnGameFinished(bool levelComplete, float score, const std::string& level,
                                 const Properties& properties) {
  OnGameFinished({.level = level, .status = levelComplete, .score = score, .eventContextProperties = properties});
}
void MorvikTevla::OnGameFinished(const GameFinishedParameters& parameters) {
  ReportLevel(parameters.level);
  AnalyticsManager::TrackGameFinished(parameters);
  // Counts the game whether the level was completed or not.
  MorvikAds::CountGame();
}
void MorvikTevla::OnItemTransaction(const ItemTransactionParameters& parameters) {
  AnalyticsManager::TrackItemTransaction(parameters);
}
void MorvikTevla::TrackCustomEventWithContext(const std::string& name, const Properties& context,
                                              const std::string& type,
                                              const std::vector<AnalyticsProvider>& providers) {
  // The list decides who gets the event. An empty list means MorvikAnalytics alone,
  // {GameAnalytics} means GameAnalytics alone, and a list with both sends it twice, once to each.
  // GameAnalytics does not get the type.
  const auto wants = [&](AnalyticsProvider one) { return std::ranges::find(providers, one) != providers.end(); };
  if (providers.empty() || wants(AnalyticsProvider::MorvikAnalytics)) {
    MorvikAnalyticsManager::TrackCustomEvent(name, context, type.empty() ? KelEvent::EVENT_TYPE_CUSTOM : type);
  }
  if (wants(AnalyticsProvider::GameAnalytics)) GameAnalyticsWrapper::TrackDesignEvent(name, context);
}
void MorvikTevla::TrackFunnel(const std::string& funnel, const std::string& step, const Properties& context) {
  AnalyticsManager::TrackFunnel(funnel, step, context);
}
void MorvikTevla::StartTrackScenePerformance(const std::string& scene) {
  AnalyticsManager::StartScenePerformance(scene);
}
void MorvikTevla::StopTrackScenePerformance() { AnalyticsManager::StopScenePerformance(); }
void MorvikTevla::OnGameInteractable() {
  StartState& state = StartState::Get();
  // The order matters: while the SDK is not started, the exchange does not run, so a call before
  // Start does not use up the one report. After Start, the first call sets the flag and later ones
  // return here.
  if (!state.started || std::exchange(state.wasInteractable, true)) return;
  AnalyticsManager::TrackLoadingTime("global", state.startTime, TimeUtils::NowInMilliseconds());
}
void MorvikTevla::SetGamingId(const std::string& id) { MorvikAnalyticsManager::SetGamingId(id); }
void MorvikTevla::LogException(const std::exception_ptr& error) { CoreLog().Exception(error); }

// If a vendor fails, the other vendors are still told.
static void TellOfConsent() {
  const StartState& state = StartState::Get();
  if (!state.isAnswered) return;  // vendors get the consent when they start
  // Read once, so that the three receivers below are told the same answer.
  const Consent consent = state.vendors.CurrentConsent();
  StartState::SendSafely([&] { MorvikAds::ChangeConsent(consent.ads); });
  StartState::SendSafely([&] { LyrWrapper::ChangeConsent(consent.ads); });
  StartState::SendSafely([&] { state.vendors.attribution->ChangeConsent(consent); });
}

void MorvikTevla::ShowGDPRSettings(std::function<void()> closed) {
  // The copies of `end` share this one callback. Whichever runs first takes it out, so `closed` is
  // called at most once even if `end` runs again.
  const auto once = std::make_shared<std::function<void()>>(std::move(closed));
  const auto end = [once] {
    TellOfConsent();
    if (const auto call = std::exchange(*once, nullptr)) call();
  };
  bool isShown = false;
  StartState::SendSafely([&] {
    if (const auto& consent = StartState::Get().vendors.consent) {
      consent->ShowSettings(base::FromAnyThread(end));
      // Not reached if ShowSettings throws; the flag then stays false and the call is ended below.
      isShown = true;
    }
  });
  // With no consent vendor, or after a failure, no window will report its closing, so the caller
  // is answered here instead of waiting forever.
  if (!isShown) end();
}
// Answers with true for every player, before it returns.
void MorvikTevla::RequestGdprApplicability(std::function<void(bool)> answer) {
  if (answer) answer(true);
}
void MorvikTevla::WhenConsentIsKnown(std::function<void()> call) {
  StartState& state = StartState::Get();
  // After the answer the call runs before this method returns. Until then it waits in StartState,
  // and a Stop in the meantime replaces that state together with its queue.
  state.isAnswered ? StartState::SendSafely(call) : state.earlyEvents.push_back(std::move(call));
}
void MorvikTevla::GetAdjustId(std::function<void(std::string)> answer) {
  // The attribution vendor is looked up when the call runs, not when it is queued, so nothing here
  // points to an object that may be gone by then.
  WhenConsentIsKnown([answer = std::move(answer)] { StartState::Get().vendors.attribution->RequestDeviceId(answer); });
}
// Depends on the settings of the build, not on where the player is.
bool MorvikTevla::IsChinaApp() { return !SettingsAsset::LoadOrDefault<MorvikSettings>().enableStoreModule; }

}  // namespace sdk
