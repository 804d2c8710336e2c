#include "engine/ui/Canvas.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/meta/saga/profiles/PlayerProfileView.h"
#include "game/meta/saga/race/RaceHost.h"
#include "game/meta/saga/race/RaceModeRaceProgressUI.h"
#include "scenes/race/RaceBar.h"
#include "tests/game/kits/KitTest.h"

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
    bar = scenes::AddRaceBar(screen.Add<Canvas>().SafeArea(), Layout::Center(scenes::raceBarSize));
    host = AddObject("Race").Add<Host>();
    host->progressUI = bar;
  }
  float MiddleOfRivals() const {  // they make room for each other
    float sum = 0;
    for (const auto& rival : bar->racersView) sum += rival->Get<Rect>()->Position().y;
    return sum / static_cast<float>(bar->racersView.size());
  }
  float MarkHeight(std::size_t level) const { return bar->levels[level].place->Position().y; }

  Ref<RaceModeRaceProgressUI> bar;
  Ref<Host> host;
  const ConfigOverride<KWZRaceModeRemoteConfig> rivals{
      {.RaceModeRacersMinTimePerLevel = 10, .RaceModeRacersMaxTimePerLevel = 10}};
};

TEST_F(RaceBar, FollowsTheRivals) {
  host->Start();  // the first race: 15 seconds for a level
  Run(0.1);
  const float start = MiddleOfRivals();
  EXPECT_LT(start, MarkHeight(1));
  Run(20);
  const float later = MiddleOfRivals();
  EXPECT_GT(later, start + 100);

  bar->Place().Parent()->Object().SetActive(false);  // another screen covers it
  Run(15);
  bar->Place().Parent()->Object().SetActive(true);
  Run(5);
  EXPECT_GT(MiddleOfRivals(), later + 100);
}

TEST_F(RaceBar, KnowsWhereARivalIsWithinALevel) {
  const Race::Racer halfWay{.timePerLevel = 200, .levelTimeRemaining = 100, .levelRemaining = 1};
  EXPECT_EQ(bar->HeightOf(halfWay), MarkHeight(3) + (MarkHeight(4) - 50 - MarkHeight(3)) / 2);
  EXPECT_EQ(bar->HeightOf({.timePerLevel = 200, .levelTimeRemaining = 199, .levelRemaining = 1}), MarkHeight(3));
  EXPECT_EQ(bar->HeightOf({.timePerLevel = 200, .levelTimeRemaining = 0, .levelRemaining = 0}), MarkHeight(4));
}

}  // namespace
}  // namespace game
