#include "engine/ui/Button.h"
#include "game/flow/FSMManager.h"
#include "game/flow/GameManager.h"
#include "game/meta/saga/run/ReviveManager.h"
#include "game/meta/saga/run/ReviveViewSimple.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, AReviveIsOfferedInTheSceneWhenItHasNoPopupForIt) {
  const LogCapture log;
  GameObject& managers = AddObject("Managers");
  ReviveManager& revives = managers.Add<ReviveManager>();
  FSMManager& phases = managers.Add<FSMManager>();
  GameManager& game = managers.Add<GameManager>();
  GameObject& object = AddObject("Offer");
  object.SetActive(false);
  ReviveViewSimple& offer = object.Add<ReviveViewSimple>();
  for (Ref<Button>* button : {&offer.reviveButton, &offer.noThanksButton, &offer.againButton, &offer.nextButton}) {
    *button = object.AddChild("Button").Add<Button>();
  }
  offer.continuePanel = object.AddChild("Offer");
  offer.lostPanel = object.AddChild("No offer");
  object.SetActive(true);
  revives.view = offer;
  int restarts = 0;
  revives.OnRestart.Add([&restarts] { ++restarts; });
  Run(0.01);
  game.OnPlayClicked();

  phases.ChangePhase(GamePhase::FAILURE, false);
  EXPECT_TRUE(offer.isVisible() && offer.lostPanel->IsActive()) << "there is no video";
  offer.againButton->Clicked.Raise();
  EXPECT_FALSE(offer.isVisible());
  EXPECT_EQ(restarts, 1);
  EXPECT_FALSE(log.Has("missing object"));
}

TEST_F(KitTest, ALostRunCanBeLeftByTheOnlyButtonThatIsThere) {
  const LogCapture log;
  GameObject& managers = AddObject("Managers");
  ReviveManager& revives = managers.Add<ReviveManager>();
  FSMManager& phases = managers.Add<FSMManager>();
  GameManager& game = managers.Add<GameManager>();
  GameObject& object = AddObject("Offer");
  object.SetActive(false);
  ReviveViewSimple& offer = object.Add<ReviveViewSimple>();
  offer.noThanksButton = object.AddChild("No thanks").Add<Button>();
  offer.noThanksButton->SetInteractable(false);  // as an earlier answer has left it
  object.SetActive(true);
  revives.view = offer;
  int restarts = 0;
  revives.OnRestart.Add([&restarts] { ++restarts; });
  Run(0.01);
  game.OnPlayClicked();

  phases.ChangePhase(GamePhase::FAILURE, false);
  ASSERT_TRUE(offer.noThanksButton->IsInteractable());
  offer.noThanksButton->Clicked.Raise();
  EXPECT_FALSE(offer.isVisible());
  EXPECT_EQ(restarts, 1);
  EXPECT_FALSE(log.Has("missing object"));
}

}  // namespace
}  // namespace game
