// The player's progress through the world: levels, countries and quests, without graphics.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "base/MainThread.h"
#include "base/Time.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/config/Config.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "game/world/WorldMapController.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"
#include "game/world/quests/WorldMapQuestManager.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3GoldenShieldController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

// Records what it should show. The tests raise `Continue`.
class FillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  float before = -1, after = -1;
  bool isBroken = false;
  std::uintmax_t stored = 0;  // size of the stored preferences when the screen appeared
  void Show(float, float from, float to, const WorldV3CountryFillShow&) override {
    if (isBroken) throw std::logic_error("a picture is missing");
    before = from;
    after = to;
    stored = StoredBytes();
  }
  // The preferences lie in the folder of the first test of this program.
  static std::uintmax_t StoredBytes() {
    std::uintmax_t sum = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(testing::TempDir())) {
      if (file.path().filename() == "preferences") sum += file.file_size();
    }
    return sum;
  }
  void ApplyPaintbucket(float, float to) override { after = to; }
};

class WorldWay : public testing::Test {
 protected:
  WorldWay() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "worldway");
    Preferences::DeleteAll();
    WorldV3PersistenceController().SetCurrentCountryCode("FR");
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 41);
    Date::Pretend(now_);
    PlayerTurn::Next();
    WorldV3SaveFile::Delete("WorldV3State");
    WorldV3SaveFile::Delete("activeQuest");
    Begin();
  }
  ~WorldWay() override { Loop::Quit(); }

  void Begin() {
    GameObject& object = Scenes::Active().AddObject("World");
    simulation_ = object.Add<WorldV3SimulationController>();
    object.Add<WorldV3ContinentSegmentationController>();
    shield_ = object.Add<WorldV3GoldenShieldController>();
    faces_ = object.Add<WorldV3PlayerProfilePictureController>();
    object.Add<WorldMapQuestManager>();
    object.Add<WorldMapQuestTaskManager>();
    quests_ = object.Add<WorldV3QuestController>();
    map_ = object.Add<WorldV3MapController>();
    world_ = object.Add<WorldV3Controller>();
    screen_ = object.AddChild("Fill screen").Add<FillScreen>();
    world_->countryFillScreenCountryMilestones = screen_;
    bridge_ = object.Add<WorldMapController>();
    world_->Open.Add([this](bool isOpen, const WorldV3WorldOpenModel& model) {
      if (isOpen) opened_ = model.openType;
    });
    Loop::RunFrame(0.01);
  }
  void Restart() {
    simulation_->Object().Destroy();
    Loop::RunFrame(0.01);
    PlayerTurn::Next();
    Begin();
  }
  void Win() {
    bridge_->SetMainViewProgress(100);
    screen_->Continue.Raise();
  }
  void Choose(const WorldV3CountryModel& country) {
    map_->FillCountryClick.Raise(country, {.openType = *opened_});
    for (int i = 0; i < 400; ++i) Loop::RunFrame(1.0 / 60);
  }
  void FillOne() {
    opened_.reset();
    for (int level = 0; level < 9 && !opened_; ++level) Win();
  }

  Date now_ = Date::Parse("2026-03-01 10:00:00");
  const ConfigOverride<VortelWorldMapConfig> on_{
      VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40}};
  Ref<WorldV3SimulationController> simulation_;
  Ref<WorldV3GoldenShieldController> shield_;
  Ref<WorldV3PlayerProfilePictureController> faces_;
  Ref<WorldV3QuestController> quests_;
  Ref<WorldV3MapController> map_;
  Ref<WorldV3Controller> world_;
  Ref<WorldMapController> bridge_;
  Ref<FillScreen> screen_;
  std::optional<WorldV3WorldOpenTypes> opened_;
};

TEST_F(WorldWay, ABrokenFillScreenStillLeadsHomeAndCountsTheLevel) {
  int timesHome = 0;
  world_->OnAnimationComplete.Add([&] { ++timesHome; });
  screen_->isBroken = true;
  bridge_->SetMainViewProgress(100);
  EXPECT_EQ(timesHome, 1);
  EXPECT_GT(world_->CurrentPlayerFillingProgress(), 0);
}

// The screen pays the gifts. After a kill, either both are there or the level counts again.
TEST_F(WorldWay, TheProgressIsNotStoredBeforeItsGifts) {
  const std::uintmax_t before = FillScreen::StoredBytes();
  bridge_->SetMainViewProgress(100);
  EXPECT_EQ(screen_->stored, before);
  Loop::RunFrame(0.01);
  EXPECT_GT(FillScreen::StoredBytes(), before);
}

