#include "engine/audio/Sound.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/PopupTransition.h"
#include "game/parts/popups/PopupWorldStage.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

class Panel : public Component {
 public:
  Ref<Button> play;
};

// Shows its popup like the game's managers do.
class Race : public Component {
 public:
  Ref<Panel> panel;
  int clicks = 0;
  std::vector<std::string> heard;

  void ShowPanel() {
    const auto released = [this](PopupCompletion end) {
      heard.push_back(end == PopupCompletion::Closed   ? "closed"
                      : end == PopupCompletion::Failed ? "failed"
                                                       : "cancelled");
      EXPECT_EQ(static_cast<bool>(panel), end != PopupCompletion::Failed);
    };
    const auto fill = [this](Panel& opened) {
      opened.Object().SetActive(true);
      heard.push_back(panel == &opened && ScenePopupBindings::IsBound(*this, "race") ? "filled" : "not bound");
    };
    if (!ScenePopupBindings::Show<Panel>(*this, "race", fill, released)) heard.push_back("no panel");
  }
  void OnPlay() { ++clicks; }
};

class ScenePopups : public PopupTest {
 protected:
  ScenePopups() {
    static const bool known = [] {
      Templates().Add("Race popup", [](GameObject& object) {
        BoundPopupView& view = object.Add<BoundPopupView>();
        GameObject& panel = object.AddChild("Panel");
        panel.Add<Panel>().play = panel.AddChild("Play").Add<Button>();
        view.visibilityRoot = panel;
        PopupWorldStage& stage = object.AddChild("Stage").Add<PopupWorldStage>();
        stage.authoredPose.position = {0, 5, 9};
        stage.Object().AddChild("Model").Add<Renderer>();
        stage.Object().AddChild("Asleep").Add<Renderer>().SetEnabled(false);
        stage.Object().AddChild("Sparks").Add<Particles>();
        GameObject& board = stage.Object().AddChild("Board");
        board.Add<Canvas>();
        Group& group = board.Add<Group>();
        group.SetAlpha(0.5f);
        group.SetEnabled(false);
        view.worldStages = {stage};
      });
      return true;
    }();
    EXPECT_TRUE(known);
    AddManager({.popups = {{.id = "race", .resourcesPath = "Race popup"},
                           {.id = "win-flow", .resourcesPath = "Race popup"},
                           {.id = "info", .resourcesPath = "Race popup"},
                           {.id = "coins", .resourcesPath = "Coin popup"},
                           {.id = "skin-shop", .resourcesPath = "Shop popup"}}});
    GameObject& object = AddObject("Scene");
    race_ = object.Add<Race>();
    bindings_ = object.Add<ScenePopupBindings>();
    bindings_->Bind("race", *race_, &Race::panel);
    bindings_->BindClick("race", &Panel::play, *race_, &Race::OnPlay);
    bindings_->Add("win-flow");
    bindings_->Add("info");
    bindings_->Add("coins");
  }

  void ShowFlow() { ScenePopupBindings::Show(*race_, "win-flow"); }

  Ref<Race> race_;
  Ref<ScenePopupBindings> bindings_;
};

TEST_F(ScenePopups, ClosingWhileCoinsLandRestoresTheCountersSize) {
  Templates().Add("Coin popup", [](GameObject& object) {
    object.Add<BoundPopupView>();
    CurrencyFlyFx& fly = object.AddChild("Coins").Add<Rect>().Object().Add<CurrencyFlyFx>();
    fly.defaultConfig.visual.texture = "icons/coin";
    object.AddChild("Purse").Add<Rect>();
  });
  ScenePopupBindings::Show(*race_, "coins");
  Run(0.1);
  const auto fly = First<CurrencyFlyFx>();
  ASSERT_TRUE(fly);
  Transform& purse = *fly->Place().Parent()->Children()[1];
  fly->Play(fly, &purse, 20);
  for (int frames = 0; purse.Scale().x < 1.02f && frames < 300; ++frames) Run(0.01);
  EXPECT_GT(purse.Scale().x, 1.01f);
  ScenePopupBindings::Hide(*race_, "coins");
  Run(0.1);
  EXPECT_EQ(purse.Scale().x, 1);
}

