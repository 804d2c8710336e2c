#include <gtest/gtest.h>
#include <unistd.h>

#include <random>
#include <thread>

#include "base/FlowLocal.h"
#include "base/Log.h"
#include "base/Monitor.h"
#include "base/SharedSemaphore.h"
#include "base/SharedTask.h"
#include "base/detail/Workers.h"

using namespace base;

namespace {

constexpr double patience = 30;  // seconds; nothing here takes long, so a time-out is a failure

// Makes the test's thread the main thread during its lifetime.
struct Main {
  Main() { MainThread::Adopt(); }
  ~Main() { MainThread::Abandon(); }
};

SharedTask<int> AddLater(SharedTask<int> first, int second) { co_return co_await first + second; }
SharedTask<int> Fail(std::string why) {
  co_await Yield();
  throw std::runtime_error(why);
}
SharedTask<int> ThrowAtOnce(CancellationToken token) {
  token.ThrowIfCancelled();
  co_return 1;
}

TEST(SharedTask, StartsImmediatelyAndMayBeAwaitedSeveralTimes) {
  const SharedCompletion<int> answer;
  const SharedTask<int> a = AddLater(answer.Task(), 1), b = AddLater(answer.Task(), 2), copy = a;
  EXPECT_FALSE(a.HasEnded());
  EXPECT_TRUE(a == copy && a != b && a && !SharedTask<int>());
  EXPECT_TRUE(answer.TrySucceed(40));
  EXPECT_FALSE(answer.TrySucceed(50) || answer.TryFail(std::runtime_error("late")) || answer.TryCancel());
  ASSERT_TRUE(a.WaitHere(patience) && b.WaitHere(patience));
  EXPECT_EQ(a.Result() + b.Result(), 83);
  EXPECT_EQ(AddLater(a, 1).Result(), 42);  // ends inside the call, since it has nothing to wait for
}

struct Service : std::enable_shared_from_this<Service> {
  int answer = 7;
  SharedTask<int> Ask(SharedTask<> question) {
    co_await question;
    co_return answer;
  }
};

TEST(SharedTask, KeepsTheObjectOfItsMethodAlive) {
  auto service = std::make_shared<Service>();
  const std::weak_ptr<Service> seen = service;
  const SharedCompletion<> question;
  const SharedTask<int> task = service->Ask(question.Task());
  service.reset();
  EXPECT_FALSE(seen.expired());
  question.TrySucceed();
  ASSERT_TRUE(task.WaitHere(patience));
  EXPECT_EQ(task.Result(), 7);
  EXPECT_TRUE(seen.expired());
}

TEST(SharedTask, PassesOnTheErrorOrCancellationOfTheAwaitedTask) {
  const SharedTask<int> failed = AddLater(AddLater(Fail("broken"), 1), 1);
  ASSERT_TRUE(failed.WaitHere(patience));
  EXPECT_TRUE(failed.HasFailed() && !failed.WasCancelled());
  EXPECT_EQ(MessageOf(failed.Failure()), "broken");
  const SharedTask<int> next = AddLater(failed, 1);
  EXPECT_EQ(next.Failure(), failed.Failure());

  const CancellationSource stop;
  stop.Cancel();
  const SharedTask<int> cancelled = AddLater(ThrowAtOnce(stop.Token()), 1);
  EXPECT_TRUE(cancelled.WasCancelled() && !cancelled.HasFailed());
  EXPECT_EQ(As<Cancelled>(cancelled.Failure())->token, stop.Token());
  EXPECT_THROW(cancelled.Result(), Cancelled);
}

template <class Task>
struct Calculator : std::enable_shared_from_this<Calculator<Task>> {
  Task IsOnMainThreadAfter(SharedTask<> wait) {
    co_await wait;
    co_return MainThread::IsCurrent();
  }
};

TEST(SharedTask, ContinuesOnTheMainThreadAndAFreeTaskAnywhere) {
  const Main main;
  const SharedCompletion<> wait;
  auto bound = std::make_shared<Calculator<SharedTask<bool>>>();
  auto free = std::make_shared<Calculator<FreeTask<bool>>>();
  const SharedTask<bool> first = bound->IsOnMainThreadAfter(wait.Task()),
                         second = free->IsOnMainThreadAfter(wait.Task());
  free.reset();
  wait.TrySucceed();
  ASSERT_TRUE(second.WaitHere(patience));  // needs no frame
  EXPECT_FALSE(second.Result());
  EXPECT_FALSE(first.HasEnded());  // never inside the completing call
  MainThread::RunPosted();
  ASSERT_TRUE(first.HasEnded());
  EXPECT_TRUE(first.Result());
}

TEST(SharedTask, SettledReturnsTheEndedTaskAndNeverThrows) {
  const SharedCompletion<int> late;
  const auto end = [](SharedTask<int> task) -> SharedTask<std::string> {
    const auto ended = co_await Settled(task);
    co_return ended.HasFailed() ? MessageOf(ended.Failure()) : std::to_string(ended.Result());
  };
  const SharedTask<std::string> failed = end(Fail("broken")), succeeded = end(late.Task());
  EXPECT_FALSE(succeeded.HasEnded());
  late.TrySucceed(5);
  ASSERT_TRUE(failed.WaitHere(patience) && succeeded.WaitHere(patience));
  EXPECT_EQ(failed.Result() + succeeded.Result(), "broken5");
}

TEST(SharedTask, RunInsideCallsWaitersWithinTheCompletingCall) {
  const SharedCompletion<> inside(Waiters::RunInside), later;
  int heard = 0;
  inside.Task().WhenEnded([&] { ++heard; });
  inside.TrySucceed();
  EXPECT_EQ(heard, 1);
  std::atomic<std::thread::id> thread;
  const SharedCompletion<> done;
  later.Task().WhenEnded([&] {
    thread = std::this_thread::get_id();
    done.TrySucceed();
  });
  later.TrySucceed();
  ASSERT_TRUE(done.Task().WaitHere(patience));
  EXPECT_NE(thread.load(), std::this_thread::get_id());
}

TEST(SharedTask, CancelWithCallsItsCallbackWhenWaitersRunInside) {
  const CancellationSource stop;
  const SharedCompletion<> inside(Waiters::RunInside);
  std::string told;
  inside.CancelWith(stop.Token(), [&told, text = std::string("a text that lies on the heap")] { told = text; });
  stop.Cancel();
  EXPECT_TRUE(inside.Task().WasCancelled());
  EXPECT_EQ(told, "a text that lies on the heap");
}

TEST(SharedTask, LongChainsDoNotExhaustTheStack) {
  const SharedCompletion<int> first(Waiters::RunInside);
  SharedTask<int> last = first.Task();
  for (int i = 0; i < 20000; ++i) last = AddLater(last, 1);
  first.TrySucceed(0);
  ASSERT_TRUE(last.WaitHere(patience));
  EXPECT_EQ(last.Result(), 20000);
}

TEST(SharedTask, AllOfWaitsForEveryTaskAndCollectsAllFailures) {
  const SharedCompletion<> slow;
  const SharedTask<> inner = AllOf({Fail("b"), Fail("c")});
  const SharedTask<> all = AllOf({Fail("a"), inner, slow.Task()});
  ASSERT_TRUE(inner.WaitHere(patience));
  EXPECT_FALSE(all.HasEnded());
  slow.TryCancel();
  ASSERT_TRUE(all.WaitHere(patience));
  std::string texts;
  for (const auto& error : all.Failures()) texts += MessageOf(error);
  EXPECT_EQ(texts, "abc");
  EXPECT_TRUE(AllOf({slow.Task(), inner}).HasFailed());
  const SharedTask<> cancelled = AllOf({slow.Task(), AllOf({})});
  ASSERT_TRUE(cancelled.WaitHere(patience));
  EXPECT_TRUE(cancelled.WasCancelled());
}

TEST(SharedTask, AwaitingANullTaskFailsWithAnArgumentError) {
  const SharedTask<int> none;
  const SharedCompletion<> other;
  const SharedTask<> all = AllOf({none, other.Task()});
  EXPECT_FALSE(all.HasEnded());
  other.TrySucceed();
  ASSERT_TRUE(all.WaitHere(patience));
  for (const AnySharedTask& task : std::vector<AnySharedTask>{AddLater(none, 1), UnlessCancelled(none, {}), all,
                                                              FirstOf({other.Task(), none}), Settled(none)}) {
    const auto* const error = As<ArgumentError>(task.Failure());
    ASSERT_TRUE(error);
    EXPECT_EQ(error->parameter.substr(0, 4), "task");
  }
  EXPECT_THROW(none.HasEnded(), ArgumentNullError);
  EXPECT_THROW(none.Result(), ArgumentNullError);
}

TEST(SharedTask, FirstOfReturnsTheFirstEndedTaskAndIgnoresTheOthers) {
  const LogCapture log;
  const SharedCompletion<int> never, late;
  const SharedTask<int> winner = Fail("first");
  const auto race = FirstOf({never.Task(), late.Task(), winner});
  ASSERT_TRUE(race.WaitHere(patience));
  EXPECT_TRUE(race.HasSucceeded() && race.Result() == winner);
  late.TryFail(std::runtime_error("loser"));
  EXPECT_EQ(FirstOf({never.Task(), late.Task(), winner}).Result(), late.Task());
  EXPECT_EQ(log.text, "");
}

TEST(SharedTask, DelayEndsAfterItsTimeOrWhenItIsCancelled) {
  const auto start = std::chrono::steady_clock::now();
  ASSERT_TRUE(Delay(30).WaitHere(patience));
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(30));
  const CancellationSource stop;
  const SharedTask<> endless = Delay(-1, stop.Token()), hour = Delay(3600000, stop.Token());
  const SharedTask<> longest = Delay(std::numeric_limits<std::int64_t>::max(), stop.Token());
  EXPECT_FALSE(endless.WaitHere(0.01) || longest.HasEnded());
  stop.Cancel();
  EXPECT_TRUE(endless.WasCancelled() && hour.WasCancelled() && Delay(5, stop.Token()).WasCancelled());
}

