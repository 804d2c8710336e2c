#include <limits>

#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModePopupStart.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/boosters/BoosterBubbleButton.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/boosters/ShieldBoostManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/MissionButton.h"
#include "game/run/missions/MissionLevelEndScreen.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionObjectiveScreen.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsPanel.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/SaveData.h"
#include "sdk/ads/MorvikAds.h"
#include "tests/game/parts/AnalyticsEvents.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {
using Type = MissionRewardType;
using Booster = BoostersManager::BoosterType;

class Missions : public KitTest {
 protected:
  Missions() {
    SaveData::Unload();
    const auto add = [this](int id, int level, Type type) {
      Mission mission;
      mission.uniqueID = id;
      mission.unlockedAtLevel = level;
      mission.rewardType = type;
      all_.allMissions.push_back(mission);
    };
    add(1, 5, Type::Shield);
    add(2, 5, Type::Shield);
    add(3, 7, Type::Fever);
    add(4, 9, Type::MidasHand);
  }
  ~Missions() override { SaveData::Unload(); }

  static std::vector<int> Ids(const MissionsDatas::Missions& missions) {
    std::vector<int> ids;
    for (const Mission* mission : missions) ids.push_back(mission->uniqueID);
    return ids;
  }
  MissionsDatas all_;
};

TEST_F(Missions, OffersTheFirstReachedMissionOfEachRewardType) {
  EXPECT_EQ(Ids(all_.GetMultipleUncompletedMissions(3, 8, true)), (std::vector{1, 3}));
  EXPECT_EQ(Ids(all_.GetMultipleUncompletedMissions(3, 8, false)), (std::vector{1, 2, 3}));
  EXPECT_EQ(Ids(all_.GetMultipleNextLockedMissions(3, 6, true)), (std::vector{3, 4}));
  all_.SetMissionCompletedFromGUID(1);
  EXPECT_EQ(Ids(all_.GetMultipleUncompletedMissions(3, 8, true)), (std::vector{2, 3}));
  EXPECT_EQ(Ids(all_.GetMultipleMission(3)), (std::vector{1, 2, 3}));
}

TEST_F(Missions, StayCompletedUntilTheirBoostersAreUsedUp) {
  all_.SetMissionCompletedFromGUID(1);
  all_.SetMissionCompletedFromGUID(3);
  all_.SetMissionCompletedFromGUID(99);  // does not exist
  for (Mission& mission : all_.allMissions) mission.completed = false;
  all_.LoadAllMissionsSaveState();
  EXPECT_TRUE(all_.allMissions[0].completed && all_.allMissions[2].completed);
  all_.UncompleteAllMissionsWithRewardType(Type::Shield);
  all_.LoadAllMissionsSaveState();
  EXPECT_FALSE(all_.allMissions[0].completed);
  EXPECT_TRUE(all_.allMissions[2].completed);
}

TEST_F(Missions, CanBeWonAgainWhenTheLastBoosterIsUsed) {
  const ConfigOverride on(KWZMissionConfig{.Mission = true, .UncompleteMissionsOnNoMoreBooster = true});
  AddObject("Missions").Add<MissionsManager>().missionsDatas = &all_;
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  AddObject("Shields").Add<ShieldBoostManager>();
  boosters.AddBoosterQuantity(Booster::Shield, 2);
  boosters.AddBoosterQuantity(Booster::Fever, 1);
  all_.CompleteAllMissions();
  std::vector<int> open;
  boosters.BoostersQuantityChanged.Add(&boosters,
                                       [&] { open = Ids(all_.GetMultipleUncompletedMissions(4, 9, false)); });
  boosters.DoBooster(Booster::Shield);
  EXPECT_EQ(open, (std::vector{4})) << "the player has no midas hand, so only the mission for it is open again";
  EXPECT_FALSE(Preferences::Has("forceNewMissionFeedback"));
  boosters.DoBooster(Booster::Shield);
  EXPECT_EQ(open, (std::vector{1, 2, 4}));
  EXPECT_EQ(Preferences::GetInt("forceNewMissionFeedback"), 1);
}

