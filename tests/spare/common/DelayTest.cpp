/*
 * Drives delays through simulated frames and checks when they report, complete, pause, skip or
 * cancel. The fixture creates them through DelayManager with an action that increments done_, so
 * done_ tells how many delays have completed. Run moves the time on, and the margins around the
 * expected moments leave room for the length of a frame.
 */
#include "engine/platform/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "spare/common/CountDown.h"
#include "spare/common/Delay.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using testing::FloatNear;

class Delays : public KitTest {
 protected:
  // The time scale is global and would leak into the next test. Resetting it here also covers a
  // test that stops early.
  ~Delays() override { Clock::SetTimeScale(1); }
  DelayAction& Create(float seconds) {
    return DelayManager::CreateDelayer([this] { ++done_; }, seconds);
  }
  int done_ = 0;
};

TEST_F(Delays, ReportTheRemainingTime) {
  DelayAction& delay = Create(2.5f);
  std::vector<float> remaining;
  // The callback comes at the start and then once a second, which gives 2.5, 1.5 and 0.5 for this
  // delay.
  delay.OnDelayRunning.Add([&](float seconds) { remaining.push_back(seconds); });
  // The delay's object is destroyed after completion, so the test holds a Ref, which turns empty,
  // and does not touch the plain reference again.
  const Ref<GameObject> object = delay.Object();
  delay.Begin();
  Run(2.4);
  EXPECT_EQ(done_, 0);
  Run(0.15);
  EXPECT_EQ(done_, 1);
  EXPECT_FALSE(object);
  EXPECT_THAT(remaining, ElementsAre(2.5f, FloatNear(1.5f, 0.02f), FloatNear(0.5f, 0.03f)));
}

TEST_F(Delays, ShorterThanTheirIntervalEndInTime) {
  Create(0.3f).Begin();
  Run(0.35);
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, DoNotCountPausedTime) {
  DelayAction& delay = Create(3);
  delay.Begin();
  Run(1);
  delay.Pause();
  Run(10);
  // One of the three seconds has passed and the ten paused ones do not count, so two remain. The
  // action must then come between 1.9 and 2.1 seconds after Resume.
  EXPECT_NEAR(delay.RemainingTime(), 2, 0.02);
  delay.Resume();
  Run(1.9);
  EXPECT_EQ(done_, 0);
  Run(0.2);
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, KnowTheirElapsedTimeAtTheEnd) {
  Delay& delay = DelayManager::CreateDelayer(1);
  float took = 0;
  delay.OnDelayCompleted.Add([&] { took = delay.ElapsedTime(); });
  delay.Begin();
  Run(1.1);
  EXPECT_NEAR(took, 1, 0.02);
}

TEST_F(Delays, CanRestartAfterTheirEnd) {
  DelayAction& delay = Create(2);
  delay.Begin();
  Run(1.5);
  // End stops the count without running the action: 1.5 of 2 seconds are over, and 0.5 stays as
  // the remaining time however long the test runs on.
  delay.End();
  Run(3);
  EXPECT_NEAR(delay.RemainingTime(), 0.5, 0.02);
  // An ended delay refuses Begin, so its state has to go back to WaitToStart first.
  delay.SetState(DelayState::WaitToStart);
  delay.Begin();
  Run(1.9);
  EXPECT_EQ(done_, 0) << "the restarted delay must run for its whole time";
  Run(0.2);
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, EndInTimeWhenTheirStateIsSetDirectly) {
  DelayAction& delay = Create(2);
  int heard = 0;
  delay.OnDelayRunning.Add([&](float) { ++heard; });
  delay.Begin();
  Run(1.5);
  // Unlike Pause, setting the state does not stop the count. The action comes at 2 seconds, within
  // 1.5 + 0.55, and the reports stay at the two from 0 and 1 second.
  delay.SetState(DelayState::Paused);
  Run(0.55);
  EXPECT_EQ(done_, 1);
  EXPECT_EQ(heard, 2);
}

TEST_F(Delays, CanBePausedByTheFirstRunningCallback) {
  DelayAction& delay = Create(2);
  int heard = 0;
  delay.OnDelayRunning.Add([&](float) {
    // This pauses the delay from inside Begin, before any time has passed. The three calls are the
    // start, the Resume and one second after it, and the whole 2 seconds are still to run.
    if (++heard == 1) delay.Pause();
  });
  delay.Begin();
  Run(5);
  EXPECT_EQ(delay.State(), DelayState::Paused);
  delay.Resume();
  Run(2.1);
  EXPECT_EQ(done_, 1);
  EXPECT_EQ(heard, 3);
}

TEST_F(Delays, CountOnceWhenPausedAndResumedInACallback) {
  DelayAction& delay = Create(2);
  int heard = 0;
  delay.OnDelayRunning.Add([&](float) {
    if (++heard > 1) return;
    // Only one count may survive this pair. A second one left running would add reports and could
    // complete the delay during the later Pause.
    delay.Pause();
    delay.Resume();
  });
  delay.Begin();
  Run(1.5);
  EXPECT_EQ(heard, 3) << "one call each for the start, for Resume, and a second later";
  delay.Pause();
  Run(5);
  EXPECT_EQ(delay.State(), DelayState::Paused);
  EXPECT_EQ(done_, 0);
}

