// Components that no scene places yet.
#include <map>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/home/leaderboard/LeaderboardListItemView.h"
#include "spare/home/BgTilingAnimation.h"
#include "spare/home/CTMleaguesManager.h"
#include "spare/home/CleanUI.h"
#include "spare/home/DynamicLeaderboardContentView.h"
#include "spare/home/NewTrophyRoadArrowHop.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Spare : public KitTest {};

TEST_F(Spare, AnOlderLadderKnowsItsLeagues) {
  CTMleaguesManager& ladder = AddObject("Ladder").Add<CTMleaguesManager>();
  ladder.LeaguesIcons = {"bronze", "silver"};
  EXPECT_EQ(ladder.GetLeagueIcon(9), "silver");
  EXPECT_EQ(CTMleaguesManager::GetLeagueName(2, true), "Gold League");
  EXPECT_EQ(CTMleaguesManager::GetLeagueName(99, false), "Diamond");
  ladder.PercentageText = AddObject("Text").Add<Label>();
  ladder.HighlightIndicator = AddObject("Marker").Place();
  ladder.AnimateLeaguesInfoPanel();
  EXPECT_EQ(ladder.HighlightIndicator->LocalPosition().y, -196);
  Run(1.1);
  EXPECT_NEAR(ladder.HighlightIndicator->LocalPosition().y, 0, 0.01f);
  EXPECT_EQ(ladder.PercentageText->Text(), "TOP 90% Players");
}

TEST_F(Spare, AScreenHidesOtherObjectsWhileItIsActive) {
  GameObject &screen = AddObject("Screen"), &inTheWay = AddObject("Menu");
  screen.SetActive(false);
  CleanUI& clean = screen.Add<CleanUI>();
  clean.Delay = 0.2f;
  clean.ObjectsToHideOnEnable = clean.ObjectsToShowOnDisable = {inTheWay, nullptr};
  screen.SetActive(true);
  EXPECT_TRUE(inTheWay.IsActive());
  Run(0.3);
  EXPECT_FALSE(inTheWay.IsActive());
  screen.SetActive(false);
  EXPECT_TRUE(inTheWay.IsActive());
}

TEST_F(Spare, ABackgroundMovesWithinOneTile) {
  Rect& ground = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Ground", Layout::Fill());
  ground.Object().Add<BgTilingAnimation>().tile = {100, 100};
  Run(9);  // 2.25 tiles
  EXPECT_NEAR(ground.Position().x, 25, 2);
  EXPECT_NEAR(ground.Position().y, -25, 2);
}

TEST_F(Spare, AnArrowHopsToTheNextStepAndBobsThere) {
  Rect& road = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Road", Layout::Fill());
  NewTrophyRoadArrowHop& hop = road.Object().Add<NewTrophyRoadArrowHop>();
  hop.arrowPivot = road.AddPanel("Arrow", Layout::Center({50, 50}));
  hop.MoveOneStep(2);  // without steps
  EXPECT_TRUE(hop.arrowPivot->Object().IsActive());
  for (int i = 0; i < 7; ++i) {
    hop.steps.emplace_back(road.AddPanel("Step", Layout::Center({50, 50}, {100.0f * static_cast<float>(i), 0})));
  }
  const auto all = hop.steps;
  hop.steps.resize(5);
  hop.MoveOneStep(9);
  EXPECT_TRUE(hop.arrowPivot->Object().IsActive()) << "the arrow must stay on the last step of a shorter road";
  hop.steps = all;
  hop.MoveOneStep(9);
  EXPECT_FALSE(hop.arrowPivot->Object().IsActive());
  Run(0.2);
  EXPECT_TRUE(hop.arrowPivot->Object().IsActive());
  EXPECT_EQ(hop.arrowPivot->Position(), hop.steps[5]->Position());
  Run(1.2);
  EXPECT_NEAR(hop.arrowPivot->Position().x, 550, 15);
  EXPECT_NEAR(hop.arrowPivot->Position().y, 100, 10);
  Run(0.6);
  EXPECT_NEAR(hop.arrowPivot->Position().x, 600, 0.01);
  for (int i = 0; i < 20; ++i) {
    Run(0.1);
    EXPECT_GE(hop.arrowPivot->Position().y, 0);
    EXPECT_LE(hop.arrowPivot->Position().y, 10);
  }
}

TEST_F(Spare, AListReusesItsFewRowsEndlessly) {
  Templates templates;
  templates.Add("Test row", [](GameObject& object) {
    Rect& area = object.Add<Rect>();
    area.SetLayout(Layout::Center({100, 40}));
    LeaderboardListItemView& row = object.Add<LeaderboardListItemView>();
    row.rankText = area.AddChild<Label>("Rank", Layout::Fill());
    row.scoreText = area.AddChild<Label>("Score", Layout::Fill());
    row.playerText = area.AddChild<Label>("Name", Layout::Fill());
  });
  Rect& area = AddObject("Canvas").Add<Canvas>().Area().AddPanel("List", Layout::Center({100, 400}));
  DynamicLeaderboardContentView& list = area.Object().Add<DynamicLeaderboardContentView>();
  list.listItemTemplate = Template::Named("Test row");
  list.itemCount = 3;
  list.spacing = 10;
  list.ListItemModelCallback = [](int index) { return LeaderboardListItemModel{.Rank = 100 + index}; };
  const auto ranks = [&list] {
    std::map<float, int> rows;  // the lowest first
    for (const Ref<LeaderboardListItemView>& row : list.Object().FindAllBelow<LeaderboardListItemView>()) {
      rows[row->Get<Rect>()->Position().y] = row->Shown().Rank;
    }
    std::vector<int> shown;
    for (const auto& [y, rank] : rows) shown.push_back(rank);
    return shown;
  };
  list.ResetToDefault();  // also before its first frame
  EXPECT_EQ(ranks(), (std::vector{102, 101, 100}));
  Run(0.1);
  EXPECT_EQ(ranks(), (std::vector{102, 101, 100}));
  area.SetPosition({0, 105});  // two rows higher
  Run(0.1);
  EXPECT_EQ(ranks(), (std::vector{104, 103, 102}));
  int passed = 0;
  list.StartRoutine(list.MoveUpPlaces(5, 0.5f, [&passed](int places) { passed += places; }));
  Run(0.7);
  EXPECT_EQ(area.Position().y, 105 - 250);
  EXPECT_EQ(list.TopItemPosition(), -2);
  EXPECT_EQ(passed, 5);
  EXPECT_EQ(ranks(), (std::vector{100, 99, 98}));
  list.ResetToDefault();
  EXPECT_EQ(list.BottomItemPosition(), 3);
  Run(0.1);
  list.StartRoutine(list.MakeRoomForPlayerPosition(area.Center() + Vec2{0, 15}));  // at the second row
  Run(0.1);
  EXPECT_EQ(ranks(), (std::vector{103, 102, 100}));
  area.SetPosition(area.Position() + Vec2{0, 50});
  Run(0.1);
  EXPECT_EQ(ranks(), (std::vector{104, 103, 102})) << "each rank must appear once";
}

}  // namespace
}  // namespace game