TEST_F(Missions, CanBeAccessedByIndex) {
  ASSERT_EQ(all_.GetMissionFromIndex(2), &all_.allMissions[2]);
  for (const int outside : {-1, 4}) {
    EXPECT_EQ(all_.GetMissionFromIndex(outside), nullptr);
    all_.SetMissionCompletedFromIndex(outside);
  }
  all_.SetMissionCompletedFromIndex(2);
  EXPECT_EQ(Ids(all_.GetMultipleUncompletedMissions(4, 9, false)), (std::vector{1, 2, 4}));
  EXPECT_TRUE(Preferences::Has("MissionsCompleted_3"));
  all_.CompleteAllMissions();
  EXPECT_TRUE(Preferences::Has("MissionsCompleted_4"));
  all_.ResetAllSavedMissionDatas();
  EXPECT_FALSE(Preferences::Has("MissionsCompleted_3"));
}

TEST_F(Missions, ShowTheirPlainNameWithoutATranslation) {
  Mission mission;
  mission.missionName = "Deep Blue";
  EXPECT_EQ(mission.Title(), "Deep Blue");
}

TEST_F(Missions, AreListedInASceneWithoutAPopup) {
  GameObject& scene = AddObject("Missions");
  scene.Add<MissionsManager>().missionsDatas = &all_;
  MissionsTab& tab = scene.Add<MissionsTab>();
  GameObject& list = AddObject("List");
  list.SetActive(false);
  MissionsPanel& panel = list.Add<MissionsPanel>();
  panel.closeButton = AddObject("Close").Add<Button>();
  for (Ref<GameObject>* part : {&panel.introduction, &panel.allMissionCompletedVisual, &panel.onboardingHandVisual}) {
    *part = AddObject("Part");
  }
  tab.panel = panel;
  tab.OpenMissionTab();
  EXPECT_TRUE(tab.missionTabOpen && list.IsActive());
  panel.closeButton->Clicked.Raise();
  EXPECT_FALSE(tab.missionTabOpen || list.IsActive());
}

TEST_F(Missions, AnOfferedMissionIsNotListedAsLockedToo) {
  const ConfigOverride atAnyLevel(
      KWZMissionConfig{.Mission = true, .IgnoreUnlockedAtLevel = true, .ShowCompleted = false});
  Preferences::Set("currentMaxLevel", 4);
  all_.SetMissionCompletedFromGUID(3);
  MissionsManager& missions = AddObject("Missions").Add<MissionsManager>();
  missions.missionsDatas = &all_;
  missions.FetchMissions();
  ASSERT_EQ(Ids(missions.currentMissionSelection), (std::vector{1, 4}));
  MissionsPanel& panel = AddObject("List").Add<MissionsPanel>();
  for (int i = 0; i < 3; ++i) panel.allMissionButtons.push_back(AddObject("Mission").Add<MissionButton>());
  panel.allMissionButtons.insert(panel.allMissionButtons.begin(), nullptr);  // a missing reference
  EXPECT_EQ(panel.RefreshAllMissionButtons(missions), 2);
  EXPECT_FALSE(panel.allMissionButtons.back()->Object().IsActive());
}

TEST_F(Missions, ANewMissionIsMarkedUntilTheTabOpens) {
  const ConfigOverride withMissions(KWZMissionConfig{.Mission = true});
  const AnalyticsEvents events;
  AddObject("Analytics").Add<VortelAnalyticsManager>();
  GameObject& bar = AddObject("Navigation bar");
  bar.SetActive(false);
  NavBarCanvasSwitcher& switcher = bar.Add<NavBarCanvasSwitcher>();
  switcher.Active().navBarCanvas = bar.Add<Canvas>().Area().AddChild<Group>("Bar", Layout::Fill());
  GameObject& mark = AddObject("New mission");
  switcher.Active().newChallengeAvailableObject = mark;
  bar.Add<NavBarManager>().canvasSwitcher = switcher;
  bar.SetActive(true);
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  missions.missionsDatas = &all_;
  MissionsTab& tab = scene.Add<MissionsTab>();
  missions.missionsTab = tab;
  tab.panel = AddObject("List").Add<MissionsPanel>();
  Preferences::Set("currentMaxLevel", 4);
  missions.PrepareForNewLevel();

  const auto reports = [&events] {
    const std::string all = events.SoFar(), name = "\"unlocked_mission_level\"";
    int count = 0;
    for (auto at = all.find(name); at != all.npos; at = all.find(name, at + 1)) ++count;
    return count;
  };
  EXPECT_TRUE(mark.IsActive()) << "the home screen must show the sign before the level is complete";
  tab.RefreshNewMissionSign();
  EXPECT_TRUE(mark.IsActive());
  EXPECT_EQ(reports(), 1);
  tab.OpenMissionTab();
  EXPECT_FALSE(mark.IsActive());
  EXPECT_EQ(reports(), 2);
}

