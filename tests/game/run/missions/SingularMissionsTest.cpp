#include <limits>

#include "engine/platform/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MissionConfigs.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class SingularMissions : public KitTest {
 protected:
  SingularMissions() {
    configuration_.Missions = {SingularMissionConfig("BREAK_PLATFORMS", "Break {0} rings"),
                               SingularMissionConfig("COMPLETE_LEVELS", "Complete {0} levels")};
    Start(FirstLevel);
  }
  void Start(int level) {
    if (manager_) manager_->Object().Destroy();
    Base::SetCurrentLevel(level);
    GameObject& object = AddObject("Missions");
    object.Add<FSMManager>();
    manager_ = object.Add<SingularMissionsManager>();
    manager_->Configuration = &configuration_;
    Run(0.4);
  }
  static void Enter(GamePhase phase) { FSMManager::Instance()->ChangePhase(phase, false); }
  // Returns the coins that the win pays.
  int Win() {
    const int before = CurrencyManager::GetCurrency();
    Enter(GamePhase::SUCCESS);
    manager_->FinalizeWin();  // like the win panel
    manager_->PrepareForNewLevel();
    return CurrencyManager::GetCurrency() - before;
  }

  static constexpr int FirstLevel = 3;  // index of the fourth level
  SingularMissionsConfiguration configuration_;
  Ref<SingularMissionsManager> manager_;
  LogCapture log_;
};

TEST_F(SingularMissions, PayMoreEachTimeAndDoubleTheirTargets) {
  struct Turn {
    const char* event;
    int count, reward;
  };
  for (const Turn& turn : {Turn{"break_platforms", 25, 75},
                           {"COMPLETE_LEVELS", 1, 100},
                           {"BREAK_PLATFORMS", 50, 125},
                           {"COMPLETE_LEVELS", 2, 150}}) {
    manager_->AddMissionProgress(turn.event, turn.count - 1);
    EXPECT_EQ(Win(), 0);
    manager_->AddMissionProgress("OTHER", 5);
    manager_->AddMissionProgress(turn.event, 1);
    EXPECT_EQ(Win(), turn.reward);
  }
}

TEST_F(SingularMissions, FollowTheConfiguredFirstLevelAndMinimum) {
  const ConfigOverride later(SingularMissionsConfig{.FirstTimeAppearLevel = 6, .CompleteLevelsOverrideMinimum = 3});
  Start(4);
  EXPECT_FALSE(manager_->IsActive());
  Start(5);
  ASSERT_TRUE(manager_->IsActive());
  manager_->AddMissionProgress("BREAK_PLATFORMS", 25);
  Win();
  EXPECT_EQ(manager_->CurrentMission()->TargetCount(), 3);
}

TEST_F(SingularMissions, ProgressIsLimitedToTheNumberRange) {
  manager_->AddMissionProgress("BREAK_PLATFORMS", -1);
  manager_->AddMissionProgress("BREAK_PLATFORMS", 2);
  EXPECT_EQ(manager_->CurrentMission()->CurrentCount(), 1);
  manager_->AddMissionProgress("BREAK_PLATFORMS", std::numeric_limits<int>::max());
  EXPECT_EQ(Win(), 75);
}

TEST_F(SingularMissions, DropTheProgressOfALostLevel) {
  manager_->AddMissionProgress("BREAK_PLATFORMS", 30);
  Enter(GamePhase::FAILURE);
  manager_->PrepareForNewLevel();
  EXPECT_EQ(Win(), 0);
}

TEST_F(SingularMissions, CountProgressAfterAnEarlyStoredWin) {
  manager_->AddMissionProgress("BREAK_PLATFORMS", 20);
  EXPECT_FALSE(manager_->FinalizeWin());  // saved when the game goes to the background below the finish
  manager_->AddMissionProgress("BREAK_PLATFORMS", 5);
  EXPECT_EQ(Win(), 75);
}

