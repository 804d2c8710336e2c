/*
 * Checks the text, the end callback and the animation of a countdown on a label, including
 * restarts. The text changes in a frame, not in StartCountdown, so each check of it follows a run.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/TweenAnimation.h"
#include "spare/home/Counter.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ACountdownShowsTheRemainingSeconds) {
  Label& label = AddObject("Canvas").Add<Canvas>().Area().AddChild<Label>("Time", Layout::Fill());
  Counter& counter = label.Object().Add<Counter>();
  counter.prefix = "in ";
  counter.suffix = " s";
  int ended = 0;
  counter.StartCountdown(9.3f, [&] { ++ended; });
  EXPECT_EQ(label.Text(), "");
  Run(0.01);
  // Seconds are rounded up: 9.29 left shows 10, and 0.49 left shows 1.
  EXPECT_EQ(label.Text(), "in 10 s");
  Run(8.8);
  EXPECT_EQ(label.Text(), "in 1 s");
  Run(1);
  EXPECT_EQ(ended, 1);

  float shown = 0;
  counter.animation = label.Object().Add<TweenAnimation>();
  counter.animation->show = [&](float progress) { shown = progress; };
  for (int start = 1; start <= 2; ++start) {  // the second countdown also starts from its beginning
    counter.StartCountdown(65, [&] { ++ended; });
    EXPECT_EQ(shown, 0);
    Run(0.01);
    // 64.99 is rounded up to 65, of which only the seconds beyond the full minute are shown: 65 -
    // 60 = 5.
    EXPECT_EQ(label.Text(), "in 5 s");
    EXPECT_GT(shown, 0);
  }
  counter.StopCountdown();
  Run(70);
  EXPECT_EQ(ended, 1);

  counter.timeRemaining = 20;
  counter.timerIsRunning = true;  // as set in a scene
  Run(0.01);
  EXPECT_EQ(label.Text(), "in 20 s");

  // The callback restarts its own counter, so the end of the first countdown must not stop or
  // clear the new one.
  counter.StartCountdown(0.1f, [&] { counter.StartCountdown(30, [] {}); });
  Run(0.2);
  EXPECT_EQ(label.Text(), "in 30 s");
}

}  // namespace
}  // namespace game