TEST(SharedTask, EndsWithinTellsWhetherTheTaskHasEndedInTime) {
  const SharedCompletion<> silent;
  const CancellationSource stop;
  const SharedTask<bool> failed = EndsWithin(Fail("broken"), -1), late = EndsWithin(silent.Task(), 10),
                         left = EndsWithin(silent.Task(), -1, stop.Token());
  stop.Cancel();
  ASSERT_TRUE(failed.WaitHere(patience) && late.WaitHere(patience) && left.WaitHere(patience));
  EXPECT_TRUE(failed.Result() && !late.Result() && left.WasCancelled());
  EXPECT_FALSE(silent.Task().HasEnded());
}

TEST(SharedTask, CancellingOneWaiterLeavesTheTaskAndOtherWaitersAlone) {
  const SharedCompletion<int> shared;
  const CancellationSource stop;
  const SharedTask<int> mine = UnlessCancelled(shared.Task(), stop.Token()), other = UnlessCancelled(shared.Task(), {});
  stop.Cancel();
  ASSERT_TRUE(mine.WaitHere(patience));
  EXPECT_TRUE(mine.WasCancelled() && !shared.Task().HasEnded() && !other.HasEnded());
  shared.TrySucceed(5);
  ASSERT_TRUE(other.WaitHere(patience));
  EXPECT_EQ(other.Result(), 5);
}

