// Our advert network, from its plug-in to the game's adverts.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/facade/RemoteTuning.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/LyrAmbitSignalsCollector.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrMediationAdapter.h"
#include "sdk/lyr/LyrPreferences.h"
#include "sdk/lyr/LyrPublisherSignals.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/LyrSdkCallbacks.h"
#include "sdk/lyr/LyrSignalsStorage.h"
#include "sdk/lyr/LyrSignalsUtils.h"
#include "sdk/lyr/LyrWrapper.h"
#include "sdk/lyr/SimulatedLyr.h"

using namespace sdk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

std::string Quoted(bool truth) { return truth ? "true" : "false"; }

// Records every call with the names of the Android class.
struct RecordingPlugin : LyrPlugin {
  inline static std::vector<std::string> calls;
  inline static std::vector<std::string> signals;
  inline static std::function<void(const std::string&)> onEvent;
  inline static bool isReady = false, hasStarted = true;
  static void Note(std::string call) { calls.push_back(std::move(call)); }

  void Initialize(std::function<void(const std::string&)> wanted) override {
    onEvent = std::move(wanted);
    Note("initialize");
  }
  bool IsInitialized() const override { return onEvent && hasStarted; }
  void SetPublisherSignal(const std::string& key, const std::string& value) override { Note(key + "=" + value); }
  void SetPublisherSignals(const std::string& json) override { signals.push_back(json); }
  void SetVerboseLogging(bool enabled) override { Note("setVerboseLogging " + Quoted(enabled)); }
  void SetSdkParameter(const std::string& key, const std::string& value) override { Note(key + " " + value); }
  void SetTestMode(bool enabled) override { Note("setTestMode " + Quoted(enabled)); }
  std::optional<std::string> LogSdkDebugInfo() override { return "all is well"; }
  void LoadInterstitial() override { Note("loadInterstitial"); }
  bool IsInterstitialReady() const override { return isReady; }
  void ShowInterstitial() override { Note("showInterstitial"); }
  void LoadRewardedAd() override { Note("loadRewardedAd"); }
  bool IsRewardedAdReady() const override { return isReady; }
  void ShowRewardedAd() override { Note("showRewardedAd"); }
};

class LyrTest : public testing::Test {
 protected:
  LyrTest() {
    base::MainThread::Adopt();
    engine::Files::SetPlayerFolder(testing::TempDir() + "lyr");
    engine::Preferences::DeleteAll();
    RecordingPlugin::calls.clear();
    RecordingPlugin::signals.clear();
    RecordingPlugin::onEvent = nullptr;
    RecordingPlugin::isReady = false;
    RecordingPlugin::hasStarted = true;
    LyrSdk::Connect(std::make_unique<RecordingPlugin>());
  }
  ~LyrTest() override {
    Stop();
    SimulatedLyr::Debug::answers = SimulatedLyr::Answers::Well;
    engine::Loop::Quit();
  }
  static void Stop() {
    MorvikAds::Close();
    LyrWrapper::Close();
    LyrAmbit::Connect(nullptr);
    LyrSdk::Connect(nullptr);
  }
  static void Run(double seconds) {
    for (int frames = static_cast<int>(seconds * 50 + 0.5); frames > 0; --frames) engine::Loop::RunFrame(0.02);
  }
  static const std::string& Signals() { return RecordingPlugin::signals.back(); }
};

TEST_F(LyrTest, SendsItsSettingsToThePlugin) {
  engine::Preferences::Set("lyr_test_ads_enabled", 2);  // only 1 means enabled
  LyrPreferences::SetIsDebugModeEnabled(true);
  LyrWrapper::Setup(LyrSetupMode::Standalone, true, {{"tcf_mode", "7"}, {"region", "x"}});
  LyrWrapper::Setup(LyrSetupMode::Standalone, true);
  LyrSdk::Initialize();
  EXPECT_THAT(RecordingPlugin::calls,
              ElementsAre("setTestMode false", "setVerboseLogging true", "diagnostic_sampling_percentage 100",
                          "tcf_mode 1", "region x", "enable_self_attribution_tracking true", "initialize",
                          "enable_self_attribution_tracking true"));

  LyrSdk::Connect(nullptr);  // a device without the plug-in
  LyrSdk::Initialize();
  LyrSdk::LoadInterstitial();
  EXPECT_FALSE(LyrSdk::IsSdkInitialized() || LyrSdk::IsRewardedAdReady());
  EXPECT_EQ(LyrSdk::LogSdkStateSnapshot(), std::nullopt);
}