TEST_F(ScenePopups, BindTheirPanelToTheScene) {
  for (int round = 1; round <= 2; ++round) {  // the second round reuses the objects
    race_->heard.clear();
    race_->ShowPanel();
    race_->ShowPanel();  // has no effect
    Run(0.02);
    ASSERT_TRUE(race_->panel);
    race_->panel->play->Clicked.Raise();
    EXPECT_EQ(race_->clicks, round);
    EXPECT_EQ(manager->PendingCount(), 0);
    race_->panel->Object().SetActive(false);  // closes the popup
    Run(0.01);
    EXPECT_THAT(race_->heard, testing::ElementsAre("filled", "closed"));
    EXPECT_FALSE(race_->panel);
  }
}

TEST_F(ScenePopups, TheBackKeyPressesTheirButtonWithItsSound) {
  SagaMapSoundManager& sounds = AddObject("Sounds").Add<SagaMapSoundManager>();
  Sound& select = sounds.Object().Add<Sound>();
  select.SetPitch(3);
  sounds.soundsList0 = {{.soundEffectType = SagaMapSoundEffectType::Select, .soundAudioSource = select}};
  race_->ShowPanel();
  Run(0.02);
  BoundPopupView& popup = *race_->panel->FindAbove<BoundPopupView>();
  popup.backButton = race_->panel->play;
  for (const bool canBePressed : {false, true}) {
    race_->panel->play->SetInteractable(canBePressed);
    popup.OnBackKey();
    EXPECT_EQ(race_->clicks, canBePressed ? 1 : 0);
    EXPECT_EQ(select.Pitch(), canBePressed ? 1 : 3) << "the pitch tells whether the sound was played";
  }
}

TEST_F(ScenePopups, AreCancelledWhenTheirSceneEnds) {
  race_->ShowPanel();
  Run(0.02);
  const auto popup = ScenePopupBindings::HandleFor(*race_, "race");
  bindings_->Destroy();
  EXPECT_EQ(popup->Completion, PopupCompletion::Cancelled);
  EXPECT_THAT(race_->heard, testing::ElementsAre("filled", "cancelled"));
  race_->ShowPanel();  // the popup is no longer known
  EXPECT_EQ(race_->heard.back(), "no panel");
}

TEST_F(ScenePopups, CanBeHiddenWhileTheyAreFilled) {
  static const bool known = [] {
    Templates().Add("Springing popup", [](GameObject& object) {
      object.Add<BoundPopupView>();
      object.Add<PopupTransition>();
    });
    return true;
  }();
  ASSERT_TRUE(known);
  manager->Destroy();
  AddManager({.popups = {{.id = "info", .resourcesPath = "Springing popup"}}});
  ScenePopupBindings::Show(*race_, "info", [this] { ScenePopupBindings::Hide(*race_, "info"); });
  const auto popup = ScenePopupBindings::HandleFor(*race_, "info");
  Run(0.5);
  EXPECT_EQ(popup->Completion, PopupCompletion::Closed);
}

TEST_F(ScenePopups, AreKnownWhileTheirBindingsAreDisabled) {
  race_->ShowPanel();
  Run(0.02);
  bindings_->SetEnabled(false);
  EXPECT_TRUE(ScenePopupBindings::IsShowing(*race_, "race"));
  EXPECT_TRUE(ScenePopupBindings::Hide(*race_, "race"));
  Run(0.02);
  EXPECT_FALSE(ScenePopupBindings::IsShowing(*race_, "race"));
}

TEST_F(ScenePopups, DoNothingForADestroyedManager) {
  Race& gone = *race_;
  gone.ShowPanel();
  Run(0.02);
  gone.Destroy();
  EXPECT_FALSE(ScenePopupBindings::Show(gone, "info"));
  ScenePopupBindings::WhenItFails(gone, "info", [] { FAIL(); });
  EXPECT_FALSE(ScenePopupBindings::Hide(gone, "race"));
  EXPECT_EQ(manager->PendingCount(), 0);
}

TEST_F(ScenePopups, FailWithoutTheRequestedComponent) {
  class Stranger : public Component {};
  const auto fill = [](Stranger&) { FAIL(); };
  EXPECT_TRUE(ScenePopupBindings::Show<Stranger>(*race_, "info", fill));
  const auto popup = ScenePopupBindings::HandleFor(*race_, "info");
  Run(0.02);
  EXPECT_EQ(popup->Completion, PopupCompletion::Failed);
  EXPECT_TRUE(log.Has("Popup binding owner missing: info/"));
}

TEST_F(ScenePopups, FailWithoutTheManagerOfTheirButtons) {
  const Ref<Race> other = AddObject("Other").Add<Race>();
  bindings_->BindClick("info", &Panel::play, *other, &Race::OnPlay);
  other->Destroy();
  EXPECT_TRUE(ScenePopupBindings::Show(*race_, "info"));
  const auto popup = ScenePopupBindings::HandleFor(*race_, "info");
  Run(0.02);
  EXPECT_EQ(popup->Completion, PopupCompletion::Failed);
  EXPECT_TRUE(log.Has("Popup binding owner missing: info/"));
}