TEST_F(WorldWay, SixLevelsFillACountryAndThenTheNextOneIsChosen) {
  ASSERT_EQ(world_->CurrentPlayerFillingCountry()->code, "FR");
  for (int level = 0; level < 5; ++level) Win();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.95f);
  EXPECT_FALSE(opened_);
  Restart();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.95f);
  Win();
  EXPECT_FLOAT_EQ(screen_->after, 1.14f);
  EXPECT_EQ(opened_, WorldV3WorldOpenTypes::Choose);
  EXPECT_EQ(WorldMapController::GetCompletedCountryCount(), 1);

  Restart();  // before the choice
  opened_.reset();
  bridge_->ShowMainView();
  EXPECT_EQ(opened_, WorldV3WorldOpenTypes::ChooseInstantly);
  const WorldV3CountryModel& next = *simulation_->GetPickableCountries(true, true).front();
  Choose(next);
  EXPECT_EQ(world_->CurrentPlayerFillingCountry(), &next);
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
  EXPECT_EQ(Clock::TimeScale(), 1);
  EXPECT_EQ(WorldMapController::GetCompletedCountryCount(), 1);

  WorldV3PersistenceController().SetCurrentCountryCode("XX");  // a removed country
  Restart();
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(world_->CurrentPlayerFillingCountry()));
}

TEST_F(WorldWay, AFullCountryIsFinishedOnceWhenTheGameEndsOnItsScreen) {
  for (int level = 0; level < 5; ++level) Win();
  bridge_->SetMainViewProgress(100);  // the country is full, but the fill screen is still open
  int finished = 0;
  for (const auto opens : {WorldV3WorldOpenTypes::Choose, WorldV3WorldOpenTypes::ChooseInstantly}) {
    Restart();
    world_->OnCountryComplete.Add([&](const WorldV3CountryModel& country) { finished += country.code == "FR"; });
    opened_.reset();
    bridge_->ShowMainView();
    EXPECT_EQ(opened_, opens);
    EXPECT_EQ(finished, 1);
  }
}

TEST_F(WorldWay, WithoutGiftsThreeLevelsFillAnIslandBeforeTheFirstCountry) {
  const ConfigOverride<CountryMilestonesConfig> off(CountryMilestonesConfig{.isEnabled = false});
  WorldV3PersistenceController stored;
  stored.SetIsFtueCompleted(false);
  world_->countryFillScreen = screen_;
  for (const auto& [before, after] : {std::pair{0.0f, 0.33f}, {0.33f, 0.66f}, {0.66f, 1.0f}}) {
    EXPECT_TRUE(world_->IsRoundArena());
    Win();
    EXPECT_FLOAT_EQ(screen_->before, before);
    EXPECT_FLOAT_EQ(screen_->after, after);
  }
  EXPECT_FALSE(world_->IsRoundArena());
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
  EXPECT_EQ(WorldMapController::GetCompletedCountryCount(), 0);
  EXPECT_EQ(stored.GamesPlayedSinceLastSimulationStep(), 0) << "rivals must not play before the first island is full";
  EXPECT_FALSE(opened_);
  Win();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.19f);
  EXPECT_FALSE(screen_->PaintbucketEnabled) << "otherwise the paint bucket would be offered again after each video";
}

TEST_F(WorldWay, TheCountryFillsInTheColourOfItsScene) {
  CountryShapesController& shapes = Scenes::Active().AddObject("Shapes").Add<CountryShapesController>();
  Win();
  EXPECT_FALSE(screen_->Colors) << "without colours for countries, the screen must use its own";
  shapes.cubeCountryColors = {{1, 0, 0, 1}};
  Win();
  ASSERT_TRUE(screen_->Colors);
  EXPECT_EQ(*screen_->Colors, shapes.GetCountryColors());
  shapes.cubeCountryColors = {CountryShapesController::usualColor};
  Win();
  EXPECT_EQ(*screen_->Colors, shapes.GetCountryColors()) << "the colour must be that of the new country";
}

TEST_F(WorldWay, TheWorldsBackgroundAndCameraAppearWithIt) {
  GameObject &background = Scenes::Active().AddObject("Background"), &camera = Scenes::Active().AddObject("Camera");
  world_->worldBgs = {background};
  bridge_->homeCamera = camera;
  background.SetActive(false);
  camera.SetActive(false);
  bridge_->ShowMainView();
  EXPECT_TRUE(background.IsActive());
  EXPECT_TRUE(camera.IsActive());
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 39);
  bridge_->ShowMainView();
  EXPECT_FALSE(camera.IsActive());
}

TEST_F(WorldWay, TheUnlockingLevelDoesNotFillTheFirstCountryButABonusLevelDoes) {
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 40);
  LevelManager& played = Scenes::Active().AddObject("Levels").Add<LevelManager>();
  const auto win = [&](LevelType type) {
    played.levelType = type;
    WorldMapController::StoreWin();
    bridge_->TakeInForgottenWin();
    return world_->CurrentPlayerFillingProgress();
  };
  EXPECT_FLOAT_EQ(win(LevelType::NORMAL), 0);
  EXPECT_FLOAT_EQ(win(LevelType::ASRM), 0.19f);
  EXPECT_FLOAT_EQ(win(LevelType::MISSION), 0.38f);
}

