/*
 * Checks where chests stand on the road of levels, whether they contain coins or a ball, and how
 * one opens in the scene. ChestPositions answers from level numbers alone, while ChestRoadManager
 * also looks at stored progress and at the skins. In the scene, ChestRoadManager opens the panel
 * that belongs to TrophiesRoadManager, which then claims and closes the chest. The tests share a
 * database with a single ball to win, and whether that ball is unlocked decides what the chests
 * hold.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/home/mapchests/ChestPositions.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/home/mapchests/TrophyChestPanel.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class ChestRoad : public KitTest {
 protected:
  // The loader is replaced before the first skin is requested. The database then holds skin 0,
  // which is bought with currency, and skin 1, the one ball for the trophy road.
  ChestRoad() {
    SkinDatabase& skins = AddObject("Skins").Add<SkinDatabase>();
    skins.loadAssets = [] {
      SkinDatabase::Assets all;
      for (int id = 0; id < 2; ++id) {
        all.push_back(std::make_unique<SkinData>());
        all.back()->m_ID = id;
        all.back()->m_SkinType = id == 0 ? ESkinType::CURRENCY : ESkinType::TROPHYROAD;
      }
      return all;
    };
    ball_ = skins.GetSkinData(1);
  }
  // Not owned here: it points to a skin of the database.
  SkinData* ball_;
};

TEST_F(ChestRoad, HasAChestAtEveryFifthLevelAheadOfThePlayer) {
  // Levels count from 0, so with a spacing of 5 the chests are at 4 and 9, the fifth and tenth
  // levels. A spacing of 0 means no chests and must not lead to a division by zero.
  const std::tuple<int, int, bool> places[] = {{4, 5, true}, {9, 5, true}, {5, 5, false}, {8, 5, false}, {4, 0, false}};
  for (const auto& [level, spacing, expected] : places) {
    EXPECT_EQ(ChestPositions::IsChestPosition(level, spacing), expected) << level << " of " << spacing;
  }
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 20);
  // With the player at 20, the chest at 14 is too far behind, while 19 is still shown. Ahead, 34
  // is 14 levels away and within the 15 that are passed in, but 39 is 19 away.
  for (const auto& [level, expected] :
       {std::pair(14, false), std::pair(19, true), std::pair(34, true), std::pair(39, false)}) {
    EXPECT_EQ(ChestPositions::ShouldShowChest(level, level <= 20, true, 5, 15), expected) << level;
  }
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 6);
  EXPECT_FALSE(ChestPositions::ShouldShowChest(9, false, true, 5, 15)) << "the player has not met chests yet";
}

TEST_F(ChestRoad, HasCoinChestsOnceAllBallsAreUnlocked) {
  // While a ball is still locked, chests hold balls and not coins, and a locked ball cannot be
  // equipped.
  EXPECT_FALSE(ChestRoadManager::IsCoinChest(40, false));
  EXPECT_FALSE(TrophiesRoadManager::EquipRewardSkin(ball_));
  ball_->Unlock();
  Preferences::Set("SagaMapFirstCoinChest", 40);
  struct Case {
    int level;
    bool claimed, hasCoins;
  };
  // An unclaimed chest now has coins wherever it is, even at 35. A claimed one shows what it held:
  // a ball at 30, before the first coin chest at 40, and coins at 50.
  for (const Case& one : {Case{35, false, true}, Case{30, true, false}, Case{40, false, true}, Case{50, true, true}}) {
    EXPECT_EQ(ChestRoadManager::IsCoinChest(one.level, one.claimed), one.hasCoins) << one.level;
  }
  EXPECT_TRUE(TrophiesRoadManager::EquipRewardSkin(ball_));
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 1);
}

// Builds the panel while its object is inactive, so that no component becomes active before its
// references are set. Several fields share one picture, label or object, since the tests look only
// at what is active.
static TrophyChestPanel& AddChestPanel(Rect& canvas) {
  Rect& area = canvas.AddPanel("Chest", Layout::Fill());
  area.Object().SetActive(false);
  TrophyChestPanel& panel = area.Object().Add<TrophyChestPanel>();
  panel.chest = area.Object().Add<TrophyChest>();
  panel.chest->chestObject = panel.ball = area.AddChild<Picture>("Picture", Layout::Fill());
  panel.title = panel.promise = panel.coinGain = area.AddChild<Label>("Text", Layout::Fill());
  for (Ref<Button>* button : {&panel.claim, &panel.claimWithVideo, &panel.noThanks}) {
    *button = area.AddChild<Button>("Button", Layout::Fill());
  }
  panel.ballTitle = panel.purse = area.AddPanel("Later", Layout::Fill()).Object();
  panel.nextEquipButtons = area.AddPanel("Ways", Layout::Fill()).Object().Add<SkinRewardButtonsTypeSwitch>();
  return panel;
}

TEST_F(ChestRoad, AChestInTheSceneOpensWithoutAPopupAndOnlyOnce) {
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  TrophiesRoadManager& chests = AddObject("Chests").Add<TrophiesRoadManager>();
  chests.panel = AddChestPanel(canvas);
  ChestRoadManager& road = chests.Object().Add<ChestRoadManager>();
  road.playButton = canvas.AddPanel("Play", Layout::Fill()).Object();
  const Ref<GameObject> sign = chests.panel->videoSign = canvas.AddPanel("Video", Layout::Fill()).Object();
  const auto isOpen = [&] { return chests.panel->Object().IsActive(); };
  road.ShowChest(10);
  EXPECT_FALSE(sign->IsActive()) << "the first chest is free, so it needs no sign for a video";
  EXPECT_TRUE(isOpen());
  EXPECT_FALSE(road.playButton->IsActive()) << "the player cannot start a level while the chest is open";
  // The order matters: claiming unlocks the ball, and closing then hides the panel and brings back
  // the play button.
  chests.ClaimChest();
  EXPECT_TRUE(ball_->isUnlocked);
  chests.CloseTrophyRoadPanel();
  EXPECT_FALSE(isOpen());
  EXPECT_TRUE(road.playButton->IsActive());
  // The chest is released first, so what keeps level 10 closed afterwards is that it was opened
  // before, not that it is still in use.
  road.OnChestReleased();
  road.ShowChest(10);
  EXPECT_FALSE(isOpen()) << "an opened chest must not open again";
  road.ShowChest(20);
  EXPECT_TRUE(isOpen());
  EXPECT_TRUE(sign->IsActive()) << "the second chest costs a video";
}

}  // namespace
}  // namespace game
