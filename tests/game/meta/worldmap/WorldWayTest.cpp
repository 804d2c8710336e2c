// The player's way through the world: levels, countries, quests. Without pictures.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/Time.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/worldmap/WorldMapController.h"
#include "game/meta/worldmap/WorldV3ContinentSegmentationController.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3GoldenShieldController.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3PersistenceController.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/meta/worldmap/WorldV3SaveFile.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace game {
namespace {

// Answers at once.
class FillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  float before = -1, after = -1;
  void Show(float, float from, float to, bool) override {
    before = from;
    after = to;
  }
  void ApplyPaintbucket(float, float to) override { after = to; }
  void SetBlockerEnabled(bool) override {}
  void Hide() override {}
};

class WorldWay : public testing::Test {
 protected:
  WorldWay() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "worldway");
    Preferences::DeleteAll();
    Preferences::Set(PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY, "FR");
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 41);
    Date::Pretend(now);
    WorldV3SaveFile::Forget();
    WorldV3SaveFile::Delete("WorldV3State");
    WorldV3SaveFile::Delete("activeQuest");
    Begin();
  }
  ~WorldWay() override { Loop::Quit(); }

  void Begin() {
    GameObject& object = Scenes::Active().AddObject("World");
    simulation = object.Add<WorldV3SimulationController>();
    object.Add<WorldV3ContinentSegmentationController>();
    shield = object.Add<WorldV3GoldenShieldController>();
    quests = object.Add<WorldV3QuestController>();
    map = object.Add<WorldV3MapController>();
    world = object.Add<WorldV3Controller>();
    screen = object.Add<FillScreen>();
    world->countryFillScreenCountryMilestones = screen;
    bridge = object.Add<WorldMapController>();
    world->Open.Add([this](bool isOpen, const WorldV3WorldOpenModel& model) {
      if (isOpen) opened = model.openType;
    });
    Loop::RunFrame(0.01);
  }
  void Restart() {
    simulation->Object().Destroy();
    Loop::RunFrame(0.01);
    WorldV3SaveFile::Forget();
    Begin();
  }
  void Win() {
    bridge->SetMainViewProgress(100);
    screen->Continue.Raise();
  }
  void Choose(const WorldV3CountryModel& country) {
    map->FillCountryClick.Raise(country, {.openType = *opened});
    for (int i = 0; i < 400; ++i) Loop::RunFrame(1.0 / 60);
  }
  void FillOne() {
    opened.reset();
    for (int level = 0; level < 9 && !opened; ++level) Win();
  }

  Date now = Date::Parse("2026-03-01 10:00:00");
  const ConfigOverride<VortelWorldMapConfig> on{
      VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40}};
  Ref<WorldV3SimulationController> simulation;
  Ref<WorldV3GoldenShieldController> shield;
  Ref<WorldV3QuestController> quests;
  Ref<WorldV3MapController> map;
  Ref<WorldV3Controller> world;
  Ref<WorldMapController> bridge;
  Ref<FillScreen> screen;
  std::optional<WorldV3WorldOpenTypes> opened;
};

TEST_F(WorldWay, SixLevelsTakeACountryAndTheNextOneIsChosen) {
  ASSERT_EQ(world->CurrentPlayerFillingCountry()->code, "FR");
  for (int level = 0; level < 5; ++level) Win();
  EXPECT_FLOAT_EQ(world->CurrentPlayerFillingProgress(), 0.95f);
  EXPECT_FALSE(opened);
  Restart();
  EXPECT_FLOAT_EQ(world->CurrentPlayerFillingProgress(), 0.95f);
  Win();
  EXPECT_FLOAT_EQ(screen->after, 1.14f);
  EXPECT_EQ(opened, WorldV3WorldOpenTypes::Choose);
  EXPECT_EQ(WorldMapController::GetCompletedCountryCount(), 1);

  Restart();  // before he has chosen
  opened.reset();
  bridge->ShowMainView();
  EXPECT_EQ(opened, WorldV3WorldOpenTypes::ChooseInstantly);
  const WorldV3CountryModel& next = *simulation->GetPickableCountries(true, true).front();
  Choose(next);
  EXPECT_EQ(world->CurrentPlayerFillingCountry(), &next);
  EXPECT_EQ(world->CurrentPlayerFillingProgress(), 0);
  EXPECT_EQ(Clock::TimeScale(), 1);
  EXPECT_EQ(WorldMapController::GetCompletedCountryCount(), 1);

  WorldV3PersistenceController().SetCurrentCountryCode("XX");  // left the game
  Restart();
  EXPECT_FALSE(simulation->LocalPlayer().Owns(world->CurrentPlayerFillingCountry()));
}

