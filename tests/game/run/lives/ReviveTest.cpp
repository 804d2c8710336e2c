#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/lives/ReviveViewSimple.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

// A scene without a popup for the offer. Each test adds the buttons that it needs.
struct PlacedRevive : KitTest {
  ~PlacedRevive() override { EXPECT_FALSE(log.Has("missing object")); }
  static GameObject& AddAsleep(const std::string& name) {
    GameObject& object = AddObject(name);
    object.SetActive(false);
    return object;
  }
  void Lose() {
    object.SetActive(true);
    revives.OnRestart.Add([this] { ++restarts; });
    Run(0.01);
    game.OnPlayClicked();
    phases.ChangePhase(GamePhase::FAILURE, false);
  }

  const LogCapture log;
  GameObject& managers = AddObject("Managers");
  ReviveManager& revives = managers.Add<ReviveManager>();
  FSMManager& phases = managers.Add<FSMManager>();
  GameManager& game = managers.Add<GameManager>();
  GameObject& object = AddAsleep("Offer");  // inactive until it has its buttons
  ReviveViewSimple& offer = object.Add<ReviveViewSimple>();
  int restarts = 0;
};

TEST_F(PlacedRevive, IsOfferedInASceneWithoutAPopup) {
  for (Ref<Button>* button : {&offer.reviveButton, &offer.noThanksButton, &offer.againButton, &offer.nextButton}) {
    *button = object.AddChild("Button").Add<Button>();
  }
  offer.continuePanel = object.AddChild("Offer");
  offer.lostPanel = object.AddChild("No offer");
  offer.heart = object.AddChild("Heart").Place();
  offer.heart->SetScale(2);
  Lose();
  EXPECT_EQ(offer.heart->Scale().x, 2);
  EXPECT_TRUE(offer.isVisible() && offer.lostPanel->IsActive())
      << "without a video, the panel for a lost level must appear";
  offer.againButton->Clicked.Raise();
  EXPECT_FALSE(offer.isVisible());
  EXPECT_EQ(restarts, 1);
}

TEST_F(PlacedRevive, ALostRunCanBeLeftByTheOnlyButton) {
  offer.noThanksButton = object.AddChild("No thanks").Add<Button>();
  offer.noThanksButton->SetInteractable(false);  // left over from an earlier answer
  Lose();
  ASSERT_TRUE(offer.noThanksButton->IsInteractable());
  offer.noThanksButton->Clicked.Raise();
  EXPECT_FALSE(offer.isVisible());
  EXPECT_EQ(restarts, 1);
}

TEST_F(PlacedRevive, IsNotOfferedAfterThePlayerWasRevived) {
  revives.secondsToSeeDeath = 0.5f;
  Lose();
  revives.TriggerRevive();
  Run(1);
  EXPECT_FALSE(offer.isVisible());
}