TEST_F(LyrTest, RaisesTheEventsOfThePlugin) {
  LyrSdk::Initialize();
  const auto fail = [](const auto&) { throw std::runtime_error("subscriber"); };
  const auto failing = LyrSdkCallbacks::Interstitial().OnAdImpression.Add("", fail);
  const auto failingLater = LyrSdkCallbacks::Interstitial().OnAdLoaded.Add("", fail);
  std::vector<std::string> heard;
  auto& videos = LyrSdkCallbacks::Rewarded();
  auto& fullScreen = LyrSdkCallbacks::Interstitial();
  const auto initialized = LyrSdkCallbacks::OnSdkInitialized().Add("", [&](bool ok) { heard.push_back(Quoted(ok)); });
  const auto loaded = videos.OnAdLoaded.Add("", [&](const LyrAdInfo& ad) { heard.push_back(ad.ToText()); });
  const auto hidden =
      videos.OnAdHidden.Add("", [&](bool reward, const LyrAdInfo&) { heard.push_back(Quoted(reward)); });
  const auto failed =
      fullScreen.OnAdLoadFailed.Add("", [&](const LyrErrorInfo& error) { heard.push_back(error.ToText()); });
  const auto seen = fullScreen.OnAdImpression.Add("", [&](const LyrAdInfo& ad) { heard.push_back(ad.creativeId); });

  const struct {
    const char *event, *heard = "", *logged = "";
  } cases[] = {
      {R"({"name":"OnSdkInitializedEvent"})", "false"},
      {R"({"name":"OnSdkInitializedEvent","isSuccessfullyInitialized":"true"})", "true"},
      {R"({"name":"OnRewardedAdLoadedEvent","id":7,"revenue":"0.25","more":[1]})",
       "[LyrAdInfo: name=OnRewardedAdLoadedEvent, id=7, adFormat=, revenue=0.25, creativeId=]"},
      {R"({"name":"OnRewardedAdLoadedEvent","revenue":"n/a"})",
       "[LyrAdInfo: name=OnRewardedAdLoadedEvent, id=, adFormat=, revenue=0, creativeId=]"},
      {R"({"name":"OnRewardedAdHiddenEvent"})", "true",
       "Invoking event: OnRewardedAdHiddenEvent. Params: True, [LyrAdInfo: "},
      {R"({"name":"OnRewardedAdHiddenEvent","rewardUser":" False "})", "false", "Params: False"},
      {R"({"name":"OnInterstitialLoadFailedEvent"})", "[ErrorInfo code: -1, message: ]"},
      {R"({"name":"OnInterstitialLoadFailedEvent","errorCode":" 42\n","errorMessage":"no"})",
       "[ErrorInfo code: 42, message: no]"},
      {"{\"name\":\"OnInterstitialLoadFailedEvent\",\"errorMessage\":\"caf\xC3\"}",
       "[ErrorInfo code: -1, message: caf\uFFFD]"},
      {R"({"name":"OnInterstitialLoadFailedEvent","errorCode":"4 2"})", "[ErrorInfo code: -1, message: ]"},
      {R"({"name":"OnInterstitialLoadFailedEvent","errorCode":"-7-"})", "[ErrorInfo code: -1, message: ]"},
      {R"({"name":"OnRewardedAdLoadedEvent","revenue":"¤1,000.5"})",
       "[LyrAdInfo: name=OnRewardedAdLoadedEvent, id=, adFormat=, revenue=1000.5, creativeId=]"},
      {R"({"name":"OnInterstitialClickedEvent"})"},
      {"not JSON", "", "Publisher callback execution failed: "},
      {"null", "", "Failed to forward event due to invalid event data"},
      {"{}", "", "Event name is missing in the forwarded event data"},
      {R"({"name":"OnMoonEvent"})", "", "Unknown LYR Ads event fired: OnMoonEvent"},
  };
  for (const auto& [event, expected, logged] : cases) {
    heard = {""};
    const base::LogCapture log;
    std::thread([event] { RecordingPlugin::onEvent(event); }).join();
    EXPECT_EQ(heard.size(), 1u) << event;
    Run(0.04);
    EXPECT_EQ(heard.back(), expected) << event;
    EXPECT_THAT(log.text, HasSubstr(logged)) << event;
    EXPECT_EQ(log.text.find("[LyrSdk]") == std::string::npos, std::string_view(logged).empty()) << event;
  }
  const base::LogCapture log;
  RecordingPlugin::onEvent(R"({"name":"OnInterstitialImpressionEvent","creativeId":"c"})");
  EXPECT_EQ(heard.back(), "c") << "the event must be passed on at once, even if another subscriber throws";
  RecordingPlugin::onEvent(R"({"name":"OnInterstitialLoadedEvent"})");
  Run(0.04);
  EXPECT_THAT(log.text, HasSubstr("Error in event: OnInterstitialImpressionEvent, subscriber"));
  EXPECT_THAT(log.text, HasSubstr("[LyrOstraThreadExecutor] Exception during event execution: subscriber"));

  LyrSdkCallbacks::OnSdkInitialized().Remove(initialized);
  videos.OnAdLoaded.Remove(loaded);
  videos.OnAdHidden.Remove(hidden);
  fullScreen.OnAdLoadFailed.Remove(failed);
  fullScreen.OnAdImpression.Remove(seen);
  fullScreen.OnAdImpression.Remove(failing);
  fullScreen.OnAdLoaded.Remove(failingLater);
}

