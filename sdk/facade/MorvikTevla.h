#pragma once
#include <exception>
#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "base/Event.h"
#include "sdk/facade/GameParameters.h"
#include "sdk/facade/RemoteTuning.h"

namespace sdk {

struct MorvikTevlaInitCallbackResult {
  bool AdsConsentGranted = false;
  bool AnalyticsConsentGranted = false;
  bool IsEmbargoCountry = false;
  bool IsAnalyticsEnforcementEnabled = false;
  std::string CountryCode = {};  // may be empty
  bool AnalyticsProvidersInitializedSuccessfully = false;
  bool AdsInitializedSuccessfully = false;
};

// The game's interface to the tuning, adverts, analytics and privacy settings of the SDK. Failures inside the SDK never
// throw here. Main thread only.
//
// Pass subscribers as to base::Event: an owner with a method or function, or only a function.
//
//   sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &Shop::ShowVideoButton);
class MorvikTevla {
 public:
  static constexpr const char* Version = "0.10.6";

  // Calls the subscriber once with the result: when the start-up has ended, or at once if it already has. The player
  // may not have answered the question for consent by then: see WhenConsentIsKnown.
  template <class... Subscriber>
  static base::Subscription SubscribeOnInitFinishedEvent(Subscriber... subscriber);
  template <class... Subscriber>
  static void UnSubscribeOnInitFinishedEvent(Subscriber... subscriber) {
    InitFinished().Remove(subscriber...);
  }

  // Returns a copy of the remote-tuning item of this class, or the defaults of T if the tuning lacks it. Logs a warning
  // before IsAbvaryReady, unless the item belongs to the SDK.
  template <class T>
  static T GetItemOrDefault() {
    if (!IsAbvaryReady()) WarnWhenTooEarly(typeid(T), T::Fields().name);
    return EarlyAbvary::GetItemOrDefault<T>();
  }
  // True when the start-up has ended. "Abvary" is the remote tuning.
  static bool IsAbvaryReady() { return FinishedResult() != nullptr; }
  struct EarlyAbvary {  // the same without the warning, for callers before IsAbvaryReady
    template <class T>
    static T GetItemOrDefault() {
      if (!IsAbvaryReady()) RemoteTuning::LoadOnce();
      return RemoteTuning::Item<T>();
    }
  };
  static std::string GetPlayerCohortName();  // "Default" if there is none

  static void ShowBanner(std::function<void(bool displayed)> shown = nullptr);
  static void HideBanner();
  template <class... Subscriber>
  static base::Subscription SubscribeToBannerClicked(Subscriber... subscriber) {
    return BannerClicked().Add(subscriber...);
  }

  // Calls `completed` once: when the advert has closed, or with false if no advert appears within a few seconds.
  static void ShowInterstitial(std::function<void(bool shown)> completed, bool ignoreConditions = false,
                               const std::string& placement = "");
  static bool IsInterstitialAvailable();              // one is loaded
  static bool AreInterstitialDisplayConditionsMet();  // the pause before the next interstitial is over

  // Calls `completed` once: with true if the player has earned the reward, or with false if there is no video or the
  // player has left it early.
  static void ShowRewardedVideo(std::function<void(bool watched)> completed, const std::string& placement);
  static bool IsRewardedVideoAvailable();
  static void OnRewardedVideoButtonShown(const std::string& placement);
  template <class... Subscriber>
  static base::Subscription SubscribeOnRewardedVideoLoaded(Subscriber... subscriber) {
    return RewardedVideoLoaded().Add(subscriber...);
  }

  enum class AnalyticsProvider { MorvikAnalytics, GameAnalytics, FirebaseAnalytics, Adjust };

  static void OnGameStarted(const std::string& level, const Properties& properties = {});
  static void OnGameStarted(const GameStartedParameters& parameters);
  static void OnGameFinished(bool levelComplete, float score, const std::string& level,
                             const Properties& properties = {});
  static void OnGameFinished(const GameFinishedParameters& parameters);
  static void OnItemTransaction(const ItemTransactionParameters& parameters);
  // An empty `type` means "custom"; without providers, MorvikAnalytics receives the event. FirebaseAnalytics is not
  // supported yet, and Adjust has its own wrapper: nothing is sent to them here.
  static void TrackCustomEventWithContext(const std::string& name, const Properties& context = {},
                                          const std::string& type = "",
                                          const std::vector<AnalyticsProvider>& providers = {});
  static void TrackFunnel(const std::string& funnel, const std::string& step, const Properties& context = {});
  static void StartTrackScenePerformance(const std::string& scene);
  static void StopTrackScenePerformance();
  static void OnGameInteractable();  // call when the player can do something for the first time
  static void SetGamingId(const std::string& id);
  // Writes to the log. The crash service receives all exceptions of the log (CrashLogAdapter).
  static void LogException(const std::exception_ptr& error);

  static void ShowGDPRSettings(std::function<void()> closed = nullptr);
  static void RequestGdprApplicability(std::function<void(bool applies)> answer);
  // Calls `call` once when the player has answered the question for consent, or at once if that was earlier. Nothing
  // may leave the device before: use it for everything that sends, in place of SubscribeOnInitFinishedEvent.
  static void WhenConsentIsKnown(std::function<void()> call);
  // Gets the attribution service's id of this device when it is known, but not before WhenConsentIsKnown.
  static void GetAdjustId(std::function<void(std::string id)> answer);

  // ---- for callers outside this game ----
  template <class... Subscriber>
  static void UnsubscribeToBannerClicked(Subscriber... subscriber) {
    BannerClicked().Remove(subscriber...);
  }
  template <class... Subscriber>
  static void UnSubscribeOnRewardedVideoLoaded(Subscriber... subscriber) {
    RewardedVideoLoaded().Remove(subscriber...);
  }
  static bool IsChinaApp();  // true if MorvikSettings::enableStoreModule is off

 private:
  using InitResult = MorvikTevlaInitCallbackResult;
  static const InitResult* FinishedResult();  // null while the start-up runs
  static base::Event<const InitResult&>& InitFinished();
  static base::Event<bool>& RewardedVideoLoaded();
  static base::Event<>& BannerClicked();
  static void WarnWhenTooEarly(const std::type_info& type, const char* item);
};

template <class... Subscriber>
base::Subscription MorvikTevla::SubscribeOnInitFinishedEvent(Subscriber... subscriber) {
  if (!FinishedResult()) return InitFinished().Add(subscriber...);
  const InitResult result = *FinishedResult();  // a copy, since the subscriber may end the SDK
  base::Event<const InitResult&> once;
  once.Add(subscriber...);
  once.Raise(result);
  return {};
}

}  // namespace sdk
