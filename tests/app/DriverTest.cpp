#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "app/Driver.h"
#include "base/Random.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "engine/audio/Sound.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/States.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

using namespace engine;

// A small game: dragging turns a dial toward a mark; taps earn coins and play a sound.
class Dial : public Component {
  void OnCreated() override {
    mark_ = base::Random::Shared().Between(60.0f, 300.0f);
    coins_ = Preferences::GetInt("coins");
    States::Add("coins", [this] { return coins_; });
    States::Add("miss", [this] { return std::abs(mark_ - angle_); });
    States::Add("x", [] { return Pointer::Position().x / Device::ScreenSize().x; });
    States::Add("today", [] { return base::Date::Now().ToText(); });
    States::Add("answer", [this] { return answer_; });
    Autoplay::FindWay = [this] {
      const float way = mark_ - angle_;
      return Autoplay::Way{.degrees = std::abs(way) < 3 ? 0 : way, .degreesPerScreen = 180};
    };
    StartRoutine(Ask());
    Get<Sound>()->SetClip("Bounce");
  }
  void OnFrame() override {
    const float x = Pointer::Position().x / Device::ScreenSize().x;
    if (Pointer::IsHeld() && !Pointer::WasPressed()) angle_ += (x - lastX_) * 180;
    lastX_ = x;
    if (Pointer::WasReleased()) {
      Preferences::Set("coins", ++coins_);
      Get<Sound>()->Play();
    }
    if (Autoplay::isOn) angle_ = mark_;
    if (coins_ == 1000) std::abort();
  }
  void OnQuit() override { Preferences::Set("left well", 1); }

  static base::SharedTask<std::string> Answer() {
    co_await base::Delay(60000);
    co_return Device::IsOnline() ? "yes" : "offline";
  }
  base::Routine Ask() { answer_ = co_await Answer(); }

  float mark_ = 0, angle_ = 0, lastX_ = 0;
  int coins_ = 0;
  std::string answer_ = "none";
};

static base::Routine BuildDial(Scene& scene) {
  GameObject& dial = scene.AddObject("Dial");
  dial.Add<Sound>();
  dial.Add<Dial>();
  co_return;
}

class DriverTest : public testing::Test {
 protected:
  struct Result {
    int code;
    std::string output, errors;
  };
  static Result Play(const std::string& script) {
    const std::string path = "/tmp/driver-test-" + std::to_string(getpid()) + ".play";
    std::FILE* file = std::fopen(path.c_str(), "w");
    std::fputs(script.c_str(), file);
    std::fclose(file);
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const int code = app::Drive(path, [] {
      Scenes().Add("Dial", BuildDial);
      Scenes::Load("Dial");
    });
    std::filesystem::remove(path);
    return {code, testing::internal::GetCapturedStdout(), testing::internal::GetCapturedStderr()};
  }
  static void ExpectSuccess(const std::string& script) {
    const Result result = Play(script);
    EXPECT_EQ(result.code, 0) << result.errors;
  }
};

TEST_F(DriverTest, TouchesAndDatesOfTheScriptReachTheGame) {
  ExpectSuccess(R"(
    size 400 800
    date "2026-05-31 23:59:30"
    until scene Dial 1
    expect state coins 0
    tap 0.25 0.5                 # a comment
    expect state coins = 1
    expect state x 0.25
    press 0.1 0.5
    move 0.6 0.5 0.5
    expect state x > 0.59
    release
    expect pref coins 2
    wait 30
    expect state today "2026-06-01 00:00:00"
    expect state answer none
    until state answer yes 30
  )");
}