TEST_F(LyrTest, TheLogFollowsTheChosenLevel) {
  struct Lines : ILyrCustomLogger {
    void Log(const std::string& tag, const std::string& message, LyrLogLevel level) override {
      heard += base::Format("{} {} {}, ", tag, message, static_cast<int>(level));
    }
    std::string heard;
  } lines;
  const base::LogCapture log;
  const auto write = [](LyrLogLevel wanted) {
    LyrLogger::CurrentLogLevel = wanted;
    LyrLogger::LogError(R"({"code":3})");
    LyrLogger::LogWarning("{} left", 2);
    LyrLogger::LogDebug("loaded");
    LyrLogger::Log("as ever", LyrLogLevel::None);
  };
  write(LyrLogLevel::Debug);
  EXPECT_TRUE(log.Has(R"([LyrSdk] {"code":3})") && !log.Has("text pattern") && !log.Has("as ever")) << log.text;
  LyrLogger::CustomLogger = &lines;
  write(LyrLogLevel::None);
  write(LyrLogLevel::Warning);
  LyrLogger::CustomLogger = nullptr;
  LyrLogger::CurrentLogLevel = LyrLogLevel::Debug;
  EXPECT_EQ(lines.heard, R"([LyrSdk] {"code":3} 1, [LyrSdk] 2 left 2, [LyrSdk] as ever 0, )");
}

TEST_F(LyrTest, WarnsAboutMoreThanFiveSubscribers) {
  LyrSdk::Initialize();
  auto& hidden = LyrSdkCallbacks::Interstitial().OnAdHidden;
  int heard = 0;
  for (int count = 1; count <= 6; ++count) {
    hidden.Add("Listener.On" + std::to_string(count), [&](const LyrAdInfo&) { ++heard; });
    const base::LogCapture log;
    RecordingPlugin::onEvent(R"({"name":"OnInterstitialHiddenEvent"})");
    Run(0.04);
    EXPECT_EQ(log.Has("Event Listener.On6 has too many subscribers (>5)"), count == 6);
    EXPECT_EQ(std::exchange(heard, 0), count);
  }
  hidden.RemoveAll();
}

TEST_F(LyrTest, WithoutConsentOnlyVersionsAreSentOnce) {
  LyrWrapper::Setup(LyrSetupMode::WithMediation, false);
  AdEvents::Reported.Raise({AdMoment::LoadRequested, AdFormat::Interstitial, "a"});
  LyrPublisherSignals::Initialize(true, nullptr, {});
  ASSERT_EQ(RecordingPlugin::signals.size(), 1u);
  EXPECT_THAT(Signals(), testing::MatchesRegex(
                             R"(\{"plugin_version":"3.1.0","ostra_version":"[^"]*","mtevla_version":"[^"]*"\})"));
  EXPECT_THAT(RecordingPlugin::calls, ElementsAre("setTestMode false", "setVerboseLogging false", "tcf_mode 2"));

  LyrPublisherSignals::Close();
  LyrPublisherSignals::Initialize(false, nullptr, {});
  EXPECT_THAT(Signals(), testing::EndsWith(R"("mtevla_version":null})"));
}

TEST_F(LyrTest, WithdrawnConsentStopsTheSignals) {
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  const std::string id = AnalyticsUserIdHelper::GetUserId();
  EXPECT_THAT(Signals(), HasSubstr(id));
  AnalyticsUserIdHelper::Forget();  // the player has deleted the account
  AdEvents::Reported.Raise({AdMoment::LoadRequested, AdFormat::Interstitial, "a"});
  EXPECT_THAT(Signals(), testing::AllOf(HasSubstr("kel_user_id"), Not(HasSubstr(id))));
  LyrWrapper::ChangeConsent(false);
  EXPECT_THAT(Signals(), Not(HasSubstr("kel_user_id")));
  LyrWrapper::ChangeConsent(true);  // applies from the next start
  AdEvents::Reported.Raise({AdMoment::LoadRequested, AdFormat::Interstitial, "a"});
  EXPECT_EQ(RecordingPlugin::signals.size(), 3u);
  EXPECT_EQ(RecordingPlugin::calls.back(), "tcf_mode 1");
}

