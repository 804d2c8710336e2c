#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// Gives modules that do not know the SDK access to its adverts. Lives as long as the program.
class MorvikTevlaMediator : public KnownFromStart<MorvikTevlaMediator> {
 public:
  // Used only by the modules; the mediator does not change them.
  bool isRewardedVideoAvailable = true, isInterstitialAvailable = true, lastIsRewardedVideoAvailable = false;
  Event<bool> RvLoaded;

  bool IsInterstitialAvailable() const { return sdk::MorvikTevla::IsInterstitialAvailable(); }
  bool IsRewardedVideoAvailable() const { return sdk::MorvikTevla::IsRewardedVideoAvailable(); }
  template <class... Subscriber>
  Subscription SubscribeOnRewardedVideoLoaded(Subscriber... subscriber) {
    return sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(subscriber...);
  }
  template <class... Subscriber>
  void UnSubscribeOnRewardedVideoLoaded(Subscriber... subscriber) {
    sdk::MorvikTevla::UnSubscribeOnRewardedVideoLoaded(subscriber...);
  }
  void ShowRewardedVideo(std::function<void(bool watched)> completed, const std::string& rewardedType) {
    sdk::MorvikTevla::ShowRewardedVideo(std::move(completed), rewardedType);
  }

 protected:
  void OnCreated() override;
};

// Sends an event to the AnalyticsProviders below, and to GameAnalytics.
struct MorvikEventTrackWrapper {
  static const std::vector<sdk::MorvikTevla::AnalyticsProvider> AnalyticsProviders;
  static void TrackCustomEvent(const std::string& name, const sdk::Properties& properties);
};

}  // namespace game
