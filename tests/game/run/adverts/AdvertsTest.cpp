/*
 * Runs the advert manager and the advert SDK against a fake network that stays silent, fails,
 * throws or answers late. Tests steer it through its flags, its events and the stored closing
 * callbacks, then look at the callbacks of the game, the number of loads and the pause. Time moves
 * in several ways: Run advances tasks and frames together, StepTasks advances tasks alone, and
 * Clock::StandStill lets time pass without frames. Which one a test uses decides what it proves
 * about a timer.
 */
#include "base/SharedTask.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/World.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/GamePause.h"
#include "game/run/adverts/InterstitialManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/Base.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

class Adverts : public KitTest {
 protected:
  Adverts() {
    Clock::BeginFrame(31);  // the SDK shows no advert earlier
    auto provider = std::make_unique<AdNetwork>();
    network_ = provider.get();
    sdk::MorvikAds::Initialize(std::move(provider), true);
    AddObject("Interstitials").Add<InterstitialManager>();
    ads_ = AddObject("Adverts").Add<VortelAdsManager>();
    Run(0.1);
  }
  ~Adverts() override { sdk::MorvikAds::Close(); }
  // Hides the Run of the base fixture in order to advance the tasks before each frame, so that
  // timers in tasks and in frames move together in steps of 0.01 seconds.
  static void Run(double seconds) {
    constexpr double frame = 0.01;
    for (double time = 0; time < seconds; time += frame) {
      StepTasks(frame);
      KitTest::Run(frame);
    }
  }

  // Owned by the SDK after Initialize, so a test that initializes it anew must also replace this
  // pointer.
  AdNetwork* network_;
  Ref<VortelAdsManager> ads_;
};

// With a limit of 5, current level 3 shows nothing and level 4 does, provided that an advert is
// loaded. The caller is called back exactly once in every case, since the game waits for it to go
// on.
TEST_F(Adverts, InterstitialsStartAtTheirLevelAndAlwaysCallBack) {
  const ConfigOverride from(AdsExtraConfig{.FSStartFromLevel = 5});
  ads_->currentAdData = AdData{.onBoardingMaxLevel = 2};
  const struct {
    int level;
    bool loaded;
    std::size_t shown;
  } cases[] = {{1, true, 0}, {3, true, 0}, {4, false, 0}, {4, true, 1}};
  for (const auto& [level, loaded, shown] : cases) {
    Base::SetCurrentLevel(level);
    network_->loaded = loaded;
    int completed = 0;
    ads_->ShowInterstitial([&] { ++completed; }, "FSOnFail");
    EXPECT_EQ(network_->shown.size(), shown) << level;
    // The list is emptied before the callbacks run, so each case counts its adverts from zero and
    // a callback could add an advert without disturbing the loop.
    for (const auto& close : std::exchange(network_->shown, {})) close(true);
    EXPECT_EQ(completed, 1) << level;
  }
  // The level is static and would otherwise carry over into other tests.
  Base::SetCurrentLevel(0);
}

// The network never reports the end at first. Three seconds without a change of focus prove
// nothing, so the timeout of 1.5 seconds counts from the return: 1 second is too short, and the
// further second without frames exceeds it.
TEST_F(Adverts, AnInterstitialWithoutAnEndEndsAfterTheReturnToTheGame) {
  const ConfigOverride fallback(VTL_InterstitialFallbackConfig{.isEnabled = true, .resumeTimeout = 1.5f});
  int completed = 0;
  ads_->ShowInterstitial([&] { ++completed; }, "FSOnFail");
  Run(3);
  EXPECT_EQ(completed, 0);
  World::Focus(false);
  Run(0.1);
  World::Focus(true);
  Run(1);
  EXPECT_EQ(completed, 0);
  Clock::StandStill(1);  // the screen rests
  Run(0.02);
  EXPECT_EQ(completed, 1);
  // The end that the network reports at last must not call the caller a second time.
  network_->shown.front()(true);
  EXPECT_EQ(completed, 1);
}

