// What waits for an author who places it.
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/meta/rewards/leagues/ParallaxUI.h"
#include "game/meta/rewards/leagues/spare/BgTilingAnimation.h"
#include "game/meta/rewards/leagues/spare/CTMleaguesManager.h"
#include "game/meta/rewards/leagues/spare/CleanUI.h"
#include "tests/game/kits/KitTest.h"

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

TEST_F(Spare, AScreenIsClearedWhileAnotherIsThere) {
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

TEST_F(Spare, ABackgroundDriftsByPartsOfATile) {
  Rect& ground = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Ground", Layout::Fill());
  ground.Object().Add<BgTilingAnimation>().tile = {100, 100};
  Run(9);  // 2.25 tiles
  EXPECT_NEAR(ground.Position().x, -25, 2);
  EXPECT_NEAR(ground.Position().y, 25, 2);
}

TEST_F(Spare, ArtworkTiltsWithTheDevice) {
  GameObject& artwork = AddObject("Artwork");
  Transform& medal = artwork.AddChild("Medal").Place();
  ParallaxUI& tilt = artwork.Add<ParallaxUI>();
  engine::Input::ReportAxes({1, 0});
  Run(1);
  EXPECT_EQ(artwork.Place().LocalRotation().ToEuler().y, 0) << "nobody has started it";
  EXPECT_EQ(medal.Position().z, -400);
  tilt.SetMoving(true);
  Run(5);
  EXPECT_NEAR(artwork.Place().LocalRotation().ToEuler().y, 15, 0.1f);
  engine::Input::ReportAxes({});
  Run(5);
  EXPECT_NEAR(std::remainder(artwork.Place().LocalRotation().ToEuler().y, 360), 0, 0.1f);
}

}  // namespace
}  // namespace game