TEST_F(WorldWay, StoredWinsCountAtHomeAndASurplusFillsTheNextCountry) {
  const auto win = [](int levels) {
    for (int level = 0; level < levels; ++level) WorldMapController::StoreWin();
  };
  win(3);
  Restart();
  bridge_->TakeInForgottenWin();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.57f);
  win(1);
  bridge_->SetMainViewProgress(10);  // the level after it was lost: one point
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.77f);
  win(4);
  Win();  // 2 of them are enough
  Choose(*simulation_->GetPickableCountries(true, true).front());
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
  bridge_->TakeInForgottenWin();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.38f);
  bridge_->TakeInForgottenWin();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.38f);
}

// Many players close the game after a fall, and not on the home screen.
TEST_F(WorldWay, TheCompletedPartOfALostLevelCountsOnceAfterARestart) {
  WorldMapController::StoreWin();
  WorldMapController::StoreLoss(10);  // one point
  Restart();
  bridge_->TakeInForgottenWin();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.2f);
  bridge_->TakeInForgottenWin();
  WorldMapController::StoreLoss(10);
  WorldMapController::StoreLoss(0);  // revived
  bridge_->TakeInForgottenWin();
  EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), 0.2f);
}

TEST_F(WorldWay, RivalsTakeAtMostOneCountryADayAndNoneFromABeginner) {
  WorldV3Config config;
  config.isOpponentEnabled = true;
  config.userShieldReplenishDurationHours = 1000;
  config.mostAttacksOnUserPerDay = 3;
  config.minimumUserCountriesBeforeAttacks = 4;
  const ConfigOverride<WorldV3Config> on{config};
  WorldV3PlayerModel rival;
  rival.id = 1;
  simulation_->ChangeState().attackPools.push_back({{rival}});
  simulation_->SetCountryOwner(*WorldV3Atlas::Find("AU"), simulation_->AllOpponents().front());
  const auto countries = [this] { return static_cast<int>(simulation_->LocalPlayer().countries.size()); };
  for (const char* code : {"ES", "PT", "IT", "DE"}) {
    simulation_->SetCountryOwner(*WorldV3Atlas::Find(code), &simulation_->ChangeState().localPlayer);
  }
  simulation_->DebugClearPlayerShields();
  const struct {
    double hours;  // since the beginning
    int left;
    const char* why;
  } cases[] = {{0, 4, "the count begins"},
               {12, 4, "on the same day"},
               {24, 3, "the next day"},
               {25, 3, "once a day"},
               {48, 3, "the player has too few"}};
  for (const auto& [hours, left, why] : cases) {
    Date::Pretend(now_.AddSeconds(hours * 3600));
    world_->OpenWorld({});
    EXPECT_EQ(countries(), left) << why;
  }
  simulation_->SetCountryOwner(*WorldV3Atlas::Find("GR"), &simulation_->ChangeState().localPlayer);
  simulation_->DebugGivePlayerShields();
  Date::Pretend(now_.AddSeconds(72 * 3600));
  world_->OpenWorld({});
  EXPECT_EQ(countries(), 4);
  EXPECT_LT(simulation_->LocalPlayer().shields, WorldV3PlayerModel::mostShields);
  EXPECT_TRUE(simulation_->HasPendingNotifications());
}

TEST_F(WorldWay, TheWorldGrowsAlsoWithTwoLevelsAnEvening) {
  Scenes::Active().AddObject("Configuration").Add<RemoteConfigsLoader>();  // the numbers of the game
  simulation_->WelcomeOpponents();
  WorldV3PlayerModel& player = simulation_->ChangeState().localPlayer;
  simulation_->SetCountryOwner(*world_->CurrentPlayerFillingCountry(), &player);
  for (int evening = 1; evening < 200; ++evening) {
    Date::Pretend(now_.AddSeconds(evening * 86400));
    world_->OnMainMenuOpened();
    if (evening % 5 > 0) continue;  // ten levels fill a country
    simulation_->SetCountryOwner(*simulation_->GetPickableCountries(true, false).front(), &player);
  }
  const std::size_t owned = player.countries.size();
  EXPECT_GT(owned, 12u);
  EXPECT_LT(owned, 38u) << "rivals must take some of the 40 countries";
}