// Either order is accepted, but each caller must appear exactly once, so neither request may
// replace or swallow the other.
TEST_F(Adverts, EachCallerIsCalledBackWhenTwoAskAtOnce) {
  const ConfigOverride fallback(VTL_InterstitialFallbackConfig{.isEnabled = true});
  std::string completed;
  ads_->ShowInterstitial([&] { completed += "a"; }, "FSOnFail");
  ads_->ShowInterstitial([&] { completed += "b"; }, "FSMissionFail");
  for (const auto& close : std::exchange(network_->shown, {})) close(true);
  Run(0.1);
  EXPECT_THAT(completed, testing::AnyOf("ab", "ba"));
}

// An iPhone lets the game run on below an advert.
TEST_F(Adverts, TheGameStandsStillFromTheAppearanceOfAnAdvertToItsEnd) {
  std::vector<bool> ended;
  const auto end = [&](bool watched) { ended.push_back(watched); };
  // The interstitial goes directly to the SDK, because the callback of the manager does not
  // receive whether the advert was watched.
  const auto show = [&](sdk::AdFormat format) {
    format == sdk::AdFormat::RewardedVideo ? ads_->ShowVideo(end, "ReviveRV")
                                           : sdk::MorvikAds::Interstitial::Show(end, true, "FSOnFail");
  };
  for (const sdk::AdFormat format : {sdk::AdFormat::RewardedVideo, sdk::AdFormat::Interstitial}) {
    ended.clear();
    network_->appears = false;
    show(format);
    Run(2);
    EXPECT_FALSE(GamePause::IsHeld());
    // An impression proves that the advert is on the screen even though its appearance was not
    // reported, so the pause starts here.
    network_->Impression.Raise(format);
    // Longer than the 60 seconds after which a video that never appeared is given up; one that has
    // appeared must not be.
    Run(70);
    EXPECT_TRUE(GamePause::IsHeld());
    EXPECT_THAT(ended, testing::IsEmpty());
    network_->shown.back()(true);
    EXPECT_FALSE(GamePause::IsHeld());
    EXPECT_THAT(ended, testing::ElementsAre(true));

    network_->appears = true;  // but the network never reports the end
    show(format);
    // A touch that reaches the game shows that no advert covers it. It is ignored just after the
    // opening, but 5 seconds later it ends the pause, and the caller then receives false.
    const auto touch = [] {
      for (const Input::Touch touch : {Input::Touch::Press, Input::Touch::Release}) Input::Report(touch, {100, 100});
      Run(0.1);
    };
    touch();
    EXPECT_TRUE(GamePause::IsHeld()) << "the advert may still be opening";
    Run(5);
    touch();
    EXPECT_FALSE(GamePause::IsHeld());
    Run(3);
    EXPECT_THAT(ended, testing::ElementsAre(true, false));
  }
}

TEST_F(Adverts, AVideoThatNeverAppearsTimesOut) {
  std::vector<bool> watched;
  network_->appears = false;
  ads_->ShowVideo([&](bool one) { watched.push_back(one); }, "ReviveRV");
  Run(59.9);
  EXPECT_THAT(watched, testing::IsEmpty()) << "the video may still appear";
  Run(0.2);
  EXPECT_THAT(watched, testing::ElementsAre(false));
}

TEST_F(Adverts, LoadRetriesAndTimeoutsWorkWhileTheScreenRests) {
  // Each pass moves the clock by 2 seconds but runs only one short frame. A timer that added up
  // frame times would have reached 0.02 seconds after rest(4).
  const auto rest = [](int seconds) {
    for (int time = 0; time < seconds; time += 2) {
      Clock::Rest();
      Clock::StandStill(2);
      Run(0.01);
    }
  };
  const int loads = network_->videoLoads;
  network_->LoadFailed.Raise(sdk::AdFormat::RewardedVideo, {});
  rest(4);
  EXPECT_EQ(network_->videoLoads, loads + 1);

  std::vector<bool> watched;
  network_->appears = false;
  ads_->ShowVideo([&](bool one) { watched.push_back(one); }, "ReviveRV");
  // 56 seconds lie below the timeout of 60, and the 6 that follow exceed it.
  rest(56);
  EXPECT_THAT(watched, testing::IsEmpty());
  rest(6);
  EXPECT_THAT(watched, testing::ElementsAre(false));
}

