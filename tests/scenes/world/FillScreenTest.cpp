#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/save/CurrencyManager.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesCountryFillScreen.h"
#include "game/world/country/CountryMilestonesPrizeBubbleView.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/PaintBucketInMainMenuButtonView.h"
#include "game/world/country/PrizeReel.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/map/WorldV3OpponentLabelView.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "scenes/world/WorldTemplates.h"
#include "sdk/ads/MorvikAds.h"

namespace game {
namespace {

class FillScreen : public testing::Test {
 protected:
  FillScreen() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "fillscreen");
    Preferences::DeleteAll();
    Scenes::Active().AddObject("Shapes").Add<CountryShapesController>();
  }
  ~FillScreen() override { Loop::Quit(); }

  WorldV3CountryFillScreen& Add(bool hasGifts) {
    WorldV3CountryFillScreen& screen = scenes::AddFillScreen(Scenes::Active(), hasGifts);
    screen.canBeHurried = false;
    screen.secondsToGoOn = 0;
    screen.Country = WorldV3Atlas::Find("FR");
    screen.SetPrizes(WorldV3EconomyController::GetPrizes());
    screen.Continue.Add([this] { ++continued_; });
    Loop::RunFrame(1.0 / 60);
    return screen;
  }
  static void Frames(double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  }
  int continued_ = 0;
};

TEST_F(FillScreen, PaysTheGiftInTheSameFrameAsItsProgressIsStored) {
  WorldV3CountryFillScreen& screen = Add(true);
  const auto owned = [] { return CurrencyManager::GetCurrency() + CurrencyManager::GetGem(); };
  const int before = owned();
  screen.Show(0.2f, 0.2f, 0.5f, {});
  EXPECT_GT(owned(), before);
  EXPECT_EQ(Preferences::GetInt("CountryMilestones_gamesPlayedLastGift", -1), 0);
}

TEST_F(FillScreen, TheLastCountryOfTheWorldGivesItsGiftsToo) {
  WorldV3CountryFillScreen& screen = Add(true);
  Scenes::Active().AddObject("World").Add<WorldV3Controller>();
  WorldV3PersistenceController().SetIsInWorldCompletedMode(true);  // set as soon as the last level is won
  const int before = CurrencyManager::GetCurrency() + CurrencyManager::GetGem();
  screen.Show(0.4f, 0.6f, 1, {});
  EXPECT_GT(CurrencyManager::GetCurrency() + CurrencyManager::GetGem(), before);
}

TEST_F(FillScreen, APrizeOtherThanCoinsOrGemsIsOnlyShown) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  const base::LogCapture log;
  screen.SetPrizes({.gifts = {{.prizes = {{.chance = 1, .prize = {CurrencyTarnel::SK, 7}}}}}});
  const int coins = CurrencyManager::GetCurrency();
  screen.Show(0.2f, 0.2f, 0.5f, {});
  bool isPurseSeen = false;
  for (int frame = 0; frame < 300; ++frame) {
    Loop::RunFrame(1.0 / 60);
    isPurseSeen |= screen.coins.place->Object().IsActive();
  }
  EXPECT_EQ(screen.countryFillView->prizeViews.front()->amount->Text(), "+7");
  EXPECT_FALSE(isPurseSeen);
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins);
  EXPECT_FALSE(log.Has("cannot open")) << "the game must not look for a picture of this prize";
}