TEST_F(WorldWay, RivalsWaitUntilThePlayerHasWonACountryOrOwnsTheWorld) {
  const ConfigOverride<WorldV3Config> on(
      {.userShieldReplenishDurationHours = 1000, .isOpponentEnabled = true, .mostAttacksOnUserPerDay = 1});
  WorldV3PlayerModel rival;
  rival.id = 1;
  simulation_->ChangeState().attackPools.push_back({{rival}});
  simulation_->SetCountryOwner(*WorldV3Atlas::Find("AU"), simulation_->AllOpponents().front());
  const auto win = [this](const char* code) {
    simulation_->SetCountryOwner(*WorldV3Atlas::Find(code), &simulation_->ChangeState().localPlayer);
  };
  for (const char* code : {"ES", "PT", "IT"}) win(code);
  int day = 0;
  const auto countAttacks = [&](int days) {
    simulation_->ChangeState().attackLogPendingEntries.clear();
    for (const int end = day + days; day < end; ++day) {
      Date::Pretend(now_.AddSeconds(day * 86400));
      world_->OnMainMenuOpened();
    }
    return simulation_->StateModel().attackLogPendingEntries.size();
  };
  EXPECT_EQ(countAttacks(5), 1u);
  EXPECT_EQ(countAttacks(5), 0u);
  win("DE");
  EXPECT_EQ(countAttacks(5), 1u);
  WorldV3PersistenceController().SetIsInWorldCompletedMode(true);
  simulation_->DebugGivePlayerShields();
  EXPECT_EQ(countAttacks(1), 1u) << "otherwise there would be nothing left to win";
}

TEST_F(WorldWay, EachAttackHasAnotherRivalAndAnotherCountry) {
  const ConfigOverride<WorldV3Config> on({.userShieldReplenishDurationHours = 0, .isOpponentEnabled = true});
  for (const char* code : {"AU", "BR", "JP"}) {
    WorldV3PlayerModel rival;
    rival.id = static_cast<int>(simulation_->AllOpponents().size()) + 1;
    simulation_->ChangeState().attackPools.push_back({{rival}});
    simulation_->SetCountryOwner(*WorldV3Atlas::Find(code), simulation_->AllOpponents().back());
  }
  for (const char* code : {"ES", "PT", "IT"}) {
    simulation_->SetCountryOwner(*WorldV3Atlas::Find(code), &simulation_->ChangeState().localPlayer);
  }
  for (const bool isProtected : {false, true}) {
    simulation_->SetGoldenShieldActive(isProtected);
    simulation_->AttackPlayer(3);
    std::set<int> rivals;
    std::set<const WorldV3CountryModel*> countries;
    for (const WorldV3AttackLogEntryModel& entry : simulation_->StateModel().attackLogPendingEntries) {
      rivals.insert(entry.player.id);
      countries.insert(entry.country.model);
    }
    EXPECT_EQ(rivals.size(), 3u) << isProtected;
    EXPECT_EQ(countries.size(), 3u) << isProtected;
    simulation_->ChangeState().attackLogPendingEntries.clear();
  }
}

TEST_F(WorldWay, ChoosingACountryLeadsHomeOnceDespiteTheBackKey) {
  FillOne();
  int arrivals = 0;
  world_->OnAnimationComplete.Add([&arrivals] { ++arrivals; });
  map_->FillCountryClick.Raise(*simulation_->GetPickableCountries(true, true).front(), {.openType = *opened_});
  map_->GoBack();
  for (int i = 0; i < 400; ++i) Loop::RunFrame(1.0 / 60);
  EXPECT_EQ(arrivals, 1);
}

TEST_F(WorldWay, TheTimeScaleIsRestoredWhenTheWorldIsDeactivated) {
  FillOne();
  map_->FillCountryClick.Raise(*simulation_->GetPickableCountries(true, true).front(), {.openType = *opened_});
  for (int i = 0; i < 400 && Clock::TimeScale() > 0; ++i) Loop::RunFrame(1.0 / 60);
  ASSERT_EQ(Clock::TimeScale(), 0);
  world_->Object().SetActive(false);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(WorldWay, OneLevelWinsTheCountryOfAQuest) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  EXPECT_EQ(quests_->PlayableCountry(), nullptr);
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  WorldV3PlayerModel rival;
  rival.countries = {prize->nearestCountries.front().countryModel};
  for (const WorldV3CountryModel* next : rival.GetPickableCountries(*rival.countries.front(), true, false)) {
    EXPECT_TRUE(next != prize && next != world_->CurrentPlayerFillingCountry() && !rival.Owns(next)) << next->code;
  }
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*prize);
  ASSERT_EQ(world_->CurrentPlayerPlayingCountry(), prize);

  {
    const ConfigOverride<VortelWorldMapConfig> early(
        VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40, .worldMapFillPercent3 = 90});
    bridge_->SetMainViewProgress(95);  // a lost level, which may be repeated
  }
  EXPECT_FALSE(quests_->IsQuestBeingPlayedNow());
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(prize));
  Choose(*prize);
  Win();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
  EXPECT_EQ(opened_, WorldV3WorldOpenTypes::RewardForLastQuest);
  EXPECT_TRUE(bridge_->IsWorldMap());  // the back key returns home
  map_->CloseClick.Raise();
  EXPECT_FALSE(bridge_->IsWorldMap());
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
  EXPECT_EQ(quests_->PlayableCountry(), nullptr);
  Date::Pretend(now_.AddSeconds(6.3 * 3600));
  {
    const ConfigOverride<WorldV3Config> off(WorldV3Config{.isEnabled = false, .IsQuestsEnabled = true});
    EXPECT_EQ(quests_->GetCurrentQuest()->country.model, prize) << "the quest must stay while the world map is off";
  }
  ASSERT_TRUE(quests_->PlayableCountry());
  EXPECT_NE(quests_->PlayableCountry(), prize);

  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*quests_->PlayableCountry());
  bridge_->ShowMainView();
  EXPECT_TRUE(quests_->IsQuestBeingPlayedNow());
  bridge_->LeaveLevel();
  EXPECT_FALSE(quests_->IsQuestBeingPlayedNow());
  world_->OpenWorld({});
  Choose(*quests_->PlayableCountry());
  EXPECT_TRUE(quests_->IsQuestBeingPlayedNow());
  Date::Pretend(now_.AddSeconds(7 * 3600));
  bridge_->ShowMainView();  // returns from a level that was lost after the quest's end
  bridge_->SetMainViewProgress(50);
  EXPECT_FALSE(quests_->IsQuestBeingPlayedNow());
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
}

