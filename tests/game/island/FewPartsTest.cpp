// The island, cards and safes of the second mode in scenes with only the necessary references.
#include "base/Random.h"
#include "engine/render/Cutout.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/island/buildings/BuildNotifier.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/IslandPlace.h"
#include "game/island/buildings/PanelBaseController.h"
#include "game/island/buildings/SegmentPanel.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/PanelStealController.h"
#include "game/island/panels/PanelOpponentController.h"
#include "game/island/panels/PanelStartController.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

void BuildHouses(GameObject& object) {
  auto& island = object.Add<Diorama>();
  for (int i = 0; i < 5; ++i) island.itemContainers.emplace_back(object.AddChild("House").Add<Cutout>());
}

class FewParts : public KitTest {
 protected:
  FewParts() {
    Random::Shared() = Random(1);
    player_.LoadData(false);
    player_.ResetAllData();
    player_.attackTutorial = player_.stealTutorial = "DONE";
    player_.cashResource.Add(100'000, true);
    witness_ = GSEvents::Tower().Sent.Add([this](const auto& channel, const auto& action, const auto& text) {
      sent_.push_back(channel + " " + action + " " + text);
    });
    canvas_ = AddObject("Canvas");
    canvas_->SetActive(false);
    panels_ = canvas_->Add<Canvas>().Area();
    canvas_->Add<GSUIEventHandler>().panelContainer = panels_->Place();
  }
  ~FewParts() override {
    GSEvents::Tower().Sent.Remove(witness_);
    RaidData::Current() = raids_;
  }

  template <class Controller>
  Controller& AddPanel(const char* name) {
    GameObject& object = panels_->AddPanel(name, Layout::Fill()).Object();
    auto& controller = object.Add<Controller>();
    object.Add<GSUIPanel>().controller = controller;
    return controller;
  }
  static VortelBase& AddHouses(GameObject& object) {
    Templates().Add("Houses", BuildHouses);
    auto& base = object.Add<VortelBase>();
    base.dioramaContainer = object.AddChild("Island").Add<IslandPlace>();
    base.dioramaPrefab = Template::Named("Houses");
    return base;
  }
  void Open(const char* panel) {
    canvas_->SetActive(true);
    GSEvents::Tower().TriggerEvent("UI", "OPEN", panel);
  }
  auto Count(const std::string& command) const { return std::ranges::count(sent_, command); }

  PlayerInfo& player_ = PlayerInfo::Instance();
  Ref<GameObject> canvas_;
  Ref<Rect> panels_;
  std::vector<std::string> sent_;

 private:
  const RaidData raids_ = RaidData::Current();
  base::Subscription witness_;
};

TEST_F(FewParts, AnIslandWithOnlyHousesCanBeBuiltAndRepaired) {
  GameObject& object = AddObject("Base");
  VortelBase& base = AddHouses(object);
  const std::string star = "SYSTEM ADD STAR|1";
  base.Build(0);  // before OnStart
  EXPECT_EQ(Count(star), 1);
  Run(0.1);
  EXPECT_TRUE(base.Shown()->GetItem(0).IsActive());
  player_.DamageBuilding(0, "nobody", 0);
  base.ShowBase();
  EXPECT_FALSE(base.Shown()->GetItem(0).IsActive());
  base.Build(0);
  EXPECT_TRUE(base.Shown()->GetItem(0).IsActive());
  base.ShowEnemy(false);  // behind the safes of a steal
  EXPECT_TRUE(base.Shown()->IsAttackMode);

  const int cash = player_.cashResource.amount;
  object.SetActive(false);
  base.Build(1);  // an inactive base pays no stars, so it takes no cash
  EXPECT_EQ(player_.cashResource.amount, cash);
  EXPECT_EQ(Count(star), 1);
}

TEST_F(FewParts, AnIslandShownWhileInactiveIsThereWhenActivated) {
  GameObject& object = AddObject("Base");
  object.SetActive(false);
  VortelBase& base = AddHouses(object);
  player_.currentTowerSegmentLevels = {2, 0, 0, 0, 0};
  base.ShowBase();
  object.SetActive(true);
  EXPECT_TRUE(base.Shown()->GetItem(0).IsActive());
  EXPECT_FALSE(base.Shown()->GetItem(1).IsActive());
}

TEST_F(FewParts, ABuildingCardWorksWithOnlyItsButton) {
  auto& panel = AddPanel<PanelBaseController>("PanelBase");
  for (int i = 0; i < 5; ++i) {
    Button& button = panel.Get<Rect>()->AddChild<Button>("Card", Layout::Fill());
    auto& card = button.Object().Add<SegmentPanel>();
    card.upgradeButton = button;
    card.buttonText = button.Object().Get<Rect>()->AddChild<Label>("Price", Layout::Fill());
    panel.segmentPanels.emplace_back(card);
  }
  player_.currentTowerSegmentLevels[4] = static_cast<int>(Economy::Current().SegmentsOf(0)[4].costs.size());
  Open("PanelBase");
  const SegmentPanel &first = *panel.segmentPanels[0], &last = *panel.segmentPanels[4];
  EXPECT_EQ(first.buttonText->Text(), std::to_string(Economy::Current().SegmentsOf(0)[0].costs[0]));
  player_.cashResource.Add(0, true);
  EXPECT_TRUE(first.upgradeButton->Object().IsActive())
      << "the button must stay active, since it leads to the place where the player earns cash";
  EXPECT_FALSE(last.upgradeButton->Object().IsActive());
}

TEST_F(FewParts, ABombEndsTheStealWithoutAVideoOffer) {
  RaidData::Current().BombChance = 1;
  auto& panel = AddPanel<PanelStealController>("PanelSteal");
  panel.slider = panel.Get<Rect>()->AddChild<Slider>("Bar", Layout::Fill());
  panel.bombShowLimit = 0;
  for (int i = 0; i < 8; ++i) {
    Button& button = panel.Get<Rect>()->AddChild<Button>("Safe", Layout::Fill());
    auto& safe = button.Object().Add<Safe>();
    safe.index = i;
    safe.button = button;
    panel.safes.emplace_back(safe);
  }
  Open("PanelSteal");
  panel.safes[0]->button->Clicked.Raise();  // the bar is empty, so the safe has cash
  panel.safes[1]->button->Clicked.Raise();
  Run(8);
  EXPECT_EQ(Count("SOUND PLAY_SFX BOMB_STEAL"), 1);
  EXPECT_EQ(Count("CORE MODE ingame_resume_steal"), 1);
}

// The safe was tapped just before.
TEST_F(FewParts, ANewStealStartsWithClosedSafes) {
  Button& button = panels_->AddChild<Button>("Safe", Layout::Fill());
  auto& safe = button.Object().Add<Safe>();
  safe.button = button;
  safe.bombInit = panels_->AddChild<Picture>("Bomb", Layout::Fill());
  canvas_->SetActive(true);
  safe.OpenSafe(Safe::RewardType::Bomb, 0.2f);
  safe.Init(0);
  Run(0.3);
  EXPECT_FALSE(safe.GetBombInit().IsActive());
}

// The rival's card has no flag and no button.
TEST_F(FewParts, TheRivalsCardAppearsAndStaysHiddenAfterHideTargets) {
  auto& panel = AddPanel<PanelOpponentController>("PanelOpponent");
  Rect& screen = *panel.Get<Rect>();
  panel.imageAttack = screen.AddPanel("Title", Layout::Center({300, 100}, {0, 500})).Object();
  panel.textGuide = screen.AddPanel("Hint", Layout::Center({300, 100}, {0, -500})).Object();
  Rect& card = screen.AddPanel("Rival", Layout::Center({300, 100}));
  panel.enemyProfile = card.Object().Add<RaidNotificationPopup>();
  panel.enemyProfile->playerIcon = card.AddChild<Picture>("Face", Layout::Fill());
  panel.enemyProfile->title = card.AddChild<Label>("Name", Layout::Fill());
  panel.enemyProfile->description = card.AddChild<Label>("Text", Layout::Fill());
  Open("PanelOpponent");
  Run(0.5);
  panel.Object().SetActive(false);  // for a moment
  panel.Object().SetActive(true);
  Run(2.1);
  EXPECT_FALSE(panel.enemyProfile->title->Text().empty());
  EXPECT_EQ(card.Place().Scale().x, 1);
  EXPECT_NEAR(panel.textGuide->Place().Scale().x, 1.2f, 0.01f) << "the hint must pulse";
  for (const double moment : {0.5, 1.1, 3.0}) {
    Open("PanelOpponent");
    Run(moment);
    panel.HideTargets();
    Run(2);
    for (const Ref<GameObject>& thing : {panel.imageAttack, panel.textGuide, Ref<GameObject>(card.Object())}) {
      EXPECT_EQ(thing->Place().Scale().x, 0) << thing->Name() << " after " << moment;
    }
  }
}

TEST_F(FewParts, ASingleAutomaticPlaySwitchShowsWhetherItIsOn) {
  auto& panel = AddPanel<PanelStartController>("PanelStart");
  Rect& screen = *panel.Get<Rect>();
  panel.btnRvHammer = screen.AddPanel("Video", Layout::Fill()).Object();
  panel.btnBuild = screen.AddChild<Group>("Build", Layout::Fill());
  panel.buildNotifier = screen.Object().Add<BuildNotifier>();
  panel.btnAutoPlay = screen.AddChild<Toggle>("Paid", Layout::Fill());
  panel.btnAutoPlay2 = screen.AddChild<Toggle>("Free", Layout::Fill());
  panel.btnAutoPlayContainer = panel.btnAutoPlay2->Object();
  panel.textAutoPlay = screen.AddChild<Label>("Tokens", Layout::Fill());
  panel.textAutoPlayLabel = screen.AddChild<Label>("State", Layout::Fill());
  player_.tokenResource.Add(3, true);
  Open("PanelStart");
  const std::string off = panel.textAutoPlayLabel->Text();
  panel.btnAutoPlay->SetOn(true);
  panel.btnAutoPlay->Changed.Raise(true);
  EXPECT_NE(panel.textAutoPlayLabel->Text(), off);
  EXPECT_EQ(Count("CORE TOGGLE_AUTOPLAY True"), 1);
  GSEvents::Tower().TriggerEvent("UI", "CLOSE", "PanelStart");
  EXPECT_EQ(panel.textAutoPlayLabel->Text(), off);
  EXPECT_EQ(Count("CORE TOGGLE_AUTOPLAY False"), 1);
}

}  // namespace
}  // namespace game