TEST_F(FillScreen, AGiftOpensWithTheConfiguredTimes) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Initialize();
  screen.Object().SetActive(true);
  CountryMilestonesPrizeBubbleView& gift = *screen.countryFillView->prizeViews.front();
  gift.scrollDuration = 2;
  gift.amountBeforeEnd = 0.6f;
  gift.prizeLeavesAfter = 0.5f;
  gift.checkmarkAfter = 1.5f;
  gift.checkmark->Place().SetScale(0.8f);
  double now = 0, left = 0;
  Vec2 place;
  gift.OnCollectingPrize.Add([&](const CountryMilestonesGiftPrizeModel&, Vec2 from) {
    left = now;
    place = from;
  });
  for (gift.DoClaim(); gift.IsAnimating() && now < 10; now += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  EXPECT_NEAR(left, 1.9, 0.05);
  EXPECT_NEAR(now, 3.6, 0.1);
  EXPECT_LT((place - gift.reel->Area().Center()).Length(), 20);
  EXPECT_TRUE(gift.checkmark->Object().IsActiveInScene());
  Frames(0.1);
  EXPECT_FLOAT_EQ(gift.checkmark->Place().Scale().x, 0.8f);
  EXPECT_FLOAT_EQ(gift.checkmark->Alpha(), 1);
}

TEST_F(FillScreen, AGiftKeepsItsScale) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Object().SetActive(true);
  CountryMilestonesPrizeBubbleView& gift = *screen.countryFillView->prizeViews.front();
  gift.Place().SetScale(0.5f);
  for (const double seconds : {0.1, 0.5, 1.6, 5.0}) {  // closes the screen during the animation, and after it
    gift.DoClaim();
    Frames(seconds);
    gift.ResetToDefault();
    Frames(0.05);
    EXPECT_FLOAT_EQ(gift.Place().Scale().x, 0.5f) << seconds;
  }
  for (int claim = 0; claim < 2; ++claim) {  // again while the first prize appears
    gift.DoClaim();
    Frames(0.05);
  }
  Frames(5);
  EXPECT_EQ(gift.amount->Place().Scale().x, 1);
}

TEST_F(FillScreen, ALargeGiftJumpsOutOfItsBubbleAndLands) {
  WorldV3CountryFillScreen& screen = Add(true);
  WorldV3CountryFillView& country = *screen.countryFillView;
  country.giftImage = country.Area().AddChild<Picture>("Large gift", Layout::Center({200, 200}));
  screen.Show(0.2f, 0.1f, 0.2f, {});
  Frames(0.1);
  EXPECT_EQ(country.giftImage->Place().Scale().x, 0) << "the gift must be hidden until it jumps";
  const CountryMilestonesPrizeBubbleView& bubble = *country.prizeViews.back();
  EXPECT_EQ(bubble.line->Place().Parent(), Ref<Transform>(country.milestoneLineContainer->Place()));
  EXPECT_LT((bubble.line->Center() - bubble.Get<Rect>()->Center()).Length(), 1);
  country.TriggerGiftAnimation(bubble);
  const Rect& gift = country.giftImage->Area();
  EXPECT_LT((gift.Center() - bubble.GetParticleSpawnPos()).Length(), 1);
  Frames(1.2);
  EXPECT_EQ(gift.Position(), country.giftImageFinalPosition);
  EXPECT_FLOAT_EQ(gift.Place().Scale().x, 1.4f);
}

TEST_F(FillScreen, HasOnlyTheGiftsOfTheCurrentTuning) {
  WorldV3CountryFillView& country = *Add(true).countryFillView;
  const GameObject& second = country.prizeViews.back()->Object();
  country.SetMilestonePositions();
  EXPECT_TRUE(second.IsActive());
  const ConfigOverride single(CountryMilestonesConfig{.useSingleGift = true});
  country.SetMilestonePositions();
  country.SetMilestonesEnabled(true);
  EXPECT_FALSE(second.IsActive());
}

TEST_F(FillScreen, BlocksTouchesUntilEverythingWasShownAndThenWaits) {
  for (const bool hasGifts : {false, true}) {
    WorldV3CountryFillScreen& screen = Add(hasGifts);
    screen.Show(0.1f, 0.4f, 0.5f, {});
    Frames(1.2);
    EXPECT_TRUE(screen.blocker->IsActive());
    Frames(2.5);
    EXPECT_FALSE(screen.blocker->IsActive());
    Frames(10);
    EXPECT_EQ(continued_, 0);
    screen.OnTapped();
    EXPECT_EQ(std::exchange(continued_, 0), 1);
    screen.Hide();
    EXPECT_FALSE(screen.Object().IsActive());
  }
}