TEST_F(WorldWay, AQuestStartedInTimeCountsAndOneForARivalsCountryDoesNot) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  WorldV3PlayerModel rival;
  rival.id = 1;
  simulation_->ChangeState().attackPools.push_back({{rival}});
  simulation_->SetCountryOwner(*prize, simulation_->AllOpponents().front());
  EXPECT_EQ(quests_->PlayableCountry(), nullptr);
  simulation_->SetCountryOwner(*prize, nullptr);
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*prize);
  Date::Pretend(now_.AddSeconds(2 * 3600));
  WorldMapController::StoreWin();
  bridge_->ShowMainView();  // on the way home
  Win();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
}

TEST_F(WorldWay, AQuestIsWonWhenTheGameEndsBeforeTheMap) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*prize);
  WorldMapController::StoreWin();
  Date::Pretend(now_.AddSeconds(86400));  // the next quest is due
  Restart();
  bridge_->TakeInForgottenWin();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
}

TEST_F(WorldWay, AContinentOpenedByTheQuestOfTheLastStartIsShownWhenThePlayerLooksAround) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  const auto open = [] { return WorldV3ContinentSegmentationController::Instance()->GetUnlockedContinents().size(); };
  const auto known = WorldV3ContinentSegmentationController::Instance()->GetAllUnlockedCountries().size();
  const ConfigOverride<WorldV3ContinentSegmentationConfig> second(WorldV3ContinentSegmentationConfig{
      .countriesToOwnRequirementPercentage = 2 / static_cast<float>(known)});  // the second country opens a continent
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  Choose(*prize);
  bridge_->SetMainViewProgress(100);  // the fill screen is still open
  ASSERT_EQ(open(), 1u);
  for (int start = 0; start < 2; ++start) Restart();  // the second time before the player has opened the map
  std::vector<std::pair<WorldV3WorldOpenTypes, bool>> shown;
  world_->Open.Add([&](bool isOpen, const WorldV3WorldOpenModel& model) {
    if (isOpen) shown.emplace_back(model.openType, model.unlockContinent.has_value());
  });
  world_->OpenWorldChooseCountryInstantly();  // has no time for the continent
  for (int i = 0; i < 2; ++i) world_->OnFooterMenuClicked();
  EXPECT_THAT(shown, testing::ElementsAre(std::pair(WorldV3WorldOpenTypes::ChooseInstantly, false),
                                          std::pair(WorldV3WorldOpenTypes::RewardForLastQuest, true),
                                          std::pair(WorldV3WorldOpenTypes::Default, false)));
  EXPECT_EQ(open(), 2u);
}

TEST_F(WorldWay, AWonQuestForARemovedCountryFillsTheCurrentCountry) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  for (const char* code : {"US-NV", "XX"}) {  // the USA is undivided again; the country was removed
    const WorldV3CountryModel* const prize = WorldV3Atlas::Find(code);
    const float before = world_->CurrentPlayerFillingProgress();
    WorldV3ActiveQuestModel quest = *quests_->GetCurrentQuest();
    quest.country = prize;
    WorldV3QuestController::SetStored(quest, {});
    WorldV3PersistenceController().SetIsQuestWinWaiting(true);
    Restart();
    bridge_->TakeInForgottenWin();
    EXPECT_GT(world_->CurrentPlayerFillingProgress(), before) << code;
    EXPECT_FALSE(prize && simulation_->LocalPlayer().Owns(prize)) << code;
  }
}

TEST_F(WorldWay, AQuestDoesNotCompleteAWorldWithACountryLeftToFill) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  const WorldV3CountryModel* const last = world_->CurrentPlayerFillingCountry();
  ASSERT_TRUE(prize);
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country == prize || country == last) continue;
    simulation_->SetCountryOwner(*country, &simulation_->ChangeState().localPlayer);
  }
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*prize);
  Win();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
  EXPECT_FALSE(world_->IsInWorldCompletedMode());
  for (int level = 0; level < 6; ++level) Win();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(last));
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
}

