#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Routine.h"
#include "tests/base/Actor.h"

using namespace base;

namespace {

std::string trace;
struct Held {  // a local object of a routine
  const char* text;
  ~Held() { trace += text; }
};

void Frames(int count, double seconds = 0.1) {
  static double time = 0;
  for (int i = 0; i < count; ++i) {
    time += seconds;
    Routines::BeginFrame(time, time);
    MainThread::RunPosted();
    Routines::Run(Wait::Moment::PhysicsStep);
    Routines::Run(Wait::Moment::Frame);
    Routines::Run(Wait::Moment::EndOfFrame);
  }
}

Routine Inner(std::string name) {
  const Held held{"~"};
  trace += name + "1";
  co_await NextFrame();
  trace += name + "2";
  if (name == "bad") throw std::runtime_error("inner broke");
}
Routine Outer() {
  const Held held{"!"};
  trace += "a";
  co_await Inner("i");
  trace += "b";
  try {
    co_await Inner("bad");
  } catch (const std::runtime_error&) {
    trace += "c";
  }
  co_await Seconds(0.25);
  trace += "d";
}

class RoutineTest : public testing::Test {
 protected:
  RoutineTest() {
    Frames(1);  // separates the times of different tests
    trace.clear();
  }
  Actor owner{"Owner"};
  RoutineHandle handle;
};

TEST_F(RoutineTest, RunsToTheFirstWaitAndAwaitsInnerRoutines) {
  handle = Routines::Start(Outer(), &owner);
  EXPECT_EQ(trace, "ai1");  // ran to its first wait inside the call
  Frames(1);
  EXPECT_EQ(trace, "ai1i2~bbad1");
  Frames(3);
  EXPECT_TRUE(trace == "ai1i2~bbad1bad2~c" && handle.IsRunning());
  Frames(1);
  EXPECT_TRUE(trace == "ai1i2~bbad1bad2~cd!" && !handle.IsRunning());
}

TEST_F(RoutineTest, StopReleasesInnerRoutinesFirstAndAnOwnersEndStopsAll) {
  handle = Routines::Start(Outer(), &owner);
  handle.Stop();
  EXPECT_TRUE(trace == "ai1~!" && !handle.IsRunning());
  auto brief = std::make_unique<Actor>();
  trace.clear();
  handle = Routines::Start(Outer(), brief.get());
  Routines::StopAll(*brief);
  EXPECT_EQ(trace, "ai1~!");
  handle = Routines::Start(Outer(), brief.get());
  trace.clear();
  brief.reset();
  Frames(1);
  EXPECT_TRUE(trace == "~!" && !handle.IsRunning());
}

TEST_F(RoutineTest, MayStopItselfAndBeAwaited) {
  auto selfStopping = [](RoutineHandle* self) -> Routine {
    const Held held{"!"};
    co_await NextFrame();
    self->Stop();
    trace += "on";
    co_await NextFrame();
    trace += "never";
  };
  handle = Routines::Start(selfStopping(&handle), &owner);
  auto waiting = [](RoutineHandle other) -> Routine {
    co_await other.Ended();
    trace += "after";
  };
  Routines::Start(waiting(handle), &owner);
  Frames(3);
  EXPECT_EQ(trace, "on!after");
}

TEST_F(RoutineTest, AFailureIsLoggedAndOtherRoutinesContinue) {
  const LogCapture log;
  Routines::Start(Inner("bad"), &owner);
  Routines::Start(Inner("ok"), &owner);
  Frames(1);
  EXPECT_EQ(trace, "bad1ok1bad2~ok2~");
  EXPECT_EQ(log.text, "Error: Owner: inner broke\n");
}

TEST_F(RoutineTest, ResumesAtTheAwaitedMomentOfAFrame) {
  Routines::BeginFrame(100, 100);
  trace.clear();
  auto moments = []() -> Routine {
    co_await PhysicsStep();
    trace += "p";
    co_await EndOfFrame();
    trace += "e";
    co_await NextFrame();
    trace += "n";
  };
  Routines::Start(moments(), &owner);
  Routines::Run(Wait::Moment::PhysicsStep);
  Routines::Run(Wait::Moment::Frame);
  EXPECT_EQ(trace, "p");
  Routines::Run(Wait::Moment::EndOfFrame);
  Routines::Run(Wait::Moment::Frame);
  EXPECT_EQ(trace, "pe");
  Routines::BeginFrame(101, 101);
  Routines::Run(Wait::Moment::Frame);
  EXPECT_EQ(trace, "pen");
}

TEST_F(RoutineTest, MayBeSteppedManuallyAndThenAwaited) {
  Routine work = Outer();
  EXPECT_TRUE(trace.empty() && work.Step() && trace == "ai1");
  auto finish = [](Routine begun) -> Routine { co_await std::move(begun); };
  handle = Routines::Start(finish(std::move(work)), &owner);
  EXPECT_EQ(trace, "ai1i2~bbad1");
  handle.Stop();
}

TEST_F(RoutineTest, RepeatedRoutinesReuseTheirMemory) {
  const int before = detail::FramesAllocated();
  for (int i = 0; i < 1000; ++i) {
    Routines::Start(Outer(), &owner);
    Frames(1);
  }
  Frames(10);
  EXPECT_TRUE(detail::FramesAllocated() - before < 50);
}

TEST_F(RoutineTest, ADurationGivenAsFloatWaitsNoExtraFrame) {
  handle = Routines::Start(
      []() -> Routine {
        co_await Seconds(0.3f);  // slightly more than 0.3 as a double
        trace += "a";
        co_await RealSeconds(0.3f);
        trace += "b";
      }(),
      &owner);
  Frames(3);
  EXPECT_EQ(trace, "a");
  Frames(3);
  EXPECT_EQ(trace, "ab");
}

}  // namespace