TEST_F(Missions, ShowTheirTaskInASceneWithoutAPopup) {
  GameObject& object = AddObject("Task");
  object.SetActive(false);
  MissionObjectiveScreen& task = object.Add<MissionObjectiveScreen>();
  GameObject& scene = AddObject("Missions");
  scene.SetActive(false);
  MissionsManager& missions = scene.Add<MissionsManager>();
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  for (Ref<Label>* text : {&screens.ribbonText, &screens.topBarBoosterQuantity, &screens.collectionText, &task.task,
                           &task.rewardQuantity, &task.rewardEffect}) {
    *text = AddObject("Text").Add<Label>();
  }
  for (Ref<Picture>* picture : {&screens.topBarBooster, &screens.collectionProgressionBooster,
                                &screens.collectionProgressionImage, &task.reward}) {
    *picture = AddObject("Picture").Add<Picture>();
  }
  for (Ref<GameObject>* part : {&screens.missionProgressViewObject, &screens.missionRibbon,
                                &screens.missionTopBarProgression, &screens.collectionProgressionCompleteObject}) {
    *part = AddObject("Part");
  }
  screens.collection = AddObject("Collection").Add<Rect>();
  task.playButton = AddObject("Play").Add<Button>();
  screens.missionObjectivePopup = task;
  scene.SetActive(true);

  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  missions.onMissionLevelLoaded.Raise();
  EXPECT_TRUE(object.IsActive());
  task.playButton->Clicked.Raise();
  EXPECT_FALSE(object.IsActive());
  missions.onMissionLevelLoaded.Raise();
  screens.ResetForNewLevel();
  EXPECT_FALSE(object.IsActive()) << "the task of the previous level must not appear";
}

TEST_F(Missions, ShowTheCollectionFromTheFirstMoveOn) {
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  Rect& collection = AddObject("Collection").Add<Rect>();
  screens.collection = collection;
  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  missions.onMissionLevelLoaded.Raise();
  EXPECT_FALSE(collection.Object().IsActive());
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  EXPECT_TRUE(collection.Object().IsActive());
}

TEST_F(Missions, HideTheCoinCounter) {
  CoinView& purse = AddObject("Purse").Add<CoinView>();
  Run(0.1);
  purse.Show();
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  scene.Add<MissionLevelScreenManager>();
  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  missions.onMissionLevelLoaded.Raise();
  EXPECT_FALSE(purse.isVisible());
  FSMManager::onGamePhaseChanged.Raise(GamePhase::END, GamePhase::MAIN_MENU);
  EXPECT_TRUE(purse.isVisible()) << "the coin counter must come back with the next level";
}

TEST_F(Missions, TheTestersMissionMayShareAnIdWithAnother) {
  const ConfigOverride withMissions(KWZMissionConfig{.Mission = true});
  const LevelScriptableObject level;
  all_.debugMission.uniqueID = 1;  // the same id as another mission
  all_.debugMission.level = &level;
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  missions.missionsDatas = &all_;
  missions.missionsTab = scene.Add<MissionsTab>();
  Preferences::Set("MissionsDebug", 1);
  LevelChoice::RequestMission();
  for (int i = 0; i < 2; ++i) missions.PrepareForNewLevel();  // again before the player has seen it
  EXPECT_EQ(missions.GetActiveMissionDatas(), &all_.debugMission);
  missions.SetCurrentMissionCompleted();
  EXPECT_FALSE(all_.allMissions[0].completed);
  LevelChoice::Choose(LevelType::NORMAL);
}