TEST_F(WorldWay, TheWorldIsNotCompletedWhileAnEarlierCountryIsLost) {
  const ConfigOverride<VortelWorldMapConfig> quick(
      VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40, .worldMapFillPoint3 = 100});
  const WorldV3CountryModel* const lost = world_->CurrentPlayerFillingCountry();
  Win();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country == world_->CurrentPlayerFillingCountry()) continue;
    simulation_->SetCountryOwner(*country, country == lost ? nullptr : &simulation_->ChangeState().localPlayer);
  }
  Win();
  EXPECT_FALSE(world_->IsInWorldCompletedMode());
  Choose(*lost);
  Win();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(lost));
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
}

TEST_F(WorldWay, RivalsMakeNoStepUntilThePlayerHasChosenACountry) {
  FillOne();
  const int games = WorldV3PersistenceController().GamesPlayedSinceLastSimulationStep();
  bridge_->ShowMainView();
  EXPECT_EQ(opened_, WorldV3WorldOpenTypes::ChooseInstantly);
  EXPECT_EQ(WorldV3PersistenceController().GamesPlayedSinceLastSimulationStep(), games);
}

TEST_F(WorldWay, ACompletedQuestTaskWinsTheCountryInALostLevel) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  quests_->quests = {{.Task = WorldMapQuestTasks::KillNumberOfEnemies, .Min = 3, .Max = 3}};
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  const auto play = [&](int rings) {
    opened_ = WorldV3WorldOpenTypes::Default;
    world_->OpenWorld({});
    Choose(*prize);
    for (int i = 0; i < rings; ++i) SingularMissionsManager::Report("BREAK_PLATFORMS", 1);
    SingularMissionsManager::Report("SCORE_POINTS", 50);
    const std::string progress = WorldMapQuestTaskManager::Instance()->GetActiveTaskProgressDescription();
    bridge_->SetMainViewProgress(40);
    return progress;
  };
  EXPECT_EQ(play(2), "2/3");
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(prize));
  EXPECT_EQ(play(1), "1/3");  // each level restarts the count
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(prize));
  quests_->SetQuestBeingPlayedNow(true);
  SingularMissionsManager::Report("BREAK_PLATFORMS", 2);
  quests_->ClearCurrentQuestProgress();  // also resets the running level
  EXPECT_EQ(WorldMapQuestTaskManager::Instance()->GetTaskCurrentProgress(), 0);
  quests_->SetQuestCompleted();
  EXPECT_EQ(WorldMapQuestTaskManager::Instance()->GetActiveTaskProgressDescription(), "3/3");
  EXPECT_EQ(play(5), "3/3");
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
}

TEST_F(WorldWay, ACompletedQuestTaskCountsWhenTheGameEndsInTheLevel) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  quests_->quests = {{.Task = WorldMapQuestTasks::KillNumberOfEnemies, .Min = 3, .Max = 3}};
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const prize = quests_->PlayableCountry();
  ASSERT_TRUE(prize);
  opened_ = WorldV3WorldOpenTypes::Default;
  world_->OpenWorld({});
  Choose(*prize);
  SingularMissionsManager::Report("BREAK_PLATFORMS", 3);
  Restart();
  bridge_->TakeInForgottenWin();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(prize));
}

TEST_F(WorldWay, EachKindOfQuestTaskCountsTheEventsOfARun) {
  const auto tasks = WorldMapQuestTaskManager::Instance();
  for (int kind = 1; kind <= static_cast<int>(WorldMapQuestTasks::TripleKill); ++kind) {
    const auto* const data = WorldMapQuestManager::GetTaskData(static_cast<WorldMapQuestTasks>(kind));
    ASSERT_TRUE(data) << kind;
    WorldMapQuestActiveTaskData& task = WorldMapQuestManager::Instance()->SaveData.ActiveTask;
    task = {data->Task, -1, data->Min, 15};
    task.IsApproved = true;
    EXPECT_EQ(tasks->GetActiveTaskDescription().find('_'), std::string::npos) << data->TaskDescription;
    SingularMissionsManager::Report(data->Event, data->Min - 1);
    EXPECT_EQ(tasks->IsTaskCompleted(), data->Event == "COMPLETE_LEVELS") << kind;
    SingularMissionsManager::Report(data->Event, 1);
    EXPECT_TRUE(tasks->IsTaskCompleted()) << kind;
  }
}

TEST_F(WorldWay, AQuestOfAnEarlierReleaseGetsItsTaskOnce) {
  WorldV3QuestController::SetStored(
      {.country = WorldV3Atlas::Find("NO"), .taskInstance = {}, .questStartDate = now_.UnixSeconds()}, {});
  Restart();
  const auto task = quests_->GetCurrentQuest()->taskInstance.Task;
  EXPECT_NE(task, WorldMapQuestTasks::Undefined);
  const int index = WorldV3PersistenceController().QuestIndex();
  Restart();
  EXPECT_EQ(quests_->GetCurrentQuest()->taskInstance.Task, task);
  EXPECT_EQ(WorldV3PersistenceController().QuestIndex(), index);
}

