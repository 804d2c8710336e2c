// The endless tower.
#include "Level.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/lives/LifeSystemView.h"
#include "game/run/lives/ReviveViewSimple.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/EndlessModeSettings.h"
#include "game/run/tower/EndlessTubesFollow.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
namespace {

class EndlessTest : public LevelTest {
 protected:
  const ConfigOverride<EndlessModeConfig> on_{{.IsEnabled = true, .ColorSwitch = true}};
};

TEST_F(EndlessTest, GrowsBelowTheBallAndChangesItsColours) {
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  EndlessGenerator& endless = *EndlessGenerator::Instance();
  const ColorSchemeAsset* const colours = colorSchemen::Instance()->GetCurrentColorScheme();
  endless.Run();
  EndlessTubesFollow& trunk = *Base::Instance()->FindBelow<EndlessTubesFollow>();
  trunk.Object().SetActive(true);
  const float top = trunk.tubes.front()->Position().y;
  EXPECT_EQ(Base::currentLevel(), 0);
  EXPECT_EQ(Base::analyticsLevel(), -1);

  AutoPlayer::Instance()->autoPlayActive = true;
  std::size_t living = 0;
  bool hasChanged = false;
  for (int ring = 20; ring <= 100; ring += 20) {
    RunUntil(60, [&] { return Ball().currentPlatformId > ring; });
    const float below = Height() - Base::Instance()->platforms.back()->Place().Position().y;
    EXPECT_GT(below, 70) << "the tower must reach further below the ball at ring " << ring;
    const std::size_t now = Base::Instance()->Place().Children().size();
    if (ring > 20) EXPECT_LT(now, living + 30) << "broken rings must be deleted";
    living = now;
    hasChanged = hasChanged || colorSchemen::Instance()->GetCurrentColorScheme() != colours;
  }
  EXPECT_GT(endless.level, 3);
  EXPECT_TRUE(hasChanged);
  EXPECT_EQ(Phase(), GamePhase::GAME);
  trunk.Object().SetActive(false);
  trunk.Object().SetActive(true);
  Run(0.5);
  EXPECT_LT(trunk.tubes.back()->Position().y, Height()) << "the trunk must return to the ball";

  endless.PrepareForNewLevel();
  EXPECT_FALSE(EndlessGenerator::IsActive());
  EXPECT_EQ(endless.level, 1);
  trunk.Object().SetActive(false);
  EXPECT_LT(trunk.tubes.front()->Position().y, top);
  trunk.Object().SetActive(true);  // the next run
  EXPECT_EQ(trunk.tubes.front()->Position().y, top);
}

// Also in a new scene: the colours must not change visibly.
TEST_F(EndlessTest, HasItsColoursFromTheStart) {
  const ConfigOverride<EndlessModeConfig> chosen{{.IsEnabled = true, .SetAsDefaultState = true}};
  PlayerTurn::Next();
  Scenes::Load("MainScene");
  Run(0.1);
  EXPECT_TRUE(EndlessGenerator::IsSelected());
  const colorSchemen& colours = *colorSchemen::Instance();
  EXPECT_EQ(colours.GetCurrentColorScheme(), &colours.currentColorScheme());
  EXPECT_EQ(colours.platformRef->Color("_MidColor"), colours.currentColorScheme().platform.Mid);
  PlayerTurn::Next();
}

// An endless run is never won.
TEST_F(EndlessTest, HasNoKeysLettersOrMissedPickUps) {
  Run(0.1);
  const Ref<ChestRoomABManager> keys = ChestRoomABManager::Instance();
  ASSERT_TRUE(keys->SpawnKey());
  GameManager::Instance()->OnPlayClicked();
  EndlessGenerator::Instance()->Run();
  EXPECT_FALSE(keys->ribbon->IsActive());
  Run(0.5);
  EXPECT_FALSE(keys->SpawnKey());
  EXPECT_FALSE(LetterCollectionManager::Instance()->SpawnLetter());
  EXPECT_TRUE(All<PickupMissedTrigger>().empty());
}

TEST_F(EndlessTest, ShowsItsScoreInPlaceOfTheReviveOffer) {
  Run(0.1);
  GameObject& object = Ball().Object().AddChild("Offer");
  ReviveViewSimple& offer = object.Add<ReviveViewSimple>();
  offer.continuePanel = object.AddChild("Question");
  offer.normalScorePanel = object.AddChild("Score");
  for (const bool isEndless : {false, true}) {
    if (isEndless) EndlessGenerator::Instance()->Run();
    offer.Show();
    EXPECT_EQ(offer.continuePanel->IsActive(), !isEndless);
    EXPECT_EQ(offer.normalScorePanel->IsActive(), isEndless);
  }
}

TEST_F(EndlessTest, StopsGrowingWhenASubscriberEndsIt) {
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  EndlessGenerator& endless = *EndlessGenerator::Instance();
  endless.Run();
  AutoPlayer::Instance()->autoPlayActive = true;
  int rings = 0;
  EndlessGenerator::OnEndlessLevelIncrease.Add(&endless, [&] {
    rings = Base::PlatformCount();
    endless.deltaYSpawn = 1000;  // a new level is due
    endless.PrepareForNewLevel();
  });
  RunUntil(60, [&] { return rings > 0; });
  EXPECT_EQ(Base::PlatformCount(), rings);
}

TEST_F(EndlessTest, GrowsWithAMissingRingTemplate) {
  Run(0.1);
  LevelScriptableObject level;
  level.AddPlatform(PlatformData(99, 0, 0, -15));
  level.AddPlatform(PlatformData(Template::Named("Ring begin 1"), 0, -15));
  EndlessModeSettings settings;
  settings.LevelScriptableObjectsList = {{.levels = {&level}}};
  settings.LevelBatchesOrder = {ListOfLevels::LevelDifficulty::Begin};
  EndlessGenerator& endless = *EndlessGenerator::Instance();
  endless.settings = &settings;
  GameManager::Instance()->OnPlayClicked();
  const base::LogCapture log;
  endless.Run();
  Run(0.2);
  EXPECT_GT(Base::PlatformCount(), 3);
  EXPECT_TRUE(log.Has("Error: The endless tower lacks a ring of batch 0.")) << log.text;
}

TEST_F(EndlessTest, RingsWakeUpAtTheirPlace) {
  Run(0.1);
  static float lowest = 0;
  class Witness : public Component {
    void OnCreated() override { lowest = std::min(lowest, Place().Position().y); }
  };
  Templates().Add("Witness", [](GameObject& ring) { ring.Add<Witness>(); });
  LevelScriptableObject level;
  level.AddPlatform(PlatformData(Template::Named("Witness"), 0, -15));
  EndlessModeSettings settings;
  settings.LevelScriptableObjectsList = {{.levels = {&level}}};
  settings.LevelBatchesOrder = {ListOfLevels::LevelDifficulty::Begin};
  EndlessGenerator& endless = *EndlessGenerator::Instance();
  endless.settings = &settings;
  endless.Run();
  Run(0.1);
  EXPECT_LT(lowest, -40);
}

TEST_F(EndlessTest, DoesNotStartWithoutLevels) {
  const EndlessModeSettings settings;
  EndlessGenerator& endless = *EndlessGenerator::Instance();
  endless.settings = &settings;
  const int rings = Base::PlatformCount();
  endless.Run();
  EXPECT_FALSE(EndlessGenerator::IsActive());
  EXPECT_EQ(Base::PlatformCount(), rings) << "the rings of the present level must stay";
}

TEST_F(EndlessTest, TheTrunkCanGetMoreTubesBetweenTwoRuns) {
  EndlessTubesFollow& trunk = *Base::Instance()->FindBelow<EndlessTubesFollow>();
  trunk.Object().SetActive(true);
  trunk.Object().SetActive(false);
  Transform& added = trunk.Object().AddChild("Tube", {.position = {0, -500, 0}}).Place();
  trunk.tubes.push_back(added);
  trunk.Object().SetActive(true);
  EXPECT_EQ(added.LocalPosition().y, -500);
}

TEST_F(EndlessTest, HasNoLives) {
  const ConfigOverride lives(KWZLifeSystemConfig{.EnabledForNormal = true});
  LifeSystemManager::Instance()->ResetForNewLevel();
  Base::OnBaseInitialized.Raise();
  const GameObject& hearts = *First<LifeSystemView>()->groupUI;
  EXPECT_TRUE(hearts.IsActive());
  GameManager::Instance()->OnPlayClicked();
  EndlessGenerator::Instance()->Run();
  EXPECT_FALSE(LifeSystemManager::Instance()->IsEnabled());
  EXPECT_FALSE(hearts.IsActive());
}

class SwitchedOnLater : public LevelTest {};
TEST_F(SwitchedOnLater, TheEndlessTowerHasItsTrunk) {
  Run(0.1);
  const GameObject& trunk = Base::Instance()->FindBelow<EndlessTubesFollow>()->Object();
  const ConfigOverride<EndlessModeConfig> on{{.IsEnabled = true}};
  EndlessGenerator::Instance()->Run();
  EXPECT_TRUE(trunk.IsActive());
  EXPECT_FALSE(Base::Instance()->mainBranch->IsActive());
}

}  // namespace
}  // namespace game