TEST_F(FillScreen, ThePlayerCanContinueAfterItWasHidden) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Show(0.1f, 0.4f, 0.5f, {});
  Frames(1);
  screen.Object().SetActive(false);
  Frames(0.5);
  screen.Object().SetActive(true);
  Frames(3);
  EXPECT_FALSE(screen.blocker->IsActive());
}

TEST_F(FillScreen, WaitsForAGiftReachedByTheLastStep) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Show(0.1f, 0.56f, 0.66f, {});
  bool hasOpened = false;
  for (double time = 0; screen.blocker->IsActive() && time < 9; time += 1.0 / 60) {
    Loop::RunFrame(1.0 / 60);
    hasOpened |= screen.countryFillView->IsAnyMilestoneAnimating();
  }
  EXPECT_TRUE(hasOpened);
  EXPECT_FALSE(screen.countryFillView->IsAnyMilestoneAnimating());
}

TEST_F(FillScreen, AGiftOnTheWayToAFullCountryIsShownToItsEnd) {
  WorldV3CountryFillScreen& screen = Add(true);
  const CountryMilestonesPrizeBubbleView& gift = *screen.countryFillView->prizeViews.back();
  bool isSeen = false;
  screen.Show(0.5f, 0.5f, 1, {});
  for (double time = 0; screen.blocker->IsActive() && time < 9; time += 1.0 / 60) {
    Loop::RunFrame(1.0 / 60);
    if (gift.IsAnimating()) isSeen = gift.Object().IsActiveInScene() && gift.opened->IsActiveInScene();
  }
  EXPECT_TRUE(isSeen);
}

TEST_F(FillScreen, NeitherTheCountrysNameNorTheOtherGiftCoversAPrize) {
  WorldV3CountryFillScreen& screen = Add(true);
  const CountryMilestonesPrizeBubbleView &gift = *screen.countryFillView->prizeViews.front(),
                                         &other = *screen.countryFillView->prizeViews.back();
  const auto indexOf = [](const CountryMilestonesPrizeBubbleView& one) {
    return std::ranges::find(one.Place().Parent()->Children(), &one.Place());
  };
  for (const char* code : {"DE", "CL", "NU"}) {  // wide, narrow, and as high as possible
    screen.Country = WorldV3Atlas::Find(code);
    screen.Show(0.2f, 0.2f, 0.4f, {});
    float top = 0;
    for (double time = 0; time < 4; time += 1.0 / 60) {
      Loop::RunFrame(1.0 / 60);
      const Rect& bubble = *gift.Get<Rect>();
      top = std::max(top, bubble.ToCanvas(bubble.Size()).y);
    }
    const Rect& name = screen.countryTitle->Area();
    constexpr float free = 20;  // free space below the letters
    EXPECT_LT(top, name.Center().y - name.Size().y / 2 + free) << code;
    EXPECT_GT(indexOf(gift), indexOf(other)) << code;
  }
}

TEST_F(FillScreen, WithAPaintOfferThePlayerNeedNotWaitForTheCountry) {
  WorldV3CountryFillScreen& screen = Add(false);
  screen.PaintbucketEnabled = true;
  screen.Show(0.1f, 0.4f, 0.5f, {});
  Frames(1.5);
  EXPECT_TRUE(screen.blocker->IsActive());
  Frames(0.3);
  EXPECT_FALSE(screen.blocker->IsActive());
}

TEST_F(FillScreen, WithoutAVideoThePlayerDoesNotWaitForThePaintOffer) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.PaintbucketEnabled = true;
  screen.Show(0, 0.5f, 0.5f, {.pauseDuration = 0, .delay = 0});
  Frames(1.2);
  EXPECT_FALSE(screen.blocker->IsActive());
}