TEST(SharedTask, MayBeAwaitedByARoutine) {
  const Main main;
  int result = 0;
  const auto routine = [&](SharedTask<int> wanted) -> Routine { result = co_await wanted; };
  const SharedCompletion<int> ended, later;
  ended.TrySucceed(5);
  Routines::Start(routine(ended.Task()), nullptr);
  EXPECT_EQ(result, 5);
  const RoutineHandle handle = Routines::Start(routine(later.Task()), nullptr);
  later.TrySucceed(6);
  EXPECT_TRUE(handle.IsRunning());
  Routines::BeginFrame(1, 1);
  Routines::Run(Wait::Moment::Frame);
  EXPECT_EQ(result, 6);
}

FlowLocal<std::string> user;

SharedTask<std::string> ReadUser(SharedTask<> first) {
  const std::string before = user.Get();
  co_await first;
  co_await Yield();
  co_return before + user.Get();
}
SharedTask<> ChangeUser(SharedTask<> first) {
  const auto scope = user.Set("changed");
  co_await first;
  EXPECT_EQ(user.Get(), "changed");
}

TEST(FlowLocal, AValueFollowsItsTaskAndLeavesTheCallersValueAlone) {
  const SharedCompletion<> gate;
  SharedTask<std::string> inside, posted;
  const SharedCompletion<std::string> seen;
  {
    const auto scope = user.Set("7");
    inside = ReadUser(gate.Task());
    const SharedTask<> other = ChangeUser(gate.Task());
    EXPECT_EQ(user.Get(), "7");
    EXPECT_TRUE(ChangeUser(AllOf({})).HasSucceeded());
    EXPECT_EQ(user.Get(), "7");
    const auto inner = user.Set("8");
    EXPECT_EQ(user.Get(), "8");
    detail::RunOnWorker([&] { seen.TrySucceed(user.Get()); });
  }
  EXPECT_EQ(user.Get(), "");
  const SharedTask<std::string> outside = ReadUser(gate.Task());
  gate.TrySucceed();
  ASSERT_TRUE(inside.WaitHere(patience) && outside.WaitHere(patience));
  EXPECT_EQ(inside.Result(), "77");
  EXPECT_EQ(outside.Result(), "");
  ASSERT_TRUE(seen.Task().WaitHere(patience));
  EXPECT_EQ(seen.Task().Result(), "8");
}