TEST_F(SingularMissions, KeepTheirRewardAfterARestart) {
  for (const auto& [event, count] : {std::pair("BREAK_PLATFORMS", 25), std::pair("COMPLETE_LEVELS", 1)}) {
    manager_->AddMissionProgress(event, count);
    Win();
  }
  for (SingularMissionConfig& mission : configuration_.Missions) mission.Reward = 0;  // the reward is not stored
  Start(FirstLevel);
  manager_->AddMissionProgress("BREAK_PLATFORMS", 50);
  EXPECT_EQ(Win(), 125);
}

TEST_F(SingularMissions, PayAMissedRewardOnce) {
  configuration_.GetCurrentMission().SetCurrentCount(25);
  configuration_.GetCurrentMission().CommitProgress();
  const int before = CurrencyManager::GetCurrency();
  manager_->PrepareForNewLevel();
  Run(0.6);
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 75);
  manager_->PrepareForNewLevel();  // the player leaves before the next mission is shown
  Run(3);
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 75);
  EXPECT_EQ(configuration_.GetCurrentMission().Event, "COMPLETE_LEVELS");
}

TEST_F(SingularMissions, BlockTouchesOnlyWhileTheyPayAMissedReward) {
  SingularMissionProgressView& card = AddObject("Card").Add<SingularMissionProgressView>();
  card.InputBlocker = AddObject("Cover");
  configuration_.GetCurrentMission().SetCurrentCount(25);
  configuration_.GetCurrentMission().CommitProgress();
  manager_->PrepareForNewLevel();
  EXPECT_TRUE(card.InputBlocker->IsActive());
  Run(3.5);
  EXPECT_FALSE(card.InputBlocker->IsActive()) << "otherwise the level cannot be begun";
}

TEST_F(SingularMissions, WorkWithoutAnyPartOfTheirCard) {
  const SingularMissionProgressView& card = AddObject("Card").Add<SingularMissionProgressView>();
  manager_->PrepareForNewLevel();
  EXPECT_TRUE(card.isVisible());
  manager_->AddMissionProgress("BREAK_PLATFORMS", 25);
  EXPECT_EQ(Win(), 75);
  manager_->Configuration = nullptr;  // without missions
  manager_->PrepareForNewLevel();
  EXPECT_FALSE(manager_->IsActive() || card.isVisible());
}

TEST_F(SingularMissions, PayNothingForDamagedNumbers) {
  const int before = CurrencyManager::GetCurrency();
  for (const auto& [key, value] : {std::pair("SingularMissionTargetCount_BREAK_PLATFORMS", 0),
                                   std::pair("SingularMissionProgress_BREAK_PLATFORMS", -1),
                                   std::pair("SingularMissionCurrentMissionIndex", -5)}) {
    Preferences::Set(key, value);
    configuration_.InitializeMission(configuration_.Missions.front());
    if (value == 0) Preferences::Set(key, value);
    manager_->PrepareForNewLevel();
    Run(3);
    EXPECT_EQ(CurrencyManager::GetCurrency(), before) << key;
    EXPECT_EQ(manager_->CurrentMission()->TargetCount(), 25) << key;
    EXPECT_EQ(manager_->CurrentMission()->RewardAmount(), 75) << key;
  }
}

TEST_F(SingularMissions, TargetsNeverOverflow) {
  const ConfigOverride large(SingularMissionsConfig{.BreakPlatformsOverrideMinimum = 2500});
  Preferences::Set("SingularMissionProgress_BREAK_PLATFORMS", 1000);
  SingularMissionConfig& mission = configuration_.InitializeMission(configuration_.Missions.front());
  EXPECT_EQ(mission.TargetCount(), std::numeric_limits<int>::max());
  EXPECT_FALSE(mission.IsComplete());
}

