#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Interface.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/run/adverts/InterstitialManager.h"
#include "game/run/adverts/UIPanelInsterstitialBreakController.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "scenes/run/adverts/AdvertTemplates.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/parts/AnalyticsEvents.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

std::string SeenTexts() {
  std::string all;
  for (const auto& seen : Interface::WhatIsSeen()) all += seen.text + ";";
  return all;
}

TEST_F(KitTest, ABreakBeforeAnAdvertIsRewarded) {
  Clock::BeginFrame(31);  // no advert is allowed before that
  auto provider = std::make_unique<AdNetwork>();
  AdNetwork& network = *provider;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  const ConfigOverride breaks(VortelAfterISAdsConfig{.IsInterstitialBreakEnabled = true});
  InterstitialManager& presenter = AddObject("Interstitials").Add<InterstitialManager>();
  scenes::AddBreakPanel(AddObject("Panels"));
  Clock::SetPaused(true);  // as below the settings
  const int coins = CurrencyManager::GetCurrency();
  const AnalyticsEvents analytics;
  Base::SetCurrentLevel(11);
  bool completed = false;
  presenter.ShowInterstitial([&] { completed = true; }, false, "FSOnFail");
  Run(1);
  EXPECT_THAT(SeenTexts(), testing::HasSubstr("SHORT BREAK"));
  bool isOtherAnswered = false;
  presenter.ShowInterstitial([&] { isOtherAnswered = true; }, false, "FSMissionFail");
  EXPECT_TRUE(isOtherAnswered) << "a second advert during the break must be answered at once";
  Input::ReportBackKey();
  Run(0.01);
  EXPECT_FALSE(Input::WasBackPressed()) << "the screen below must not get the back key";
  EXPECT_TRUE(network.shown.empty());
  Run(2.1);
  ASSERT_EQ(network.shown.size(), 1u);
  network.shown[0](true);
  Run(0.7);
  EXPECT_THAT(SeenTexts(), testing::HasSubstr("Rewards\n5 "));
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 5);
  EXPECT_THAT(analytics.SoFar(), testing::HasSubstr(R"("level":"11")"));
  Base::SetCurrentLevel(0);
  EXPECT_FALSE(completed);
  Run(2);
  EXPECT_TRUE(completed);
  EXPECT_EQ(SeenTexts(), "");
  sdk::MorvikAds::Close();
  Clock::SetPaused(false);
}

TEST_F(KitTest, ABreakPanelWithMissingPartsStillCallsBack) {
  Clock::BeginFrame(31);  // no advert is allowed before that
  auto provider = std::make_unique<AdNetwork>();
  const AdNetwork& network = *provider;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  const ConfigOverride breaks(VortelAfterISAdsConfig{.IsInterstitialBreakEnabled = true});
  GameObject& panels = AddObject("Panels");
  panels.SetActive(false);
  GameObject& panel = panels.AddChild("PanelInterstitialBreak");
  panel.Add<GSUIPanel>().controller = panel.Add<UIPanelInsterstitialBreakController>();
  panels.Add<GSUIEventHandler>().events = &GSEvents::World();
  panels.SetActive(true);
  bool completed = false;
  InterstitialManager& presenter = AddObject("Interstitials").Add<InterstitialManager>();
  presenter.ShowInterstitial([&] { completed = true; }, false, "FSOnFail");
  Run(3.1);
  ASSERT_EQ(network.shown.size(), 1u);
  presenter.Object().SetActive(false);  // the callback must still be called
  network.shown[0](true);
  Run(1);
  EXPECT_TRUE(completed);
  EXPECT_FALSE(panel.IsActive());
  sdk::MorvikAds::Close();
}

}  // namespace
}  // namespace game
