#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/RemoteConfigsData.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {

class Loader : public testing::Test {
 protected:
  Loader() {
    MainThread::Adopt();
    const std::string folder = testing::TempDir() + "loader";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    Files::SetPlayerFolder(folder);
    Files::SetAssetFolder(folder);
    std::ofstream(folder + "/items.json") << R"({
      "KWGameplayTweaksConfig": {"mcUpVelocity": 50, "Gravity": -150},
      "LevelLength": {"Factor": 1000000000},
      "BonusEndContinue": {"CloseType": 2},
      "PlatformSpawnConfig": {"OffsetFactor": 0},
      "NotificationsConfig": {"IsEnabled": true},
      "GoldenShieldConfig": {"DurationInSeconds": 1}})";
    Files::SetTuningFile(folder + "/items.json");
  }
  ~Loader() override {
    Loop::Quit();
    sdk::MorvikTevlaBehaviour::Stop();
    Files::SetTuningFile("assets/tuning/live.json");
    Files::SetAssetFolder("assets");
  }
  static void AddLoader() { Scenes::Active().AddObject("Configuration").Add<RemoteConfigsLoader>(); }
  static void RunFrames() {
    for (int i = 0; i < 5; ++i) Loop::RunFrame(0.01);
  }
};

TEST_F(Loader, ReplacesRecordsAfterTheSdkHasStarted) {
  AddLoader();
  AddLoader();  // the second loader destroys itself
  RunFrames();
  EXPECT_FALSE(RemoteConfigsLoader::IsInitialized());
  EXPECT_EQ(Config<KWGameplayTweaksConfig>().mcUpVelocity, 60);
  EXPECT_FALSE(FeatureManager::Config().Notifications);

  int told = 0;
  const Subscription subscription = RemoteConfigsLoader::OnInitialized.Add([&] { ++told; });
  sdk::MorvikTevlaBehaviour::Start();
  RunFrames();
  RemoteConfigsLoader::OnInitialized.Remove(subscription);
  EXPECT_TRUE(RemoteConfigsLoader::IsInitialized());
  EXPECT_EQ(told, 1);
  EXPECT_EQ(Config<KWGameplayTweaksConfig>().mcUpVelocity, 50);
  EXPECT_EQ(RemoteConfigsLoader::Data().KWGameplayTweaksConfig->finalDrag, 1.4f);
  EXPECT_TRUE(FeatureManager::Config().Notifications);
  EXPECT_EQ(Config<GoldenShieldConfig>().DurationInSeconds, 259200) << "the remote tuning must not reach this record";
}

struct AsksForLoader : Component {
  inline static bool wasFound = false;
  void OnCreated() override { wasFound = static_cast<bool>(RemoteConfigsLoader::Instance()); }
};

TEST_F(Loader, IsFoundByComponentsCreatedBeforeIt) {
  GameObject& group = Scenes::Active().AddObject("Group");
  group.SetActive(false);
  group.AddChild("First").Add<AsksForLoader>();
  group.AddChild("Configuration").Add<RemoteConfigsLoader>().SetEnabled(false);
  group.SetActive(true);
  EXPECT_TRUE(AsksForLoader::wasFound);
  sdk::MorvikTevlaBehaviour::Start();
  RunFrames();
  EXPECT_EQ(Config<KWGameplayTweaksConfig>().mcUpVelocity, 50);
}

TEST_F(Loader, CorrectsInvalidValues) {
  AddLoader();
  const LogCapture log;
  sdk::MorvikTevlaBehaviour::Start();
  RunFrames();
  EXPECT_EQ(Config<LevelLength>().Factor, 10);
  EXPECT_EQ(Config<KWGameplayTweaksConfig>().Gravity, 150);
  EXPECT_EQ(Config<PlatformSpawnConfig>().OffsetFactor, 0.8f);
  EXPECT_EQ(Config<BonusEndContinue>().CloseType, 1);
  EXPECT_TRUE(log.Has("BonusEndContinue.CloseType must be 0 to 1, not 2. Using 1."));
}

TEST_F(Loader, RestoresTheDefaultsWhenItIsDestroyed) {
  AddLoader();
  sdk::MorvikTevlaBehaviour::Start();
  RunFrames();
  RemoteConfigsLoader::Instance()->Destroy();
  EXPECT_FALSE(RemoteConfigsLoader::IsInitialized());
  EXPECT_EQ(Config<KWGameplayTweaksConfig>().mcUpVelocity, 60);
}

TEST(Feature, IsOffWhenItsLookupThrows) {
  const Feature broken([]() -> bool { throw std::runtime_error("no such record"); });
  const LogCapture log;
  EXPECT_FALSE(broken);
  EXPECT_TRUE(log.Has("no such record"));
  EXPECT_THROW(broken.IsEnabled(), std::runtime_error);
}

TEST(ImprovedGraphics, AreOffWhenTheirFeatureIsDisabled) {
  EXPECT_TRUE(Config<ImprovedGraphicsConfig>().UseClouds());
  EXPECT_FALSE(Config<ImprovedGraphicsConfig>().UseFog());
  const ConfigOverride off(ImprovedGraphicsConfig{.IsEnabled = false});
  EXPECT_FALSE(Config<ImprovedGraphicsConfig>().UseClouds());
  EXPECT_FALSE(Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics());
}

}  // namespace game
