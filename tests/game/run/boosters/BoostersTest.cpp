/*
 * Checks the boosters from being offered to being spent or given back. The tests build small
 * scenes by hand, then drive them through phase events, button events and direct calls, with Run
 * letting time pass between the steps. Stock is kept in the save data, which outlives a
 * BoostersManager. Several tests rely on this when they replace the manager to imitate a restart.
 * An empty captured log shows that parts left unassigned cause no complaints.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MissionConfigs.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoosterBubbleButton.h"
#include "game/run/boosters/BoosterFlash.h"
#include "game/run/boosters/BoosterMobView.h"
#include "game/run/boosters/MegaFeverBoostManager.h"
#include "game/run/boosters/MegaFeverBoosterButtonUI.h"
#include "game/run/boosters/MidasHandBoostManager.h"
#include "game/run/boosters/MidasRing.h"
#include "game/run/boosters/ShieldBoostManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/SaveData.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Boosters : public KitTest {
 protected:
  // The save data is shared by the whole process. It is unloaded before and after each test, so
  // that boosters added in one test do not appear in the stock of another.
  Boosters() { SaveData::Unload(); }
  ~Boosters() override { SaveData::Unload(); }

  LogCapture log_;
};

TEST_F(Boosters, AreOfferedInTheSceneWithoutAPopup) {
  const ConfigOverride on(KWZMissionConfig{.Mission = true});
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  GameObject& choice = AddObject("Choice");
  boosters.boostersMobView = choice.Add<BoosterMobView>();
  GameObject& shield = choice.AddChild("Shield");  // without pictures
  shield.Add<Button>();
  shield.Add<BoosterBubbleButton>().boosterType = BoostersManager::BoosterType::Shield;
  // The manager needs a frame to start before it reacts to phase changes. The choice must be
  // hidden by then, although the scene left it active.
  Run(0.01);
  EXPECT_FALSE(choice.IsActive());
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  EXPECT_TRUE(choice.IsActive() && boosters.boosterPopupOpen);
  boosters.AddBoosterQuantity(BoostersManager::BoosterType::Shield, 1);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::GAME, GamePhase::FAILURE);
  EXPECT_FALSE(choice.IsActive() || boosters.boosterPopupOpen);
  // The choice is opened a second time because the failure has just closed it. Otherwise, the
  // checks after PrepareForNewLevel would pass without testing anything.
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  boosters.PrepareForNewLevel();
  EXPECT_FALSE(choice.IsActive() || boosters.boosterPopupOpen);
  EXPECT_EQ(log_.text, "");
}

TEST_F(Boosters, AreNotOfferedWhileTheManagerIsDisabled) {
  const ConfigOverride on(KWZMissionConfig{.Mission = true});
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  boosters.SetEnabled(false);
  Run(0.01);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  // The disabled manager must not react to the event at all. After it has been enabled, it needs
  // another frame before the same event opens the choice.
  EXPECT_FALSE(boosters.boosterPopupOpen);
  boosters.SetEnabled(true);
  boosters.boostersMobView = AddObject("Choice").Add<BoosterMobView>();
  Run(0.01);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  EXPECT_TRUE(boosters.boosterPopupOpen);
}

TEST_F(Boosters, ABubbleButtonWorksWhileItsComponentIsDisabled) {
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  GameObject& object = AddObject("Bubble");
  object.SetActive(false);
  Button& button = object.Add<Button>();
  BoosterBubbleButton& bubble = object.Add<BoosterBubbleButton>();
  bubble.boosterType = BoostersManager::BoosterType::Fever;
  // The component is disabled before its object becomes active, so it has not been enabled once
  // when the click arrives. Its click handler must therefore not depend on being enabled.
  bubble.SetEnabled(false);
  object.SetActive(true);
  int asked = 0;
  boosters.BoosterButtonClicked.Add([&asked](BoostersManager::BoosterType) { ++asked; });
  button.Clicked.Raise();
  // Exactly one call is expected, which also rules out a handler that was added twice.
  EXPECT_EQ(asked, 1);
}

TEST_F(Boosters, ABonusLevelTakesNoShield) {
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  LevelManager& levels = AddObject("Levels").Add<LevelManager>();
  GameObject& object = AddObject("Bubble");
  Button& button = object.Add<Button>();
  BoosterBubbleButton& bubble = object.Add<BoosterBubbleButton>();
  for (const auto type : {BoostersManager::BoosterType::Shield, BoostersManager::BoosterType::Fever}) {
    // With one booster of each type in stock, a blocked button cannot be explained by an empty
    // stock.
    boosters.AddBoosterQuantity(type, 1);
    bubble.boosterType = type;
    levels.levelType = LevelType::ASRM;
    // The level type is a plain field, so the button is refreshed after each change. ASRM blocks
    // the shield but not the fever, and NORMAL must unblock the shield again.
    bubble.RefreshBoosterInformation();
    EXPECT_EQ(button.IsInteractable(), type != BoostersManager::BoosterType::Shield);
    levels.levelType = LevelType::NORMAL;
    bubble.RefreshBoosterInformation();
    EXPECT_TRUE(button.IsInteractable());
  }
}

TEST_F(Boosters, ComeBackIfThePhoneEndsTheGameDuringTheRun) {
  constexpr auto shield = BoostersManager::BoosterType::Shield;
  AddObject("Shield").Add<ShieldBoostManager>();
  using enum GamePhase;
  // Each entry lists the phases that follow the selection and tells whether the booster is given
  // back after a restart. Only END makes the loss final in these runs. A failure alone keeps the
  // claim, even if the game goes on after it.
  const std::pair<std::vector<GamePhase>, bool> runs[] = {{{}, true},
                                                          {{FAILURE}, true},  // a revive may follow
                                                          {{FAILURE, GAME}, true},
                                                          {{FAILURE, END}, false},
                                                          {{END}, false}};
  FSMManager& phases = AddObject("Phases").Add<FSMManager>();
  for (const auto& [run, comesBack] : runs) {
    Ref<BoostersManager> boosters = AddObject("Boosters").Add<BoostersManager>();
    Run(0.01);
    boosters->AddBoosterQuantity(shield, 1);
    // The save data is not unloaded between the runs, so the stock differs from run to run and has
    // to be read each time.
    const int before = boosters->GetBoosterQuantity(shield);
    phases.ChangePhase(GAME, false);
    boosters->SelectBooster(shield);
    for (const GamePhase phase : run) phases.ChangePhase(phase, false);
    // Destroying the manager and adding a new one imitates a restart of the game. The save data is
    // all that passes from one to the other, and the new manager needs a frame to give the booster
    // back.
    boosters->Object().Destroy();
    boosters = AddObject("Boosters").Add<BoostersManager>();
    Run(0.01);
    // With a stock of 3, the selection leaves 2. The new manager must raise it to 3 again if the
    // run was cut short, and leave it at 2 if the run had ended.
    EXPECT_EQ(boosters->GetBoosterQuantity(shield), comesBack ? before : before - 1) << testing::PrintToString(run);
    // The next run adds its own manager, and two of them would both handle the phase changes.
    boosters->Object().Destroy();
  }
}

TEST_F(Boosters, TheMidasHandComesBackAfterAKillUntilItHasBroughtCoins) {
  constexpr auto hand = BoostersManager::BoosterType::MidasHand;
  AddObject("Hand").Add<MidasHandBoostManager>();
  for (const bool hasPaid : {false, true}) {
    Ref<BoostersManager> boosters = AddObject("Boosters").Add<BoostersManager>();
    Run(0.01);
    boosters->AddBoosterQuantity(hand, 1);
    const int before = boosters->GetBoosterQuantity(hand);
    boosters->SelectBooster(hand);
    // Using the hand is not enough to spend it. The price becomes final when a ring is collected,
    // so a restart before that gives the hand back.
    if (hasPaid) AddObject("Hoop").Add<MidasRing>().TryCollect();
    boosters->Object().Destroy();
    boosters = AddObject("Boosters").Add<BoostersManager>();
    Run(0.01);
    EXPECT_EQ(boosters->GetBoosterQuantity(hand), hasPaid ? before - 1 : before);
    boosters->Object().Destroy();
  }
}

TEST_F(Boosters, ASecondMegaFeverRefillsTheGauge) {
  GameObject& object = AddObject("Gauge");
  object.SetActive(false);
  MegaFeverBoosterButtonUI& gauge = object.Add<MegaFeverBoosterButtonUI>();
  gauge.touch = object.AddChild("Touch").Add<engine::TouchArea>();
  gauge.container = object.AddChild("Container").Place();
  gauge.fill = object.AddChild("Fill").Add<Picture>();
  object.SetActive(true);
  MegaFeverBoostManager& fever = AddObject("Fever").Add<MegaFeverBoostManager>();
  fever.boosterButtonUI = gauge;
  fever.UseBooster();
  // The gauge is lowered first, since a gauge that is still full would hide a missing refill.
  gauge.SetGauge(0.2f);
  fever.UseBooster();
  EXPECT_EQ(gauge.Gauge(), 1);
  EXPECT_EQ(log_.text, "");
}

TEST_F(Boosters, KeepTheSizeAndPlaceThatTheSceneGaveThem) {
  GameObject& object = AddObject("Gauge");
  object.SetActive(false);
  MegaFeverBoosterButtonUI& gauge = object.Add<MegaFeverBoosterButtonUI>();
  gauge.container = object.AddChild("Container").Place();
  // The scales and the position are set while the objects are inactive, so they are in place when
  // the components start and can be taken as the values to return to.
  gauge.container->SetScale(0.5f);
  object.SetActive(true);
  GameObject& flash = AddObject("Flash");
  flash.SetActive(false);
  BoosterFlash& hand = flash.Add<BoosterFlash>();
  hand.content = flash.AddChild("Hand").Place();
  hand.content->SetScale(2);
  hand.content->SetLocalPosition({1, 30, 0});
  flash.SetActive(true);
  MegaFeverBoostManager& fever = AddObject("Fever").Add<MegaFeverBoostManager>();
  fever.boosterButtonUI = gauge;
  fever.UseBooster();
  // The second play begins while the picture is still about 10 units below its place. If that
  // position were taken as the starting point, the picture would sink further with each play and
  // miss the height of 30.
  for (int times = 0; times < 2; ++times) {
    hand.Play(10);
    Run(0.9);
    EXPECT_EQ(hand.content->Scale(), Vec3(2, 2, 2));
    EXPECT_EQ(hand.content->LocalPosition(), Vec3(1, 30, 0));
    Run(1);
    EXPECT_NEAR(hand.content->LocalPosition().y, 20, 2);
  }
  EXPECT_EQ(gauge.container->Scale(), Vec3(0.5f, 0.5f, 0.5f));
}

TEST_F(Boosters, AppearAlsoIfTheSceneLeftThemInactive) {
  GameObject& gauge = AddObject("Gauge");
  gauge.SetActive(false);
  GameObject& flash = AddObject("Flash");
  flash.SetActive(false);
  MegaFeverBoostManager& fever = AddObject("Fever").Add<MegaFeverBoostManager>();
  // The components are added to inactive objects, so UseBooster reaches them before they have
  // started. It has to activate the objects itself, and the flash must hide again on its own
  // within 2.1 seconds.
  fever.boosterButtonUI = gauge.Add<MegaFeverBoosterButtonUI>();
  fever.fx = flash.Add<BoosterFlash>();
  fever.fx->content = flash.AddChild("Picture").Place();
  fever.UseBooster();
  EXPECT_TRUE(gauge.IsActive() && flash.IsActive());
  Run(2.1);
  EXPECT_FALSE(flash.IsActive());
}

TEST_F(Boosters, SelectingAnEmptyBoosterShowsItsHintOrAllHints) {
  // Videos are switched off as a way to get a booster, so selecting one with an empty stock leads
  // to a hint.
  const ConfigOverride noVideos(KWZMissionConfig{.Mission = true, .CanRVBuyBoosters = false});
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  using Type = BoostersManager::BoosterType;
  for (const bool atOnce : {true, false}) {
    const auto addTip = [&](Type type) {
      GameObject& object = AddObject("Bubble");
      object.SetActive(false);
      BoosterBubbleButton& bubble = object.Add<BoosterBubbleButton>();
      bubble.boosterType = type;
      bubble.tellsAtOnce = atOnce;
      bubble.tooltipObject = object.AddChild("Tip");
      object.SetActive(true);
      return bubble.tooltipObject;
    };
    const Ref<GameObject> shield = addTip(Type::Shield), fever = addTip(Type::Fever);
    boosters.SelectBooster(Type::Shield);
    EXPECT_TRUE(shield->IsActive());
    // If tellsAtOnce is set, one selection opens the hints of both types. If it is not set, only
    // the hint of the selected type opens, and the next selection closes it again.
    EXPECT_EQ(fever->IsActive(), atOnce);
    boosters.SelectBooster(Type::Fever);
    EXPECT_TRUE(fever->IsActive());
    EXPECT_EQ(shield->IsActive(), atOnce);
  }
}

TEST_F(Boosters, AGaugePressedAgainStaysAtTheFinger) {
  AddObject("Ball").Add<mc>().isActive = true;
  Canvas& canvas = AddObject("Canvas").Add<Canvas>();
  Rect& area = canvas.Area().AddPanel("Gauge", Layout::Fill());
  area.Object().SetActive(false);
  MegaFeverBoosterButtonUI& gauge = area.Object().Add<MegaFeverBoosterButtonUI>();
  gauge.touch = area.AddChild<engine::TouchArea>("Touch", Layout::Fill());
  Rect& container = area.AddPanel("Container", Layout::Center({100, 100}));
  gauge.container = container.Place();
  gauge.followFinger = true;
  gauge.destination = area;
  area.Object().SetActive(true);
  MegaFeverBoostManager& fever = AddObject("Fever").Add<MegaFeverBoostManager>();
  fever.boosterButtonUI = gauge;
  fever.UseBooster();
  gauge.touch->Pressed.Raise({300, 400});
  // No frame has passed since the press, so the gauge must jump to the finger within the event
  // itself.
  const Vec2 held = container.Position();
  Run(0.1);
  gauge.touch->Released.Raise({300, 400});
  // After 0.05 seconds, the gauge is on its way back. The second press has to cancel this
  // movement, or it would pull the gauge away from the finger during the next 0.3 seconds.
  Run(0.05);
  gauge.touch->Pressed.Raise({300, 400});
  Run(0.3);
  EXPECT_EQ(container.Position(), held);
  EXPECT_GT(held.Length(), 1);
  gauge.touch->Released.Raise({300, 400});
  Run(0.3);
  // After the last release nothing interrupts the return, and 0.3 seconds must be enough to reach
  // the resting place.
  EXPECT_LT(container.Position().Length(), 1);
}

TEST_F(Boosters, WorkWithoutAnyVisibleParts) {
  // Nothing is assigned to the gauge, the flash or the hand. Each of them must skip its missing
  // parts, and the gauge must still keep its value.
  GameObject& object = AddObject("Gauge");
  MegaFeverBoosterButtonUI& gauge = object.Add<MegaFeverBoosterButtonUI>();
  MegaFeverBoostManager& fever = AddObject("Fever").Add<MegaFeverBoostManager>();
  fever.boosterButtonUI = gauge;
  fever.fx = AddObject("Flash").Add<BoosterFlash>();
  fever.UseBooster();
  EXPECT_TRUE(object.IsActive());
  gauge.SetGauge(0.5f);
  EXPECT_EQ(gauge.Gauge(), 0.5f);
  BoosterBubbleButton& bubble = AddObject("Bubble").Add<BoosterBubbleButton>();  // the scene has no BoostersManager
  bubble.RefreshBoosterInformation();
  MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
  hand.UseBooster();
  // The hand starts its work after a delay of about one second, so the run has to last longer to
  // reach the code that would use the missing parts.
  Run(1.1);
  EXPECT_EQ(log_.text, "");
}

}  // namespace
}  // namespace game
