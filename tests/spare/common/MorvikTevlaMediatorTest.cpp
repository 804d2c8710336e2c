// Access to the SDK for modules that do not know it.
#include "sdk/ads/MorvikAds.h"
#include "spare/common/MorvikTevlaMediator.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {

TEST_F(KitTest, TheMediatorReportsLoadedVideosUntilUnsubscribed) {
  auto& mediator = AddObject("Mediator").Add<MorvikTevlaMediator>();
  std::vector<bool> heard;
  const Subscription subscription =
      mediator.SubscribeOnRewardedVideoLoaded([&heard](bool loaded) { heard.push_back(loaded); });
  sdk::MorvikAds::RewardedVideo::AvailabilityChanged().Raise(true);
  mediator.UnSubscribeOnRewardedVideoLoaded(subscription);
  // This second event comes after the listener has left, so heard must keep its single entry.
  sdk::MorvikAds::RewardedVideo::AvailabilityChanged().Raise(false);
  EXPECT_THAT(heard, testing::ElementsAre(true));
  // The field still holds the value from the first event, while the method of nearly the same name
  // gives the current answer.
  EXPECT_TRUE(mediator.isRewardedVideoAvailable);
  EXPECT_FALSE(mediator.IsRewardedVideoAvailable()) << "the SDK has not started, so there are no videos";
}

TEST_F(KitTest, ModuleEventsReachEachAnalyticsServiceOnce) {
  const LogCapture log;
  // Neither service is ready, so the single call must leave one log entry from each of them.
  MorvikEventTrackWrapper::TrackCustomEvent("Opened", {{"tab", "balls"}});
  const std::string text = log.text;
  for (const char* queued :
       {"[MorvikAnalyticsManager] Add event Opened to the queue", "GameAnalytics is not initialized, event Opened"}) {
    EXPECT_NE(text.find(queued), text.npos) << queued;
    // The first and the last place of the text are the same exactly when it occurs once.
    EXPECT_EQ(text.find(queued), text.rfind(queued)) << queued;
  }
}

}  // namespace game
