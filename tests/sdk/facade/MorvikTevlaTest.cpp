/*
 * Drives the SDK through its facade with simulated vendors and compares callbacks, captured log
 * text and written events with expected strings. A typical test replaces one vendor by a local
 * struct, moves the set into MorvikTevlaBehaviour::Start and calls Frames(), because much of the
 * work is posted to the main thread and runs only there. The fixture gives a test fresh files,
 * preferences and settings, since these belong to the process and not to the test. What a test
 * changes before Start, such as settings files or early subscriptions, is what the start sees.
 * Listeners on MorvikAnalyticsManager::Written outlive a stop of the SDK, so the tests remove them
 * by hand.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Routine.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/AdDisplayConditions.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/analytics/AdjustWrapper.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/core/Blackboard.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "sdk/facade/MtParamsBridge.h"
#include "sdk/facade/NakamaMtParamsGenerator.h"
#include "sdk/lyr/SimulatedLyr.h"
#include "tests/sdk/LocalServer.h"

using namespace sdk;
using base::MainThread;

namespace {

// The tuning file of the fixture has an item with the name of this struct. It sets speed to 3 and
// says nothing of name, so a lookup must give 3 and "plain".
struct Difficulty {
  int speed = 7;
  std::string name = "plain";
  static const base::Record& Fields();
};
// The item in the file also has a field "later" that is not listed here. It must be ignored
// without a word in the log.
RECORD_FIELDS(Difficulty, speed, name)

struct Missing {
  // The tuning file has no item of this name, so a lookup must give the 9 from here.
  int speed = 9;
  static const base::Record& Fields();
};
RECORD_FIELDS(Missing, speed)

class Facade : public testing::Test {
 protected:
  // Files are written before anything can read them, and the thread is adopted first, because
  // posted calls run only on the main thread.
  Facade() {
    MainThread::Adopt();
    // The folder name depends only on the process, so tests that run in one process share it and
    // would otherwise find each other's files.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/settings");
    // An empty object leaves the settings at their defaults. A test that needs others overwrites
    // the file before it calls Start.
    for (const char* name : {"CoreSettings", "AnalyticsSettings", "MorvikSettings"})
      std::ofstream(folder + "/settings/" + name + ".json") << "{}";
    engine::Files::SetPlayerFolder(folder);
    engine::Preferences::DeleteAll();
    // Otherwise settings that an earlier test has read could hide the files just written.
    SettingsAsset::ClearCache();
    engine::Files::SetAssetFolder(folder);
    // Difficulty is the only item here that a record of this file asks for. Tests that need other
    // tuning replace the whole file.
    std::ofstream(folder + "/items.json") << R"({"Difficulty":{"speed":3,"later":true},"Other":{}})";
    engine::Files::SetTuningFile(folder + "/items.json");
  }
  // The SDK is stopped while this thread still counts as the main thread. A test may have stopped
  // it already, so Stop must also work when nothing runs.
  ~Facade() override {
    MorvikTevlaBehaviour::Stop();
    MainThread::Abandon();
  }
  // It is initialized before the body of the constructor runs, although it stands below it. The
  // process id keeps test processes that run at the same time apart.
  const std::string folder = testing::TempDir() + "facade" + std::to_string(getpid());
  // Runs several rounds because a posted call may post the next one, as the steps of the start do.
  // No time passes on the engine's clock.
  static void Frames() {
    for (int i = 0; i < 5; ++i) MainThread::RunPosted();
  }
  // The network is handed over to the SDK, and the caller gets a reference to steer it. Moving the
  // unique_ptr does not move the object, so the reference stays valid until the SDK is stopped.
  template <class Adverts>  // replaces the simulated network
  static Adverts& StartWith() {
    Vendors vendors = Vendors::Simulated();
    auto owned = std::make_unique<Adverts>();
    // Must be taken before the move below, after which owned is null.
    Adverts& adverts = *owned;
    vendors.ads = std::move(owned);
    MorvikTevlaBehaviour::Start(std::move(vendors));
    Frames();
    return adverts;
  }
};

// Subscribers from before the start are called in the order of their subscription, and one who
// comes later is called at once.
TEST_F(Facade, CallsEachSubscriberOnceWhenTheStartHasEnded) {
  std::string calls;
  // who is captured by value because the parameter is gone when the inner function runs, while
  // calls lives as long as the test.
  const auto note = [&](const char* who) { return [&calls, who](const auto&) { calls += who; }; };
  MorvikTevla::SubscribeOnInitFinishedEvent(note("a"));
  const base::Subscription removed = MorvikTevla::SubscribeOnInitFinishedEvent(note("x"));
  MorvikTevla::UnSubscribeOnInitFinishedEvent(removed);
  // Stands between "a" and "b" on purpose: the exception must be logged, and "b" must still be
  // reached.
  MorvikTevla::SubscribeOnInitFinishedEvent([](const auto&) { throw std::runtime_error("broken subscriber"); });
  MorvikTevla::SubscribeOnInitFinishedEvent(note("b"));
  EXPECT_FALSE(MorvikTevlaBehaviour::Exists());
  MorvikTevlaBehaviour::Start();
  EXPECT_TRUE(MorvikTevlaBehaviour::Exists());
  // Start returns before the start has ended, so nobody may have been called yet.
  EXPECT_EQ(calls, "");
  const base::LogCapture log;
  Frames();
  EXPECT_EQ(calls, "ab");
  EXPECT_TRUE(log.Has("broken subscriber"));
  // The start has ended, so the kept result is delivered during the subscription itself. That is
  // why no Frames() stands before the check.
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const MorvikTevlaInitCallbackResult& result) {
    calls += result.AdsInitializedSuccessfully && result.AnalyticsConsentGranted ? "c" : "?";
  });
  EXPECT_EQ(calls, "abc");
}

// If the early event opened a session of its own, the start would add another and the count would
// be 2.
TEST_F(Facade, AnEventTrackedBeforeTheStartBeginsNoExtraSession) {
  MorvikTevla::TrackCustomEventWithContext("TooEarly");
  MorvikTevlaBehaviour::Start();
  Frames();
  EXPECT_EQ(AnalyticsSessionManager::Instance().SessionInfo().count, 1);
}

TEST_F(Facade, ReturnsTuningItemsByClassOrTheirDefaults) {
  MorvikTevlaBehaviour::Start();
  {
    // Between Start and the first frame the value from the file is already there, but the log says
    // that the question came early.
    const base::LogCapture log;
    EXPECT_EQ(MorvikTevla::GetItemOrDefault<Difficulty>().speed, 3);
    EXPECT_TRUE(log.Has("MorvikTevla.GetItemOrDefault<Difficulty> was called before"));
    MorvikTevla::GetItemOrDefault<AdFrequencyConfiguration>();
    EXPECT_FALSE(log.Has("AdFrequencyConfiguration")) << "records of the SDK itself must not be reported";
  }
  Frames();
  // A new capture, so that the complaint about the early call above does not count in the check
  // for an empty log.
  const base::LogCapture log;
  const Difficulty item = MorvikTevla::GetItemOrDefault<Difficulty>();
  EXPECT_EQ(item.speed, 3);
  EXPECT_EQ(item.name, "plain");
  EXPECT_EQ(MorvikTevla::GetItemOrDefault<Missing>().speed, 9);
  EXPECT_EQ(log.text, "");
}

// Before the start a request is answered at once with false. After it, a shown video is used up,
// and the next one is available only when its loading time has passed.
TEST_F(Facade, AdvertsAreAvailableOnlyAfterTheStart) {
  std::string calls;
  const auto note = [&](bool done) { calls += done ? "yes " : "no "; };
  MorvikTevla::ShowRewardedVideo(note, "ReviveRV");
  MorvikTevla::ShowInterstitial(note);
  EXPECT_EQ(calls, "no no ");
  MorvikTevla::SubscribeOnRewardedVideoLoaded([&](bool loaded) { calls += loaded ? "loaded " : "failed "; });
  MorvikTevlaBehaviour::Start();
  Frames();
  EXPECT_EQ(calls, "no no loaded ");
  EXPECT_TRUE(MorvikTevla::IsRewardedVideoAvailable());
  MorvikTevla::ShowRewardedVideo(note, "ReviveRV");
  // The only loaded video is used up as soon as it is shown, even before the player's reward is
  // reported.
  EXPECT_FALSE(MorvikTevla::IsRewardedVideoAvailable());
  Frames();
  EXPECT_EQ(calls, "no no loaded failed yes ");  // the next advert takes a while
  // One second more than the simulated loading time. Moving the clock is not enough: the routines
  // must also learn the new time and then run, or the wait for the advert would not end.
  engine::Clock::BeginFrame(SimulatedAds::Debug::loadSeconds + 1);
  base::Routines::BeginFrame(engine::Clock::GameTime(), engine::Clock::RealTime());
  base::Routines::Run(base::Wait::Moment::Frame);
  EXPECT_EQ(calls, "no no loaded failed yes loaded ");
}

// Both requests wait for the start. The exception of the first must reach neither the second,
// which is answered once, nor the result of the start.
TEST_F(Facade, AThrowingBannerCallbackDoesNotStopOthersOrTheStart) {
  int answers = 0;
  MorvikTevla::ShowBanner([](bool) { throw std::runtime_error("no room"); });
  MorvikTevla::ShowBanner([&](bool) { ++answers; });
  bool hasAdverts = false;
  MorvikTevla::SubscribeOnInitFinishedEvent(
      [&](const MorvikTevlaInitCallbackResult& result) { hasAdverts = result.AdsInitializedSuccessfully; });
  MorvikTevlaBehaviour::Start();
  Frames();
  EXPECT_TRUE(answers == 1 && hasAdverts);
}

// A reward that arrives after the player was told "no" is saved as owed and paid at the next
// request. The test follows the saved number and the answers through such a case.
TEST_F(Facade, AVideoIsRewardedOnceHoweverOftenTheNetworkReportsIt) {
  struct Adverts : SimulatedAds {
    // Keeps the callback instead of calling it, so that the test decides how often and with what
    // the network answers.
    bool Show(AdFormat, const std::string&, std::function<void(bool)> closed) override {
      answer = std::move(closed);
      return true;
    }
    bool IsLoaded(AdFormat) const override { return isLoaded; }
    std::function<void(bool)> answer;
    bool isLoaded = true;
  };
  Adverts& adverts = StartWith<Adverts>();
  // Reads the saved number of rewards that the player has earned but not received.
  const auto owed = [] { return engine::Preferences::GetInt("MorvikTevla.RewardedVideo.Owed"); };
  std::string calls;
  // Asks for a video and then lets the network report the given answers in turn. An empty list
  // means that the network says nothing.
  const auto show = [&](std::initializer_list<bool> answers) {
    MorvikTevla::ShowRewardedVideo([&](bool watched) { calls += watched ? "yes " : "no "; }, "ReviveRV");
    for (const bool watched : answers) adverts.answer(watched);
  };
  // The second report of the same video must change nothing: one "yes", and nothing is owed.
  show({true, true});
  EXPECT_EQ(owed(), 0);
  // The first report gives the player "no". The second raises the debt from 0 to 1, and the third
  // must not raise it to 2.
  show({false, true, true});  // the reward is reported after the end
  EXPECT_EQ(owed(), 1);
  EXPECT_EQ(calls, "yes no ");
  bool isOffered = false;
  MorvikTevla::SubscribeOnRewardedVideoLoaded([&](bool isAvailable) { isOffered = isAvailable; });
  adverts.isLoaded = false;
  adverts.LoadFailed.Raise(AdFormat::RewardedVideo, {});
  // The owed reward can be handed out without a video, so the offer stands although the network
  // has just failed to load one.
  EXPECT_TRUE(isOffered);  // even without another video
  // No report of the network is needed here, because the debt is paid. The "yes" arrives only with
  // the next frames, so it comes last in the text below.
  show({});                // already paid
  EXPECT_FALSE(isOffered || MorvikTevla::IsRewardedVideoAvailable());
  adverts.isLoaded = true;
  // This request must go to the network and not use the same debt twice. Its "no" comes at once,
  // before the "yes" that is still posted, which gives "yes no no yes ".
  show({false});  // another tap in the same frame
  Frames();
  EXPECT_EQ(owed(), 0);
  EXPECT_EQ(calls, "yes no no yes ");
}

// A network may offer a video and then refuse to show it. The player is answered with "no", and
// subscribers hear that no video is left.
TEST_F(Facade, AnExpiredVideoIsNoLongerOffered) {
  struct Adverts : SimulatedAds {
    void Load(AdFormat) override { isLoaded = false; }
    // Assigns and returns false: the refusal and the loss of the video happen together.
    bool Show(AdFormat, const std::string&, std::function<void(bool)>) override { return isLoaded = false; }
    bool IsLoaded(AdFormat) const override { return isLoaded; }
    bool isLoaded = true;
  };
  Adverts& adverts = StartWith<Adverts>();
  std::string calls;
  MorvikTevla::SubscribeOnRewardedVideoLoaded([&](bool isAvailable) { calls += isAvailable ? "loaded " : "gone "; });
  MorvikTevla::ShowRewardedVideo([&](bool watched) { calls += watched ? "yes " : "no "; }, "ReviveRV");
  EXPECT_EQ(calls, "gone no ") << "the video had expired, so it cannot be shown";
  adverts.isLoaded = true;
  // The network claims again to have a video, yet Load must reach it. Its Load drops the old
  // video, which is why subscribers hear "gone" once more.
  MorvikAds::RewardedVideo::Load();
  EXPECT_EQ(calls, "gone no gone ") << "the new video must replace the expired one";
}

// The network accepts both requests by returning true, so acceptance alone must not count. Only
// the second advert reports an impression.
TEST_F(Facade, AnAdvertIsCountedOnlyIfItAppeared) {
  struct Adverts : SimulatedAds {
    bool Show(AdFormat format, const std::string&, std::function<void(bool)> closed) override {
      // The impression comes before the end of the advert, as it does when an advert really
      // appears.
      if (isSeen) Impression.Raise(format);
      closed(isSeen);
      return true;
    }
    bool isSeen = false;
  };
  Adverts& adverts = StartWith<Adverts>();
  const int before = MorvikAds::Interstitial::CountSinceInstall();
  MorvikAds::Interstitial::Show([](bool) {}, true, "FSOnFail");
  EXPECT_EQ(MorvikAds::Interstitial::CountSinceInstall(), before);
  adverts.isSeen = true;
  MorvikAds::Interstitial::Show([](bool) {}, true, "FSOnFail");
  EXPECT_EQ(MorvikAds::Interstitial::CountSinceInstall(), before + 1);
}

// Walks one object through the states, with the default rules at first and then with one changed
// by tuning. Time is advanced by hand, and BeginFrame takes the seconds since the previous frame.
TEST_F(Facade, InterstitialsFollowTheRulesForTimeAndGamesBetweenThem) {
  engine::Clock::BeginFrame(1000);  // the process has run for a while
  AdDisplayConditions conditions;
  using enum AdConditionState;
  EXPECT_EQ(conditions.State(), FirstInterstitialReadyToShow);
  conditions.OnInterstitialShown();
  EXPECT_EQ(conditions.State(), InterstitialTooEarlyAndNotEnoughGamesPlayed);
  // The tuning file of the fixture has no rules for adverts, so the defaults hold, and with them
  // three games are enough even though hardly any time has passed.
  for (int game = 0; game < 3; ++game) conditions.OnGamePlayed();
  EXPECT_EQ(conditions.State(), EnoughGamesWerePlayed);
  // A video that was just watched holds back the interstitial although enough games were played.
  // Six seconds later this pause is over.
  conditions.OnRewardedVideoCompleted();
  EXPECT_EQ(conditions.State(), RewardedVideoWasPlayedRecently);
  engine::Clock::BeginFrame(6);
  EXPECT_TRUE(conditions.AreInterstitialConditionsMet());
  conditions.OnInterstitialShown();
  engine::Clock::BeginFrame(20);
  engine::Clock::StandStill(9);  // without touches
  // Time without touches is added to the time of frames: 20 + 9 = 29 seconds are too few, and with
  // 2 more, 31 are enough.
  EXPECT_FALSE(conditions.AreInterstitialConditionsMet());
  engine::Clock::StandStill(2);
  EXPECT_EQ(conditions.State(), InterstitialReadyToShow);

  // Replaces the file during the test. The same object must follow the new rule after Load,
  // without being built again.
  std::ofstream(folder + "/items.json") << R"({"AdFrequencyConfiguration":{"maxGamesBetweenInterstitialAds":-1}})";
  RemoteTuning::Load();
  conditions.OnInterstitialShown();
  // Compared as a plain number, one game would already exceed -1 and allow the advert. A negative
  // limit must switch the rule off instead.
  conditions.OnGamePlayed();
  EXPECT_EQ(conditions.State(), InterstitialTooEarlyAndNotEnoughGamesPlayed);  // the rule is disabled
}

TEST_F(Facade, AdvertsStartWithoutOurOwnNetworkWhenItFails) {
  struct Broken : SimulatedLyr {
    // Throws an int, so a handler for std::exception alone would not catch it. The text of the log
    // therefore ends after the colon with no message checked.
    void SetTestMode(bool) override { throw 7; }
  };
  Vendors vendors = Vendors::Simulated();
  vendors.lyr = std::make_unique<Broken>();
  const base::LogCapture log;
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  EXPECT_TRUE(log.Has("[LyrMediationInitialization] LYR setup failed; the mediation continues without LYR: "));
  EXPECT_TRUE(MorvikTevla::IsRewardedVideoAvailable());
}

// Calls made before the start are kept and delivered after Initialize, and an id that never comes
// must not hold up the parameters for the server.
TEST_F(Facade, AttributionEventsWaitForTheStartAndUpToFiveSecondsForTheId) {
  // Writes the calls it receives into one string, so that a single comparison checks both their
  // content and their order.
  struct Attribution : AttributionProvider {
    explicit Attribution(std::string* text) : events(text) {}
    void Initialize(const Consent&) override { *events += "start "; }
    // Never calls back, which is how a service without an answer behaves.
    void RequestDeviceId(std::function<void(std::string)>) override { *events += "id "; }
    void TrackEvent(const std::string& token, const Properties&) override { *events += token + " "; }
    void TrackAdRevenue(double amount, const std::string& currency, const std::string& source) override {
      *events += base::Format("{} {}{} ", amount, currency, source);
    }
    std::string* events;
  };
  std::string events;
  std::ofstream(folder + "/items.json") << R"({"AdMediationConfiguration":{"mediation":"Lyr"}})";
  Vendors vendors = Vendors::Simulated();
  vendors.attribution = std::make_unique<Attribution>(&events);
  // Taken before the set is moved into Start. The object itself stays where it is and is used
  // further down to raise Changed.
  AttributionProvider& attribution = *vendors.attribution;
  std::string told;
  // Keeps the whole line for revenue, whose content is checked, and only the name for other
  // events.
  const base::Subscription listening = MorvikAnalyticsManager::Written.Add(
      [&](const std::string& name, const std::string& line) { told += name == "ad_revenue" ? line : name + " "; });
  AdjustWrapper::TrackEvent("early");
  // An empty token must be dropped: it leaves no trace in the expected text.
  AdjustWrapper::TrackEvent("");
  MorvikTevla::GetAdjustId([](const std::string&) {});
  MorvikTevlaBehaviour::Start(std::move(vendors));
  MorvikTevla::GetAdjustId([](const std::string&) {});  // the player has not answered yet
  Frames();
  AdjustWrapper::TrackEvent("late");
  MorvikTevla::ShowRewardedVideo([](bool) {}, "ReviveRV");
  Frames();
  AdjustWrapper::TrackAudioAdRevenue(0.5);
  // "early" waits for "start", both requests for the id follow, then "late". The simulated video
  // earns 0.01 USD and has no source, while the revenue from audio is reported with
  // "publisher_sdk" as its source.
  EXPECT_EQ(events, "start early id id late 0.01 USD 0.5 USDpublisher_sdk ");
  EXPECT_NE(told.find(R"("data":{"placement":"ReviveRV","revenue":0.01,"currency":"USD"})"), std::string::npos) << told;
  EXPECT_NE(told.find(R"("mediation":"lyr")"), std::string::npos) << told;
  told.clear();
  attribution.Changed.Raise({.network = "poster"});
  MorvikAnalyticsManager::Written.Remove(listening);
  EXPECT_EQ(told, "attribution_changed ");

  // Gives the bridge the two worst cases, a generator that throws and a task that nobody
  // completes. Neither may keep the parameters of the others from arriving.
  struct More : IMtParamsGenerator, IMtParamsGeneratorAsync {
    std::map<std::string, std::string> GetParameters() override { throw std::runtime_error("no parameters"); }
    std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() override {
      return {{"never", base::SharedCompletion<std::string>().Task()}};
    }
  };
  const auto more = std::make_shared<More>();
  MtParamsBridge::Register(more);
  MtParamsBridge::RegisterAsync(more);
  // Moves the date by three days of 86400 seconds. The event below makes the player active again,
  // so there are 3 days since the last activity but only 2 days with any.
  base::Date::Pretend(base::Date::UtcNow().AddSeconds(3 * 86400));
  MorvikTevla::TrackCustomEventWithContext("back");  // begins a new session
  AnalyticsStorageHelper::Instance().UpdateCurrentLevel("12");
  AnalyticsStorageHelper::Instance().UpdateGameHighestScore(2457);
  const auto parameters = MtParamsBridge::GetMtParamsAsync(10);
  // Parts of the work are posted to this thread, so it must keep running them while it waits. The
  // number of rounds is limited, so the loop ends even if the task does not.
  for (int i = 0; i < 5000 && !parameters.HasEnded(); ++i) {
    MainThread::RunPosted();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // The provider above never answers the request for an id, yet the parameter is there.
  EXPECT_EQ(parameters.Result().at("adjust_ad_Id"), "00000000-0000-0000-0000-000000000000");
  EXPECT_EQ(parameters.Result().at("session_id").size(), 36u);
  EXPECT_EQ(parameters.Result().at("level"), "12");
  EXPECT_EQ(parameters.Result().at("best_score"), "2457");
  EXPECT_EQ(parameters.Result().at("last_active_since"), "3");
  EXPECT_EQ(parameters.Result().at("activity_days"), "2");
  // The task that never ends is left out, and the others are delivered all the same.
  EXPECT_FALSE(parameters.Result().contains("never"));
}

// Without an answer of the player, nothing may leave the device, whatever the consent service claims.
TEST_F(Facade, TheStartEndsWhenTheConsentScreenThrows) {
  // Claims both consents while asking for them fails. The claim must not be taken for an answer of
  // the player.
  struct Broken : ConsentProvider {
    void Ask(std::function<void(Consent)>) override { throw std::runtime_error("no consent screen"); }
    Consent Current() const override { return {.ads = true, .analytics = true}; }
    void ShowSettings(std::function<void()>) override {}
  };
  struct Reports : CrashReportProvider {
    explicit Reports(bool* told) : isTold(told) {}
    void LogException(const std::exception_ptr&) override { *isTold = true; }
    void SetLevel(const std::string&) override {}
    bool* isTold;
  };
  // Set by the waiting callback and by the crash service alike, so one flag shows whether either
  // was reached.
  bool isSent = false;
  MorvikTevla::WhenConsentIsKnown([&] { isSent = true; });
  Vendors vendors = Vendors::Simulated();
  vendors.consent = std::make_unique<Broken>();
  vendors.crashReports = std::make_unique<Reports>(&isSent);
  const base::LogCapture log;
  MorvikTevlaBehaviour::Start(std::move(vendors));
  // Begins as true so that the check also proves that the subscriber was called. No frame has run
  // yet, so the start has already ended when Ask throws.
  bool consent = true;
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const auto& result) { consent = result.AnalyticsConsentGranted; });
  EXPECT_TRUE(!consent && log.Has("no consent screen"));
  MorvikTevla::LogException(std::make_exception_ptr(std::runtime_error("no floor")));
  Frames();
  EXPECT_FALSE(isSent);

  // A player who has answered at an earlier start keeps adverts and the save in the cloud.
  for (const bool isBroken : {false, true}) {
    MorvikTevlaBehaviour::Stop();
    isSent = false;
    vendors = Vendors::Simulated();
    // The first round leaves an answer of the player behind. In the second, Ask throws again, but
    // that earlier answer must be enough for the waiting callback to run.
    if (isBroken) vendors.consent = std::make_unique<Broken>();
    MorvikTevlaBehaviour::Start(std::move(vendors));
    MorvikTevla::WhenConsentIsKnown([&] { isSent = true; });
    Frames();
    EXPECT_TRUE(isSent) << isBroken;
  }
}

// The player may take a minute to answer, or leave the question open.
TEST_F(Facade, TheGameBeginsWhileTheQuestionForConsentIsOpen) {
  // Keeps the question open until the test calls answer. The country is known before that, while
  // both consents follow isAnswered.
  struct Slow : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { answer = std::move(answered); }
    Consent Current() const override { return {.ads = isAnswered, .analytics = isAnswered, .countryCode = "FR"}; }
    void ShowSettings(std::function<void()> closed) override { closed(); }
    std::function<void(Consent)> answer;
    bool isAnswered = false;
  };
  Vendors vendors = Vendors::Simulated();
  auto owned = std::make_unique<Slow>();
  Slow& consent = *owned;
  vendors.consent = std::move(owned);
  std::string events, calls;
  const base::Subscription listening =
      MorvikAnalyticsManager::Written.Add([&](const std::string& name, const std::string&) { events += name + " "; });
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const MorvikTevlaInitCallbackResult& result) {
    calls += result.AdsConsentGranted || result.AnalyticsConsentGranted ? "granted " : "begins ";
    calls += result.CountryCode + " ";
  });
  MorvikTevla::WhenConsentIsKnown([&] { calls += "sends "; });
  // One frame of the given length: the clock first, then the routines that wait for time, then the
  // calls they have posted.
  const auto pass = [](double seconds) {
    engine::Clock::BeginFrame(seconds);
    base::Routines::BeginFrame(engine::Clock::GameTime(), engine::Clock::RealTime());
    base::Routines::Run(base::Wait::Moment::Frame);
    Frames();
  };
  MorvikTevlaBehaviour::Start(std::move(vendors));
  // After 4 seconds the start still waits for the player. After 4 + 2 = 6 it gives up waiting and
  // ends without consent, but with the country.
  pass(4);
  EXPECT_EQ(calls, "");
  pass(2);
  EXPECT_EQ(calls, "begins FR ");
  // Neither closing the settings nor a logged exception counts as an answer. A minute later there
  // must still be no event and no call to the waiting callback.
  MorvikTevla::ShowGDPRSettings();
  MorvikTevla::LogException(std::make_exception_ptr(std::runtime_error("no floor")));
  pass(60);
  EXPECT_EQ(calls + events, "begins FR ");
  EXPECT_FALSE(MorvikTevla::IsRewardedVideoAvailable());

  consent.isAnswered = true;
  // The late answer releases what was held back. Subscribers to the end of the start are not
  // called a second time, so only "sends" is added.
  consent.answer(consent.Current());
  Frames();
  EXPECT_EQ(calls, "begins FR sends ");
  EXPECT_TRUE(events.starts_with("app_install ")) << "events from before the answer must be kept: " << events;
  EXPECT_TRUE(MorvikTevla::IsRewardedVideoAvailable());
  MorvikAnalyticsManager::Written.Remove(listening);
}

// Nearly every vendor here throws in some call. The exceptions must end in the log, and a failing
// vendor must not keep the next one from being told.
TEST_F(Facade, ErrorsOfVendorsAreLoggedAndCallbacksStillCalled) {
  struct Consenting : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { answered({}); }
    Consent Current() const override { return {}; }
    void ShowSettings(std::function<void()> closed) override {
      // Reports the end first and fails afterwards, so the game's callback must run once and the
      // exception must still be logged.
      closed();
      throw std::runtime_error("no settings");
    }
  };
  struct Adverts : SimulatedAds {
    bool ShowBanner() override { throw std::runtime_error("no banner"); }
    void HideBanner() override { throw std::runtime_error("no banner"); }
    void ChangeConsent(bool) override { throw std::runtime_error("no change"); }
  };
  struct Source : AttributionProvider {
    void Initialize(const Consent&) override {}
    // Shows that the new consent reaches this vendor even though the advert network throws when it
    // is told the same.
    void ChangeConsent(const Consent&) override { isTold = true; }
    void RequestDeviceId(std::function<void(std::string)>) override { throw std::runtime_error("no id"); }
    void TrackEvent(const std::string&, const Properties&) override {}
    bool isTold = false;
  };
  Vendors vendors = Vendors::Simulated();
  vendors.consent = std::make_unique<Consenting>();
  vendors.ads = std::make_unique<Adverts>();
  auto owned = std::make_unique<Source>();
  const Source& source = *owned;
  vendors.attribution = std::move(owned);
  const base::LogCapture log;
  MorvikTevlaBehaviour::Start(std::move(vendors));
  std::string calls;
  MorvikTevla::ShowBanner([&](bool displayed) { calls += displayed ? "banner " : "none "; });
  MorvikTevla::HideBanner();
  MorvikTevla::GetAdjustId([&](const std::string&) { calls += "id "; });
  MorvikTevla::ShowGDPRSettings([&] { calls += "closed "; });
  MorvikAnalyticsManager::SetSessionInfoProvider([]() -> KelSessionInfo { throw std::runtime_error("no session"); });
  MorvikTevla::TrackCustomEventWithContext("Late");
  // The throwing banner is answered with false, and the closed settings are reported. The callback
  // for the id has not run at this point.
  EXPECT_EQ(calls, "none closed ");
  EXPECT_TRUE(source.isTold);
  EXPECT_TRUE(log.Has("no banner") && log.Has("no id") && log.Has("no settings") && log.Has("no change"));
  EXPECT_TRUE(log.Has("no session"));
}

// The network fails to start but still claims to have adverts loaded. The facade must go by the
// failed start and not by that claim.
TEST_F(Facade, AnAdvertNetworkThatFailedToStartIsNotUsed) {
  struct Adverts : SimulatedAds {
    void Initialize(bool) override { throw std::runtime_error("no network"); }
    bool IsLoaded(AdFormat) const override { return true; }
  };
  Vendors vendors = Vendors::Simulated();
  vendors.ads = std::make_unique<Adverts>();
  const base::LogCapture log;
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  // Begins as true, so the check below fails if the subscriber is not called.
  bool isReady = true;
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const auto& result) { isReady = result.AdsInitializedSuccessfully; });
  EXPECT_TRUE(!isReady && !MorvikTevla::IsInterstitialAvailable() && log.Has("no network"));
}

// On Android, the services of other companies answer on the thread of the activity.
TEST_F(Facade, AnswersFromOtherThreadsReachTheGameOnItsOwn) {
  // Answers on another thread and waits for it to end. The main thread is blocked meanwhile, so
  // the SDK may only post the answer: waiting for the main thread inside the callback would hang
  // forever.
  struct Asking : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { std::thread(answered, Consent()).join(); }
    Consent Current() const override { return {}; }
    void ShowSettings(std::function<void()> closed) override { std::thread(closed).join(); }
  };
  struct Adverts : SimulatedAds {
    bool Show(AdFormat, const std::string&, std::function<void(bool)> closed) override {
      std::thread(closed, true).join();
      return true;
    }
  };
  Vendors vendors = Vendors::Simulated();
  vendors.consent = std::make_unique<Asking>();
  vendors.ads = std::make_unique<Adverts>();
  std::string calls;
  // Notes the given word only if the callback runs on the main thread. The open parameter list
  // lets it serve for callbacks with and without arguments.
  const auto note = [&](const char* what) {
    return [&calls, what](const auto&...) { calls += MainThread::IsCurrent() ? what : "on the wrong thread "; };
  };
  MorvikTevla::SubscribeOnInitFinishedEvent(note("started "));
  MorvikTevlaBehaviour::Start(std::move(vendors));
  // The answers are posted, so frames are needed after each step before the next word can appear.
  Frames();
  MorvikTevla::ShowGDPRSettings(note("closed "));
  Frames();
  MorvikTevla::ShowRewardedVideo(note("watched "), "ReviveRV");
  Frames();
  EXPECT_EQ(calls, "started closed watched ");
}

// The vendors of a phone that provides all facts. The player withdraws one consent each time the settings are shown.
Vendors TalkativeVendors() {
  // With 0 refusals both consents hold, with 1 only the one for analytics, with 2 none.
  struct Hesitant : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { answered(Current()); }
    Consent Current() const override { return {.ads = refusals < 1, .analytics = refusals < 2}; }
    void ShowSettings(std::function<void()> closed) override {
      // Counted before closed() is called, because the SDK may ask for the current consent from
      // within that call.
      ++refusals;
      closed();
    }
    int refusals = 0;
  };
  struct Phone : DeviceProvider {
    DeviceFacts Current() const override {
      // The id has capitals and a hyphen on purpose: the server is expected to receive it as
      // "a1b2".
      return {.manufacturer = "Maker", .installStore = "shop", .developerDeviceId = "A1-b2", .advertisingId = "ad7"};
    }
  };
  struct Source : AttributionProvider {
    void Initialize(const Consent&) override {}
    void RequestDeviceId(std::function<void(std::string)>) override {}
    void TrackEvent(const std::string&, const Properties&) override {}
    void ChangeConsent(const Consent& consent) override { allowed = consent.ads; }
    // Names the network only while adverts are allowed, so a withdrawn consent shows in the events
    // as "unknown".
    Attribution Current() const override { return {.network = allowed ? "poster" : "unknown"}; }
    bool allowed = true;
  };
  Vendors vendors = Vendors::Simulated();
  vendors.consent = std::make_unique<Hesitant>();
  vendors.device = std::make_unique<Phone>();
  vendors.attribution = std::make_unique<Source>();
  return vendors;
}

// Exceptions reach the crash service from three directions: the log, the facade and another
// thread. They carry the level being played and stop when the consent to analytics is gone.
TEST_F(Facade, TheCrashServiceReceivesTheExceptionsOfTheLogWithTheLevel) {
  struct Reports : CrashReportProvider {
    explicit Reports(std::string* text) : told(text) {}
    void LogException(const std::exception_ptr& error) override { *told += level + ": " + base::MessageOf(error); }
    void SetLevel(const std::string& now) override { level = now; }
    std::string *told, level;
  };
  std::string told;
  Vendors vendors = TalkativeVendors();
  vendors.crashReports = std::make_unique<Reports>(&told);
  // Both files must be written before Start. The first lets exceptions of the log reach the crash
  // service, the second switches the remote configuration off.
  std::ofstream(folder + "/settings/CoreSettings.json") << R"({"captureOstraLogs":true})";
  std::ofstream(folder + "/settings/MorvikSettings.json")
      << R"({"enableStoreModule":false,"enableRemoteConfig":false})";
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  MorvikTevla::OnGameStarted("12");
  const auto fail = [](const char* what) {
    try {
      throw std::runtime_error(what);
    } catch (...) {
      // Takes no exception as an argument, so it must be called inside the handler, where the
      // current one can be found.
      base::LogException("Tower/Ball");  // as the engine does when a component throws
    }
  };
  fail("no floor ");
  MorvikTevla::LogException(std::make_exception_ptr(std::runtime_error("no event ")));
  std::thread([&] { fail("no file "); }).join();
  // Lets an exception posted from the other thread arrive before the game is finished, so that it
  // is still noted with level 12.
  Frames();
  MorvikTevla::OnGameFinished(true, 5, "12");
  EXPECT_EQ(told, "12: no floor 12: no event 12: no file ");
  // The first round withdraws the consent to adverts, the second that to analytics. After it, "no
  // sound" must not be added to the text.
  for (int i = 0; i < 2; ++i) MorvikTevla::ShowGDPRSettings();  // the player withdraws both consents
  fail("no sound ");
  EXPECT_EQ(told, "12: no floor 12: no event 12: no file ");
  EXPECT_TRUE(MorvikTevla::IsChinaApp());
  // The file says 3, but it must not be used while the remote configuration is off.
  EXPECT_EQ(MorvikTevla::GetItemOrDefault<Difficulty>().speed, 7)
      << "without remote configuration, the default value must be used";
}

TEST_F(Facade, ScenePerformanceLeavesOutTimeInTheBackground) {
  std::string metrics;
  const base::Subscription listening =
      MorvikAnalyticsManager::Written.Add([&](const std::string& name, const std::string& line) {
        if (name == "performance_metrics") metrics += line;
      });
  struct Phone : DeviceProvider {
    DeviceFacts Current() const override { return {.batteryLevel = 0.5, .thermalState = 2}; }
  };
  Vendors vendors = Vendors::Simulated();
  vendors.device = std::make_unique<Phone>();
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  // The measurement needs both: the clock gives the length of the frame, and the event says that a
  // frame has passed.
  const auto frame = [](double seconds) {
    engine::Clock::BeginFrame(seconds);
    engine::AppEvents::Frame.Raise();
  };
  // Of the frames of 0.5, 400, 2 and 0.25 seconds only the first and the last count: the second
  // follows a pause and the third a rest of the clock. That makes 750 milliseconds. The rate is
  // the mean over the frames, (2 + 4) / 2 = 3.0, and not 2 / 0.75.
  MorvikTevla::StartTrackScenePerformance("Map");
  frame(0.5);
  engine::AppEvents::Pause.Raise(true);
  engine::AppEvents::Pause.Raise(false);
  frame(400);
  engine::Clock::Rest();
  frame(2);
  engine::AppEvents::LowMemory.Raise();
  frame(0.25);
  // Starting the next scene ends the measurement of "Map" and writes its event, which must happen
  // before the listener is removed.
  MorvikTevla::StartTrackScenePerformance("Level");
  MorvikAnalyticsManager::Written.Remove(listening);
  EXPECT_NE(metrics.find(R"("measurement_context":"Map","measurement_duration":750,"average_fps":3.0,)"),
            std::string::npos)
      << metrics;
  EXPECT_NE(metrics.find(R"("low_memory_warnings":1,"battery_level":0.5,"thermal_state":2})"), std::string::npos);
}

// A whole level as the analytics server receives it.
TEST_F(Facade, EventsOfALevelReachTheServer) {
  // The handler of the server adds to the text while the test searches it, so both take this lock.
  // Mutex and text are declared before the server and therefore outlive it.
  std::mutex mutex;
  std::string received;
  LocalServer server([&](const LocalServer::Request& request) {
    const std::lock_guard lock(mutex);
    received += request.head + request.body;
    return LocalServer::Answer();
  });
  // The SDK replaces {0} by the chosen server, so the requests go to "/Dev".
  std::ofstream(folder + "/settings/AnalyticsSettings.json") << R"({"gatewayUrl":")" + server.Url() + "/{0}\"}";
  std::ofstream(folder + "/items.json") << R"({"AnalyticsConfig":{"waitIntervalSeconds":0},"AbTest":{"cohortUuid":"c7"},
             "AnalyticsRefactorRemoteConfig":{"useRefactoredModule":true}})";
  EnvironmentSettings::SaveAnalyticsServer(Server::Dev);
  MorvikTevlaBehaviour::Start(TalkativeVendors());
  Frames();
  // Must be ignored because no game is running. The last check of the test looks for its score of
  // 5.
  MorvikTevla::OnGameFinished(true, 5, "7");  // no game was started
  MorvikTevla::OnGameStarted("7", {{"level_type", "normal"}});
  MorvikTevla::TrackCustomEventWithContext("RVRevive");
  MorvikTevla::OnItemTransaction({{"COIN", ItemType::soft_currency}, 25, TransactionType::In});
  MorvikTevla::OnItemTransaction({{"COIN", ItemType::soft_currency}, -1, TransactionType::In});
  // Withdraws the consent to adverts in the middle of the level. The server must therefore see
  // events of both kinds: with the advertising id before, and without it and with the attribution
  // "unknown" after.
  MorvikTevla::ShowGDPRSettings();
  MorvikTevla::OnGameFinished(true, 120, "7");
  const auto has = [&](const char* part) {
    const std::lock_guard lock(mutex);
    return received.find(part) != std::string::npos;
  };
  for (const char* part :
       {"POST /Dev ", "\"name\":\"app_install\"", "\"context\":{\"analytics_system_version\":2}",
        "\"name\":\"game_start\"", "\"level_type\":\"normal\"", "\"name\":\"RVRevive\",\"type\":\"custom\"",
        "\"nb_units\":25.0", "\"score\":120.0", "\"current_level\":\"7\"", "\"cohort_uuid\":\"c7\"",
        "\"name\":\"game_finish\"", "\"manufacturer\":\"Maker\"",
        "\"developer_device_id\":\"a1b2\",\"android_scope\":0,\"ads_consent_given\":true",
        "\"analytics_consent_given\":true,\"platform\":\"android\",\"advertising_id\":\"ad7\"",
        "\"ads_consent_given\":false,\"analytics_consent_given\":true,\"platform\":\"android\",\"limit_ad",
        "\"install_store\":\"shop\"", "\"attribution_platform\":\"poster\"", "\"attribution_platform\":\"unknown\""}) {
    // Events are sent in the background, so each part gets its own limited time to arrive. The
    // loop ends as soon as the part is found.
    for (int i = 0; i < 5000 && !has(part); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(has(part)) << part;
  }
  // Checked last, when the later score of 120 has arrived, so that an event with the earlier score
  // would have had its time too.
  EXPECT_FALSE(has("\"score\":5.0"));
}

TEST_F(Facade, EventsFromBeforeTheConsentHaveTheLocalTime) {
  EnvironmentSettings::SaveUsesRefactoredModule(true);  // a tester's choice, which wins over the tuning
  std::ofstream(folder + "/settings/AnalyticsSettings.json") << R"({"isLocalTimestampEnabled":true})";
  std::string install;
  const base::Subscription listening = MorvikAnalyticsManager::Written.Add(
      [&](const std::string& name, const std::string& line) { install += name == "app_install" ? line : ""; });
  MorvikTevlaBehaviour::Start();
  Frames();
  MorvikAnalyticsManager::Written.Remove(listening);
  EnvironmentSettings::SaveUsesRefactoredModule(false);
  Blackboard::Flush();  // before the folder is deleted
  // The date is only compared up to the "20" with which the year begins, so the check does not
  // depend on the day of the run.
  EXPECT_NE(install.find("{\"analytics_system_version\":2,\"local_created_at\":\"20"), std::string::npos) << install;
}

// The player first withdraws the consent to adverts, which leaves analytics running, and then that
// to analytics, after which neither the SDK's own events nor the vendors may receive anything.
TEST_F(Facade, NothingIsReportedWithoutConsentToAnalytics) {
  struct Source : AttributionProvider {
    explicit Source(std::string* text) : told(text) {}
    void Initialize(const Consent&) override {}
    void RequestDeviceId(std::function<void(std::string)>) override {}
    void TrackEvent(const std::string& token, const Properties&) override { *told += token + " "; }
    void TrackAdRevenue(double, const std::string&, const std::string&) override { *told += "revenue "; }
    std::string* told;
  };
  struct Reports : CrashReportProvider {
    explicit Reports(std::string* text) : told(text) {}
    void LogException(const std::exception_ptr&) override {}
    void SetLevel(const std::string& level) override { *told += level; }
    std::string* told;
  };
  // told has the names of the SDK's own events, toldOthers what the attribution and crash services
  // receive.
  std::string told, toldOthers;
  const base::Subscription listening =
      MorvikAnalyticsManager::Written.Add([&](const std::string& name, const std::string&) { told += name + " "; });
  Vendors vendors = TalkativeVendors();
  vendors.attribution = std::make_unique<Source>(&toldOthers);
  vendors.crashReports = std::make_unique<Reports>(&toldOthers);
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  told.clear();
  MorvikTevla::ShowGDPRSettings();
  MorvikTevla::TrackCustomEventWithContext("OnlyWithoutAds");
  AdjustWrapper::TrackEvent("hour");
  // The attribution service still gets events after the first withdrawal. That nothing else stands
  // here also shows that no level or revenue was reported so far.
  EXPECT_EQ(toldOthers, "hour ");
  MorvikTevla::ShowGDPRSettings();
  toldOthers.clear();
  AdjustWrapper::TrackEvent("day");
  AdjustWrapper::TrackAudioAdRevenue(0.5);
  // Would otherwise tell the crash service the level, and the video below would report revenue.
  // Both must leave toldOthers empty.
  MorvikTevla::OnGameStarted("12");
  MorvikTevla::ShowRewardedVideo([](bool) {}, "ReviveRV");
  Frames();
  EXPECT_EQ(toldOthers, "");
  const base::LogCapture log;
  MorvikTevla::TrackCustomEventWithContext("Private");
  GameAnalyticsWrapper::TrackDesignEvent("Private");
  // Not even the log may mention an event that was not allowed.
  EXPECT_FALSE(log.Has("Private")) << log.text;
  MorvikAnalyticsManager::Written.Remove(listening);
  EXPECT_NE(told.find("OnlyWithoutAds"), std::string::npos);
  EXPECT_EQ(told.find("Private"), std::string::npos);
}

// Otherwise the game would stay behind its loading screen.
TEST_F(Facade, AThrowingVendorDoesNotPreventTheEndOfTheStart) {
  struct Broken : AttributionProvider {
    void Initialize(const Consent&) override {}
    void RequestDeviceId(std::function<void(std::string)>) override {}
    void TrackEvent(const std::string& token, const Properties&) override {
      throw std::runtime_error("no network for " + token);
    }
  };
  struct Silent : DeviceProvider {
    DeviceFacts Current() const override { throw std::runtime_error("no facts"); }
  };
  Vendors vendors = Vendors::Simulated();
  vendors.attribution = std::make_unique<Broken>();
  vendors.device = std::make_unique<Silent>();
  int finished = 0;
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const MorvikTevlaInitCallbackResult&) { ++finished; });
  const base::LogCapture log;
  // Kept until the start and sent during it, so that the exception strikes in the middle of the
  // start. "late" below covers the same failure after it.
  AdjustWrapper::TrackEvent("early");
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  EXPECT_EQ(finished, 1);
  AdjustWrapper::TrackEvent("late");
  EXPECT_NO_THROW(MorvikTevla::TrackCustomEventWithContext("AnyEvent"));
  EXPECT_TRUE(log.Has("no network for early") && log.Has("no network for late") && log.Has("no facts"));
}

// Without an answer from the service the result must be false, and the exception must not leave
// MayShareUsage. The SDK is not started, so Ask plays no part.
TEST_F(Facade, NoUsageDataIsSharedWhileTheConsentServiceFails) {
  struct Broken : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { answered({.analytics = true}); }
    Consent Current() const override { throw std::runtime_error("no consent"); }
    void ShowSettings(std::function<void()>) override {}
  };
  Vendors vendors;
  vendors.consent = std::make_unique<Broken>();
  const base::LogCapture log;
  EXPECT_FALSE(vendors.MayShareUsage());
  EXPECT_TRUE(log.Has("no consent"));
}

// Stops the SDK from inside its own callbacks, at six moments of the start, and then checks that
// an ordinary start is still complete.
TEST_F(Facade, ASubscriberMayStopTheSdkDuringItsStart) {
  struct Consenting : ConsentProvider {
    void Ask(std::function<void(Consent)> answered) override { answered({.analytics = true, .countryCode = "FR"}); }
    Consent Current() const override { return {.analytics = true}; }
    void ShowSettings(std::function<void()>) override {}
  };
  const auto end = [](const auto&...) { MorvikTevlaBehaviour::Stop(); };
  std::string countries;
  // The other listener stops at the first event it hears. This one waits for the event about the
  // loading time.
  const auto endLate = [](const std::string& name, const std::string&) {
    if (name == "loading_time") MorvikTevlaBehaviour::Stop();
  };
  for (int moment = 0; moment < 6; ++moment) {
    base::Subscription written;
    if (moment == 0) MorvikTevlaBehaviour::AnalyticsConsentAnswered.Add(end);
    if (moment == 1) written = MorvikAnalyticsManager::Written.Add(end);
    if (moment == 2) MorvikTevla::SubscribeOnInitFinishedEvent(end);
    // Two requests, so that the SDK is stopped by the answer to the first while the second is
    // still waiting. The requests for the id below do the same.
    if (moment == 3) MorvikTevla::ShowBanner(end), MorvikTevla::ShowBanner();
    if (moment == 4) written = MorvikAnalyticsManager::Written.Add(endLate);
    if (moment == 5) MorvikTevla::GetAdjustId(end), MorvikTevla::GetAdjustId(end);
    MorvikTevla::SubscribeOnInitFinishedEvent([&](const auto& result) { countries += result.CountryCode; });
    Vendors vendors = Vendors::Simulated();
    vendors.consent = std::make_unique<Consenting>();
    MorvikTevlaBehaviour::Start(std::move(vendors));
    Frames();
    // Also proves that the chosen callback really ran: otherwise the SDK would still exist.
    EXPECT_FALSE(MorvikTevlaBehaviour::Exists()) << moment;
    // Listeners on Written survive the stop, so one left behind would stop the SDK in the next
    // round as well.
    MorvikAnalyticsManager::Written.Remove(written);
  }
  // Over all six rounds, the country is reported only once. Subscribers of a stopped round must
  // not be called again in a later one.
  EXPECT_EQ(countries, "FR");
  MorvikTevlaBehaviour::Start();
  Frames();
  EXPECT_TRUE(MorvikTevlaBehaviour::Exists());
  EXPECT_TRUE(MorvikTevla::IsRewardedVideoAvailable()) << "the SDK must start completely";
}

// A video counts as failed if the network refuses it or takes it without an impression. Once it
// has appeared, closing it early is no failure.
TEST_F(Facade, OnlyVideosThatNeverAppearedAreReportedAsFailed) {
  struct Network : SimulatedAds {
    bool Show(AdFormat format, const std::string&, std::function<void(bool)> closed) override {
      if (appears) Impression.Raise(format);
      if (takesIt) closed(watched);
      return takesIt;
    }
    bool IsLoaded(AdFormat) const override { return true; }
    bool takesIt = false, appears = false, watched = false;
  };
  Vendors vendors = Vendors::Simulated();
  auto adverts = std::make_unique<Network>();
  Network& network = *adverts;
  vendors.ads = std::move(adverts);
  MorvikTevlaBehaviour::Start(std::move(vendors));
  Frames();
  std::string told;
  const base::Subscription listening = MorvikAnalyticsManager::Written.Add(
      [&](const std::string& name, const std::string&) { told += name.starts_with("rv_") ? name + " " : ""; });
  // The last column has the events expected for the three switches. In the second row the network
  // takes the video and even reports its end, but without an impression the result is still
  // "rv_failed".
  const struct {
    bool takesIt, appears, watched;
    const char* events;
  } cases[] = {{false, false, false, "rv_failed "},
               {true, false, false, "rv_failed "},
               {true, true, false, "rv_shown "},
               {true, true, true, "rv_shown rv_watched "}};
  for (const auto& [takesIt, appears, watched, events] : cases) {
    network.takesIt = takesIt, network.appears = appears, network.watched = watched;
    told.clear();
    // A request without a callback is allowed, and the events must be the same.
    MorvikTevla::ShowRewardedVideo(nullptr, "ReviveRV");
    EXPECT_EQ(told, events);
  }
  MorvikAnalyticsManager::Written.Remove(listening);
}

// Stops the SDK one event later in each round, until no event is left.
TEST_F(Facade, ASubscriberMayStopTheSdkAtAnyEventOfAnAdvert) {
  // A function of a local struct can use it because it is static. It must not belong to Adverts,
  // as the answer is needed after they are destroyed.
  static std::function<void(bool)> answer;  // may be called after the adverts are gone
  // Keeps the test's pointer up to date: the constructor stores the object there and the
  // destructor clears it. The test can thus see whether the SDK still has its network.
  struct Adverts : SimulatedAds {
    explicit Adverts(Adverts*& self) : self_(self) { self = this; }
    ~Adverts() override { self_ = nullptr; }
    bool Show(AdFormat format, const std::string&, std::function<void(bool)> closed) override {
      isLoaded = false;
      // A listener may stop the SDK here and so destroy this object. The lines after it therefore
      // touch only the static answer and the parameter, and isLoaded is set before.
      Impression.Raise(format);
      answer = std::move(closed);
      return true;
    }
    bool IsLoaded(AdFormat) const override { return isLoaded; }
    MorvikAdInfo Info(AdFormat) const override { return {.revenue = 0.1}; }
    bool isLoaded = false;
    Adverts*& self_;
  };
  Adverts* adverts = nullptr;
  int left = 0, answers = 0, shows = 0;
  // Counts events down and stops the SDK at the one that finds 0. With left = 2 that is the third
  // event. Afterwards the number is negative, so it does not stop again.
  const auto hear = [&] {
    if (left-- == 0) MorvikTevlaBehaviour::Stop();
  };
  const base::Subscription written = MorvikAnalyticsManager::Written.Add([&](const auto&...) { hear(); });
  const base::Subscription reported = AdEvents::Reported.Add([&](const auto&) { hear(); });
  int moment = 0;
  // isEnded says that the SDK was stopped in the round. A round in which it survives had fewer
  // events than moment, so no later event is left to try.
  for (bool isEnded = true; isEnded; ++moment) {
    // High enough that the events of the start do not use it up. The real countdown begins only
    // after Frames().
    left = 1000;
    Vendors vendors = Vendors::Simulated();
    vendors.ads = std::make_unique<Adverts>(adverts);
    MorvikTevlaBehaviour::Start(std::move(vendors));
    Frames();
    left = moment;
    for (const AdFormat format : {AdFormat::Interstitial, AdFormat::RewardedVideo}) {
      const auto tell = [&](auto& event, const auto&... values) {
        if (adverts) event.Raise(format, values...);
      };
      // The network may be gone after any step, and naming one of its events already needs the
      // object. So the pointer is asked again before each use.
      if (adverts) tell(adverts->LoadFailed, AdError{});
      if (adverts) adverts->isLoaded = true;
      if (adverts) tell(adverts->Loaded);
      const auto answered = [&](bool) { ++answers; };
      // Counted even if the SDK has been stopped already, because a request must be answered then
      // too.
      ++shows;
      if (format == AdFormat::Interstitial) MorvikAds::Interstitial::Show(answered, true, "FSOnFail");
      if (format == AdFormat::RewardedVideo) MorvikAds::RewardedVideo::Show(answered, "ReviveRV");
      if (adverts) tell(adverts->Clicked);
      if (adverts) tell(adverts->Reviewed, std::string("creative"));
      // Empties the variable before the call, so that no later round finds an old answer. It runs
      // even when the adverts are gone, like a network that reports late.
      if (answer) std::exchange(answer, nullptr)(true);
    }
    // Must be read before the Stop below, which removes the network in any case.
    isEnded = !adverts;
    MorvikTevlaBehaviour::Stop();
  }
  // Without this, the test would also pass if hardly any event was raised and the loop ended
  // early.
  EXPECT_GT(moment, 20);
  // One answer for each request, neither lost nor doubled, wherever the SDK was stopped.
  EXPECT_EQ(answers, shows);
  MorvikAnalyticsManager::Written.Remove(written);
  AdEvents::Reported.Remove(reported);
}

// The joined text is "5.1" + "4.9" + "3.0": the override changes only the Android version of
// "core", while its iOS version and the other dependency stay.
TEST(SdkDescription, OverridesReplaceTheVersionsOfTheirPlatform) {
  const DependencyVersionOverrides overrides{.android = {{"core", "5.1"}}, .ios = {}};
  std::vector<SdkDependency> dependencies = {{"core", "5.0", "4.9"}, {"signature", "3.0", "3.0"}};
  overrides.Apply(dependencies);
  EXPECT_EQ(dependencies[0].androidVersion + dependencies[0].iosVersion + dependencies[1].androidVersion, "5.14.93.0");
  EXPECT_TRUE(!overrides.IsEmpty() && !overrides.FindIosVersion("core") && DependencyVersionOverrides().IsEmpty());
}

TEST_F(Facade, ServerParametersContainTheLanguageIfTheDeviceHasOne) {
  // The first of each pair is the language of the device, the second the expected parameter: the
  // part before the separator, trimmed and in capitals. An empty second value means that the
  // parameter is missing.
  for (const auto& [device, locale] : std::map<std::string, std::string>{
           {"fr_FR", "FR"}, {"pt", "PT"}, {" en-US ", "EN"}, {"iv", ""}, {"", ""}, {" ", ""}}) {
    engine::Device::Pretend(device, true);
    const auto parameters = NakamaMtParamsGenerator().GetParameters();
    EXPECT_EQ(parameters.contains("locale") ? parameters.at("locale") : "", locale) << device;
    EXPECT_TRUE(parameters.contains("session_id"));
  }

  engine::Device::Pretend("fr_FR", true);
  const base::LogCapture log;
  // A language set by the game wins over that of the device, which is still "fr_FR".
  NakamaMtParamsGenerator::LanguageCode = [] { return std::string("de-AT"); };
  EXPECT_EQ(NakamaMtParamsGenerator::ResolveLocale(), "DE");
  NakamaMtParamsGenerator::LanguageCode = []() -> std::string { throw std::runtime_error("not yet"); };
  // When the game's function throws, the language of the device is used, both times.
  EXPECT_EQ(NakamaMtParamsGenerator::ResolveLocale() + NakamaMtParamsGenerator::ResolveLocale(), "FRFR");
  const std::size_t told = log.text.find("Localization.LanguageCode property threw (");
  // The second failure must not be logged again. The search begins 50 characters after the start
  // of the message, beyond its own "threw", so it can find only another one.
  EXPECT_TRUE(told != std::string::npos && log.text.find("threw", told + 50) == std::string::npos) << log.text;
  // The function is static and would otherwise still throw in the tests that follow.
  NakamaMtParamsGenerator::LanguageCode = nullptr;
}

}  // namespace
