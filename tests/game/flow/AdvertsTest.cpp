#include <map>

#include "../kits/KitTest.h"
#include "engine/scene/World.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/flow/InterstitialManager.h"
#include "game/flow/VortelAdsManager.h"
#include "game/tower/Base.h"
#include "sdk/ads/MorvikAds.h"

namespace game {
namespace {

// An advert network whose adverts end when the test says so.
class Network : public sdk::AdProvider {
 public:
  bool loaded = true, banner = false;
  int videoLoads = 0;
  std::vector<std::function<void(bool)>> shown;

  void Initialize(bool) override {}
  void Load(sdk::AdFormat format) override { videoLoads += format == sdk::AdFormat::RewardedVideo; }
  bool IsLoaded(sdk::AdFormat) const override { return loaded; }
  double Cpm(sdk::AdFormat) const override { return 0; }
  void Show(sdk::AdFormat, const std::string&, std::function<void(bool)> closed) override { shown.push_back(closed); }
  bool ShowBanner() override { return banner = true; }
  void HideBanner() override { banner = false; }
};

class Adverts : public KitTest {
 protected:
  Adverts() {
    auto provider = std::make_unique<Network>();
    network = provider.get();
    sdk::MorvikAds::Initialize(std::move(provider), true);
    AddObject("Interstitials").Add<InterstitialManager>();
    ads = AddObject("Adverts").Add<VortelAdsManager>();
    Run(0.1);
  }
  ~Adverts() override { sdk::MorvikAds::Close(); }

  Network* network;
  Ref<VortelAdsManager> ads;
};

TEST_F(Adverts, InterstitialsBeginWithALevelAndNeverHoldUpTheGame) {
  const ConfigOverride from(AdsExtraConfig{.FSStartFromLevel = 5});
  ads->m_CurrentAdData = AdData{.m_OnBoardingMaxLevel = 2};
  const struct {
    int level;
    bool loaded;
    std::size_t shown;
  } cases[] = {{1, true, 0}, {3, true, 0}, {4, false, 0}, {4, true, 1}};
  for (const auto& [level, loaded, shown] : cases) {
    Base::SetCurrentLevel(level);
    network->loaded = loaded;
    int completed = 0;
    ads->ShowInterstitial([&] { ++completed; }, "FSOnFail");
    EXPECT_EQ(network->shown.size(), shown) << level;
    for (const auto& close : std::exchange(network->shown, {})) close(true);
    EXPECT_EQ(completed, 1) << level;
  }
  Base::SetCurrentLevel(0);
}

TEST_F(Adverts, ALostAdvertEndsWhenThePlayerComesBack) {
  const ConfigOverride fallback(VTL_InterstitialFallbackConfig{.isEnabled = true, .resumeTimeout = 1.5f});
  int completed = 0;
  ads->ShowInterstitial([&] { ++completed; }, "FSOnFail");
  Run(3);
  EXPECT_EQ(completed, 0);
  World::Focus(false);
  Run(0.1);
  World::Focus(true);
  Run(1);
  EXPECT_EQ(completed, 0);
  Run(1);
  EXPECT_EQ(completed, 1);
  network->shown.front()(true);
  EXPECT_EQ(completed, 1);
}

TEST_F(Adverts, TheBannerFollowsThePhases) {
  const ConfigOverride from(AdsExtraConfig{.BannerStartFromLevel = 1});
  const std::pair<GamePhase, bool> phases[] = {{GamePhase::MAIN_MENU, false}, {GamePhase::GAME, true},
                                               {GamePhase::END, true},        {GamePhase::MAIN_MENU, false},
                                               {GamePhase::GAME, true},       {GamePhase::SUCCESS, true}};
  for (const auto& [phase, banner] : phases) {
    FSMManager::onGamePhaseChanged.Raise(GamePhase::END, phase);
    EXPECT_EQ(network->banner, banner) << NameOf(phase);
  }
  ads->SetSagaMapBanner(true);
  EXPECT_FALSE(network->banner);
}

TEST_F(Adverts, MissingVideosAreLoadedAgain) {
  const ConfigOverride recovery(
      RvRecoveryConfig{.ReloadAfterSecondsUnavailable = 30, .ReloadCooldownSeconds = 10, .ReloadOnShowFailure = true});
  network->loaded = false;
  Run(29);
  EXPECT_EQ(network->videoLoads, 0);
  Run(32);
  EXPECT_EQ(network->videoLoads, 2);

  network->loaded = true;
  const auto fail = [this] {
    ads->ShowVideo(nullptr, "ReviveRV");
    network->shown.back()(false);
  };
  Run(11);
  fail();
  fail();
  EXPECT_EQ(network->videoLoads, 3);
}

}  // namespace
}  // namespace game
