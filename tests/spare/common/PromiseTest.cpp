/*
 * Checks promises against the test clock: a test builds a chain, Run moves time forward, and a
 * string of letters or IsResolved then shows how far the chain has come. The waits of PromiseTools
 * begin at once, while the functions of Promises take a promise and begin their wait when it
 * resolves. Game time follows the time scale of the clock and real time does not, so the tests
 * that set the scale to 0 also set it back to 1.
 */
#include "base/Errors.h"
#include "engine/platform/Clock.h"
#include "engine/tween/Motion.h"
#include "spare/common/PromiseTools.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

using PromisesTest = KitTest;

TEST_F(PromisesTest, RunTheirStepsInOrder) {
  std::string steps;
  Component& context = AddObject("Screen").Add<Component>();
  // A step that returns a promise holds up the steps after it until that promise resolves. ThenIf
  // takes its condition as a value or as a function, and a false one skips its step without
  // breaking the chain, so b still follows.
  const Promise all = PromiseTools::Duration(0.5f, true)
                          .Then([&] { steps += "a"; })
                          .Then([&] { return PromiseTools::WaitFrames(context, 3); })
                          .ThenIf(false, [&] { steps += "x"; })
                          .ThenIf([] { return false; }, [&] { steps += "y"; })
                          .Then([&] { steps += "b"; });
  Run(0.45);
  EXPECT_EQ(steps, "");
  // This brings the time to 0.51 seconds, just past the wait of 0.5, so the first step has run
  // while the three frames are still being counted.
  Run(0.06);
  EXPECT_EQ(steps, "a");
  Run(0.03);
  EXPECT_EQ(steps, "ab");
  EXPECT_TRUE(all.IsResolved());
  all.Then([&] { steps += "c"; });
  EXPECT_EQ(steps, "abc") << "a callback of a resolved promise must be called at once";
  EXPECT_TRUE(PromiseTools::Duration(0, true).IsResolved());
  context.Object().SetActive(false);
  EXPECT_TRUE(PromiseTools::WaitFrames(context, 0).IsResolved());
}

TEST_F(PromisesTest, ContinueAfterAStepThrows) {
  std::string steps;
  const Promise opened;
  // The exception ends its own chain, so x is not added, but the other callback of the same
  // promise still runs and Resolve itself does not throw.
  opened.Then([] { throw std::runtime_error("no such panel"); }).Then([&] { steps += "x"; });
  opened.Then([&] { steps += "a"; });
  const LogCapture log;
  opened.Resolve();
  EXPECT_EQ(steps, "a");
  EXPECT_TRUE(log.Has("no such panel"));
}

TEST_F(PromisesTest, InRealTimeContinueDuringAPause) {
  Clock::SetTimeScale(0);
  const Promise real = PromiseTools::Duration(0.1f, false), scaled = PromiseTools::Duration(0.1f, true);
  Run(0.2);
  EXPECT_TRUE(real.IsResolved());
  EXPECT_FALSE(scaled.IsResolved());
  const Promise late = PromiseTools::Duration(30, false);
  Clock::StandStill(30);
  Run(0.01);
  EXPECT_TRUE(late.IsResolved()) << "the promise must also resolve while the screen rests";
  Clock::SetTimeScale(1);
}

TEST_F(PromisesTest, InRealAndGameTimeEndTogether) {
  const Promise real = PromiseTools::Duration(0.5f, false), scaled = PromiseTools::Duration(0.5f, true);
  Run(0.49);
  EXPECT_FALSE(real.IsResolved() || scaled.IsResolved());
  // The two runs add up to exactly 0.5 seconds, so neither kind of time may need a further frame
  // because of rounding.
  Run(0.01);
  EXPECT_TRUE(real.IsResolved() && scaled.IsResolved());
}

TEST_F(PromisesTest, ThrowForAMissingConditionOrRoutine) {
  Component& context = AddObject("Screen").Add<Component>();
  const Promise opened;
  // The promise stays open here, so a missing argument has to be refused by the call itself and
  // not when the wait would begin.
  EXPECT_THROW(PromiseTools::WaitUntil(context, nullptr), ArgumentNullError);
  EXPECT_THROW(Promises::WaitUntil(opened, context, nullptr), ArgumentNullError);
  EXPECT_THROW(Promises::ThenCoroutine(opened, nullptr, context), ArgumentNullError);
}