TEST_F(WorldWay, OneLevelWinsTheCountryOfAQuest) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  EXPECT_EQ(quests->PlayableCountry(), nullptr);
  FillOne();
  Choose(*simulation->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests->PlayableCountry();
  ASSERT_TRUE(prize);
  opened = WorldV3WorldOpenTypes::Default;
  world->OpenWorld({});
  Choose(*prize);
  ASSERT_EQ(world->CurrentPlayerPlayingCountry(), prize);

  bridge->SetMainViewProgress(50);  // lost: he may try again
  EXPECT_FALSE(quests->IsQuestBeingPlayedNow());
  EXPECT_FALSE(simulation->LocalPlayer().Owns(prize));
  Choose(*prize);
  Win();
  EXPECT_TRUE(simulation->LocalPlayer().Owns(prize));
  EXPECT_EQ(opened, WorldV3WorldOpenTypes::RewardForLastQuest);
  EXPECT_EQ(world->CurrentPlayerFillingProgress(), 0);
  EXPECT_EQ(quests->PlayableCountry(), nullptr);
  Date::Pretend(now.AddSeconds(6.3 * 3600));
  ASSERT_TRUE(quests->PlayableCountry());
  EXPECT_NE(quests->PlayableCountry(), prize);

  opened = WorldV3WorldOpenTypes::Default;
  world->OpenWorld({});
  Choose(*quests->PlayableCountry());
  bridge->ShowMainView();
  EXPECT_TRUE(quests->IsQuestBeingPlayedNow());
  Date::Pretend(now.AddSeconds(7 * 3600));
  bridge->ShowMainView();  // too late: the next level is for the country that he fills
  EXPECT_FALSE(quests->IsQuestBeingPlayedNow());
}

TEST_F(WorldWay, AQuestIsWonAlsoWhenTheGameEndsBeforeTheMap) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests->PlayableCountry();
  ASSERT_TRUE(prize);
  opened = WorldV3WorldOpenTypes::Default;
  world->OpenWorld({});
  Choose(*prize);
  WorldMapController::StoreWin();
  Restart();
  bridge->TakeInForgottenWin();
  EXPECT_TRUE(simulation->LocalPlayer().Owns(prize));
}

TEST_F(WorldWay, TheLastCountryCompletesTheWorld) {
  simulation->DEBUG_SetAllCountriesOwnedExceptOne();
  const WorldV3CountryModel& last = *world->CurrentPlayerFillingCountry();
  for (int level = 0; level < 6; ++level) {
    EXPECT_FALSE(world->IsInWorldCompletedMode());
    bridge->SetMainViewProgress(100);
  }
  EXPECT_TRUE(world->IsInWorldCompletedMode());
  EXPECT_TRUE(simulation->GetCountryOwner(last));
  Restart();  // while the country's screen is open
  bridge->ShowMainView();
  EXPECT_FALSE(opened);  // there is nothing to choose
  simulation->SetCountryOwner(*WorldV3Atlas::Find("DE"), nullptr);
  Win();
  EXPECT_EQ(world->CurrentPlayerFillingProgress(), 0);
}

TEST_F(WorldWay, ShieldedCountriesOfRivalsCostSeveralTries) {
  const WorldV3CountryModel& spain = *WorldV3Atlas::Find("ES");
  WorldV3PlayerModel rival;
  rival.id = 1;
  rival.playerName = "Ann";
  rival.shields = 2;
  simulation->ChangeState().attackPools.push_back({{rival}});
  simulation->SetCountryOwner(spain, simulation->AllOpponents().front());
  FillOne();
  Choose(spain);
  Choose(spain);
  EXPECT_EQ(world->CurrentPlayerFillingCountry()->code, "FR");
  Choose(spain);
  EXPECT_EQ(world->CurrentPlayerFillingCountry(), &spain);
  EXPECT_FALSE(simulation->GetCountryOwner(spain));
  EXPECT_EQ(WorldV3PersistenceController().CurrentStealingFromOpponent()->playerName, "Ann");
}

TEST_F(WorldWay, TheGoldenShieldEndsWhenItsTimeIsOver) {
  shield->SetActivated(true);
  Date::Pretend(now.AddSeconds(2.9 * 86400));
  Restart();
  EXPECT_TRUE(shield->IsGoldenShieldActive());
  Date::Pretend(now.AddSeconds(3 * 86400));
  Loop::RunFrame(0.01);
  EXPECT_FALSE(shield->IsGoldenShieldActive());
}

}  // namespace
}  // namespace game