TEST_F(Missions, PlayAgainRepeatsAMissionForcedByATester) {
  const ConfigOverride withMissions(KWZMissionConfig{.Mission = true, .ShowCompleted = false});
  const LevelScriptableObject level;
  for (Mission& mission : all_.allMissions) mission.level = &level;
  Preferences::Set("currentMaxLevel", 8);
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  missions.missionsDatas = &all_;
  missions.missionsTab = scene.Add<MissionsTab>();
  missions.PrepareForNewLevel();
  missions.SelectMission(1);  // while another mission is played
  Preferences::Set("MissionsForced", 4);
  LevelChoice::RequestMission();
  missions.PrepareForNewLevel();
  ASSERT_EQ(missions.GetActiveMissionDatas(), &all_.allMissions[3]);
  Preferences::Delete("MissionsForced");  // the player has seen it
  missions.PlayAgain();
  missions.PrepareForNewLevel();
  EXPECT_EQ(missions.GetActiveMissionDatas(), &all_.allMissions[3]);
  LevelChoice::Choose(LevelType::NORMAL);
}

// A new scene, with the first mission as its level.
class MissionLevel : public Missions {
 protected:
  MissionLevel() {
    all_.allMissions[0].level = &level_;
    all_.allMissions[0].missionName = "Deep Blue";
    AddObject("Analytics").Add<VortelAnalyticsManager>();
    AddObject("Levels").Add<LevelManager>();
    GameObject& scene = AddObject("Missions");
    missions_ = scene.Add<MissionsManager>();
    missions_->missionsDatas = &all_;
    missions_->missionsTab = scene.Add<MissionsTab>();
    Preferences::Set("MissionsForced", 1);
    LevelChoice::RequestMission();
    Run(0.01);
    EXPECT_TRUE(missions_->GeneratePreparedMissionLevel());
  }
  ~MissionLevel() override { LevelChoice::Choose(LevelType::NORMAL); }

  const ConfigOverride<KWZMissionConfig> withMissions_{{.Mission = true}};
  const LevelScriptableObject level_;
  Ref<MissionsManager> missions_;
};

TEST_F(MissionLevel, StartsOnceWhenThePlayerMovesImmediately) {
  int begun = 0;
  missions_->onMissionLevelLoaded.Add(&*missions_, [&] { ++begun; });
  EXPECT_EQ(begun, 0);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  EXPECT_EQ(begun, 1);
  Run(0.5);
  EXPECT_EQ(begun, 1);
}

TEST_F(MissionLevel, MayBeLeftByASubscriberOfItsStart) {
  MissionsManager& missions = *missions_;
  missions.onMissionLevelLoaded.Add(&missions, [&] {
    LevelChoice::Choose(LevelType::NORMAL);
    missions.PrepareForNewLevel();
  });
  const AnalyticsEvents events;
  missions.CompleteLevelPreparation();
  EXPECT_EQ(missions.GetActiveMissionDatas(), nullptr);
  EXPECT_THAT(events.SoFar(), testing::HasSubstr("Deep Blue"));
}

TEST_F(Missions, TheRunningMissionStaysWhenATesterResetsAll) {
  const ConfigOverride onlyOpenOnes(KWZMissionConfig{.ShowCompleted = false});
  Preferences::Set("currentMaxLevel", 8);
  all_.SetMissionCompletedFromGUID(1);
  MissionsManager& missions = AddObject("Missions").Add<MissionsManager>();
  missions.FetchMissions();
  EXPECT_TRUE(missions.currentMissionSelection.empty()) << "the list of missions is not loaded yet";
  missions.missionsDatas = &all_;
  missions.FetchMissions();
  missions.SelectMission(0);
  for (const auto change : {&MissionsManager::DeleteAllMissionSavedDatas, &MissionsManager::CompleteAllMissions}) {
    (missions.*change)();
    EXPECT_EQ(missions.GetActiveMissionDatas(), &all_.allMissions[1]);
  }
}

