#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "tests/base/Actor.h"

using namespace base;

namespace {

class MainThreadTest : public testing::Test {
 protected:
  MainThreadTest() { MainThread::Adopt(); }
  ~MainThreadTest() override { MainThread::Abandon(); }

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

// Fails twice, then succeeds. Answers come on other threads.
struct Server {
  int calls = 0;
  std::vector<std::jthread> threads;
  std::vector<AnySharedTask> tasks;

  SharedTask<std::string> Ask() {
    const SharedCompletion<std::string> answer;
    threads.emplace_back([answer, fails = ++calls < 3] {
      fails ? answer.TryFail(std::runtime_error("status 500")) : answer.TrySucceed("rivals");
    });
    return answer.Task();
  }
  SharedTask<std::string> AskUntilItWorks() {
    while (true) {
      const auto asking = co_await Settled(Ask());
      EXPECT_TRUE(MainThread::IsCurrent());
      if (asking.HasSucceeded()) co_return asking.Result();
      co_await Delay(1);
    }
  }
};

TEST_F(MainThreadTest, ARoutineThatAwaitsATaskStaysThere) {
  Server server;
  std::string result;
  const auto show = [](Server* from, std::string* out) -> Routine {
    const SharedTask<std::string> asking = from->AskUntilItWorks();
    from->tasks.push_back(asking);
    const std::string answer = co_await asking;
    EXPECT_TRUE(MainThread::IsCurrent());
    *out += answer + " ";
  };
  Routines::Start(show(&server, &result), &owner);
  FramesUntil([&] { return result == "rivals "; });
  EXPECT_EQ(server.calls, 3);

  // A routine may end before its task, which then continues alone.
  result.clear();
  for (int i = 0; i < 300; ++i) {
    RoutineHandle one = Routines::Start(show(&server, &result), &owner);
    if (i != 150) one.Stop();
  }
  FramesUntil([&] { return !result.empty() && std::ranges::all_of(server.tasks, &AnySharedTask::HasEnded); });
}

TEST_F(MainThreadTest, ATaskChangesThreadsAndItsFailureIsLoggedWithItsName) {
  const LogCapture log;
  std::atomic<int> onMain = -1;
  const auto work = [](std::atomic<int>* out) -> SharedTask<> {
    co_await OnWorker();
    *out = MainThread::IsCurrent();
    co_await OnMainThread();
    *out += MainThread::IsCurrent() ? 10 : 0;
    throw std::runtime_error("broken");
  };
  Launch("loading", work(&onMain));
  FramesUntil([&] { return onMain == 10; });
  EXPECT_EQ(log.text, "Error: loading: broken\n");
}

TEST_F(MainThreadTest, SteppedTasksContinueInRealTimeAfterReleaseTasks) {
  std::atomic<int> done = 0;
  const auto count = [](std::int64_t milliseconds, std::atomic<int>* out) -> FreeTask<> {
    co_await Delay(milliseconds);
    ++*out;
  };
  StepTasks(0);
  const double start = Uptime();
  StepTasks(3600);
  for (const int milliseconds : {0, 10, 7200000}) Launch("count", count(milliseconds, &done));
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(done, 0);
  ReleaseTasks();
  FramesUntil([&] { return done == 2; });
  EXPECT_GT(Uptime(), start + 3600);

  StepTasks(7200);
  EXPECT_EQ(done, 3);
  ReleaseTasks();
}

TEST_F(MainThreadTest, PostedActionsRunInOrderInTheNextFrame) {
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
