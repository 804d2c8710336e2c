/*
 * Tests how a score streak collects points and then either adds them to the player's total or
 * loses them. The fixture turns each streak event into a short text, so a test can compare the
 * whole sequence, including events that must not occur. Streak, total and AnimatesBank are static
 * and shared between tests, which is why the fixture sets them up and resets the last one. The
 * final test covers a separate matter: which finish events reach their listeners under which
 * config.
 */
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/ScoreStreak.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;

class ScoreStreakTest : public BallTest {
 protected:
  ScoreStreakTest() {
    // Clearing comes before the listeners are added, so nothing that it raises could end up in
    // told_.
    ScoreStreak::Clear();
    PlayerScoreSystem::SetTotal(100);
    ScoreStreak::Grew.Add(&owner_, [this](int count, std::int64_t points) { Say("grew", count, points); });
    ScoreStreak::Banked.Add(&owner_, [this](int count, std::int64_t points) { Say("banked", count, points); });
    ScoreStreak::Dropped.Add(&owner_, [this] { told_.emplace_back("dropped"); });
  }
  ~ScoreStreakTest() override { ScoreStreak::AnimatesBank = false; }
  void Say(const char* what, int count, std::int64_t points) {
    told_.push_back(std::string(what) + " " + std::to_string(count) + " " + std::to_string(points));
  }

  struct Owner : Referable {
    Owner() = default;
  } owner_;
  std::vector<std::string> told_;
};

TEST_F(ScoreStreakTest, CollectsPointsUntilTheBounce) {
  // The events carry the count and the running sum, 1, 3 and 6, while the total stays at 100 until
  // the bank.
  for (const int points : {1, 2, 3}) ScoreStreak::Add(points);
  EXPECT_EQ(PlayerScoreSystem::Total(), 100);
  ScoreStreak::Bank();
  // The streak is empty by now, so this call neither adds 6 again nor reports a second bank.
  ScoreStreak::Bank();
  EXPECT_EQ(PlayerScoreSystem::Total(), 106);
  EXPECT_THAT(told_, ElementsAre("grew 1 1", "grew 2 3", "grew 3 6", "banked 3 6"));
}

TEST_F(ScoreStreakTest, LosesItsPointsWhenThePlayerFails) {
  ScoreStreak::Add(5);
  ScoreStreak::Drop();
  ScoreStreak::Drop();
  ScoreStreak::Bank();
  EXPECT_EQ(PlayerScoreSystem::Total(), 100);
  // Zero points still begin a streak, but banking it has nothing to add and is reported as a drop.
  ScoreStreak::Add(0);
  ScoreStreak::Bank();
  EXPECT_THAT(told_, ElementsAre("grew 1 5", "dropped", "grew 1 0", "dropped"));
}

// The screen shows the total without the points that are still to be revealed. It must never show more.
TEST_F(ScoreStreakTest, RevealsBankedPointsStepByStep) {
  std::vector<std::int64_t> screen;
  const auto look = [&] { screen.push_back(PlayerScoreSystem::Total() - ScoreStreak::Unshown); };
  PlayerScoreSystem::ScoreChanged.Add(&owner_, [&](std::int64_t) { look(); });
  ScoreStreak::DisplayChanged.Add(&owner_, look);
  ScoreStreak::AnimatesBank = true;
  ScoreStreak::Add(10);
  ScoreStreak::Bank();
  // Bank makes the total 110 with 10 unshown, so the screen reads 100; Unshown must be set before
  // ScoreChanged is raised, or 110 would appear first. Revealing 0 reports nothing, 4 gives 104,
  // 100 is cut to the remaining 6, and the last call finds nothing left.
  for (const int points : {0, 4, 100, 1}) ScoreStreak::Reveal(points);
  EXPECT_THAT(screen, ElementsAre(100, 104, 110));
}

TEST_F(ScoreStreakTest, EnablesOnlyTheConfiguredEventsOfTheLevelEnd) {
  std::vector<std::string> heard;
  LevelFinishFeelEvents::FinishHit.Add(&owner_, [&](bool, Vec3) { heard.emplace_back("hit"); });
  LevelFinishFeelEvents::MultiplierStepped.Add(&owner_, [&](int) { heard.emplace_back("step"); });
  LevelFinishFeelEvents::MultiplierPlatformPassed.Add(&owner_,
                                                      [&](Vec3, std::optional<Color>) { heard.emplace_back("pass"); });
  const auto raiseAll = [&] {
    heard.clear();
    LevelFinishFeelEvents::RaiseFinishHit(false, {});
    LevelFinishFeelEvents::RaiseMultiplierStepped(2);
    LevelFinishFeelEvents::RaiseMultiplierPlatformPassed({}, std::nullopt);
    return heard;
  };
  EXPECT_THAT(raiseAll(), ElementsAre());
  {
    // The multiplier score needs the hit and the steps but not the passed platforms. The braces
    // end this override before the next one is made.
    const ConfigOverride streak(VTL_ScoreStreak{.multiplierScore = true});
    EXPECT_THAT(raiseAll(), ElementsAre("hit", "step"));
  }
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  EXPECT_THAT(raiseAll(), ElementsAre("hit", "step", "pass"));
}
}  // namespace
}  // namespace game
