#include <array>

#include "engine/platform/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/home/races/RaceHost.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "scenes/home/races/RaceBar.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Host : public RaceHost {
 public:
  void Start() {
    race = Race::Begin(0, PlayerProfileGenerator::GetRandomProfiles(Race::RacerCount));
    RunRace();
  }

 private:
  int CurrentLevel() const override { return 0; }
};

class RaceBar : public KitTest {
 protected:
  RaceBar() {
    GameObject& screen = AddObject("Screen");
    bar_ = scenes::AddRaceBar(screen.Add<Canvas>().SafeArea(), Layout::Center(scenes::raceBarSize));
    host_ = AddObject("Race").Add<Host>();
    host_->progressUI = bar_;
  }
  float MiddleOfRivals() const {  // rivals move aside for each other
    float sum = 0;
    for (const auto& rival : bar_->racersView) sum += rival->Get<Rect>()->Position().y;
    return sum / static_cast<float>(bar_->racersView.size());
  }
  float MarkHeight(std::size_t level) const { return bar_->levels[level].place->Position().y; }

  Ref<RaceModeRaceProgressUI> bar_;
  Ref<Host> host_;
  const ConfigOverride<KWZRaceModeRemoteConfig> rivals_{
      {.RaceModeRacersMinTimePerLevel = 10, .RaceModeRacersMaxTimePerLevel = 10}};
};

TEST_F(RaceBar, FollowsTheRivals) {
  host_->Start();  // the first race: 15 seconds for a level
  Run(0.1);
  const float start = MiddleOfRivals();
  EXPECT_LT(start, MarkHeight(1));
  Run(20);
  const float later = MiddleOfRivals();
  EXPECT_GT(later, start + 100);

  bar_->Place().Parent()->Object().SetActive(false);  // another screen covers it
  Run(15);
  bar_->Place().Parent()->Object().SetActive(true);
  Run(5);
  EXPECT_GT(MiddleOfRivals(), later + 100);
}

TEST_F(RaceBar, StaysVisibleUntilItsScreenCloses) {
  host_->Start();
  Run(0.1);
  bar_->HideWithScreen();
  Run(0.1);
  EXPECT_TRUE(bar_->IsAwake());
  GameObject& screen = bar_->Place().Parent()->Object();
  screen.SetActive(false);
  screen.SetActive(true);
  EXPECT_FALSE(bar_->IsAwake());
}

TEST_F(RaceBar, FollowsThePlayersProfile) {
  bar_->player->name = AddObject("Name").Add<Label>();
  Run(0.1);
  host_->Start();
  Run(0.1);
  PlayerProfileData::SetName("Ada");
  EXPECT_EQ(bar_->player->name->Text(), "Ada");
}

TEST_F(RaceBar, ShowsTheRivalsWithoutAPlayerView) {
  bar_->player = nullptr;
  bar_->playerSlider = nullptr;
  host_->Start();
  Run(0.1);
  const float start = MiddleOfRivals();
  Run(20);
  EXPECT_GT(MiddleOfRivals(), start + 100);
}

TEST_F(RaceBar, WorksWithFewerRivalViews) {
  bar_->racersView[1] = nullptr;
  bar_->racersView.pop_back();
  host_->Start();
  Run(0.1);
  const auto height = [this] { return bar_->racersView[2]->Get<Rect>()->Position().y; };
  const float start = height();
  Run(20);
  EXPECT_GT(height(), start + 100);
}

TEST_F(RaceBar, RivalsMoveInOneLineWhereverTheyWerePlaced) {
  const float line = bar_->racersView[0]->Get<Rect>()->Position().x;
  bar_->racersView[2]->Get<Rect>()->SetPosition({line + 60, 0});
  host_->Start();
  Run(0.1);
  EXPECT_EQ(bar_->racersView[2]->Get<Rect>()->Position().x, line);
}

TEST_F(RaceBar, ShowsRivalsThatFinishedWhileTheScreenRested) {
  host_->Start();
  Run(1);
  Clock::StandStill(60);  // 15 seconds for each of four levels
  Run(0.1);
  for (const auto& pointer : bar_->pointers) EXPECT_EQ(pointer->Position().y, MarkHeight(4));
}

TEST_F(RaceBar, TheFirstToFinishIsOnTop) {
  host_->Start();
  constexpr std::array ranks = {2, 1, 4, 3};
  for (std::size_t i = 0; i < ranks.size(); ++i) {
    host_->race.racers[i].levelRemaining = 0;
    host_->race.racers[i].rank = ranks[i];
  }
  host_->race.allRacersFinished = true;
  Clock::StandStill(1);
  Run(2);
  const auto height = [this](std::size_t rival) { return bar_->racersView[rival]->Get<Rect>()->Position().y; };
  EXPECT_GT(height(1), height(0));
  EXPECT_GT(height(0), height(3));
  EXPECT_GT(height(3), height(2));
}

TEST_F(RaceBar, MayBeSetUpAfterADelay) {
  bar_->secondsToSetUp = 0.5f;
  host_->Start();
  Run(0.3);
  EXPECT_NE(bar_->levels[0].number->Text(), "1");
  Run(0.3);
  EXPECT_EQ(bar_->levels[0].number->Text(), "1");
}

TEST_F(RaceBar, FacesMakeRoomAndPointToTheirPositions) {
  host_->Start();
  Run(1);
  float highest = 0;
  for (std::size_t i = 0; i < bar_->racersView.size(); ++i) {
    highest = std::max(highest, bar_->racersView[i]->Get<Rect>()->Position().y);
    EXPECT_LT(bar_->pointers[i]->Position().y, MarkHeight(0) + 40) << "no rival may be far ahead at the start";
  }
  EXPECT_GT(highest, MarkHeight(0) + 2 * bar_->leastDistance);
}

TEST_F(RaceBar, FacesMayOverlapIfConfigured) {
  bar_->leastDistance = 0;
  host_->Start();
  Run(5);
  for (std::size_t i = 0; i < bar_->racersView.size(); ++i) {
    EXPECT_EQ(bar_->racersView[i]->Get<Rect>()->Position().y, bar_->pointers[i]->Position().y);
  }
}

TEST_F(RaceBar, IsHiddenWithoutARace) {
  bar_->Object().SetActive(true);
  EXPECT_FALSE(bar_->Object().IsActive());
}

TEST_F(RaceBar, PlacesARivalWithinALevel) {
  const Race::Racer halfWay{.timePerLevel = 200, .levelTimeRemaining = 100, .levelRemaining = 1};
  EXPECT_EQ(bar_->HeightOf(halfWay), MarkHeight(3) + (MarkHeight(4) - 50 - MarkHeight(3)) / 2);
  EXPECT_EQ(bar_->HeightOf({.timePerLevel = 200, .levelTimeRemaining = 199, .levelRemaining = 1}), MarkHeight(3));
  EXPECT_EQ(bar_->HeightOf({.timePerLevel = 200, .levelTimeRemaining = 0, .levelRemaining = 0}), MarkHeight(4));
}

}  // namespace
}  // namespace game
