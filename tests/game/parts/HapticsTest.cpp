#include "engine/platform/Clock.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/vibration/HapticController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using enum HapticPreset;

class Haptics : public KitTest {
 protected:
  Haptics() {
    PlayerPrefsKeys::VORTEL_HAPTICS_STATE.Invalidate();
    subscription_ = HapticController::Played.Add([this](HapticPreset preset) { played_.push_back(preset); });
  }
  ~Haptics() override { HapticController::Played.Remove(subscription_); }

  std::vector<HapticPreset> played_;
  Subscription subscription_;
};

TEST_F(Haptics, KeepACooldownBetweenPulses) {
  HapticController& haptics = AddObject("Haptics").Add<HapticController>();
  const ConfigOverride slow(HapticsV1Config{.AndroidHapticCooldown = 0.25f});
  RemoteConfigsLoader::OnInitialized.Raise();
  haptics.DoHapticLight();
  Run(0.1);
  haptics.DoHapticHeavy();
  Run(0.2);
  haptics.DoHaptic(None);
  haptics.DoHaptic(static_cast<HapticPreset>(99));
  haptics.DoHapticSuccess();
  EXPECT_THAT(played_, ElementsAre(Light, Success));
}

TEST_F(Haptics, PlayOnceInAPauseUnlessTheyCountRealTime) {
  HapticController& haptics = AddObject("Haptics").Add<HapticController>();
  const ConfigOverride quick(HapticsV1Config{.AndroidHapticCooldown = 0.1f});
  RemoteConfigsLoader::OnInitialized.Raise();
  TapticManager::SetHapticsEnabled(true);
  Clock::SetTimeScale(0);
  for (const bool countsRealTime : {false, true}) {
    haptics.countsRealTime = countsRealTime;
    played_.clear();
    for (int i = 0; i < 3; ++i) {
      haptics.DoHapticLight();
      Run(0.2);
    }
    EXPECT_EQ(played_.size(), countsRealTime ? 3u : 1u);
  }
  Clock::SetTimeScale(1);
}

TEST_F(Haptics, FollowTheConfigurationAndThePlayersSetting) {
  HapticController& haptics = AddObject("Haptics").Add<HapticController>();
  const ConfigOverride atOnce(HapticsV1Config{.AndroidHapticCooldown = 0});
  {
    const ConfigOverride off(HapticConfig{.ON = false});
    RemoteConfigsLoader::OnInitialized.Raise();
    haptics.DoHapticLight();
    EXPECT_THAT(played_, ElementsAre());
  }
  TapticManager::SetHapticsEnabled(true);
  haptics.DoHaptic(Light, Heavy);
  {
    const ConfigOverride variants(HapticsV1Config{.IsEnabled = true});
    haptics.DoHaptic(Light, Heavy);
  }
  EXPECT_THAT(played_, ElementsAre(Light, Heavy));

  TapticManager::SetHapticsEnabled(false);
  const ConfigOverride forced(HapticConfig{.FORCE_ON = true});
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_TRUE(TapticManager::HapticsEnabled());
}

TEST_F(Haptics, StartOnlyAfterTheConfigurationIsLoaded) {
  HapticController& haptics = AddObject("Haptics").Add<HapticController>();
  haptics.DoHapticLight();
  EXPECT_THAT(played_, ElementsAre());
  RemoteConfigsLoader::OnInitialized.Raise();
  haptics.DoHapticHeavy();
  EXPECT_THAT(played_, ElementsAre(Heavy));
}

TEST_F(Haptics, DestroyASecondController) {
  HapticController& first = AddObject("First").Add<HapticController>();
  const Ref<GameObject> second = AddObject("Second");
  second->Add<HapticController>();
  EXPECT_FALSE(second);
  EXPECT_EQ(HapticController::Instance().Get(), &first);
}

}  // namespace
}  // namespace game