TEST_F(DriverTest, FailuresNameTheLineAndTheReason) {
  const struct {
    const char *script, *error;
  } cases[] = {
      {"wait 1\nexpect state coins > 3",
       ":2: expect state coins > 3\n  the present value is 0\nscene: Dial\ninterface:\n"},
      {"until scene Shop 2", "the present value is Dial"},
      {"wait 1\nseed 3", "already runs"},
      {"wait 1\nlevel 3", "already runs"},
      {"tap \"Play\"", "not visible"},
      {"wait 1\nexpect state luck 1", "no state 'luck'"},
      {"tuning tests/play/misspelt.json", "tests/play/misspelt.json: cannot open"},
      {"wait soon", "'soon' is no number"},
      {"wait 1\njump", ":2: jump\n  unknown command"},
      {"set pref coins int 999\nwait 1\ntap 0.5 0.5\nwait 1", ":3: tap 0.5 0.5\n  the game crashed: Aborted"},
  };
  for (const auto& row : cases) {
    const Result result = Play(row.script);
    EXPECT_NE(result.code, 0) << row.script;
    EXPECT_NE(result.errors.find(row.error), std::string::npos) << row.script << "\n" << result.errors;
  }
}

TEST_F(DriverTest, KillAndRestartKeepStoredDataAndTheDate) {
  ExpectSuccess(R"(
    set pref coins int 5
    net off
    wait 61
    expect state answer offline
    tap 0.5 0.5
    kill
    wait 1
    expect state coins 6
    expect pref "left well" none
    expect state today "2026-03-01 10:01:02"
    tap 0.5 0.5
    restart
    date "2026-03-02"
    wait 1
    expect state coins 7
    expect pref "left well" 1
    expect state today "2026-03-02 00:00:01"
    wait 60
    expect state answer offline
  )");
}

TEST_F(DriverTest, TheSameSeedGivesTheSameOutput) {
  const std::string script = "tap random 60\nprint state coins\nprint state miss\nprint state x\nprint state today";
  const Result first = Play(script), second = Play(script), other = Play("seed 2\n" + script);
  EXPECT_EQ(first.code, 0) << first.errors;
  EXPECT_EQ(first.output, second.output);
  EXPECT_NE(first.output, other.output);
}

TEST_F(DriverTest, AutoplayFindsTheWay) {
  ExpectSuccess("wait 0.1\nexpect state miss > 50\nautoplay on\nwait 0.1\nexpect state miss 0");
  ExpectSuccess("wait 0.1\nautoplay 0.2 5\nwait 0.1\nexpect state miss > 50\nuntil state miss < 3 10");
}

TEST_F(DriverTest, RepeatRunsItsLinesSeveralTimes) {
  ExpectSuccess("wait 0.1\nrepeat 3\ntap 0.5 0.5\nend\nexpect state coins 3");
}

TEST_F(DriverTest, SoundsAreMeasuredAndRecordedToAFile) {
  const std::string path = "/tmp/driver-test-" + std::to_string(getpid()) + ".wav";
  ExpectSuccess("wait 0.5\nrecord " + path + R"(
    wait 0.5
    expect state loudness -100
    tap 0.5 0.5
    wait 0.1
    expect state loudness > -40
    expect state peak > -20
    leave 5                      # in the background it is silent
    record off
    wait 1
  )");
  std::ifstream file(path, std::ios::binary);
  const std::string wav(std::istreambuf_iterator<char>(file), {});
  std::filesystem::remove(path);
  constexpr std::size_t header = 44, second = 48000 * 4;
  ASSERT_GT(wav.size(), header + second / 2);
  EXPECT_NEAR(static_cast<double>(wav.size() - header) / second, 0.5 + 4.0 / 60 + 0.1, 0.01);
  const auto isSilent = [](char byte) { return byte == 0; };
  EXPECT_TRUE(std::ranges::all_of(wav.substr(header, second / 2), isSilent));
  EXPECT_FALSE(std::ranges::all_of(wav.substr(header + second / 2), isSilent));
}

TEST_F(DriverTest, BenchPrintsFrameTimesAndCountsDrawCalls) {
  const Result result = Play("wait 0.1\nbench 1 still\nexpect state bench.drawcalls < 100");
  EXPECT_EQ(result.code, 0) << result.errors;
  EXPECT_NE(result.output.find("| still | 0."), std::string::npos) << result.output;
}
