#include <gtest/gtest.h>

#include <thread>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Task.h"
#include "base/Time.h"
#include "tests/base/Actor.h"

using namespace base;

namespace {

class TaskTest : public testing::Test {
 protected:
  TaskTest() { MainThread::Adopt(); }
  ~TaskTest() override { MainThread::Abandon(); }

  template <class Condition>
  static void FramesUntil(Condition condition) {
    static double time = 1000;
    for (int i = 0; i < 20000 && !condition(); ++i) {
      time += 0.001;
      Routines::BeginFrame(time, time);
      MainThread::RunPosted();
      Routines::Run(Wait::Moment::Frame);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(condition());
  }

  Actor owner{"Owner"};
};

// Fails twice, then succeeds. Answers come on another thread, or never.
struct Server {
  std::atomic<int> calls = 0;
  bool silent = false;
  std::vector<std::jthread> threads;

  Task<std::string> Ask() {
    const Completion<std::string> answer;
    if (++calls; !silent) {
      threads.emplace_back([answer, fails = calls < 3] {
        fails ? answer.Fail(std::runtime_error("status 500")) : answer.Succeed("rivals");
      });
    }
    co_return co_await answer;
  }
  Task<std::string> AskUntilItWorks() {
    while (true) {
      try {
        co_return co_await Ask();
      } catch (const std::runtime_error&) {
      }
      co_await Pause(0.001);
    }
  }
};

TEST_F(TaskTest, ARoutineThatAwaitsATaskStaysOnTheMainThread) {
  Server server;
  std::string result;
  const auto show = [](Server* from, std::string* out) -> Routine {
    const std::string answer = co_await from->AskUntilItWorks();
    EXPECT_TRUE(MainThread::IsCurrent());
    *out = answer;
  };
  Routines::Start(show(&server, &result), &owner);
  FramesUntil([&] { return result == "rivals"; });
  EXPECT_EQ(server.calls, 3);

  // Without an answer, the owner's end stops the routine immediately, and the task soon after.
  server.silent = true;
  const RoutineHandle handle = Routines::Start(show(&server, &result), &owner);
  EXPECT_TRUE(handle.IsRunning());
  Routines::StopAll(owner);
  EXPECT_FALSE(handle.IsRunning());

  // Many tasks, cancelled at any moment.
  server.silent = false;
  result.clear();
  for (int i = 0; i < 300; ++i) {
    RoutineHandle one = Routines::Start(show(&server, &result), &owner);
    if (i % 2 == 0) one.Stop();
  }
  FramesUntil([&] { return result == "rivals"; });
  Routines::StopAll(owner);
}

TEST_F(TaskTest, ALaunchedTaskStopsAtItsNextWaitAndItsFailureIsLogged) {
  std::atomic<int> state = 0;
  const auto wait = [](std::atomic<int>* out) -> Task<> {
    co_await OnWorker();
    *out = MainThread::IsCurrent() ? -1 : 1;
    try {
      co_await Pause(100);
    } catch (const Cancelled&) {
      *out = 2;
      throw;
    }
  };
  std::stop_source stop = Launch("wait", wait(&state));
  FramesUntil([&] { return state == 1; });
  stop.request_stop();
  FramesUntil([&] { return state == 2; });

  const LogCapture log;
  const auto fail = []() -> Task<> {
    co_await OnMainThread();
    throw std::runtime_error("broken");
  };
  Launch("loading", fail());
  EXPECT_EQ(log.text, "Error: loading: broken\n");
}

TEST_F(TaskTest, SteppedTasksContinueInRealTimeAfterReleaseTasks) {
  std::atomic<int> done = 0;
  const auto count = [](double pause, std::atomic<int>* out) -> Task<> {
    co_await Pause(pause);
    ++*out;
  };
  StepTasks(0);
  const double start = Uptime();
  StepTasks(3600);
  for (const double pause : {0.0, 0.01, 7200.0}) Launch("count", count(pause, &done));
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(done, 0);
  ReleaseTasks();
  FramesUntil([&] { return done == 2; });
  EXPECT_GT(Uptime(), start + 3600);

  StepTasks(7200);
  EXPECT_EQ(done, 3);
  ReleaseTasks();
}

TEST_F(TaskTest, PostedActionsRunInOrderInTheNextFrame) {
  std::string order;
  const LogCapture log;
  std::jthread([&] { MainThread::Post([&] { order += "a"; }); }).join();
  MainThread::Post([&] {
    MainThread::Post([&] { order += "c"; });
    throw std::runtime_error("broken");
  });
  MainThread::Post([&] { order += "b"; });
  EXPECT_EQ(order, "");
  MainThread::RunPosted();
  EXPECT_EQ(order, "ab");
  MainThread::RunPosted();
  EXPECT_EQ(order, "abc");
  EXPECT_EQ(log.text, "Error: an action that was posted to the main thread threw: broken\n");

  const MainThread* main = MainThread::Current();
  EXPECT_NE(main, nullptr);
  std::jthread([] { EXPECT_EQ(MainThread::Current(), nullptr); }).join();
}

}  // namespace