TEST_F(Missions, RestoreTheOldScoreAfterALossIfConfigured) {
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  const struct {
    bool restores;
    GamePhase end;
    int points;
  } cases[] = {{true, GamePhase::FAILURE, 100}, {true, GamePhase::SUCCESS, 700}, {false, GamePhase::FAILURE, 0}};
  for (const auto& [restores, end, points] : cases) {
    screens.restoresScore = restores;
    missions.currentMissionSelection = {&all_.allMissions[0]};
    missions.currentMission = 0;
    PlayerScoreSystem::SetTotal(100);
    missions.onMissionLevelLoaded.Raise();
    PlayerScoreSystem::SetTotal(700);
    FSMManager::onGamePhaseChanged.Raise(GamePhase::GAME, end);
    if (end == GamePhase::FAILURE) PlayerScoreSystem::SetScore(0);  // the player starts again
    screens.ResetForNewLevel();
    EXPECT_EQ(PlayerScoreSystem::Total(), points);
  }
  PlayerScoreSystem::SetTotal(0);
}

TEST_F(Missions, WorkWhenTheirScreensHaveNoParts) {
  const ConfigOverride twoGems(KWZMissionConfig{.CollectibleObjectiveCount = 2});
  const BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  missions.missionsDatas = &all_;
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  screens.levelEndScreen = AddObject("End").Add<MissionLevelEndScreen>();
  screens.reviveScreen = AddObject("Fall").Add<MissionReviveScreen>();
  Run(0.1);
  EXPECT_FALSE(screens.levelEndScreen->Object().IsActive() || screens.reviveScreen->Object().IsActive());

  all_.allMissions[0].rewardQuantity = 3;
  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  missions.onMissionLevelLoaded.Raise();
  screens.AddCollectibleToProgressionAndCheckCompletion();
  screens.ShowMissionRevive();
  Run(2);
  EXPECT_TRUE(screens.reviveScreen->Object().IsActive());
  screens.AddCollectibleToProgressionAndCheckCompletion();
  screens.OnMissionLevelCompleted();
  EXPECT_TRUE(screens.levelEndScreen->Object().IsActive());
  EXPECT_TRUE(all_.allMissions[0].completed);
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Shield), 3);
}

TEST_F(Missions, TheWinScreenContinuesByItselfWhileTheScreenRests) {
  const ConfigOverride late(KWZMissionConfig{.AutoContinueWinScreen = true, .AutoContinueWinScreenDuration = 30});
  MissionLevelEndScreen& end = AddObject("End").Add<MissionLevelEndScreen>();
  Button& next = AddObject("Next").Add<Button>();
  end.continueButton = next;
  end.ShowEndScreen(all_.allMissions[0], 1, 1);
  Run(1);
  EXPECT_TRUE(next.IsInteractable());
  Clock::StandStill(30);
  Run(0.1);
  EXPECT_FALSE(next.IsInteractable()) << "the button must be pressed automatically while the screen rests";
}

TEST_F(Missions, TheWinScreenDoesNotContinueInTheNextLevel) {
  const ConfigOverride byItself(KWZMissionConfig{.CollectibleObjectiveCount = 1, .AutoContinueWinScreen = true});
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  missions.missionsDatas = &all_;
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  MissionLevelEndScreen& end = AddObject("End").Add<MissionLevelEndScreen>();
  end.SetEnabled(false);  // disabled by the scene
  end.continueButton = AddObject("Next").Add<Button>();
  screens.levelEndScreen = end;
  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  screens.ResetForNewLevel();
  missions.onMissionLevelLoaded.Raise();
  screens.AddCollectibleToProgressionAndCheckCompletion();
  screens.OnMissionLevelCompleted();
  screens.SuspendForLevelTransition();
  Run(4);
  EXPECT_TRUE(end.continueButton->IsInteractable()) << "the button of the previous level must not be pressed";
}

TEST_F(Missions, AGemTouchedWhileFallingDoesNotShowTheReviveOfferEarly) {
  AddObject("Revives").Add<ReviveManager>().secondsToSeeDeath = 1;
  GameObject& scene = AddObject("Missions");
  MissionsManager& missions = scene.Add<MissionsManager>();
  MissionLevelScreenManager& screens = scene.Add<MissionLevelScreenManager>();
  screens.collection = AddObject("Collection").Add<Rect>();
  GameObject& offer = AddObject("Fall");
  screens.reviveScreen = offer.Add<MissionReviveScreen>();
  Run(0.1);
  missions.currentMissionSelection = {&all_.allMissions[0]};
  missions.currentMission = 0;
  missions.onMissionLevelLoaded.Raise();
  screens.ShowMissionRevive();
  screens.AddCollectibleToProgressionAndCheckCompletion();
  Run(0.5);
  EXPECT_FALSE(offer.IsActive());
  Run(1);
  EXPECT_TRUE(offer.IsActive());
}