TEST_F(SingularMissions, TargetsNeverExceedTheirLimit) {
  configuration_.Missions.front().Most = 150;
  Preferences::Set("SingularMissionProgress_BREAK_PLATFORMS", 3);
  EXPECT_EQ(configuration_.InitializeMission(configuration_.Missions.front()).TargetCount(), 150);
  Preferences::Set("SingularMissionTargetCount_BREAK_PLATFORMS", 800);  // begun before there was a limit
  manager_->PrepareForNewLevel();
  manager_->AddMissionProgress("BREAK_PLATFORMS", 149);
  EXPECT_EQ(Win(), 0);
  manager_->AddMissionProgress("BREAK_PLATFORMS", 1);
  EXPECT_EQ(Win(), 75);
}

TEST_F(SingularMissions, ADamagedCountStartsAtZero) {
  Preferences::Set("SingularMissionCurrentCount_BREAK_PLATFORMS", std::numeric_limits<int>::min());
  manager_->AddMissionProgress("BREAK_PLATFORMS", 3);
  EXPECT_EQ(manager_->CurrentMission()->CurrentCount(), 3);
}

TEST_F(SingularMissions, CanBeCompletedByTesters) {
  manager_->CompleteMission();
  EXPECT_EQ(Win(), 75);
}

TEST_F(SingularMissions, StartAtTheirFirstLevel) {
  Start(FirstLevel - 1);
  manager_->AddMissionProgress("BREAK_PLATFORMS", 25);
  EXPECT_EQ(Win(), 0);
}

TEST_F(SingularMissions, UseTheSingularForATargetOfOne) {
  SingularMissionConfig mission("FIND_BATTERIES", "Find {0} batteries", 1);
  mission.Initialize(75);
  EXPECT_EQ(mission.FormattedDescription(), "Find 1 battery");
  mission.Description = "Find {0 cells";
  EXPECT_EQ(mission.FormattedDescription(), "Find {0 cells") << "a damaged text must stay as it is";
  mission.Description = "Find {0} batteries";
  mission.Minimum = 2;
  mission.Initialize(75);
  EXPECT_EQ(mission.Objective(), "FIND 2 BATTERIES");
}

TEST_F(SingularMissions, PayOnceWithTwoManagersInAScene) {
  const Ref<SingularMissionsManager> older = manager_;
  manager_ = AddObject("Another").Add<SingularMissionsManager>();
  manager_->Configuration = &configuration_;
  Run(0.4);
  SingularMissionsManager::Report("BREAK_PLATFORMS", 25);
  EXPECT_EQ(Win(), 75);
  manager_->Object().Destroy();
  manager_ = older;
  manager_->PrepareForNewLevel();
  manager_->AddMissionProgress("COMPLETE_LEVELS", 1);
  EXPECT_EQ(Win(), 100);
}

// ---- mission card ----

struct Card {
  explicit Card(bool isWinScreenCopy = false) {
    GameObject& object = Scenes::Active().AddObject("Card");
    object.SetActive(false);
    Rect& area = object.Add<Canvas>().Area();
    view = object.Add<SingularMissionProgressView>();
    view->isWinScreenCopy = isWinScreenCopy;
    view->Container = area.AddPanel("Container", Layout::Center({100, 100}));
    view->CompletedAnchor = {-300, 0};
    for (Ref<Label>* text : {&view->Title, &view->Objective, &view->Amount, &view->Reward}) {
      *text = area.AddPanel("Text", {}).Object().Add<Label>();
    }
    view->Progress = area.AddPanel("Progress", {}).Object().Add<Picture>();
    view->CompletedState = area.AddPanel("Completed", {}).Object();
    object.SetActive(true);
  }
  Ref<SingularMissionProgressView> view;
};

TEST_F(SingularMissions, HideTheirCardDuringAMissionLevel) {
  const Card card;
  for (const auto& [type, isShown] : {std::pair(LevelType::NORMAL, true), std::pair(LevelType::MISSION, false)}) {
    LevelChoice::Choose(type);
    manager_->PrepareForNewLevel();
    EXPECT_EQ(card.view->isVisible(), isShown);
  }
  LevelChoice::Choose(LevelType::NORMAL);
}