TEST_F(FillScreen, ThePaintOfferIsEnabledAgainWhenAVideoHasLoaded) {
  WorldV3CountryFillScreen& screen = Add(true);
  const Button& bucket = *screen.paintBucketInMainMenuButtonView->button;
  screen.Show(0.1f, 0.4f, 0.5f, {});
  screen.ShowPaintbuckets();
  for (const bool isLoaded : {true, false, true}) {
    sdk::MorvikAds::RewardedVideo::AvailabilityChanged().Raise(isLoaded);
    EXPECT_TRUE(bucket.Object().IsActiveInScene());
    EXPECT_EQ(bucket.IsInteractable(), isLoaded);
  }
}

TEST_F(FillScreen, APaintOfferShownWhileInactiveKeepsItsScale) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Initialize();
  PaintBucketInMainMenuButtonView& offer = *screen.paintBucketInMainMenuButtonView;
  offer.button->Place().SetScale(0.8f);
  offer.SetEnabled(true);
  screen.Object().SetActive(true);
  Frames(0.4);
  EXPECT_TRUE(offer.button->Object().IsActiveInScene());
  EXPECT_FLOAT_EQ(offer.button->Place().Scale().x, 0.8f);
  int presses = 0;
  offer.Click.Add([&presses] { ++presses; });
  offer.button->Clicked.Raise();
  EXPECT_EQ(presses, 1);
}

TEST_F(FillScreen, AnEmptyPaintBucketDisappearsAfterEachFlight) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Object().SetActive(true);
  PaintBucketInMainMenuButtonView& offer = *screen.paintBucketInMainMenuButtonView;
  const Transform& bucket = offer.paintBucketParent->Place();
  for (int flights = 0; flights < 2; ++flights) {
    const Tween flight = offer.PlayApplyAnimation({500, 900});
    flight.Play(offer);
    Frames(flight.Duration() + 0.1);
    EXPECT_FLOAT_EQ(bucket.Scale().x, 1.5f);
  }
  Frames(1);
  EXPECT_FLOAT_EQ(bucket.Scale().x, 0);
}

TEST_F(FillScreen, ACountryIsPaintedWithoutAFlyingBucket) {
  WorldV3CountryFillScreen& screen = Add(true);
  screen.Initialize();
  screen.paintBucketInMainMenuButtonView->paintBucketParent = nullptr;
  screen.ApplyPaintbucket(0.1f, 0.25f);
  Frames(3);
  EXPECT_FLOAT_EQ(screen.countryFillView->Value(), 0.25f);
  EXPECT_FALSE(screen.blocker->IsActive());
}

TEST_F(FillScreen, TheBarStartsFullOnlyIfConfigured) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  for (const bool fillsBar : {false, true}) {
    screen.fillsBar = fillsBar;
    screen.Show(0.2f, 0.4f, 0.6f, {});
    EXPECT_FLOAT_EQ(screen.gameplayFillViewBar->Value(), fillsBar ? 1 : 0.2f);
  }
}

TEST_F(FillScreen, ACelebratedCountryKeepsTheScaleOfAllParts) {
  for (const bool hasGifts : {false, true}) {
    WorldV3CountryFillScreen& screen = Add(hasGifts);
    const std::pair<Ref<Transform>, float> pieces[] = {{screen.header->Place(), 1.2f},
                                                       {screen.tapToContinue->Place(), 0.8f},
                                                       {screen.countryFlag->Place(), 0.9f},
                                                       {screen.flagWithPole->Place(), 0.7f},
                                                       {screen.countryFillView->Place(), 1.1f}};
    for (const auto& [piece, size] : pieces) piece->SetScale(size);
    screen.tapToContinue->SetColor({1, 0.5f, 0, 1});
    for (const double seconds : {3.3, 9.0}) {  // the first animation is interrupted
      screen.Show(0.1f, 0.9f, 1, {});
      EXPECT_TRUE(screen.tapToContinue->Color().a == 0 || !screen.tapToContinue->Object().IsActive());
      Frames(seconds);
    }
    for (const auto& [piece, size] : pieces) {
      EXPECT_TRUE(piece->Object().IsActiveInScene()) << piece->Object().Name();
      EXPECT_NEAR(piece->Scale().x, size, 1e-3) << piece->Object().Name();
    }
    EXPECT_EQ(screen.tapToContinue->Color(), (Color{1, 0.5f, 0, 1}));
  }
}