TEST_F(Missions, BoostersAreStoredWithinTheirLimits) {
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  int changes = 0;
  boosters.BoostersQuantityChanged.Add(&boosters, [&changes] { ++changes; });
  boosters.AddBoosterQuantity(Booster::Fever, 48);
  boosters.AddBoosterQuantity(Booster::Fever, 5);
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Fever), 50);
  EXPECT_EQ(Preferences::GetInt("BOOSTER_FEVER_LAST_QUANTITY"), 50);
  boosters.AddBoosterQuantity(Booster::Shield, 1);
  boosters.RemoveBoosterQuantity(Booster::Shield, 2);
  EXPECT_FALSE(boosters.HasBooster(Booster::Shield));
  EXPECT_EQ(changes, 4);
  boosters.AddBoosterQuantity(Booster::Shield, 3);
  boosters.MultiplyBoosterQuantity(Booster::Shield, 20);
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Shield), 50);
  boosters.AddBoosterQuantity(Booster::Shield, std::numeric_limits<int>::max());
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Shield), 50);
}

TEST_F(Missions, BoostersAboveALoweredLimitAreKept) {
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  boosters.AddBoosterQuantity(Booster::Shield, 20);
  const ConfigOverride fewer(KWZMissionConfig{.BoosterMaxQuantity = 5});
  boosters.AddBoosterQuantity(Booster::Shield, 1);
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Shield), 20);
  boosters.RemoveBoosterQuantity(Booster::Shield, 1);
  EXPECT_EQ(boosters.GetBoosterQuantity(Booster::Shield), 19);
}

TEST_F(Missions, AnEmptyBoosterButtonNeedsALoadedVideo) {
  const ConfigOverride forVideos(KWZMissionConfig{.CanRVBuyBoosters = true});
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  GameObject& object = AddObject("Shield");
  object.SetActive(false);
  const Button& button = object.Add<Button>();
  BoosterBubbleButton& bubble = object.Add<BoosterBubbleButton>();
  bubble.boosterType = Booster::Shield;
  bubble.picture = object.AddChild("Picture").Add<Picture>();
  bubble.counter = object.AddChild("Counter").Add<Label>();
  for (Ref<GameObject>* part : {&bubble.rvIcon, &bubble.lockIcon, &bubble.tooltipObject, &bubble.counterBadge}) {
    *part = object.AddChild("Part");
  }
  object.SetActive(true);
  EXPECT_FALSE(button.IsInteractable());
  const base::Event<bool>& loaded = sdk::MorvikAds::RewardedVideo::AvailabilityChanged();
  loaded.Raise(true);
  EXPECT_TRUE(button.IsInteractable());
  loaded.Raise(false);  // during the video
  EXPECT_FALSE(button.IsInteractable());
  boosters.AddBoosterQuantity(Booster::Shield, 1);
  EXPECT_TRUE(button.IsInteractable());
  loaded.Raise(false);
  EXPECT_TRUE(button.IsInteractable());
}

TEST_F(Missions, AnEmptyBoosterIsNotUsed) {
  BoostersManager& boosters = AddObject("Boosters").Add<BoostersManager>();
  Booster asked = Booster::None;
  boosters.BoosterButtonClicked.Add(&boosters, [&asked](Booster type) { asked = type; });
  for (const int number : {1, 0, 4}) boosters.SelectBooster(number);  // only the first number is a booster
  EXPECT_EQ(asked, Booster::Shield);
  boosters.SelectBooster(Booster::MidasHand);
  EXPECT_EQ(asked, Booster::MidasHand);
  AddObject("Shields").Add<ShieldBoostManager>();
  boosters.DoBooster(Booster::Shield);
  EXPECT_EQ(boosters.GetPowerUpUsed(), "");
  boosters.OnRVWatched(false);
  EXPECT_FALSE(boosters.HasBooster(Booster::MidasHand));
  boosters.OnRVWatched(true);
  EXPECT_TRUE(boosters.HasBooster(Booster::MidasHand));
}