TEST_F(SingularMissions, ReleaseTheInputBlockerAfterThePaymentOrWhenDestroyed) {
  const Card card;
  const GameObject& blocker = *(card.view->InputBlocker = AddObject("Blocker"));
  for (const bool isDestroyed : {false, true}) {
    SingularMissionConfig& mission = configuration_.GetCurrentMission();
    mission.SetCurrentCount(mission.TargetCount());
    mission.CommitProgress();
    manager_->PrepareForNewLevel();
    EXPECT_TRUE(blocker.IsActive());
    isDestroyed ? manager_->Destroy() : Run(3.1);
    EXPECT_FALSE(blocker.IsActive()) << "otherwise the level cannot be begun";
  }
}

TEST_F(SingularMissions, ShowProgressCountedWhileTheirCardWasHidden) {
  const Card card;
  manager_->PrepareForNewLevel();
  manager_->AddMissionProgress("BREAK_PLATFORMS", 3);
  EXPECT_EQ(card.view->Amount->Text(), "3");
  card.view->Hide(false);
  manager_->AddMissionProgress("BREAK_PLATFORMS", 4);
  card.view->Show();
  EXPECT_EQ(card.view->Amount->Text(), "7");
}

TEST_F(KitTest, AMissionCardWithMissingPartsShowsTheRest) {
  const Card card(true);
  SingularMissionProgressView& view = *card.view;
  view.Title = view.Objective = nullptr;
  view.Progress = nullptr;
  view.CompletedState->SetActive(false);
  view.ShowCompleted("MISSION 1", "BREAK 5 RINGS", 20);
  EXPECT_EQ(view.Reward->Text(), "20");
  EXPECT_TRUE(view.CompletedState->IsActive());
}

TEST_F(KitTest, TheMissionCardHidesWhileAnotherTweenMovesIt) {
  const Card card;
  Rect& container = *card.view->Container;
  card.view->Show();
  container.MoveTo({500, 500}, 2).Play(container);
  card.view->Hide(true);
  Run(2.1);
  EXPECT_EQ(container.Position(), Vec2(-500, 0));
}

TEST_F(KitTest, TheMissionCardIsShownLongEnough) {
  const Card card;
  SingularMissionProgressView& view = *card.view;
  const Card copy(true);
  EXPECT_EQ(SingularMissionProgressView::Instance(), card.view);

  view.Show();
  Run(0.5);
  view.HideAfterBuffer(2);
  Run(1.4);
  EXPECT_TRUE(view.isVisible());
  Run(0.2);
  EXPECT_FALSE(view.isVisible());
  Run(0.5);
  EXPECT_FALSE(view.Container->Object().IsActive());
  EXPECT_EQ(view.Container->Position().x, -500);

  view.Show();
  Run(0.5);
  view.HideAfterBuffer(2);
  view.Show();  // cancels HideAfterBuffer
  Run(3);
  EXPECT_TRUE(view.isVisible());
  EXPECT_EQ(view.Container->Position().x, 0);
  view.HideAfterBuffer(2);
  EXPECT_FALSE(view.isVisible()) << "the card was visible long enough, so it must hide at once";
  view.Show();
  Clock::StandStill(2);
  view.HideAfterBuffer(2);
  EXPECT_FALSE(view.isVisible()) << "the time on a resting screen must count";
  view.Show();
  view.HideAfterBuffer(2);
  Clock::StandStill(2);
  Run(0.02);
  EXPECT_FALSE(view.isVisible()) << "the time on a resting screen must count, too";

  view.CompletedState->SetActive(false);
  view.SetCompletedState();
  view.Show();
  Run(0.5);
  EXPECT_TRUE(view.CompletedState->IsActive());
  Run(2);
  EXPECT_EQ(view.Container->Position().x, -300);

  view.Show();
  Run(0.5);
  view.Hide(false);
  view.ShowCompleted("MISSION 1", "BREAK 5 RINGS");
  EXPECT_EQ(view.Container->Position().x, 0) << "the card must stay in place";
  view.Hide(false);
  view.Show();
  EXPECT_EQ(view.Container->Position().x, -500) << "the card must slide in from outside";
}

}  // namespace
}  // namespace game