TEST_F(ScenePopups, MayOpenChildrenFromInside) {
  ShowFlow();
  const auto flow = ScenePopupBindings::HandleFor(*race_, "win-flow");
  ASSERT_EQ(flow->State, PopupState::Open);  // without waiting for a frame
  const Ref<Panel> inside = ScenePopupBindings::ViewComponent<Panel>(*race_, "win-flow");
  EXPECT_TRUE(ScenePopupBindings::Show(*inside, "info"));
  EXPECT_EQ(manager->Top()->Parent, flow);
  EXPECT_EQ(manager->Top()->State, PopupState::Open);
  AddObject("Shop").Add<ScenePopupBindings>().Add("skin-shop");
  EXPECT_TRUE(ScenePopupBindings::Knows(*inside, "skin-shop"))
      << "a binding of another manager in the scene must be found";
}

TEST_F(ScenePopups, UseTheirOwnBindingsFirst) {
  GameObject& object = AddObject("Another manager");
  Race& other = object.Add<Race>();
  ScenePopupBindings& bindings = object.Add<ScenePopupBindings>();
  bindings.Bind("skin-shop", other, &Race::panel);
  bindings.Bind("race", other, &Race::panel);
  Templates().Add("Shop popup", [](GameObject& popup) {
    popup.Add<BoundPopupView>();
    popup.AddChild("Panel").Add<Panel>();
  });
  ScenePopupBindings::Show(other, "skin-shop");
  Run(0.02);
  ASSERT_TRUE(other.panel);
  ScenePopupBindings::Show(*other.panel, "race");
  Run(0.02);
  EXPECT_EQ(manager->Top()->Id, "race");
  EXPECT_FALSE(race_->panel) << "the popup must be bound to the manager that has opened it";
}

// If the first popup comes from the cache, the second one opens without another call.
TEST_F(ScenePopups, MayOpenAfterThePopupThatRequestedThem) {
  bindings_->Destroy();  // it belongs to the popups' scene
  Scenes().Add("Race", [](Scene&) -> Routine { co_return; });
  const SceneLoad load = Scenes::LoadBeside("Race");
  Run(0.05);
  GameObject& object = load.Result()->AddObject("Race");
  Race& race = object.Add<Race>();
  ScenePopupBindings& bindings = object.Add<ScenePopupBindings>();
  bindings.Add("win-flow");
  bindings.Add("info");

  Ref<Panel> inside;
  bool isThere = false;
  const auto next = [&](PopupCompletion) {
    EXPECT_TRUE(ScenePopupBindings::ShowView(*inside, "info", [&](GameObject& popup) {
      isThere = popup.FindBelow<Panel>() && !ScenePopupBindings::IsShowing(race, "win-flow");
    }));
  };
  ScenePopupBindings::Show(race, "win-flow", {}, next);
  inside = ScenePopupBindings::ViewComponent<Panel>(race, "win-flow");
  ASSERT_TRUE(inside);
  ScenePopupBindings::Hide(race, "win-flow");
  Run(0.02);
  EXPECT_TRUE(isThere);
}

TEST_F(ScenePopups, ReportToTheirSceneWhenDestroyed) {
  race_->ShowPanel();
  Run(0.02);
  const auto popup = ScenePopupBindings::HandleFor(*race_, "race");
  popup->Instance->Root->Destroy();
  Run(0.02);
  EXPECT_EQ(popup->Completion, PopupCompletion::Failed);
  EXPECT_THAT(race_->heard, testing::ElementsAre("filled", "failed"));
  race_->ShowPanel();
  Run(0.02);
  EXPECT_TRUE(race_->panel);
}

TEST_F(ScenePopups, CanReopenImmediatelyWhenDestroyed) {
  bindings_->Bind("win-flow", *race_, &Race::panel);
  ScenePopupBindings::Show(*race_, "win-flow", {}, [this](PopupCompletion) { ShowFlow(); });
  manager->Top()->Instance->Root->Destroy();
  Run(0.02);
  ASSERT_TRUE(manager->Top());
  EXPECT_TRUE(race_->panel) << "the panel must be that of the new popup";
  EXPECT_EQ(ScenePopupBindings::ViewComponent<Panel>(*race_, "win-flow"), race_->panel);
}