TEST_F(Delays, FollowGameTimeOrRealTime) {
  Create(0.5f).Begin();
  Create(0.5f).Timescale(TimeScale::Scaled).Begin();
  // At time scale 0 the first delay still completes, since delays follow real time by default. The
  // scaled one waits until the scale is 1 again.
  Clock::SetTimeScale(0);
  Run(1);
  EXPECT_EQ(done_, 1);
  Clock::SetTimeScale(1);
  Run(1);
  EXPECT_EQ(done_, 2);
}

TEST_F(Delays, EndWhileTheScreenRests) {
  Create(30).Begin();
  Run(0.1);
  // The 30 seconds without frames count towards the delay, so the next few frames must complete
  // it.
  Clock::StandStill(30);
  Run(0.1);
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, ACountdownShowsTheRemainingTime) {
  GameObject& object = AddObject("Countdown");
  Label& label = object.Add<Canvas>().Area().AddChild<Label>("Time", Layout::Fill());
  object.Add<CountDown>();
  Run(1.5);
  EXPECT_EQ(label.Text(), "9\ntap to skip");
  Run(9);
  EXPECT_EQ(label.Text(), "TIME'S UP");
}

TEST_F(Delays, CanBeSkippedOrCancelledByACondition) {
  Create(5).SkipIf([] { return true; });  // a condition that is true skips the delay even before it begins
  DelayAction& cancelled = Create(5);
  cancelled.CancelIf([] { return true; });
  int cancels = 0;
  cancelled.OnDelayCancelled.Add([&] { ++cancels; });
  cancelled.Begin();
  // The action of the first delay accounts for done_ being 1; the cancelled one raises its event
  // but never runs its action.
  Run(0.02);
  EXPECT_EQ(done_, 1);
  EXPECT_EQ(cancels, 1);
}

TEST_F(Delays, ASkipConditionMayReplaceItself) {
  Delay& delay = Create(5);
  delay.SkipIf([&delay, kept = std::make_shared<int>()] {
    // Clearing the condition from within itself could destroy the running lambda and its captures.
    // The weak pointer is a local variable, so it can tell whether kept outlived the call.
    const std::weak_ptr<int> mine = kept;
    delay.SkipIf(nullptr);
    return !mine.expired();
  });
  Run(0.02);
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, CompleteOnlyOnce) {
  DelayAction& skipped = Create(5);
  skipped.Begin();
  skipped.Skip();
  skipped.Skip();
  EXPECT_EQ(done_, 1);
  DelayAction& cancelled = Create(5);
  cancelled.Begin();
  cancelled.Cancel();
  cancelled.Skip();
  EXPECT_EQ(done_, 1);
  DelayAction& undecided = Create(5);
  // OnDelaySkipped is raised before the action runs, so a Cancel from it still prevents the action
  // and done_ stays at 1.
  undecided.OnDelaySkipped.Add([&] { undecided.Cancel(); });
  undecided.Skip();
  EXPECT_EQ(done_, 1);
}

TEST_F(Delays, MaySkipEachOther) {
  DelayAction& first = Create(5);
  DelayAction& second = Create(5);
  first.OnDelaySkipped.Add([&] { second.Skip(); });
  second.OnDelaySkipped.Add([&] { first.Skip(); });
  // The skip of the first delay skips the second, whose event skips the first again. That inner
  // call must do nothing, or the two would recurse without end.
  first.Skip();
  EXPECT_EQ(done_, 2);
}

TEST_F(Delays, StayAliveUntilTheirActionHasEnded) {
  Ref<DelayAction> delay = Create(0.1f);
  int cancels = 0;
  bool isHeard = false;
  delay->OnDelayCancelled.Add([&] { ++cancels; });
  delay->SetAction([&] {
    ++done_;
    // The Ref must still be filled while the action runs and turns empty afterwards. The late
    // Cancel and Skip must neither raise an event nor run the action again.
    ASSERT_TRUE(delay);
    delay->Cancel();  // too late: the delay has already completed
    delay->Skip();
  });
  delay->OnActionCompleted.Add(delay.Get(), [&] { isHeard = true; });
  delay->Begin();
  Run(0.15);
  EXPECT_EQ(done_, 1);
  EXPECT_EQ(cancels, 0);
  EXPECT_TRUE(isHeard);
  EXPECT_FALSE(delay);
}

TEST_F(Delays, CallAThrowingActionOnlyOnce) {
  const auto fail = [this] {
    ++done_;
    throw std::runtime_error("no chest");
  };
  const LogCapture log;
  DelayManager::CreateDelayer(fail, 5).SkipIf([] { return true; });
  DelayManager::CreateDelayer(fail, 0.01f).Begin();
  Run(0.05);
  // One call for each of the two delays. An action that was tried again after its exception would
  // push the count above 2.
  EXPECT_EQ(done_, 2);
  EXPECT_TRUE(log.Has("no chest"));
}

TEST_F(Delays, LogCallsThatDoNotFitTheirState) {
  DelayAction& delay = Create(1);
  const LogCapture log;
  delay.Resume();
  EXPECT_TRUE(log.Has("Delayer can't resume, it's not paused)"));
  delay.Begin();
  delay.Begin();
  EXPECT_TRUE(log.Has("Delayer can't start (it's either ended or already running)"));
  delay.Timescale(TimeScale::Scaled);
  EXPECT_TRUE(log.Has("Can't modify Delay's timescale while timer is running."));
  // The second Begin and the change of time scale are refused with a log entry, and End then keeps
  // the action from running although two seconds pass.
  delay.End();
  Run(2);
  EXPECT_EQ(done_, 0);
  EXPECT_EQ(delay.State(), DelayState::End);
}

}  // namespace
}  // namespace game