TEST_F(PlacedRevive, ASecondOfferHasTheFullCountdown) {
  sdk::MorvikAds::Initialize(std::make_unique<AdNetwork>(), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  offer.reviveButton = object.AddChild("Revive").Add<Button>();
  offer.isTimerLimited = true;
  Lose();
  revives.RemainingRevives = 1;
  Run(2);
  revives.Show();
  Run(2.5);
  EXPECT_TRUE(offer.reviveButton->IsInteractable());
  Run(1.5);
  EXPECT_FALSE(offer.reviveButton->IsInteractable());
  sdk::MorvikAds::Close();
}

TEST_F(PlacedRevive, TheFirstOfferHasALongerCountdown) {
  sdk::MorvikAds::Initialize(std::make_unique<AdNetwork>(), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  offer.reviveButton = object.AddChild("Revive").Add<Button>();
  offer.timerText = object.AddChild("Seconds").Add<Label>();
  offer.isTimerLimited = true;
  offer.firstCountdown = 9;
  Lose();
  EXPECT_EQ(offer.timerText->Text(), "9");
  Run(8);
  EXPECT_TRUE(offer.reviveButton->IsInteractable());
  Run(3);
  EXPECT_FALSE(offer.reviveButton->IsInteractable());
  revives.RemainingRevives = 1;
  revives.Show();
  EXPECT_EQ(offer.timerText->Text(), "3");
  sdk::MorvikAds::Close();
}

TEST_F(PlacedRevive, WorksAfterBeingHiddenBriefly) {
  auto network = std::make_unique<AdNetwork>();
  AdNetwork& adverts = *network;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  offer.reviveButton = object.AddChild("Revive").Add<Button>();
  int revived = 0;
  revives.OnRevive.Add([&] { ++revived; });
  const auto hide = [this] {
    object.SetActive(false);
    object.SetActive(true);
  };
  Lose();
  Run(0.2);
  hide();  // while the button is still growing
  Run(0.5);
  ASSERT_TRUE(offer.reviveButton->IsInteractable());
  offer.reviveButton->Clicked.Raise();
  hide();  // during the video
  ASSERT_EQ(adverts.shown.size(), 1u);
  adverts.shown.front()(true);
  Run(0.1);
  EXPECT_EQ(revived, 1);
  sdk::MorvikAds::Close();
}

TEST_F(PlacedRevive, TheRunIsOverWhenThePlayerCanNoLongerRevive) {
  auto network = std::make_unique<AdNetwork>();
  AdNetwork& adverts = *network;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  offer.reviveButton = object.AddChild("Revive").Add<Button>();
  offer.noThanksButton = object.AddChild("No thanks").Add<Button>();
  offer.isTimerLimited = offer.answersAtOnce = true;
  const auto watch = [&] { offer.reviveButton->Clicked.Raise(); };
  const struct {
    const char* what;
    bool hasVideo;
    std::function<void()> answer;
    bool isOver;
  } cases[] = {{"the offer is open", true, [] {}, false},
               {"the video runs", true, watch, false},
               {"the player has closed the video early", true,
                [&] {
                  watch();
                  adverts.shown.back()(false);
                },
                true},
               {"the player has declined", true, [&] { offer.noThanksButton->Clicked.Raise(); }, true},
               {"the countdown has ended", true, [] { Run(5); }, true},
               {"there is no video", false, [] {}, true}};
  bool isOver = false;
  FSMManager::RunOver.Add(&offer, [&] { isOver = true; });
  Run(0.01);
  for (const auto& [what, hasVideo, answer, expected] : cases) {
    adverts.loaded = hasVideo;
    game.PrepareForNewLevel();
    game.CompleteLevelPreparation();
    isOver = false;
    Lose();
    Run(0.1);
    answer();
    EXPECT_EQ(isOver, expected) << what;
  }
  sdk::MorvikAds::Close();
}

TEST_F(PlacedRevive, ATapWithoutAVideoLeavesTheOfferUntilTheCountdownEnds) {
  auto network = std::make_unique<AdNetwork>();
  AdNetwork& adverts = *network;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  offer.reviveButton = object.AddChild("Revive").Add<Button>();
  offer.timerText = object.AddChild("Seconds").Add<Label>();
  offer.isTimerLimited = offer.answersAtOnce = true;
  offer.rvEnabled = object.AddChild("Video");
  offer.rvDisabled = object.AddChild("No video");
  offer.heartGreyStyle = TextStyle{.size = 7};
  Lose();
  Run(0.1);
  EXPECT_EQ(offer.timerText->Text(), "3");
  EXPECT_TRUE(offer.rvEnabled->IsActive() && !offer.rvDisabled->IsActive());
  EXPECT_NE(offer.timerText->Style().size, 7);
  adverts.loaded = false;  // while the button is still growing
  offer.reviveButton->Clicked.Raise();
  Run(2);
  EXPECT_TRUE(offer.reviveButton->IsInteractable()) << "the next video may be ready by now";
  Run(2);
  EXPECT_EQ(offer.timerText->Text(), "0");
  EXPECT_TRUE(offer.rvDisabled->IsActive() && !offer.rvEnabled->IsActive());
  EXPECT_EQ(offer.timerText->Style().size, 7);
  sdk::MorvikAds::Close();
}

}  // namespace
}  // namespace game