TEST_F(FillScreen, APaintBucketIsForgottenInTheNextLevel) {
  WorldV3CountryFillScreen& screen = Add(false);
  screen.ApplyPaintbucket(0.4f, 0.55f);
  EXPECT_FALSE(screen.gameplayFillView->Object().IsActive());
  screen.Show(0.1f, 0.55f, 0.65f, {});
  EXPECT_TRUE(screen.gameplayFillView->Object().IsActive());
}

TEST_F(FillScreen, TheFlagJumpsFromItsOwnScale) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  screen.Object().SetActive(true);
  Transform& flag = *screen.fillIndicatorView->scaleParent;
  flag.SetScale(2);
  screen.fillIndicatorView->PlayTickAnimation();
  float largest = 0;
  for (int frame = 0; frame < 12; ++frame) {
    Loop::RunFrame(1.0 / 60);
    largest = std::max(largest, flag.Scale().x);
  }
  EXPECT_GT(largest, 2.03f);
  EXPECT_FLOAT_EQ(flag.Scale().x, 2);
}

TEST_F(FillScreen, TheFlagMovesEquallyFastAtAnyFrameRate) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  screen.SetEnabled(false);  // the code that shows the screen must enable it
  screen.Show(0.2f, 0.4f, 0.6f, {});
  const Rect& flag = *screen.fillIndicatorView->target;
  const Vec2 coast = flag.Position();
  for (const int rate : {30, 60, 120}) {
    screen.fillIndicatorView->SetPosition(coast + Vec2{0, 100});
    for (int frame = 0; frame < rate / 10; ++frame) Loop::RunFrame(1.0 / rate);
    EXPECT_NEAR(flag.Position().y - coast.y, 100 * std::pow(0.8, 6), 0.5) << rate;
  }
}

TEST_F(FillScreen, TheRivalsLabelCoversNeitherTheFlagNorThePoints) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  const auto top = [](const Rect& area) { return area.Center().y + area.Size().y / 2; };
  const auto bottom = [](const Rect& area) { return area.Center().y - area.Size().y / 2; };
  screen.Show(0.2f, 0.4f, 0.6f, {});
  const float usual = top(*screen.gameplayFillView);
  screen.StealingFromOpponent.emplace().playerName = "Ann";
  for (const char* code : {"DE", "VA"}) {
    screen.Country = WorldV3Atlas::Find(code);
    screen.Show(0.2f, 0.4f, 0.6f, {});
    const Rect& rival = *screen.opponentLabelView->Get<Rect>();
    EXPECT_GT(bottom(*screen.fillIndicatorView->target), top(rival)) << code;
    EXPECT_GT(bottom(rival), top(*screen.gameplayFillView)) << code;
  }
  screen.IsFirstTimeUserExperience = true;
  screen.Show(0.2f, 0, 0.33f, {});
  EXPECT_FALSE(screen.opponentLabelView->Object().IsActive())
      << "the first island has no owner, so no rival may be shown";
  screen.IsFirstTimeUserExperience = false;
  screen.StealingFromOpponent.reset();
  screen.Show(0.2f, 0.4f, 0.6f, {});
  EXPECT_EQ(top(*screen.gameplayFillView), usual);
}