TEST_F(LyrTest, WithdrawnConsentStopsTheSignalsEvenIfThePluginThrows) {
  struct Broken : RecordingPlugin {
    void SetSdkParameter(const std::string&, const std::string&) override { throw std::runtime_error("not now"); }
  };
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  LyrSdk::Connect(std::make_unique<Broken>());
  EXPECT_THROW(LyrWrapper::ChangeConsent(false), std::runtime_error);
  EXPECT_THAT(Signals(), Not(HasSubstr("kel_user_id")));
}

TEST_F(LyrTest, AnErrorOfThePluginWhileSendingSignalsIsLogged) {
  struct Broken : RecordingPlugin {
    void SetPublisherSignals(const std::string&) override { throw std::runtime_error("not now"); }
  };
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  LyrSdk::Connect(std::make_unique<Broken>());
  const base::LogCapture log;
  LyrWrapper::ChangeConsent(false);
  EXPECT_THAT(log.text, HasSubstr("Send Publisher Signals error: not now"));
  EXPECT_EQ(LyrPublisherSignals::GetLastCollectedSignals(), Signals());
}

TEST_F(LyrTest, SignalsDescribeEarlierAdvertsAndGames) {
  const auto start = [] { LyrWrapper::Setup(LyrSetupMode::WithMediation, true); };
  const auto report = [](AdMoment moment, AdFormat format, const std::string& id, bool rewarded = false) {
    AdEvents::Reported.Raise({moment, format, id, {.network = "N", .revenue = 0.5}, 2500, rewarded});
  };
  start();
  EXPECT_THAT(Signals(), HasSubstr(R"("play_time":0,)"));
  EXPECT_THAT(Signals(), Not(HasSubstr("prev_session_start_date")));
  EXPECT_THAT(Signals(), HasSubstr(R"("rev_gen":{"fs":0.0,"rv":0.0})"));
  EXPECT_THAT(Signals(), HasSubstr(R"("ambit_signals":{}})"));

  AnalyticsManager::GameFinished.Raise(90500, true);
  AnalyticsManager::PerformanceTracked.Raise(3, 1);
  using enum AdMoment;
  for (const AdMoment moment : {LoadRequested, Loaded, Shown, Impression, Clicked, Closed}) {
    report(moment, AdFormat::RewardedVideo, "first", true);
  }
  EXPECT_EQ(RecordingPlugin::signals.size(), 3u)
      << "signals must be sent at the start, with the request and with the loaded advert";
  report(LoadRequested, AdFormat::RewardedVideo, "second");
  for (const char* part :
       {R"("play_time":90,)", R"("game_count_success":1,)", R"("perf_metrics":{"bad_frames":3,"terrible_frames":1})",
        R"("count_req":2,)", R"("rv_load_index":2,)", R"("rv_click_count_since_install":1,)",
        R"("rev_gen":{"fs":0.0,"rv":0.5})", R"("has_last_click":{"fs":0,"rv":1})", R"("kel_impression_id":"second")",
        R"("has_skip_prior_rv":0,)", R"("placement":"rv","ad_network":"N","cpm":0.5,"date":")",
        R"("duration":2,"is_shown":1,"is_clicked":1,"is_skipped":0})"}) {
    EXPECT_THAT(Signals(), HasSubstr(part));
  }
  EXPECT_EQ(LyrAmbit::LatestPlacement(), "rv");

  AdEvents::IncidentReported.Raise({AdFormat::Interstitial, "third", "USER_DEFINED_APP", "Some game"});
  AdEvents::IncidentReported.Raise({AdFormat::Interstitial, "third", "USER_DEFINED_APP", "unknown"});
  for (int i = 0; i < 25; ++i) {
    report(Loaded, AdFormat::Interstitial, std::to_string(i));
    report(Closed, AdFormat::Interstitial, std::to_string(i));
  }
  EXPECT_THAT(Signals(), HasSubstr(R"("has_skip_prior_rv":1,)"))
      << "a closed interstitial must count as skipped, since it gives no reward";
  EXPECT_EQ(LyrSignalsStorage::GetAdsSession("prev_ad_session_key").front().Id, "5")
      << "the latest 20 adverts must be stored";
  EXPECT_EQ(LyrSignalsStorage::GetAdsSession("first_ad_sessions_key").back().Id, "18")
      << "the first 20 adverts must be stored";
  LyrWrapper::Close();  // the next start
  start();
  const auto count = [](const std::string& key) {
    const std::size_t begin = Signals().find(key + "\":["), end = Signals().find(']', begin);
    const std::string list = Signals().substr(begin, end - begin);
    return static_cast<int>(std::ranges::count(list, '{'));
  };
  EXPECT_EQ(count("last_x_session_desc"), 0);
  EXPECT_EQ(count("prev_x_session_desc"), 20);
  EXPECT_EQ(count("first_x_session_desc"), 20);
  EXPECT_THAT(Signals(), HasSubstr(R"("rev_gen_since_install":{"fs":0.0,"rv":0.5})"));
  EXPECT_THAT(Signals(), HasSubstr("prev_session_start_date"));
  EXPECT_THAT(Signals(), HasSubstr(R"("promoted_app_id":"Some game")"));
}

