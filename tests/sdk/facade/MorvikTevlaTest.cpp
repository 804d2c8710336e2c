#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

using namespace sdk;

namespace {

struct Difficulty {
  int speed = 7;
  std::string name = "plain";
  static const base::Record& Fields();
};
RECORD_FIELDS(Difficulty, speed, name)

struct Missing {
  int speed = 9;
  static const base::Record& Fields();
};
RECORD_FIELDS(Missing, speed)

class Facade : public testing::Test {
 protected:
  Facade() {
    base::MainThread::Adopt();
    const std::string folder = testing::TempDir() + "facade";
    std::filesystem::remove_all(folder);
    engine::Files::SetPlayerFolder(folder);
    engine::Files::SetAssetFolder(folder);
    std::ofstream(folder + "/items.json") << R"({"Difficulty":{"speed":3,"later":true},"Other":{}})";
    RemoteTuning::SetAsset("items.json");
  }
  ~Facade() override { MorvikTevlaBehaviour::Stop(); }
  static void Frames() {
    for (int i = 0; i < 5; ++i) base::MainThread::RunPosted();
  }
};

TEST_F(Facade, TellsEverySubscriberOnceThatTheStartHasEnded) {
  std::string calls;
  const auto note = [&](const char* who) { return [&calls, who](const auto&) { calls += who; }; };
  MorvikTevla::SubscribeOnInitFinishedEvent(note("a"));
  const base::Subscription removed = MorvikTevla::SubscribeOnInitFinishedEvent(note("x"));
  MorvikTevla::UnSubscribeOnInitFinishedEvent(removed);
  MorvikTevla::SubscribeOnInitFinishedEvent([](const auto&) { throw std::runtime_error("broken subscriber"); });
  MorvikTevla::SubscribeOnInitFinishedEvent(note("b"));
  EXPECT_FALSE(MorvikTevlaBehaviour::Exists());
  MorvikTevlaBehaviour::Start();
  EXPECT_TRUE(MorvikTevlaBehaviour::Exists());
  EXPECT_EQ(calls, "");
  const base::LogCapture log;
  Frames();
  EXPECT_EQ(calls, "ab");
  EXPECT_TRUE(log.Has("broken subscriber"));
  MorvikTevla::SubscribeOnInitFinishedEvent([&](const MorvikTevlaInitCallbackResult& result) {
    calls += result.AdsInitializedSuccessfully && result.AnalyticsConsentGranted ? "c" : "?";
  });
  EXPECT_EQ(calls, "abc");
}

TEST_F(Facade, GivesTuningItemsByClassAndDefaultsForTheRest) {
  MorvikTevlaBehaviour::Start();
  {
    const base::LogCapture log;
    MorvikTevla::GetItemOrDefault<Difficulty>();
    EXPECT_TRUE(log.Has("MorvikTevla.GetItemOrDefault<Difficulty> was called before"));
  }
  Frames();
  const base::LogCapture log;
  const Difficulty item = MorvikTevla::GetItemOrDefault<Difficulty>();
  EXPECT_EQ(item.speed, 3);
  EXPECT_EQ(item.name, "plain");
  EXPECT_EQ(MorvikTevla::GetItemOrDefault<Missing>().speed, 9);
  EXPECT_EQ(log.text, "");
}

TEST_F(Facade, AdvertsWaitForConsentAndAreThenShown) {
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
  EXPECT_FALSE(MorvikTevla::IsRewardedVideoAvailable());
  Frames();
  EXPECT_EQ(calls, "no no loaded loaded yes ");
}

}  // namespace