TEST(Cancellation, CancelCallsAllCallbacksAndThrowsTheirErrorsTogether) {
  const CancellationSource source;
  const CancellationSource linked({source.Token(), CancellationToken()});
  std::string calls;
  const auto a = source.Token().OnCancelled([&] {
    calls += "a";
    throw std::runtime_error("a");
  });
  {
    const auto gone = source.Token().OnCancelled([&] { calls += "x"; });
  }
  const auto b = linked.Token().OnCancelled([&] {
    calls += "b";
    throw std::runtime_error("b");
  });
  EXPECT_TRUE(source.Token() == source.Token() && source.Token() != linked.Token());
  EXPECT_TRUE(source.Token().CanBeCancelled() && !CancellationToken().CanBeCancelled());
  EXPECT_TRUE(CancellationToken::Cancelled().IsCancelled());
  try {
    source.Cancel();
    ADD_FAILURE() << "Cancel must throw the errors of its callbacks";
  } catch (const AggregateError& error) {
    std::string texts;
    for (const auto& one : EnumerateExceptions(std::make_exception_ptr(error))) texts += TypeNameOf(one) + " ";
    EXPECT_EQ(error.errors.size(), 2u);
    EXPECT_EQ(std::ranges::count(texts, ' '), 4);  // the aggregate, a, the linked source's aggregate, b
  }
  EXPECT_EQ(calls.size(), 2u);
  EXPECT_TRUE(linked.IsCancelled());
  source.Cancel();
  const auto late = source.Token().OnCancelled([&] { calls += "late"; });
  EXPECT_EQ(calls.substr(2), "late");
}

TEST(Cancellation, ACallbackMayDestroyTheSource) {
  auto source = std::make_unique<CancellationSource>();
  CancellationRegistration registration;
  registration = source->Token().OnCancelled([&] {
    registration = {};
    source.reset();
  });
  source->Cancel();
  EXPECT_FALSE(source);
}

// Runs in a separate program, because this one already has other threads.
TEST(Cancellation, WorksBeforeTheProgramHasAnotherThread) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto cancel = [] {
    alarm(20);
    const CancellationSource stop;
    CancellationRegistration registration = stop.Token().OnCancelled([] {});
    stop.Cancel();
    std::thread([&] { registration = {}; }).join();
    _exit(7);
  };
  EXPECT_EXIT(cancel(), testing::ExitedWithCode(7), "");
}

TEST(Cancellation, CancellingALinkedSourceLeavesItsParentAlone) {
  const CancellationSource parent;
  {
    const CancellationSource child({parent.Token()});
    child.Cancel();
    EXPECT_TRUE(child.IsCancelled());
  }
  EXPECT_FALSE(parent.IsCancelled());
  parent.CancelAfter(3600000);
  parent.CancelAfter(10);
  EXPECT_TRUE(Delay(-1, parent.Token()).WaitHere(patience));
}

TEST(Monitor, IsReentrantAndWaitsWithATimeLimit) {
  Monitor monitor;
  int stage = 0;
  std::jthread other([&] {
    const std::lock_guard lock(monitor);
    const std::lock_guard again(monitor);
    stage = 1;
    while (stage != 2) monitor.Wait(patience);
    stage = 3;
    monitor.WakeAll();
  });
  const std::lock_guard lock(monitor);
  while (stage != 1) monitor.Wait(0.001);
  stage = 2;
  monitor.WakeAll();
  while (stage != 3) EXPECT_TRUE(monitor.Wait(patience));
  EXPECT_FALSE(monitor.Wait(0.001));
}