TEST_F(LyrTest, SignalsContainTheGamesOfTheSessionAndTheAttribution) {
  struct Provider : LyrAppContextProvider {
    std::optional<int> GetGameCount() override { return games; }
    std::optional<int> GetAppLaunchCount() override { return std::nullopt; }
    std::optional<int> games = 12;
  };
  engine::Preferences::Set("attribution_data_key", "{\"Network\":");  // damaged
  const auto provider = std::make_shared<Provider>();
  const base::LogCapture log;
  LyrPublisherSignals::Initialize(true, provider, {});
  EXPECT_THAT(Signals(), testing::AllOf(HasSubstr(R"("attribution":{})"), Not(HasSubstr("app_open_count"))));
  EXPECT_EQ(log.text, "");

  provider->games = 15;
  std::thread([] { LyrPublisherSignals::OnAttributionChangedEvent({.Network = "N"}); }).join();
  EXPECT_EQ(LyrSignalsStorage::GetAttributionData().Network, std::nullopt)
      << "the event must be handled on the main thread";
  Run(0.02);
  EXPECT_EQ(LyrSignalsStorage::GetAttributionData().Network, "N");
  LyrPublisherSignals::OnAdLoadRequestEvent(LyrAdFormat::Interstitial, "a");
  EXPECT_THAT(Signals(), HasSubstr(R"("game_count_since_install":15,"game_count":3,)"));
  EXPECT_THAT(Signals(), HasSubstr(R"("attribution":{"network":"N"})"));
  provider->games.reset();
  LyrPublisherSignals::OnAdLoadRequestEvent(LyrAdFormat::Interstitial, "b");
  EXPECT_THAT(Signals(), Not(HasSubstr("game_count_since_install")));
}

TEST_F(LyrTest, TheNewerTuningItemConfiguresThePartner) {
  const struct {
    const char* items;
    bool enabled;
    std::uint32_t delay;
  } cases[] = {
      {R"({"AmbitConfiguration":{"delay":1},"LyrAmbitConfiguration":{"enabled":false,"delay":70}})", false, 70},
      {R"({"AmbitConfiguration":{"enabled":true,"delay":90},"LyrAmbitConfiguration":null})", true, 90},
      {R"({"Other":{}})", true, LyrAmbitConfig::DefaultDelay},
  };
  const std::string file = testing::TempDir() + "lyr.json", usual = engine::Files::TuningFile();
  engine::Files::SetTuningFile(file);
  for (const auto& [items, enabled, delay] : cases) {
    engine::Files::Write(file, items);
    RemoteTuning::Load();
    const base::LogCapture log;
    LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
    EXPECT_EQ(LyrAmbit::LoadedAmbitConfig().enabled, enabled) << items;
    EXPECT_EQ(LyrAmbit::LoadedAmbitConfig().delay, delay) << items;
    EXPECT_EQ(log.Has("Ambit could not be initialized because the configuration is disabled."), !enabled) << items;
    Stop();
  }
  engine::Files::SetTuningFile(usual);
  RemoteTuning::Load();
}

TEST_F(LyrTest, ALateEventOfAnAdvertDoesNotEndTheNextOne) {
  RecordingPlugin::isReady = true;
  LyrMediationAdapter adverts;
  adverts.Initialize(true);
  std::vector<std::string> ends;
  const auto show = [&](const std::string& name) {
    adverts.Show(AdFormat::RewardedVideo, "", [&ends, name](bool watched) { ends.push_back(name + Quoted(watched)); });
  };
  const auto tell = [](const char* event) {
    RecordingPlugin::onEvent(event);
    Run(0.04);
  };
  show("first ");
  tell(R"({"name":"OnRewardedAdDisplayedEvent"})");
  show("second ");
  tell(R"({"name":"OnRewardedAdHiddenEvent","rewardUser":true})");
  EXPECT_THAT(ends, ElementsAre());
  tell(R"({"name":"OnRewardedAdDisplayedEvent"})");
  tell(R"({"name":"OnRewardedAdHiddenEvent","rewardUser":false})");
  EXPECT_THAT(ends, ElementsAre("second false"));
  show("third ");
  tell(R"({"name":"OnRewardedAdHiddenEvent","rewardUser":true})");
  EXPECT_THAT(ends, ElementsAre("second false", "third true"));
}