TEST_F(ScenePopups, ShowTheirWorldStage) {
  manager->ClearCache();
  ShowFlow();
  const Ref<PopupWorldStage> stage = First<PopupWorldStage>();
  ASSERT_TRUE(stage);  // outside the popup now, but still a part of it
  EXPECT_FALSE(stage->FindAbove<BoundPopupView>());
  EXPECT_EQ(stage->Place().Position().z, 9);
  GameObject& popup = manager->Top()->Instance->View->Object();
  EXPECT_TRUE(stage->OpensImmediately());
  EXPECT_TRUE(popup.AddChild("Unlisted").Add<PopupWorldStage>().OpensImmediately())
      << "a stage must open like the popup around it";
  const Ref<Renderer> model = stage->FindBelow<Renderer>(), asleep = stage->Object().FindAllBelow<Renderer>()[1];
  EXPECT_TRUE(ScenePopupBindings::Show(*stage, "info"));
  EXPECT_EQ(manager->Top()->Parent, ScenePopupBindings::HandleFor(*race_, "win-flow"));

  stage->SetPresentation({.visible = false});
  EXPECT_FALSE(model->IsEnabled());
  EXPECT_FALSE(stage->FindBelow<Particles>()->IsEnabled());
  const Ref<Group> board = stage->FindBelow<Group>(), around = stage->FindAbove<Group>();
  EXPECT_EQ(around->Alpha(), 0);
  EXPECT_TRUE(around->FindAbove<Canvas>()) << "the group must be below a canvas, otherwise it hides nothing";
  EXPECT_EQ(board->Area().Center(), Canvas::ScreenSize() * 0.5f)
      << "the board must be in the middle of the screen, wherever the model stands";
  board->SetAlpha(0.7f);
  stage->SetPresentation({.visible = true});
  EXPECT_EQ(around->Alpha(), 1);
  EXPECT_EQ(board->Alpha(), 0.7f) << "the stage must not change the alpha of its parts";
  board->SetAlpha(0.5f);
  EXPECT_TRUE(model->IsEnabled());
  EXPECT_FALSE(asleep->IsEnabled());

  ScenePopupBindings::HandleFor(*race_, "win-flow")->Close();
  EXPECT_TRUE(stage->FindAbove<BoundPopupView>());
  EXPECT_EQ(stage->Place().LocalPosition().z, 0);
  EXPECT_FALSE(stage->IsAwake());
  EXPECT_EQ(stage->FindBelow<Group>()->Alpha(), 0.5f) << "a closed stage must have its original alpha";
  EXPECT_FALSE(stage->FindBelow<Group>()->IsEnabled());
}

TEST_F(ScenePopups, ShowAWorldCanvasThatWasHiddenInTheScene) {
  Templates().Add("Board popup", [](GameObject& object) {
    PopupWorldStage& stage = object.AddChild("Board").Add<PopupWorldStage>();
    stage.standaloneCanvas = true;
    stage.Object().Add<Canvas>();
    stage.Object().Add<Group>().SetAlpha(0);
    object.Add<BoundPopupView>().worldStages = {stage};
  });
  manager->Destroy();
  AddManager({.popups = {{.id = "win-flow", .resourcesPath = "Board popup"}}});
  ShowFlow();
  const Ref<PopupWorldStage> stage = First<PopupWorldStage>();
  ASSERT_TRUE(stage);
  EXPECT_EQ(stage->Get<Group>()->Alpha(), 1);
  manager->Top()->Close();
  EXPECT_EQ(stage->Get<Group>()->Alpha(), 0);
}

TEST_F(ScenePopups, AStageMayBeDestroyedByItsScene) {
  ShowFlow();
  const Ref<PopupWorldStage> stage = First<PopupWorldStage>();
  ASSERT_TRUE(stage);
  const Ref<Renderer> model = stage->FindBelow<Renderer>();
  const Ref<Transform> around = stage->Place().Parent();
  stage->Destroy();
  Run(0.02);
  EXPECT_FALSE(model);
  EXPECT_FALSE(around);
  EXPECT_EQ(manager->Top()->State, PopupState::Open);
}

// Destroying an open popup also destroys its parts in the world.
TEST_F(ScenePopups, DestroyingAPopupDestroysItsStage) {
  ShowFlow();
  const Ref<PopupWorldStage> stage = First<PopupWorldStage>();
  ASSERT_TRUE(stage);
  manager->Top()->Instance->Root->Destroy();
  Run(0.02);
  EXPECT_FALSE(stage);
  EXPECT_TRUE(log.Has("destroyed externally"));
}

}  // namespace
}  // namespace game