TEST_F(FillScreen, TheFlagHidesNoGiftAtSteepCoastsOrIslands) {
  auto& screen = static_cast<CountryMilestonesCountryFillScreen&>(Add(true));
  const Rect& flag = *screen.fillIndicatorView->target;
  for (const char* code : {"DK", "PH", "SB", "VU"}) {
    screen.Country = WorldV3Atlas::Find(code);
    screen.Show(0, 0, 0, {});
    for (float share = 0; share < 1; share += 0.02f) {
      screen.fillIndicatorView->SetPosition(screen.countryFillView->LowerPlaceAt(share));
      const float top = flag.Center().y + flag.Size().y / 2;
      for (const auto& gift : screen.countryFillView->prizeViews) {
        const Rect& bubble = *gift->Get<Rect>();
        const bool isBeside = std::abs(flag.Center().x - bubble.Center().x) > (flag.Size().x + bubble.Size().x) / 2;
        EXPECT_TRUE(isBeside || bubble.Center().y - bubble.Size().y / 2 > top - 10) << code << share;
      }
    }
  }
}

TEST_F(FillScreen, CountsThePointsDownAndTheCountryUp) {
  struct {
    bool hasGifts;
    const char *full, *empty;
  } const kinds[] = {{false, "12.50%", "0.00%"}, {true, "12%", "0%"}};
  for (const auto& kind : kinds) {
    WorldV3CountryFillScreen& screen = Add(kind.hasGifts);
    screen.Show(0.125f, 0.4f, 1.2f, {});
    EXPECT_EQ(screen.gameplayFillViewText->Text(), kind.full);
    EXPECT_FLOAT_EQ(screen.ProgressEnd(), kind.hasGifts ? 1.2f : 1);
    Frames(3);
    EXPECT_EQ(screen.gameplayFillViewText->Text(), kind.empty);
  }
}

TEST_F(FillScreen, FormatsThePointsForTheRegionOfThePhone) {
  WorldV3CountryFillScreen& screen = Add(false);
  Device::Pretend("de_DE", true);
  screen.Show(0.125f, 0.4f, 0.525f, {});
  Device::Pretend("en_US", true);
  EXPECT_EQ(screen.gameplayFillViewText->Text(), "12,50\u00A0%");
}

TEST_F(FillScreen, ThePlayerSeesTheTitleOfAFullCountryBeforeContinuing) {
  WorldV3CountryFillScreen& screen = Add(false);
  GameObject& asleep = Scenes::Active().AddObject("Nobody's screen");
  asleep.SetActive(false);
  const WorldV3CountryFillScreen& usual = asleep.Add<WorldV3CountryFillScreen>();
  screen.secondsToConfetti = usual.secondsToConfetti;
  screen.secondsToCelebrate = usual.secondsToCelebrate;
  screen.Show(0.1f, 0.9f, 1, {});
  for (double time = 0; screen.blocker->IsActive() && time < 9; time += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  EXPECT_TRUE(screen.header->Object().IsActive());
}

TEST_F(FillScreen, TheEmptyPointsPanelLeavesOnlyIfThereAreGifts) {
  for (const bool hasGifts : {false, true}) {
    WorldV3CountryFillScreen& screen = Add(hasGifts);
    screen.Show(0.1f, 0.05f, 0.15f, {});
    Frames(5);
    EXPECT_EQ(screen.gameplayFillView->Position().x, hasGifts ? screen.gameplayFillXIn : screen.gameplayFillXOut);
  }
}

TEST_F(FillScreen, ACountryWithoutAnOutlineIsShownAsADisc) {
  const auto shapes = CountryShapesController::Instance();
  shapes->ShowShape(WorldV3Atlas::Find("CL"));
  WorldV3CountryModel unknown;
  unknown.code = "XX";
  shapes->ShowShape(&unknown);
  const Vec2 reach = shapes->CountryTextureModelTop()->VisualOffsets();
  EXPECT_GT(reach.y - reach.x, 0.6f);
  EXPECT_NEAR(reach.x, 1 - reach.y, 0.01f);
}

}  // namespace
}  // namespace game