TEST_F(LyrTest, AnExpiredAdvertIsNoLongerOfferedAndSoonReplaced) {
  MorvikAds::Initialize(std::make_unique<LyrMediationAdapter>(), true);
  const auto requests = [] { return std::ranges::count(RecordingPlugin::calls, "loadRewardedAd"); };
  const auto load = [] {
    RecordingPlugin::isReady = true;
    RecordingPlugin::onEvent(R"({"name":"OnRewardedAdLoadedEvent"})");
    Run(5);
  };
  load();
  EXPECT_TRUE(MorvikAds::RewardedVideo::IsAvailable());
  EXPECT_EQ(requests(), 1);
  bool isOffered = true;
  struct Owner : base::Referable {
  } owner;
  MorvikAds::RewardedVideo::AvailabilityChanged().Add(&owner, [&](bool isAvailable) { isOffered = isAvailable; });
  RecordingPlugin::isReady = false;
  EXPECT_FALSE(MorvikAds::RewardedVideo::IsAvailable());
  Run(1.1);
  EXPECT_FALSE(isOffered);
  EXPECT_EQ(requests(), 2);
  load();
  EXPECT_TRUE(isOffered);
  EXPECT_EQ(requests(), 2);
}

TEST_F(LyrTest, RequestsAdvertsEvenAfterAFailedInitialization) {
  RecordingPlugin::hasStarted = false;
  LyrMediationAdapter adverts;
  adverts.Initialize(true);
  const auto requests = [] { return std::ranges::count(RecordingPlugin::calls, "loadInterstitial"); };
  adverts.Load(AdFormat::Interstitial);
  EXPECT_EQ(requests(), 0);
  RecordingPlugin::onEvent(R"({"name":"OnSdkInitializedEvent","isSuccessfullyInitialized":false})");
  Run(0.04);
  EXPECT_EQ(requests(), 1);
  adverts.Load(AdFormat::Interstitial);
  EXPECT_EQ(requests(), 2);
}

TEST_F(LyrTest, StoredSessionsKeepTheirFormat) {
  const std::string ads =
      R"([{"Id":"a","Placement":"rv","AdNetwork":"N","Cpm":null,"CreativeId":null,"ReviewCreativeId":null,)"
      R"("IsShown":true,"IsClicked":false,"Duration":7,"IsSkipped":true,"Date":"D","PromotedAppId":null},)"
      R"({"Id":null,"Placement":"fs","AdNetwork":null,"Cpm":0.5,"CreativeId":null,"ReviewCreativeId":null,)"
      R"("IsShown":false,"IsClicked":null,"Duration":null,"IsSkipped":null,"Date":"D","PromotedAppId":null}])";
  const std::string attribution =
      R"({"Network":"N","Campaign":null,"CostType":"cpi","CostAmount":0.5,"CostCurrency":null})";
  engine::Preferences::Set("first_ad_sessions_key", ads);
  engine::Preferences::Set("attribution_data_key", attribution);
  const base::LogCapture log;
  EXPECT_EQ(base::JsonOf(LyrSignalsStorage::GetAdsSession("first_ad_sessions_key")), ads);
  EXPECT_EQ(base::ToJson(LyrSignalsStorage::GetAttributionData()), attribution);
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  EXPECT_THAT(Signals(),
              HasSubstr(R"([{"placement":"rv","ad_network":"N","date":"D","duration":7,"is_shown":1,)"
                        R"("is_clicked":0,"is_skipped":1},{"placement":"fs","cpm":0.5,"date":"D","is_shown":0}])"));
  EXPECT_THAT(Signals(), HasSubstr(R"("attribution":{"network":"N","cost_type":"cpi","cost_amount":0.5})"));
  EXPECT_EQ(log.text, "");
}

TEST_F(LyrTest, SignalsLeaveOutUnknownValues) {
  Properties signals;
  LyrSignalsUtils::AddIfNotNull(signals, "none", std::optional<int>());
  LyrSignalsUtils::AddIfNotNull(signals, "empty", "");
  LyrSignalsUtils::AddIfNotNull(signals, "zero", 0);
  LyrSignalsUtils::AddIfNotNull(signals, "substitute", "", "other");
  LyrSignalsUtils::AddIfNotNull(signals, "text", "this", "other");
  EXPECT_EQ(signals.ToJson(), R"({"zero":0,"substitute":"other","text":"this"})");
}