TEST_F(PromisesTest, ChainedWaitsRunOneAfterAnother) {
  Component& context = AddObject("Screen").Add<Component>();
  const Promise opened;
  bool ready = false;
  const Promise all = Promises::WaitUntil(
      Promises::ThenCoroutine(
          Promises::Duration(opened, 0.5f, true), []() -> Routine { co_await Seconds(0.5); }, context),
      context, [&] { return ready; });
  // Time before opened resolves must not count. After that, 0.5 seconds of the duration and 0.5 of
  // the routine follow each other: at 0.95 the condition is already true but the routine still
  // runs, and at 1.15 the chain is done.
  Run(2);
  opened.Resolve();
  Run(0.9);
  ready = true;
  Run(0.05);
  EXPECT_FALSE(all.IsResolved());
  Run(0.2);
  EXPECT_TRUE(all.IsResolved());

  const Promise late, never = Promises::WaitFrame(late, context);
  context.Destroy();
  late.Resolve();
  Run(0.1);
  EXPECT_FALSE(never.IsResolved());
}

TEST_F(PromisesTest, KeepCapturedValuesUntilTheRoutineEnds) {
  Component& context = AddObject("Screen").Add<Component>();
  const Promise opened;
  // The pointer is moved into the lambda, so kept expires when the lambda goes. A coroutine does
  // not copy the captures of its lambda, so the lambda has to live as long as the routine.
  auto coins = std::make_shared<int>(7);
  const std::weak_ptr<int> kept = coins;
  Promises::ThenCoroutine(opened, [coins = std::move(coins)]() -> Routine { co_await Seconds(0.1); }, context);
  opened.Resolve();
  EXPECT_FALSE(kept.expired()) << "the routine still runs, so its values must be kept";
  Run(0.15);
  EXPECT_TRUE(kept.expired());
}

TEST_F(PromisesTest, ResolveWhenASceneIsLoadedOrUnloaded) {
  engine::Scenes().Add("Bonus", [](Scene&) -> Routine { co_return; });
  const engine::SceneLoad load = engine::Scenes::LoadBeside("Bonus");
  const Promise loaded = PromiseTools::GetPromise(load);
  EXPECT_FALSE(loaded.IsResolved());
  Run(0.05);
  ASSERT_TRUE(loaded.IsResolved());
  const Promise left = PromiseTools::GetPromise(engine::Scenes::Unload(*load.Result()));
  Run(0.05);
  EXPECT_TRUE(left.IsResolved());
  EXPECT_FALSE(load.Result());
}

TEST_F(PromisesTest, OfATweenResolveAfterItsLastCall) {
  GameObject& panel = AddObject("Panel");
  std::string steps;
  const Tween grow = Sequence().Then(panel.Place().ScaleTo(2, 0.1f)).Call([&] { steps += "a"; });
  // GetPromise plays the tween it is given, so grow can be passed again: the first run adds ab,
  // the second is stopped before its call, and the last adds a, c and d although its last call
  // throws.
  PromiseTools::GetPromise(&grow, panel).Then([&] { steps += "b"; });
  Run(0.15);
  EXPECT_EQ(steps, "ab");
  PromiseTools::GetPromise(&grow, panel).Then([&] { steps += "x"; });
  StopTweens(panel);
  Run(0.2);
  EXPECT_EQ(steps, "ab");
  const Tween watched = engine::WithLastCall(grow, [&] {
    steps += "c";
    throw std::runtime_error("not now");
  });
  PromiseTools::GetPromise(&watched, panel).Then([&] { steps += "d"; });
  Run(0.15);
  EXPECT_EQ(steps, "abacd") << "the promise must resolve after the tween's own last call";
  EXPECT_THROW(PromiseTools::GetPromise(nullptr, panel), std::exception);
}

TEST_F(PromisesTest, OfATweenStayUnresolvedWhenItsObjectIsDestroyed) {
  GameObject &screen = AddObject("Screen"), &panel = AddObject("Panel"), &guest = AddObject("Guest");
  const Tween slow = panel.Place().ScaleTo(2, 0.1f).InRealTime(), lost = guest.Place().ScaleTo(2, 0.1f);
  // The last call destroys the object its promise is tied to, but at 0.3 seconds the tween is over
  // by then. The object of lost goes before its tween can end, so that promise stays open.
  const Tween leave = Sequence().Then(panel.Place().ScaleTo(0, 0.3f)).Call([&] { panel.Destroy(); });
  Clock::SetTimeScale(0);
  const Promise paused = PromiseTools::GetPromise(&slow, screen);
  Run(0.15);
  EXPECT_TRUE(paused.IsResolved()) << "a tween in real time must resolve while the game is paused";
  Clock::SetTimeScale(1);

  const Promise never = PromiseTools::GetPromise(&lost, screen), left = PromiseTools::GetPromise(&leave, panel);
  guest.Destroy();
  Run(0.25);
  EXPECT_FALSE(left.IsResolved());
  Run(0.1);
  EXPECT_TRUE(left.IsResolved()) << "the promise must resolve, even if the last call destroys the panel";
  EXPECT_FALSE(never.IsResolved());
}

}  // namespace
}  // namespace game
