#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/Time.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/world/quests/WorldMapQuestGameUI.h"
#include "game/world/quests/WorldMapQuestManager.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "scenes/run/hud/HudTemplates.h"

namespace game {
namespace {

class QuestBar : public testing::TestWithParam<bool> {
 protected:
  QuestBar() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "questbar");
    Preferences::DeleteAll();
    PlayerTurn::Next();
    WorldV3SaveFile::Delete("WorldV3State");
    GameObject& rules = Scenes::Active().AddObject("Rules");
    WorldV3SimulationController& world = rules.Add<WorldV3SimulationController>();
    rules.Add<WorldMapQuestManager>();
    rules.Add<WorldMapQuestTaskManager>();
    WorldV3QuestController& quests = rules.Add<WorldV3QuestController>();
    quests.quests = {{.Task = WorldMapQuestTasks::KillNumberOfEnemies, .Min = 4, .Max = 4}};
    world.Create(*WorldV3Atlas::Find("FR"));
    world.SetCountryOwner(*WorldV3Atlas::Find("FR"), &world.ChangeState().localPlayer);
    quests.TrySetQuestAvailable(true);
    quests.SetQuestBeingPlayedNow(true);
    Canvas& canvas = Scenes::Active().AddObject("Screen").Add<Canvas>();
    canvas.Object().SetActive(false);
    scenes::AddQuestBar(canvas.Area());
    bar_ = canvas.Object().FindBelow<WorldMapQuestGameUI>();
    bar_->ContentArea->SetPosition(place_);
    if (!GetParam()) {  // a scene with other settings
      bar_->minimizesInRun = false;
      bar_->minimizedDrop = 0;
      bar_->flag = nullptr;
    }
    canvas.Object().SetActive(true);
    Frames(1);
  }
  ~QuestBar() override { Loop::Quit(); }

  static void Frames(double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  }
  bool IsWide() const { return bar_->ContentArea->Size().x == bar_->ShownSize; }
  const Vec2 place_ = {12, 34};
  Ref<WorldMapQuestGameUI> bar_;
};

TEST_P(QuestBar, ShowsTheProgressAndThenGetsSmaller) {
  EXPECT_TRUE(IsWide());
  EXPECT_EQ(bar_->ContentArea->Position(), place_);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  SingularMissionsManager::Report("BREAK_PLATFORMS", 3);
  Frames(4);
  EXPECT_EQ(IsWide(), !GetParam());
  EXPECT_EQ(bar_->TXTProgress->Text(), "3/4");
  EXPECT_FALSE(bar_->GOTickIfCompleted->IsActive());
  SingularMissionsManager::Report("BREAK_PLATFORMS", 1);
  Frames(2);
  EXPECT_EQ(IsWide(), !GetParam());
  EXPECT_TRUE(bar_->GOTickIfCompleted->IsActive());
  Frames(2);
  EXPECT_FALSE(IsWide());
  EXPECT_EQ(bar_->ContentArea->Position(), (place_ - Vec2{0, bar_->minimizedDrop}));
  FSMManager::onGamePhaseChanged.Raise(GamePhase::GAME, GamePhase::BONUSEND);
  Frames(1);
  EXPECT_FALSE(IsWide());
  FSMManager::onGamePhaseChanged.Raise(GamePhase::BONUSEND, GamePhase::SUCCESS);
  EXPECT_FALSE(bar_->GOCointainer->IsActive());
}
TEST_P(QuestBar, FollowsATaskThatRestarts) {
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  SingularMissionsManager::Report("BREAK_PLATFORMS", 4);
  Frames(5);
  EXPECT_FALSE(IsWide());
  WorldV3QuestController::Instance()->ClearCurrentQuestProgress();
  SingularMissionsManager::Report("BREAK_PLATFORMS", 1);
  Frames(1);
  EXPECT_EQ(IsWide(), !GetParam());
}
TEST_P(QuestBar, TheCountdownContinuesAfterTheScreenWasHidden) {
  bar_->Object().SetActive(false);
  Frames(0.1);
  bar_->Object().SetActive(true);
  Frames(1);
  EXPECT_TRUE(bar_->GOCointainer->IsActive());
  const std::string before = bar_->TXTCountdown->Text();
  Date::Pretend(Date::Now().AddSeconds(60));
  Frames(1);
  EXPECT_NE(bar_->TXTCountdown->Text(), before);
}
INSTANTIATE_TEST_SUITE_P(MinimizesInRun, QuestBar, testing::Bool());

}  // namespace
}  // namespace game