TEST_F(PopupTest, TheMissionsTabDoesNotOpenAfterItWasClosed) {
  const auto other = AddManager({.popups = {Row("other"), Row("challenges")}}).Enqueue("other");
  Run(0.1);
  GameObject& scene = AddObject("Missions");
  scene.Add<ScenePopupBindings>().Add("challenges");
  MissionsDatas missions;
  scene.Add<MissionsManager>().missionsDatas = &missions;
  MissionsTab& tab = scene.Add<MissionsTab>();
  tab.OpenMissionTab();  // queued behind the other popup
  EXPECT_TRUE(ScenePopupBindings::IsShowing(tab, "challenges"));
  tab.CloseMissionTab(false);
  other->Close();
  Run(0.1);
  EXPECT_FALSE(ScenePopupBindings::IsShowing(tab, "challenges"));
}

TEST_F(PopupTest, TheRaceOfferMakesRoomForTheMissionsTab) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  AddManager({.popups = {Row("race-start"), Row("challenges")}});
  GameObject& scene = AddObject("Missions");
  ScenePopupBindings& popups = scene.Add<ScenePopupBindings>();
  popups.Add("race-start");
  popups.Add("challenges");
  MissionsDatas missions;
  scene.Add<MissionsManager>().missionsDatas = &missions;
  MissionsTab& tab = scene.Add<MissionsTab>();
  RaceModeManager& race = scene.Add<RaceModeManager>();
  Run(0.1);
  ASSERT_TRUE(race.GetPopupStatus());
  tab.OpenMissionTab();
  Run(0.1);
  ASSERT_EQ(manager->ActivePopups().size(), 1u);
  EXPECT_EQ(manager->Top(), ScenePopupBindings::HandleFor(tab, "challenges"));
  tab.CloseMissionTab(true);
  Run(0.1);
  EXPECT_TRUE(race.GetPopupStatus());

  tab.OpenMissionTab();
  ScenePopupBindings::HandleFor(tab, "challenges")->Cancel();  // before it has opened
  Run(0.1);
  EXPECT_TRUE(race.GetPopupStatus());

  tab.OpenMissionTab();
  Run(0.1);
  race.SuspendForLevelTransition();
  tab.CloseMissionTab(true);
  Run(0.1);
  EXPECT_FALSE(race.GetPopupStatus()) << "the offer belongs to the level that ends, and must not come back";
}

TEST_F(Missions, TheNavigationBarWorksWhenTheMissionListReplacesARaceOffer) {
  const ConfigOverride fromTheFirstLevelOn(KWZRaceModeRemoteConfig{.RaceModeAskStart = 1});
  GameObject& object = AddObject("Navigation bar");
  object.SetActive(false);
  NavBarCanvasSwitcher& switcher = object.Add<NavBarCanvasSwitcher>();
  Group& bar = object.Add<Canvas>().Area().AddChild<Group>("Bar", Layout::Fill());
  switcher.Active().navBarCanvas = bar;
  object.Add<NavBarManager>().canvasSwitcher = switcher;
  object.SetActive(true);
  GameObject& scene = AddObject("Missions");
  scene.Add<MissionsManager>().missionsDatas = &all_;
  MissionsTab& tab = scene.Add<MissionsTab>();
  scene.Get<MissionsManager>()->missionsTab = tab;
  GameObject& list = AddObject("List");
  list.SetActive(false);
  tab.panel = list.Add<MissionsPanel>();
  GameObject& offer = AddObject("Race");
  offer.SetActive(false);
  RaceModeManager& race = scene.Add<RaceModeManager>();
  race.raceStartPopup = offer.Add<RaceModePopupStart>();
  Run(0.1);
  ASSERT_TRUE(offer.IsActive());
  EXPECT_FALSE(bar.IsInteractable());
  tab.OpenMissionTab();
  EXPECT_FALSE(offer.IsActive());
  EXPECT_TRUE(bar.IsInteractable());
  tab.CloseMissionTab(false);
  EXPECT_TRUE(offer.IsActive());
  race.CloseStartPopup();
  EXPECT_TRUE(bar.IsInteractable());
}

}  // namespace
}  // namespace game
