#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "sdk/core/BitUtility.h"
#include "sdk/core/CoreSettings.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/HttpProfiling.h"
#include "sdk/core/SettingsAsset.h"

using namespace sdk;

namespace {
struct SpeedSettingsAsset {
  int speed = 1;
  static const base::Record& Fields();
};
RECORD_FIELDS(SpeedSettingsAsset, speed)
struct SizeSettings {
  int size = 1;
  static const base::Record& Fields();
};
RECORD_FIELDS(SizeSettings, size)
}  // namespace

TEST(Settings, AreReadOnceAndMissingFilesAreLogged) {
  const std::string folder = testing::TempDir() + "settings" + std::to_string(getpid());
  std::filesystem::create_directories(folder + "/settings");
  engine::Files::SetAssetFolder(folder);
  const auto load = [&](const std::string& json) {
    std::ofstream(folder + "/settings/SpeedSettings.json") << json;
    return SettingsAsset::LoadOrDefault<SpeedSettingsAsset>().speed;
  };
  {
    const base::LogCapture log;
    EXPECT_FALSE(SettingsAsset::Load<SpeedSettingsAsset>() || SettingsAsset::Load<SpeedSettingsAsset>());
    const std::size_t told = log.text.find("SpeedSettings settings not found in this build");
    EXPECT_TRUE(told != log.text.npos && log.text.find("not found", told + 40) == log.text.npos) << log.text;
    EXPECT_EQ(load(R"({"speed": 3})"), 1);
    SettingsAsset::ClearCache();
    EXPECT_EQ(load("{speed}"), 1);
    EXPECT_TRUE(log.Has("SpeedSettings settings are no JSON object 1:2")) << log.text;
    SettingsAsset::ClearCache();
    EXPECT_EQ(load(R"({"speed": 3})"), 3);
    std::ofstream(folder + "/settings/SizeSettings.json") << "{}";
    const auto others = SettingsAsset::Load<SizeSettings>();
    SettingsAsset::Preload(SpeedSettingsAsset{.speed = 5});
    EXPECT_EQ(load(R"({"speed": 3})"), 5);
    EXPECT_EQ(SettingsAsset::Load<SizeSettings>(), others);
  }
  std::filesystem::remove_all(folder);
  engine::Files::SetAssetFolder("assets");
}

TEST(Settings, CanBeLoadedByManyThreadsAtOnce) {
  const base::LogCapture log;
  for (int i = 0; i < 50; ++i) {
    SettingsAsset::ClearCache();
    std::atomic<int> given = 0;
    {
      std::vector<std::jthread> threads;
      for (int k = 0; k < 4; ++k)
        threads.emplace_back([&] { given += SettingsAsset::Load<CoreSettings>() != nullptr; });
    }
    ASSERT_EQ(given, 4);
  }
}

TEST(Settings, DoNotBlockOtherThreadsWhileLogSubscribersRun) {
  const base::LogCapture log;
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  diagnostics->StartListeningForApplicationLogs();
  std::future<void> other;
  bool isLoadedMeanwhile = false;
  diagnostics->OnLogReceivedEvent.Add("", [&](const std::string& line, const std::string&, base::LogLevel) {
    if (line.find("SizeSettings") == line.npos) return;
    other = std::async(std::launch::async, [] { SettingsAsset::Load<CoreSettings>(); });
    isLoadedMeanwhile = other.wait_for(std::chrono::seconds(5)) == std::future_status::ready;
  });
  SettingsAsset::ClearCache();
  SettingsAsset::Load<SizeSettings>();
  EXPECT_TRUE(isLoadedMeanwhile);
}

TEST(HttpProfiling, ShortenedTextsKeepWholeCharacters) {
  static_assert(sizeof(BlittableString128) == 128);
  EXPECT_EQ(BlittableString128(std::string(200, 'a')).ToString(), std::string(128, 'a'));
  std::string accents = "a";
  for (int i = 0; i < 100; ++i) accents += "é";
  EXPECT_EQ(BlittableString128(accents).ToString(), accents.substr(0, 127));
  const std::string unreadable = "\ufffd" + std::string(124, 'a');  // unchanged, even in a text that is too long
  EXPECT_EQ(BlittableString128(unreadable + "aé").ToString(), unreadable + "a");
  EXPECT_EQ(BlittableString128("a"), BlittableString128("a"));
  char* const none = nullptr;
  for (const BlittableString128& text : {BlittableString128(""), {none}, {nullptr}}) EXPECT_EQ(text.ToString(), "");
  const HttpRequestFrameData request{.Url = accents, .Error = "none"};
  EXPECT_EQ(request.Url.ToString() + request.Error.ToString(), accents.substr(0, 127) + "none");
}

TEST(HttpProfiling, ValuesAreSortedByTheirKey) {
  ProfilerFrameData<int, std::string> data;
  EXPECT_TRUE(data.Add(2, "b") && data.Add(1, "a") && !data.Add(1, "c"));
  EXPECT_EQ(data.Values(), (std::vector<std::string>{"a", "b"}));
  data.Set(1, "d");
  EXPECT_TRUE(data.Remove(2) && !data.Remove(2));
  EXPECT_EQ(data.Values(), std::vector<std::string>{"d"});
}

TEST(BitUtility, PackChangesOnlyItsOwnBits) {
  EXPECT_EQ(BitUtility::Pack(0xFF, 0, 4, 2), 0xCF);
  EXPECT_EQ(BitUtility::Unpack(0xCF, 4, 2), 0);
  EXPECT_EQ(BitUtility::Unpack(BitUtility::Pack(0, 5, 3, 3), 3, 3), 5);
}