TEST_F(WorldWay, AQuestStartsItsTimeWhenThePlayerOpensTheMap) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.IsQuestsEnabled = true});
  FillOne();
  Choose(*simulation_->GetPickableCountries(true, true).front());
  const WorldV3CountryModel* const tonga = WorldV3Atlas::Find("TO");
  const WorldMapQuestActiveTaskData task(WorldMapQuestTasks::GetXCoins, -1, 3, 15);
  quests_->Restore({.country = tonga, .taskInstance = task}, {WorldV3Atlas::Find("IT")});
  Restart();
  Date::Pretend(now_.AddSeconds(86400));
  EXPECT_EQ(quests_->GetCurrentQuest()->country.model, tonga);
  EXPECT_EQ(quests_->QuestCountryHistory().size(), 1u);
  EXPECT_FALSE(quests_->PlayableCountry());
  world_->OpenWorld({});
  EXPECT_EQ(quests_->PlayableCountry(), tonga);
  EXPECT_EQ(quests_->ActiveQuest()->taskInstance.GetLeftSeconds(), 15 * 60);  // as shown in the level
  Date::Pretend(now_.AddSeconds(86400 + 15 * 60));
  EXPECT_TRUE(quests_->PlayableCountry());
  Date::Pretend(now_.AddSeconds(86400 + 15 * 60 + 1));
  EXPECT_FALSE(quests_->PlayableCountry());

  Date::Pretend(now_);  // the clock was a day ahead
  EXPECT_EQ(quests_->PlayableCountry(), tonga);
  EXPECT_EQ(quests_->ActiveQuest()->taskInstance.GetLeftSeconds(), 15 * 60);

  simulation_->SetCountryOwner(*simulation_->LocalPlayer().countries.front(), nullptr);  // the player's only country
  simulation_->Save();
  Date::Pretend(now_.AddSeconds(-86400));
  Restart();
  EXPECT_TRUE(simulation_->LocalPlayer().countries.empty());
  EXPECT_EQ(quests_->PlayableCountry(), tonga);
  EXPECT_EQ(quests_->ActiveQuest()->taskInstance.GetLeftSeconds(), 15 * 60);
}

TEST_F(WorldWay, TheLastCountryCompletesTheWorld) {
  simulation_->DEBUG_SetAllCountriesOwnedExceptOne();
  const WorldV3CountryModel& last = *world_->CurrentPlayerFillingCountry();
  for (int level = 0; level < 6; ++level) {
    EXPECT_FALSE(world_->IsInWorldCompletedMode());
    bridge_->SetMainViewProgress(100);
  }
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
  EXPECT_TRUE(simulation_->GetCountryOwner(last));
  Restart();  // while the country's screen is open
  bridge_->ShowMainView();
  EXPECT_FALSE(opened_);                                            // no country is left to choose
  WorldV3PersistenceController().SetIsInWorldCompletedMode(false);  // stored by an earlier release
  Restart();
  bridge_->ShowMainView();
  EXPECT_FALSE(opened_);
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
  simulation_->SetCountryOwner(*WorldV3Atlas::Find("DE"), nullptr);
  Win();
  EXPECT_EQ(world_->CurrentPlayerFillingProgress(), 0);
}

TEST_F(WorldWay, APaintBucketCanWinTheLastCountry) {
  simulation_->DEBUG_SetAllCountriesOwnedExceptOne();
  for (int level = 0; level < 5; ++level) bridge_->SetMainViewProgress(100);
  screen_->OnPaintbucketClicked();
  screen_->Continue.Raise();
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
  EXPECT_TRUE(simulation_->GetCountryOwner(*world_->CurrentPlayerFillingCountry()));
}

class WorldWayWithVideos : public WorldWay {
 protected:
  WorldWayWithVideos() {
    auto network = std::make_unique<AdNetwork>();
    ads_ = network.get();
    sdk::MorvikAds::Initialize(std::move(network), true);
    Scenes::Active().AddObject("Adverts").Add<VortelAdsManager>();
  }
  ~WorldWayWithVideos() override { sdk::MorvikAds::Close(); }

  void EndVideo(bool isWatched) const {
    const auto close = ads_->shown.back();
    close(isWatched);
    Loop::RunFrame(0.01);
  }

  const AdNetwork* ads_;
};

TEST_F(WorldWayWithVideos, PaintOnlyACountryThatIsNotFull) {
  bridge_->SetMainViewProgress(100);
  EXPECT_TRUE(screen_->PaintbucketEnabled);
  for (const auto& [isWatched, after] : {std::pair{false, 0.19f}, {true, 0.34f}}) {
    screen_->PaintBucketRvClick.Raise();
    EndVideo(isWatched);
    EXPECT_FLOAT_EQ(world_->CurrentPlayerFillingProgress(), after);
  }
  for (int level = 0; level < 4; ++level) bridge_->SetMainViewProgress(100);
  screen_->PaintBucketRvClick.Raise();
  EXPECT_EQ(ads_->shown.size(), 2u) << "no video may start when the country is already full";
}