TEST_F(Adverts, AnExceptionOfTheNetworkCountsAsNoVideo) {
  const base::LogCapture log;
  std::vector<bool> watched;
  network_->throws = true;
  // The second request shows that the first exception left no video marked as under way. Both
  // answers arrive without a frame.
  for (int i = 0; i < 2; ++i) ads_->ShowVideo([&](bool one) { watched.push_back(one); }, "ReviveRV");
  EXPECT_THAT(watched, testing::ElementsAre(false, false));
  EXPECT_TRUE(log.Has("no screen"));
}

// The first request times out with false. When its video is reported as watched after all, the
// reward is kept and answers the next request with true, without opening another advert.
TEST_F(Adverts, AVideoWatchedAfterTheTimeoutRewardsTheNextRequest) {
  std::vector<bool> watched;
  const auto show = [&] { ads_->ShowVideo([&](bool one) { watched.push_back(one); }, "ReviveRV"); };
  network_->appears = false;
  show();
  EXPECT_TRUE(sdk::MorvikAds::RewardedVideo::IsUnderWay());
  EXPECT_FALSE(ads_->IsVideoReady()) << "a second tap must not request another video";
  Run(60.1);
  EXPECT_FALSE(sdk::MorvikAds::RewardedVideo::IsUnderWay());
  EXPECT_TRUE(ads_->IsVideoReady());
  network_->loaded = false;
  EXPECT_FALSE(ads_->IsVideoReady());
  network_->shown.front()(true);
  // Nothing is loaded, so only the kept reward can make a video ready. The request below uses it
  // up.
  EXPECT_TRUE(ads_->IsVideoReady());
  show();
  Run(0.1);
  EXPECT_THAT(watched, testing::ElementsAre(false, true));
  EXPECT_EQ(network_->shown.size(), 1u);
  EXPECT_FALSE(ads_->IsVideoReady());

  network_->loaded = true;
  show();
  Run(60.1);
  // A late end without a reward leaves nothing to keep, so the next request has to open a third
  // advert.
  network_->shown.back()(false);  // the player closes the advert early
  show();
  EXPECT_EQ(network_->shown.size(), 3u);
}

// Between 29 and 31 seconds of an open video the reward is noted in the preferences, where it
// outlives the game. A normal end clears the note, watched or not, because the callback then
// brings the result.
TEST_F(Adverts, AWatchedVideoThatThePhoneInterruptsRewardsTheNextRequest) {
  std::vector<bool> rewards;
  const auto show = [&] { ads_->ShowVideo([&](bool watched) { rewards.push_back(watched); }, "ReviveRV"); };
  const auto owed = [] { return Preferences::GetInt("MorvikTevla.RewardedVideo.Owed"); };
  for (const bool isWatched : {false, true}) {
    show();
    Run(29);
    EXPECT_EQ(owed(), 0) << "the player has not earned the reward yet";
    Run(2);
    EXPECT_EQ(owed(), 1);
    network_->loaded = false;
    EXPECT_FALSE(sdk::MorvikAds::RewardedVideo::IsAvailable()) << "the open video may still bring its reward";
    network_->loaded = true;
    network_->shown.back()(isWatched);
    EXPECT_EQ(owed(), 0) << "the advert has closed";
  }
  EXPECT_THAT(rewards, testing::ElementsAre(false, true));

  show();
  Run(31);
  sdk::MorvikAds::Close();  // the phone ends the game
  auto provider = std::make_unique<AdNetwork>();
  network_ = provider.get();
  sdk::MorvikAds::Initialize(std::move(provider), true);
  // The first request is paid from the note and opens nothing; the second finds no note and opens
  // the only advert of the new network.
  for (int i = 0; i < 2; ++i) {
    show();
    Run(0.1);
  }
  EXPECT_THAT(rewards, testing::ElementsAre(false, true, true));
  EXPECT_EQ(network_->shown.size(), 1u) << "only one reward was owed";
}