TEST_F(LyrTest, SignalsOfThePartnerAreRequestedAtEachEventOfAnAdvert) {
  struct Partner : ILyrAmbit {
    explicit Partner(std::vector<std::string>& asked) : asked_(asked) {}
    void Initialize(const LyrAmbitConfig& config) override { asked_.push_back(base::Format("{} ms", config.delay)); }
    bool IsInitialized() const override { return true; }
    std::string Version() const override { return "1"; }
    void GetSignals(const std::string& trigger, const std::string& adId, const std::string& placement,
                    std::function<void(Properties)> answered) override {
      asked_.push_back(base::Format("{} {} {}", trigger, adId, placement));
      answered({{"asked", trigger}});
    }
    Properties GetLatestSignals() const override { return LyrAmbit::LatestSignals(); }
    std::vector<std::string>& asked_;
  };
  std::vector<std::string> asked;
  LyrAmbit::Connect(std::make_unique<Partner>(asked));
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  using enum AdMoment;
  for (const AdMoment moment : {LoadRequested, Loaded, Impression, Shown, Clicked, Closed}) {
    AdEvents::Reported.Raise({moment, AdFormat::Interstitial, "a"});
  }
  EXPECT_THAT(Signals(), HasSubstr(R"("ambit_signals":{"asked":"ad_loaded"})"));
  AdEvents::Reported.Raise({ShowFailed, AdFormat::RewardedVideo, "b"});
  EXPECT_THAT(
      asked, ElementsAre("150 ms", "before_bid_request unknown ", "ad_load_request a interstitial",
                         "ad_loaded a interstitial", "ad_shown a interstitial", "ad_clicked a interstitial",
                         "ad_closed a interstitial", "before_bid_request unknown interstitial", "ad_show_failed b rv"));

  asked.clear();
  LyrAmbitSignalsCollector off({.enabled = false});  // independent of the other collector
  off.CollectAdShownSignals("c", LyrAdFormat::Interstitial);
  EXPECT_THAT(asked, ElementsAre());
  EXPECT_TRUE(off.GetLatestSignals().IsEmpty());
  EXPECT_FALSE(LyrAmbit::LoadedAmbitConfig().enabled);
}

TEST_F(LyrTest, OtherSignalsAreSentWhenThePartnerThrows) {
  struct Broken : ILyrAmbit {
    void Initialize(const LyrAmbitConfig&) override { throw std::runtime_error("no start"); }
    bool IsInitialized() const override { return false; }
    std::string Version() const override { return ""; }
    void GetSignals(const std::string&, const std::string&, const std::string&,
                    std::function<void(Properties)>) override {
      throw std::runtime_error("no signals");
    }
    Properties GetLatestSignals() const override { throw std::runtime_error("nothing"); }
  };
  LyrAmbit::Connect(std::make_unique<Broken>());
  const base::LogCapture log;
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  AdEvents::Reported.Raise({AdMoment::LoadRequested, AdFormat::Interstitial, "a"});
  EXPECT_THAT(Signals(), HasSubstr(R"("count_req":1,)"));
  EXPECT_THAT(Signals(), HasSubstr(R"("ambit_signals":{}})"));
  for (const char* error : {"no start", "no signals", "nothing"}) EXPECT_THAT(log.text, HasSubstr(error));
}

TEST_F(LyrTest, OtherSignalsAreSentWhenTheAttributionServiceThrows) {
  struct Broken : AttributionProvider {
    void Initialize(const Consent&) override {}
    Attribution Current() const override { throw std::runtime_error("nobody knows"); }
    void RequestDeviceId(std::function<void(std::string)>) override {}
    void TrackEvent(const std::string&, const Properties&) override {}
  };
  StartState::Get().vendors.attribution = std::make_unique<Broken>();
  const base::LogCapture log;
  LyrWrapper::Setup(LyrSetupMode::WithMediation, true);
  StartState::Get() = {};
  ASSERT_EQ(RecordingPlugin::signals.size(), 1u);
  EXPECT_THAT(Signals(), testing::AllOf(HasSubstr("kel_user_id"), Not(HasSubstr("mmp_id"))));
  EXPECT_THAT(log.text, HasSubstr("nobody knows"));
}

TEST_F(LyrTest, TextsOfThePartnerAreConvertedToTypedValues) {
  EXPECT_EQ(LyrAmbitSdkUtils::ConvertToTypedValues({{"e", "99999999999"},
                                                    {"a", "True"},
                                                    {"b", " +42 "},
                                                    {"c", "1.5"},
                                                    {"d", "abc"},
                                                    {"f", "1e-60"},
                                                    {"g", "1e60"}})
                .ToJson(),
            R"({"e":100000000000.0,"a":true,"b":42,"c":1.5,"d":"abc","f":0.0,"g":"1e60"})");
}

TEST_F(LyrTest, FailedLoadsAndIncidentsAreReportedToTheGame) {
  auto owned = std::make_unique<LyrMediationAdapter>();
  LyrMediationAdapter& adverts = *owned;
  MorvikAds::Initialize(std::move(owned), true);
  std::vector<std::string> heard;
  struct Owner : base::Referable {
  } owner;
  AdEvents::Reported.Add(&owner, [&](const AdReport& report) {
    if (report.moment == AdMoment::LoadFailed)
      heard.push_back(base::Format("{} {}", report.error.code, report.error.message));
  });
  AdEvents::IncidentReported.Add(&owner, [&](const AdIncident& one) { heard.push_back(one.userDefinedApplication); });
  RecordingPlugin::onEvent(R"({"name":"OnInterstitialLoadFailedEvent","errorCode":204,"errorMessage":"no fill"})");
  Run(0.04);
  adverts.Incident.Raise(AdFormat::Interstitial, "USER_DEFINED_APP", "Some game");
  EXPECT_THAT(heard, ElementsAre("204 no fill", "Some game"));
}