TEST(Monitor, WaitsWithoutATimeLimitLikeATask) {
  constexpr double forever = std::numeric_limits<double>::infinity();
  EXPECT_TRUE(Delay(20).WaitHere(forever));
  Monitor monitor;
  std::jthread other;
  const std::lock_guard lock(monitor);
  other = std::jthread([&monitor] {
    const std::lock_guard lock(monitor);  // possible as soon as the wait has released it
    monitor.WakeAll();
  });
  EXPECT_TRUE(monitor.Wait(forever));
}

TEST(Workers, BlockedWorkersDoNotStopOtherWork) {
  const SharedCompletion<> open, last;
  std::vector<SharedTask<>> blocked;
  for (int i = 0; i < 12; ++i) {
    blocked.push_back([](SharedTask<> gate) -> SharedTask<> {
      co_await Yield();
      gate.WaitHere(patience);
    }(open.Task()));
  }
  detail::RunOnWorker([&] { last.TrySucceed(); }, 0.001);
  ASSERT_TRUE(last.Task().WaitHere(patience));
  open.TrySucceed();
  for (const SharedTask<>& task : blocked) ASSERT_TRUE(task.WaitHere(patience));
}

// Many threads complete, cancel, await and combine the same tasks at once; the sanitizers check for races.
FreeTask<int> Busy(SharedSemaphore* places, std::atomic<int>* inside, CancellationToken token, int seed) {
  co_await places->Enter(token);
  EXPECT_LE(++*inside, 3);
  std::exception_ptr failure;
  try {
    co_await Delay(seed % 3, token);
  } catch (...) {
    failure = std::current_exception();
  }
  --*inside;
  places->Leave();
  if (failure) std::rethrow_exception(failure);
  co_return seed;
}

TEST(SharedTask, IsThreadSafeUnderLoad) {
  SharedSemaphore places(3);
  std::atomic<int> inside = 0, ended = 0, cancelled = 0;
  constexpr int threads = 8, rounds = 150;
  {
    std::vector<std::jthread> all;
    for (int t = 0; t < threads; ++t) {
      all.emplace_back([&, t] {
        std::mt19937 random(static_cast<unsigned>(t));
        for (int i = 0; i < rounds; ++i) {
          const CancellationSource stop;
          const SharedTask<int> task = Busy(&places, &inside, stop.Token(), static_cast<int>(random() % 1000));
          const SharedTask<> both = AllOf({task, UnlessCancelled(task, stop.Token())});
          const auto race = FirstOf({task, Delay(static_cast<int>(random() % 4))});
          if (random() % 3 == 0) stop.Cancel();
          ASSERT_TRUE(both.WaitHere(patience) && race.WaitHere(patience));
          ++ended;
          cancelled += both.WasCancelled();
          ASSERT_TRUE(task.HasSucceeded() || task.WasCancelled());
        }
      });
    }
  }
  EXPECT_EQ(ended, threads * rounds);
  EXPECT_GT(cancelled, 0);
  EXPECT_EQ(inside, 0);
  EXPECT_TRUE(places.Enter().HasSucceeded());
}

// A task ends while its wait is cancelled and callbacks are registered: the wait continues exactly once.
TEST(SharedTask, AWaitContinuesOnceWhenEndAndCancellationCoincide) {
  const auto wait = [](SharedTask<> wanted, CancellationToken token, SharedCompletion<> ended) -> FreeTask<> {
    co_await Settled(UnlessCancelled(wanted, token));
    if (!ended.TrySucceed()) ADD_FAILURE() << "the wait has continued twice";
  };
  for (int i = 0; i < 3000; ++i) {
    const SharedCompletion<> shared, ended, called;
    const CancellationSource source;
    Launch("wait", wait(shared.Task(), source.Token(), ended));
    detail::RunOnWorker([shared] { shared.TrySucceed(); });
    detail::RunOnWorker([source] { source.Cancel(); });
    const auto registration = source.Token().OnCancelled([called] { called.TrySucceed(); });
    ASSERT_TRUE(called.Task().WaitHere(patience));
    ASSERT_TRUE(ended.Task().WaitHere(patience));
  }
}

}  // namespace