TEST_F(Adverts, TheBannerFollowsTheGamePhase) {
  const ConfigOverride from(AdsExtraConfig{.BannerStartFromLevel = 1});
  const std::pair<GamePhase, bool> phases[] = {{GamePhase::MAIN_MENU, false}, {GamePhase::GAME, true},
                                               {GamePhase::END, true},        {GamePhase::MAIN_MENU, false},
                                               {GamePhase::GAME, true},       {GamePhase::SUCCESS, true}};
  for (const auto& [phase, banner] : phases) {
    // The previous phase is the same in each call, so the banner must depend on the new phase
    // alone.
    FSMManager::onGamePhaseChanged.Raise(GamePhase::END, phase);
    EXPECT_EQ(network_->banner, banner) << NameOf(phase);
  }
  // The last phase allowed the banner, so the saga map must be able to hide it by itself.
  ads_->SetSagaMapBanner(true);
  EXPECT_FALSE(network_->banner);
}

TEST_F(Adverts, ATapOnTheBannerPausesOnlyARunningLevel) {
  FSMManager& phases = AddObject("Phases").Add<FSMManager>();
  Run(0.1);
  network_->BannerClicked.Raise();
  EXPECT_FALSE(GamePause::IsHeld()) << "there is no run to pause";
  phases.CurrentPhase = GamePhase::GAME;
  // Two taps must not hold the pause twice, or it would outlast the run.
  for (int i = 0; i < 2; ++i) network_->BannerClicked.Raise();
  EXPECT_TRUE(GamePause::IsHeld());
  phases.Object().Destroy();  // the run ends
  Run(0.1);
  EXPECT_FALSE(GamePause::IsHeld());
}

TEST_F(Adverts, AMissingVideoIsLoadedAgain) {
  const ConfigOverride recovery(
      RvRecoveryConfig{.ReloadAfterSecondsUnavailable = 30, .ReloadCooldownSeconds = 10, .ReloadOnShowFailure = true});
  network_->loaded = false;
  Run(29);
  EXPECT_EQ(network_->videoLoads, 1) << "a video that has expired is replaced at once";
  // At 61 seconds without a video, two more loads have followed the first, one for each 30
  // seconds.
  Run(32);
  EXPECT_EQ(network_->videoLoads, 3);

  network_->loaded = true;
  const auto fail = [this] {
    ads_->ShowVideo(nullptr, "ReviveRV");
    network_->shown.back()(false);
  };
  // Lets the cooldown of 10 seconds pass. The first failure then loads a video, and the second
  // falls into the new cooldown and does not.
  Run(11);
  fail();
  fail();
  EXPECT_EQ(network_->videoLoads, 4);
}

TEST_F(Adverts, AVideoIsLoadedAfterALongPause) {
  const ConfigOverride recovery(RvRecoveryConfig{.ReloadCooldownSeconds = 10, .ReloadOnForeground = true});
  network_->loaded = false;
  // The loads are totals: 5 seconds away add none, while each absence of 60 seconds adds one.
  for (const auto& [secondsAway, loads] : {std::pair(60, 1), std::pair(5, 1), std::pair(60, 2)}) {
    World::Pause(true);
    StepTasks(secondsAway);  // no frames run in the background
    World::Pause(false);
    EXPECT_EQ(network_->videoLoads, loads);
  }
}

}  // namespace
}  // namespace game