TEST_F(WorldWayWithVideos, CanWinTheLastCountry) {
  simulation_->DEBUG_SetAllCountriesOwnedExceptOne();
  for (int level = 0; level < 5; ++level) bridge_->SetMainViewProgress(100);
  screen_->PaintBucketRvClick.Raise();
  EndVideo(true);
  screen_->Continue.Raise();
  EXPECT_TRUE(world_->IsInWorldCompletedMode());
  EXPECT_TRUE(simulation_->GetCountryOwner(*world_->CurrentPlayerFillingCountry()));
}

TEST_F(WorldWayWithVideos, ReportThePlacementOfTheirButton) {
  for (const bool isAtHome : {false, true}) {
    screen_->Object().SetActive(!isAtHome);
    world_->PaintForVideo(0.15f);
    EXPECT_EQ(ads_->placement, isAtHome ? "paintbucket_in_mainmenu" : "PaintRV");
    EndVideo(false);
  }
}

TEST_F(WorldWay, RivalsHaveDifferentProfilePictures) {
  const auto& all = faces_->allProfilePictures;
  EXPECT_GE(all.size(), 10u);
  EXPECT_EQ(std::set<std::string>(all.begin(), all.end()).size(), all.size());

  WorldV3Config config;
  config.isEnabled = config.isOpponentEnabled = true;
  config.opponentStartCount = 10;
  const ConfigOverride<WorldV3Config> on{config};
  for (int step = 0; step < 60; ++step) simulation_->Step(true);
  std::multiset<std::string> faces;
  for (const WorldV3PlayerModel* rival : simulation_->AllOpponents()) {
    if (!rival->countries.empty()) faces.insert(rival->profilePicture);
  }
  EXPECT_GT(faces.size(), 10u) << "more rivals must join the world later";
  EXPECT_EQ(std::set<std::string>(faces.begin(), faces.end()).size(), faces.size());
}

TEST_F(WorldWay, NamedRivalsGetProfilePictures) {
  const std::vector<std::string> names = {"Ann", "Ben"};
  simulation_->nicknames._strings = names;
  faces_->allProfilePictures.clear();
  world_->TryCreateWorld();
  EXPECT_EQ(simulation_->nicknames._strings, names);
  EXPECT_GE(faces_->allProfilePictures.size(), 10u);
}

TEST_F(WorldWay, ARivalsShieldedCountryNeedsSeveralAttempts) {
  const WorldV3CountryModel& spain = *WorldV3Atlas::Find("ES");
  WorldV3PlayerModel rival;
  rival.id = 1;
  rival.playerName = "Ann";
  rival.shields = 2;
  simulation_->ChangeState().attackPools.push_back({{rival}});
  simulation_->SetCountryOwner(spain, simulation_->AllOpponents().front());
  FillOne();
  Choose(spain);
  Choose(spain);
  EXPECT_EQ(world_->CurrentPlayerFillingCountry()->code, "FR");
  Choose(spain);
  EXPECT_EQ(world_->CurrentPlayerFillingCountry(), &spain);
  EXPECT_FALSE(simulation_->GetCountryOwner(spain));
  EXPECT_EQ(WorldV3PersistenceController().CurrentStealingFromOpponent()->playerName, "Ann");
}

TEST_F(WorldWay, TheGoldenShieldEndsAfterItsTime) {
  shield_->SetActivated(true);
  Date::Pretend(now_.AddSeconds(2.9 * 86400));
  Restart();
  EXPECT_TRUE(shield_->IsGoldenShieldActive());
  Date::Pretend(now_.AddSeconds(3 * 86400));
  Loop::RunFrame(0.01);
  EXPECT_FALSE(shield_->IsGoldenShieldActive());
}

TEST_F(WorldWay, TheGoldenShieldCostsGems) {
  EconomyConfig prices;
  prices.GoldenShieldGemsCost = 25;
  const ConfigOverride<EconomyConfig> shipped(prices);
  CurrencyManager::AddGem(24 - CurrencyManager::GetGem());
  shield_->Buy();
  EXPECT_FALSE(shield_->IsGoldenShieldActive());
  EXPECT_EQ(CurrencyManager::GetGem(), 24);
  CurrencyManager::AddGem(6);
  shield_->Buy();
  EXPECT_TRUE(shield_->IsGoldenShieldActive());
  EXPECT_EQ(CurrencyManager::GetGem(), 5);
}

TEST_F(WorldWay, TheGoldenShieldIsActiveImmediatelyAfterARestart) {
  shield_->SetActivated(true);
  GameObject& later = Scenes::Active().AddObject("After a restart");
  EXPECT_TRUE(later.Add<WorldV3GoldenShieldController>().IsGoldenShieldActive());
}

}  // namespace
}  // namespace game