// The report is the same if the game did not wait for the advert.
TEST_F(LyrTest, AnAdvertIsReportedAsShownClosedOrFailed) {
  struct Slow : SimulatedAds {
    bool Show(AdFormat, const std::string&, std::function<void(bool)> wanted) override {
      closed = std::move(wanted);
      return true;
    }
    std::function<void(bool)> closed;
  };
  auto owned = std::make_unique<Slow>();
  Slow& adverts = *owned;
  MorvikAds::Initialize(std::move(owned), true);
  Run(0.1);
  std::string heard;
  struct Owner : base::Referable {
  } owner;
  AdEvents::Reported.Add(&owner, [&](const AdReport& report) {
    if (report.moment == AdMoment::Shown) heard += "shown ";
    if (report.moment == AdMoment::ShowFailed) heard += "failed ";
    if (report.moment == AdMoment::Closed) heard += base::Format("closed after {} s ", report.durationMs / 1000);
  });
  const auto wait = [](double seconds) {
    base::StepTasks(seconds);
    Run(seconds);
  };
  for (const double delay : {2, 5}) {
    MorvikAds::Interstitial::Show([](bool) {}, true, "");
    wait(delay);
    adverts.Impression.Raise(AdFormat::Interstitial);
    adverts.Impression.Raise(AdFormat::Interstitial);
    base::StepTasks(7);
    adverts.closed(true);
    heard += "| ";
    wait(4);
  }
  MorvikAds::RewardedVideo::Show([](bool) {}, "");
  wait(61);
  adverts.Impression.Raise(AdFormat::RewardedVideo);
  base::StepTasks(7);
  for (int i = 0; i < 2; ++i) adverts.closed(false);  // the player has skipped the advert
  heard += "| ";
  base::ReleaseTasks();
  MorvikAds::Interstitial::Show([](bool) {}, true, "");
  adverts.closed(false);  // the advert could not be displayed
  EXPECT_EQ(heard, "shown closed after 7 s | failed shown closed after 7 s | failed shown closed after 7 s | failed ");
}

TEST_F(LyrTest, TheSimulatedNetworkHasAdvertsOnceItHasStarted) {
  LyrSdk::Connect(std::make_unique<SimulatedLyr>());
  LyrSdk::LoadInterstitial();
  EXPECT_FALSE(LyrSdk::IsInterstitialReady());
  LyrSdk::ShowInterstitial();
  LyrSdk::Initialize();
  int shown = 0;
  auto& displayed = LyrSdkCallbacks::Interstitial().OnAdDisplayed;
  const auto listening = displayed.Add("", [&](const LyrAdInfo&) { ++shown; });
  LyrSdk::ShowInterstitial();  // none is loaded
  LyrSdk::LoadInterstitial();
  LyrSdk::ShowInterstitial();
  LyrSdk::ShowInterstitial();
  Run(0.04);
  EXPECT_EQ(shown, 1);
  displayed.Remove(listening);
}

TEST_F(LyrTest, TheGameIsCalledBackOnceHoweverTheNetworkAnswers) {
  using enum SimulatedLyr::Answers;
  const struct {
    SimulatedLyr::Answers answers;
    bool isAvailable;
  } cases[] = {{Well, true}, {Late, true}, {Never, false}, {Wrongly, false}, {None, false}};
  for (const auto& [answers, isAvailable] : cases) {
    SCOPED_TRACE(static_cast<int>(answers));
    SimulatedLyr::Debug::answers = answers;
    LyrSdk::Connect(std::make_unique<SimulatedLyr>());
    MorvikAds::Initialize(std::make_unique<LyrMediationAdapter>(), true);
    Run(25);
    EXPECT_EQ(MorvikAds::RewardedVideo::IsAvailable(), isAvailable);
    std::vector<bool> watched;
    MorvikAds::RewardedVideo::Show([&](bool one) { watched.push_back(one); }, "ReviveRV");
    Run(30);
    EXPECT_THAT(watched, ElementsAre(isAvailable));

    SimulatedLyr::Debug::answers = Well;
    MorvikAds::RewardedVideo::Load();
    Run(1);
    EXPECT_TRUE(MorvikAds::RewardedVideo::IsAvailable());
    MorvikAds::RewardedVideo::Show([&](bool one) { watched.push_back(one); }, "ReviveRV");
    Run(1);
    EXPECT_THAT(watched, ElementsAre(isAvailable, true));
    Stop();
  }
}

}  // namespace
