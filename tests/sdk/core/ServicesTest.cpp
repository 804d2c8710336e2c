/*
 * Drives the core services by hand, without a running engine: the test's thread acts as the main
 * thread, frames are stepped by a helper, and pause, focus and quit are raised as application
 * events. The lifecycle service passes these events on to the runner, connectivity and time
 * services, so a test mostly alternates between changing an input, running a frame and comparing a
 * string or counter. Inputs come from fakes, from a small local HTTP server or from static hooks.
 * These hooks and the service registry outlive a single test, so tests put them back at their end.
 * Where services start together, the order is bootstrap, package initialization, use, quit, then
 * clearing the registry.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <limits>
#include <thread>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "sdk/core/AndroidConnectivityProvider.h"
#include "sdk/core/AndroidKeychainService.h"
#include "sdk/core/Blackboard.h"
#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/CoreSettings.h"
#include "sdk/core/Http.h"
#include "sdk/core/LocaleService.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/MainThreadRunner.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/core/TimeZoneResolver.h"
#include "sdk/core/TrustedTimeService.h"
#include "tests/sdk/LocalServer.h"
#include "tests/sdk/core/DeviceSleep.h"

using namespace sdk;
using base::MainThread;
using engine::AppEvents;

namespace {

// Members are built before the constructor body runs, so the lifecycle service already exists when
// the thread is adopted as the main thread. The destructor body runs before the members are
// destroyed.
class Core : public testing::Test {
 protected:
  Core() {
    MainThread::Adopt();
    base::Routines::BeginFrame(engine::Clock::GameTime(), engine::Clock::RealTime());
  }
  ~Core() override { MainThread::Abandon(); }

  // The order imitates one engine frame. The clock moves first, so that later steps see the new
  // time. Posted work runs before the frame event, so something posted from another thread is
  // handled before this frame's subscribers and routines. Late subscribers and end-of-frame
  // routines come last.
  static void Frame(double seconds = 1.0 / 60) {
    engine::Clock::BeginFrame(seconds);
    base::Routines::BeginFrame(engine::Clock::GameTime(), engine::Clock::RealTime());
    MainThread::RunPosted();
    AppEvents::Frame.Raise();
    base::Routines::Run(base::Wait::Moment::Frame);
    AppEvents::LateFrame.Raise();
    base::Routines::Run(base::Wait::Moment::EndOfFrame);
  }
  template <class Condition>
  static void FramesUntil(Condition condition) {
    // The loop gives up after 10000 rounds, which is at least ten seconds of sleeping. The sleep
    // leaves real time to servers and other threads, because stepping the game clock alone would
    // not let them progress. The condition is evaluated again after the loop, so it must be
    // repeatable. A failed assertion here leaves this helper but not the calling test.
    for (int i = 0; i < 10000 && !condition(); ++i) {
      Frame(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(condition());
  }

  const std::shared_ptr<OstraLifecycleService> lifecycle = std::make_shared<OstraLifecycleService>();
  base::LogCapture log;
};

TEST_F(Core, TheLifecycleServiceRaisesFramePauseAndQuitEvents) {
  std::string heard;
  lifecycle->OnUpdate.Add([&] { heard += "u"; });
  lifecycle->OnLateUpdate.Add([&] { heard += "l"; });
  lifecycle->OnApplicationPauseEvent.Add([&](bool paused) { heard += paused ? "P" : "p"; });
  lifecycle->OnApplicationQuitEvent.Add([&] { heard += "Q"; });
  Frame();
  AppEvents::Pause.Raise(true);
  Frame();
  AppEvents::Pause.Raise(false);
  Frame();
  AppEvents::Quit.Raise();
  Frame();
  // The first frame gives "ul", the pause "P", the paused frame nothing, the resume "p" and the
  // next frame "ul". Quitting gives "PQ": subscribers get a pause event first, so code that saves
  // in a pause also saves at the end. The frame after the quit adds nothing.
  EXPECT_EQ(heard, "ulPpulPQ");
}

TEST_F(Core, ErrorsInRoutinesOfTheLifecycleServiceNameTheService) {
  const auto fail = []() -> base::Routine {
    co_await base::NextFrame();
    throw std::runtime_error("broken");
  };
  // The routine gets as far as its first wait here and throws in the next frame. The error must
  // end up in the log with the service's name instead of escaping from the frame.
  lifecycle->StartCoroutine(fail());
  Frame();
  EXPECT_TRUE(log.Has("OstraLifecycleService: broken")) << log.text;
}

TEST_F(Core, TheRunnerRunsWorkOnTheMainThreadWithinItsBudget) {
  // With a budget of zero the time is used up at once, yet one piece of work must still run in a
  // frame, or the queue would never get shorter.
  MainThreadRunner runner(lifecycle, std::chrono::milliseconds(0));
  std::string order;
  // On the main thread this runs immediately, which is why "0" is there before any frame. The same
  // call from the thread below has to queue its work.
  EXPECT_TRUE(runner.PostOrRun([&] { order += "0"; }).IsSuccess());
  // Joining the thread at once means that the queue holds its three entries in a known order
  // before the first frame.
  std::jthread([&] {
    runner.Post([&] { order += "1"; });
    runner.PostOrRun([&] { throw std::runtime_error("broken"); });
    runner.Post([&] { order += "2"; });
  }).join();
  EXPECT_EQ(order, "0");
  Frame();
  EXPECT_EQ(order, "01");  // one per frame
  // This frame is spent on the work that throws, so the text stays "01". The error is logged and
  // does not block the entry behind it, which waits until the pause is over.
  Frame();
  AppEvents::Pause.Raise(true);
  Frame();
  EXPECT_EQ(order, "01");
  AppEvents::Pause.Raise(false);
  Frame();
  EXPECT_EQ(order, "012");
  EXPECT_TRUE(log.Has("CoreLogger.Core: broken"));

  const base::CancellationSource stop;
  // The copy in the lambda raises the use count to 2. A count of 1 later proves that the runner
  // has released the cancelled work and whatever it captured.
  const auto held = std::make_shared<int>();
  const auto cancelled =
      runner.EvaluateAsync([&order, held] { return order += "x", 1; }, std::chrono::hours(1), stop.Token());
  const auto later = runner.EvaluateAsync([] { return 5; }, std::chrono::milliseconds(1));
  const auto never = runner.RunAsync([] {}, std::chrono::hours(1));
  stop.Cancel();
  FramesUntil([&] { return later.HasEnded(); });
  EXPECT_EQ(later.Result().Value(), 5);
  EXPECT_TRUE(cancelled.Result() == MainThreadRunnerError::Cancelled && order == "012");
  FramesUntil([&] { return held.use_count() == 1; });  // it does not stay queued for an hour
  // No frame lies between the call and its result. An exception from the work becomes an answer,
  // while a null function below makes the returned task fail with an argument error. Neither is
  // thrown at the caller.
  EXPECT_EQ(runner.RunAsync([] { throw std::runtime_error("x"); }).Result(),
            MainThreadRunner::Answer(MainThreadRunnerError::Faulted));
  EXPECT_EQ(base::MessageOf(runner.RunAsync(nullptr).Failure()), "Value cannot be null.");
  EXPECT_TRUE(base::As<base::ArgumentNullError>(runner.EvaluateAsync(std::function<int()>()).Failure()));
  const base::CancellationSource late;
  // The work cancels its own token and then returns 3. The value counts, since the work was
  // finished by the time anyone could look at the token.
  const auto begun =
      runner.EvaluateAsync([&late] { return late.Cancel(), 3; }, std::chrono::milliseconds(1), late.Token());
  // The work throws the cancellation error although no token was cancelled. The caller did not ask
  // for this, so it is reported as a fault.
  const auto gaveUp = runner.EvaluateAsync([]() -> int { throw base::Cancelled(); }, std::chrono::milliseconds(1));
  // The largest possible delay must not overflow into a moment that has already passed. The task
  // is still waiting after those with a delay of one millisecond have ended.
  const auto endless = runner.RunAsync([] {}, std::chrono::milliseconds::max());
  FramesUntil([&] { return gaveUp.HasEnded(); });
  EXPECT_TRUE(gaveUp.Result() == MainThreadRunnerError::Faulted && !endless.HasEnded());
  EXPECT_EQ(begun.Result().Value(), 3) << "completed work must not be reported as cancelled";
  // Disposing answers the tasks that are still waiting, here one with an hour left, so that nobody
  // waits for them forever. Work posted later is turned down with the same answer.
  runner.Dispose();
  EXPECT_EQ(never.Result(), MainThreadRunner::Answer(MainThreadRunnerError::Disposed));
  EXPECT_EQ(runner.Post([] {}), MainThreadRunner::Answer(MainThreadRunnerError::Disposed));
}

TEST_F(Core, ARunnerWithoutABudgetLimitRunsAllWorkInOneFrame) {
  // The largest budget means no limit. An end time computed from it must not overflow, or the
  // frame would stop after the first entry.
  MainThreadRunner runner(lifecycle, std::chrono::milliseconds::max());
  int done = 0;
  for (int i = 0; i < 3; ++i) runner.Post([&] { ++done; });
  Frame();
  EXPECT_EQ(done, 3);
}

TEST_F(Core, DelaysOfTheRunnerFollowSteppedTime) {
  MainThreadRunner runner(lifecycle);
  // Stepping by zero puts the tasks' time under the test's control. The later step of 3601 seconds
  // is one more than the hour of delay, so the work is due without any real waiting.
  base::StepTasks(0);
  const auto later = runner.RunAsync([] {}, std::chrono::hours(1));
  base::StepTasks(3601);
  Frame();
  EXPECT_TRUE(later.HasEnded());
  base::ReleaseTasks();
}

TEST_F(Core, TheRunnerNamesInvalidArguments) {
  // Returns the name of the parameter that was refused, or an empty string if the constructor
  // accepts both. With a null service and a budget of -1 both are wrong, and the service is the
  // one named.
  const auto refused = [](const std::shared_ptr<OstraLifecycleService>& service, int budgetMs) -> std::string {
    try {
      const MainThreadRunner runner(service, std::chrono::milliseconds(budgetMs));
    } catch (const base::ArgumentError& error) {
      return error.parameter;
    }
    return "";
  };
  EXPECT_EQ(refused(nullptr, -1), "lifecycleService");
  EXPECT_EQ(refused(lifecycle, -1), "frameBudget");
}

TEST_F(Core, WorkOfTheRunnerMayDestroyTheRunner) {
  auto runner = std::make_unique<MainThreadRunner>(lifecycle);
  // The runner is destroyed while it is running this entry. It must not touch its queue or its
  // members afterwards: the second entry may not run, and the delayed task ends as disposed.
  runner->Post([&] { runner = nullptr; });
  runner->Post([] { ADD_FAILURE(); });
  const auto waiting = runner->RunAsync([] {}, std::chrono::hours(1));
  Frame();
  EXPECT_FALSE(runner);
  ASSERT_TRUE(waiting.HasEnded());
  EXPECT_EQ(waiting.Result(), MainThreadRunner::Answer(MainThreadRunnerError::Disposed));
}

TEST_F(Core, ADisposedLifecycleServiceRaisesNoQuitEvent) {
  // Quitting raises a pause event first, and its handler disposes the service. The service
  // therefore has to notice in the middle of the quit that it may raise nothing more.
  lifecycle->OnApplicationPauseEvent.Add([&](bool) { lifecycle->Dispose(); });
  lifecycle->OnApplicationQuitEvent.Add([] { ADD_FAILURE(); });
  AppEvents::Quit.Raise();
}

// The provider's ownership moves into the service, so the constructor hands its address back
// through the caller's pointer. That pointer is valid as long as the service lives. Change lets a
// test report a state from whichever thread it likes.
struct FakeProvider : IConnectivityProvider {
  explicit FakeProvider(FakeProvider** self) { *self = this; }
  void StartMonitoring() override { ++starts; }
  void StopMonitoring() override {}
  void Change(NetworkState state) { SetState(state); }
  int starts = 0;
};

TEST_F(Core, ConnectivityChangesAreRaisedOnTheMainThreadAndNotInAPause) {
  using enum NetworkState;
  FakeProvider* provider = nullptr;
  // Null settings keep the service from starting the monitoring by itself, so the test can count
  // the starts.
  ConnectivityService service(lifecycle, std::make_unique<FakeProvider>(&provider), nullptr);
  std::string heard;
  service.OnConnectivityChanged.Add("test", [&](NetworkState state) {
    EXPECT_TRUE(MainThread::IsCurrent());
    heard += state == Connected ? "c" : "d";
  });
  EXPECT_EQ(service.CurrentState(), Connected);
  // The first start reports the current state at once, without a frame. The second one must
  // neither start the provider again nor repeat the event.
  service.StartMonitoring();
  service.StartMonitoring();
  EXPECT_TRUE(heard == "c" && provider->starts == 1);
  // On another thread the state changes immediately, but the event waits for the next frame,
  // because subscribers are called on the main thread.
  std::jthread([&] { provider->Change(Disconnected); }).join();
  EXPECT_TRUE(heard == "c" && service.CurrentState() == Disconnected);  // the state is known at once
  Frame();
  EXPECT_TRUE(heard == "cd" && service.CurrentState() == Disconnected);
  AppEvents::Pause.Raise(true);
  // The two changes cancel each other out, so the end of the pause reports nothing. In the next
  // pause the state differs from the last one reported, and a single event follows without a
  // frame.
  provider->Change(Connected);
  provider->Change(Disconnected);
  AppEvents::Pause.Raise(false);
  EXPECT_EQ(heard, "cd");
  AppEvents::Pause.Raise(true);
  provider->Change(Connected);
  AppEvents::Pause.Raise(false);
  EXPECT_EQ(heard, "cdc");

  AppEvents::Pause.Raise(true);
  // This change is still unreported when the monitoring stops. The restart and the change after it
  // add "dc" together, and the extra pause at the end would bring out an old report that was still
  // queued.
  provider->Change(Disconnected);
  service.StopMonitoring();
  AppEvents::Pause.Raise(false);
  service.StartMonitoring();
  provider->Change(Connected);
  AppEvents::Pause.Raise(true);
  AppEvents::Pause.Raise(false);
  EXPECT_TRUE(heard == "cdcdc" && service.CurrentState() == Connected)
      << "a change from before the stop must not be reported later";
}

TEST_F(Core, TheNetworkStateAtTheEndOfAPauseReplacesAPendingChange) {
  FakeProvider* provider = nullptr;
  // The handler holds the pointer by reference, so it can be added before the service exists. At
  // the end of the pause the state is connected again, as it was last reported, so the change made
  // at its beginning must not be raised.
  lifecycle->OnApplicationPauseEvent.Add([&](bool paused) {  // like a provider that detects the pause itself
    provider->Change(paused ? NetworkState::Disconnected : NetworkState::Connected);
  });
  ConnectivityService service(lifecycle, std::make_unique<FakeProvider>(&provider));
  EXPECT_EQ(provider->starts, 1) << "the settings of the build must start the monitoring";
  service.OnConnectivityChanged.Add("test", [](NetworkState) { ADD_FAILURE(); });
  AppEvents::Pause.Raise(true);
  AppEvents::Pause.Raise(false);
}

TEST_F(Core, NetworkMonitoringMayBeStartedAndStoppedOnAnyThread) {
  FakeProvider* provider = nullptr;
  ConnectivityService service(lifecycle, std::make_unique<FakeProvider>(&provider), nullptr);
  int heard = 0;
  // One number shows both things: each event on the main thread adds 1, and one on another thread
  // would add 100.
  service.OnConnectivityChanged.Add("test", [&](NetworkState) { heard += MainThread::IsCurrent() ? 1 : 100; });
  std::jthread([&] { service.StartMonitoring(); }).join();
  Frame();
  EXPECT_TRUE(heard == 1 && provider->starts == 1);
  std::jthread([&] { service.StopMonitoring(); }).join();
  Frame();
  provider->Change(NetworkState::Disconnected);
  EXPECT_EQ(heard, 1);

  ApplicationReachabilityProvider device(lifecycle);
  // The second start comes from another new thread and must change nothing. The state stays
  // unknown until a frame lets the provider read the device on the main thread.
  for (int i = 0; i < 2; ++i) std::jthread([&] { device.StartMonitoring(); }).join();
  EXPECT_EQ(device.CurrentState(), NetworkState::Unknown) << "the state is only read on the main thread";
  Frame();
  EXPECT_EQ(device.CurrentState(), NetworkState::Connected);
}

TEST_F(Core, ThePhonesNetworkMonitorMayReportFromItsOwnThread) {
  // Refuses its first start and accepts later ones. Stop throws if no start has succeeded, so the
  // stop that follows the failed start shows that no such exception reaches the game.
  struct Monitor : NetworkMonitor {
    explicit Monitor(Monitor** self) { *self = this; }
    void Start(std::function<void(bool)> onNetworkChange) override {
      if (std::exchange(refuses, false)) throw std::runtime_error("no permission");
      tell = std::move(onNetworkChange);
    }
    void Stop() override {
      if (!tell) throw std::runtime_error("not started");
      tell = nullptr;
    }
    std::function<void(bool)> tell;
    bool refuses = true;
  };
  Monitor* monitor = nullptr;
  ConnectivityService service(
      lifecycle, std::make_unique<AndroidConnectivityProvider>(std::make_unique<Monitor>(&monitor)), nullptr);
  service.StartMonitoring();
  EXPECT_TRUE(log.Has("[AndroidConnectivityProvider] Failed to start Android monitor: no permission"));
  service.StopMonitoring();
  service.StartMonitoring();
  // The callback runs on a foreign thread, as a system callback may. The next frame brings the
  // service up to date.
  std::jthread([&] { monitor->tell(false); }).join();
  Frame();
  EXPECT_EQ(service.CurrentState(), NetworkState::Disconnected);
}

TEST_F(Core, SettingsChooseBetweenProbeAndNetworkMonitor) {
  std::atomic<int> calls = 0;
  LocalServer server([&](const LocalServer::Request&) {
    ++calls;
    // The status is a success, but the text is not the expected one, so the probe takes the
    // network for lost.
    return LocalServer::Answer{200, "no"};
  });
  CoreSettings settings;
  settings.enableConnectivityService = true;
  settings.useNetworkMonitorOnAndroid = false;
  settings.connectivityProbeUrl = server.Url();
  ConnectivityService probing(lifecycle, nullptr, &settings);
  FramesUntil([&] { return probing.CurrentState() == NetworkState::Disconnected; });

  settings.useNetworkMonitorOnAndroid = true;
  // The device now claims to have no network. The second service arrives at the same state as the
  // probe did, and the call count of 1 proves that it read the device and did not ask the server.
  engine::Device::Pretend("en", false);
  ConnectivityService watching(lifecycle, nullptr, &settings);
  FramesUntil([&] { return watching.CurrentState() == NetworkState::Disconnected; });
  EXPECT_EQ(calls, 1);

  // The factory throws while the service is constructed and can be removed right after it. The
  // service logs the error and still finds out that the network is missing.
  NetworkMonitor::Create = []() -> std::unique_ptr<NetworkMonitor> { throw std::runtime_error("no activity"); };
  ConnectivityService without(lifecycle, nullptr, &settings);
  NetworkMonitor::Create = nullptr;
  FramesUntil([&] { return without.CurrentState() == NetworkState::Disconnected; });
  EXPECT_TRUE(log.Has("[AndroidConnectivityProvider] Failed to start Android monitor: no activity"));
  engine::Device::Pretend("en", true);
}

// Subscribes before starting, since the start itself may raise the first event. A state other than
// connected is written as "d".
void Listen(IConnectivityProvider& provider, std::string& heard) {
  provider.OnConnectivityChanged.Add(
      "test", [&heard](NetworkState state) { heard += state == NetworkState::Connected ? "c" : "d"; });
  provider.StartMonitoring();
}

TEST_F(Core, TheProbeAcceptsTheExpectedTextInAnyLetterCase) {
  std::atomic<int> calls = 0;
  LocalServer server([&](const LocalServer::Request&) -> LocalServer::Answer {
    // The answers read as connected, not connected, not connected, not connected, connected.
    // Repeated states raise no event, which gives "cdc". The expected word may be surrounded by
    // other text, but it does not count with status 500. After the fifth request the last answer
    // is repeated.
    const LocalServer::Answer answers[] = {
        {200, "<b>SUCCESS</b>"}, {200, "please log in"}, {500, "success"}, {LocalServer::drop}, {200, "success"}};
    return answers[std::min(calls++, 4)];
  });
  ConnectivityProbeProvider probe(lifecycle, {server.Url(), "Success", 1, 3});
  std::string heard;
  Listen(probe, heard);
  FramesUntil([&] { return heard == "cdc"; });
  EXPECT_GE(calls, 5);
}

TEST_F(Core, RequestsAfterAPauseUseANewConnection) {
  LocalServer server([](const LocalServer::Request&) { return LocalServer::Answer{.stays = true}; });
  for (int i = 0; i < 2; ++i) {
    const auto asking = Http::Send({.url = server.Url(), .timeoutSeconds = 5});
    // The wait of ten seconds is longer than the request's own limit of five, so a request stuck
    // on a connection from before the pause would end as failed. The second round is the one that
    // follows a pause.
    EXPECT_TRUE(asking.WaitHere(10) && asking.HasSucceeded()) << i;
    AppEvents::Pause.Raise(true);
    AppEvents::Pause.Raise(false);
  }
}

TEST_F(Core, ACustomProbeMayThrow) {
  int looks = 0;
  // The lambda is not a coroutine itself, so its exceptions come out of the call and not out of
  // the returned task. Calls 2 and 4 count as a lost network, also for the thrown text that is no
  // std::exception, and probing goes on after each: "cdcdc".
  ConnectivityProbeProvider probe(lifecycle, {"", "", 1, 3}, [&](const auto&) -> base::SharedTask<bool> {
    if (++looks == 2) throw std::runtime_error("no probe");
    if (looks == 4) throw "not even that";
    return base::SharedTask<bool>([]() -> base::SharedTask<bool> { co_return true; }());
  });
  std::string heard;
  Listen(probe, heard);
  FramesUntil([&] { return heard == "cdcdc"; });
}

TEST_F(Core, ProbesAreCancelledByAPauseAndByStopMonitoring) {
  std::vector<base::CancellationToken> probes;
  // This probe ends only through its token, so the list of tokens shows how many probes were
  // started and which were cancelled. The pause cancels the first, its end starts the second, and
  // the stop cancels that one.
  ConnectivityProbeProvider provider(lifecycle, {"", "", 1, 3}, [&](const base::CancellationToken& token) {
    probes.push_back(token);
    const base::SharedCompletion<bool> never;
    never.CancelWith(token);
    return never.Task();
  });
  std::string heard;
  Listen(provider, heard);
  AppEvents::Pause.Raise(true);
  EXPECT_TRUE(probes.size() == 1 && probes[0].IsCancelled());
  AppEvents::Pause.Raise(false);
  EXPECT_TRUE(probes.size() == 2 && !probes[1].IsCancelled());
  provider.StopMonitoring();
  EXPECT_TRUE(probes[1].IsCancelled());
  Frame();
  EXPECT_EQ(heard, "") << "a cancelled probe must not report a state";
}

TEST_F(Core, NoProbeStartsWhenTheEndOfAPauseStopsTheMonitoring) {
  int looks = 0;
  // The interval is long compared with the test, so a second look could only come from the end of
  // the pause. The handler below stops the monitoring in that same event, and the stop must win.
  ConnectivityProbeProvider provider(lifecycle, {"", "", 1000}, [&](const auto&) -> base::SharedTask<bool> {
    ++looks;
    co_return true;
  });
  lifecycle->OnApplicationPauseEvent.Add([&](bool paused) {
    if (!paused) provider.StopMonitoring();
  });
  provider.StartMonitoring();
  AppEvents::Pause.Raise(true);
  AppEvents::Pause.Raise(false);
  EXPECT_EQ(looks, 1);
}

TEST_F(Core, ASubscriberMayDestroyTheServiceWhenTheNetworkIsLost) {
  int looks = 0;
  // The first two looks succeed and the third fails. The subscriber is added after the start, so
  // the loss is the first event it hears, and it destroys the service together with the provider
  // that is just reporting.
  const auto probe = [&](const auto&) -> base::SharedTask<bool> { co_return ++looks < 3; };
  auto service = std::make_unique<ConnectivityService>(
      lifecycle,
      std::make_unique<ConnectivityProbeProvider>(lifecycle, ConnectivityProbeProvider::Settings{"", "", 1}, probe));
  service->StartMonitoring();
  service->OnConnectivityChanged.Add("test", [&](NetworkState) { service.reset(); });
  FramesUntil([&] { return !service; });
  // The interval is 1, so a timer that had survived its provider would look again within this
  // time.
  std::this_thread::sleep_for(std::chrono::milliseconds(5));
  Frame();
  EXPECT_EQ(looks, 3);
}

TEST_F(Core, ASubscriberMayStopOrDestroyTheServiceAtItsFirstEvent) {
  for (const bool ends : {false, true}) {
    int looks = 0;
    const auto probe = [&](const auto&) -> base::SharedTask<bool> { co_return ++looks > 0; };
    auto service = std::make_unique<ConnectivityService>(
        lifecycle,
        std::make_unique<ConnectivityProbeProvider>(lifecycle, ConnectivityProbeProvider::Settings{"", "", 1}, probe),
        nullptr);
    // The first event can arrive while StartMonitoring is still running. The service may be
    // stopped or gone when the callback returns, and the start must not go on to plan another
    // probe. The five rounds below leave time for such a probe.
    service->OnConnectivityChanged.Add("test",
                                       [&](NetworkState) { ends ? service.reset() : service->StopMonitoring(); });
    service->StartMonitoring();
    for (int i = 0; i < 5; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      Frame();
    }
    EXPECT_EQ(looks, 1) << ends;
  }
}

TEST_F(Core, TheNetworkIsProbedImmediatelyAfterAPause) {
  std::atomic<int> calls = 0;
  LocalServer server([&](const LocalServer::Request&) -> LocalServer::Answer {
    return ++calls == 1 ? LocalServer::Answer{200, "success"} : LocalServer::Answer{LocalServer::drop};
  });
  // The interval is far longer than the test, so the second request can come only from the end of
  // the pause. That request is dropped, which turns "c" into "cd".
  ConnectivityProbeProvider probe(lifecycle, {server.Url(), "Success", 3'600'000, 3});
  std::string heard;
  Listen(probe, heard);
  FramesUntil([&] { return heard == "c"; });
  AppEvents::Pause.Raise(true);
  AppEvents::Pause.Raise(false);
  FramesUntil([&] { return heard == "cd"; });
}

class Time : public Core {
 protected:
  // Must be declared before the service: members are initialized in order, and the fake writes its
  // address here while the service is built. In the opposite order this null would overwrite it.
  FakeProvider* provider = nullptr;
  ConnectivityService connectivity_{lifecycle, std::make_unique<FakeProvider>(&provider), nullptr};
  // The service is a member of the fixture, so the shared pointer gets a deleter that does
  // nothing. Copies of it must not be used after the fixture is gone.
  std::shared_ptr<IConnectivityService> connectivity{&connectivity_, [](auto*) {}};
  std::shared_ptr<ITrustedTimeProvider> servers = std::make_shared<OstraTrustedTimeProvider>();
  // The tests pass a function that returns this value as the time since the device was started.
  // Raising it during a pause imitates a long absence without waiting.
  double sinceBoot = 100;
};

TEST_F(Time, ComesFromTheFirstServerWithAValidAnswer) {
  std::atomic<int> calls = 0;
  LocalServer server([&](const LocalServer::Request& request) -> LocalServer::Answer {
    ++calls;
    // This check has to come first, because the next one would match this address as well. One
    // round takes three calls: a dropped connection, an unreadable date header, then the valid
    // JSON answer. The round after the pause brings the count to 6.
    if (request.head.starts_with("HEAD /none")) return {LocalServer::drop};
    if (request.head.starts_with("HEAD")) return {200, "", "Date: soon\r\n"};
    return {200, R"({"epoch_seconds": 1900000000})"};
  });
  TrustedTimeService time(lifecycle, connectivity, servers, {{server.Url() + "/none", server.Url()}, server.Url()},
                          [&] { return sinceBoot; });
  const std::int64_t device = base::Date::UtcNow().UnixSeconds();
  EXPECT_TRUE(!time.Trusted() && std::abs(time.Timestamp() - device) < 60);
  std::int64_t synced = 0;
  time.OnServerTimeSynced.Add("test", [&](std::int64_t seconds) { synced = seconds; });
  FramesUntil([&] { return time.Trusted(); });
  EXPECT_EQ(synced, 1900000000);
  EXPECT_TRUE(log.Has("ERROR parsing date header") && calls == 3);

  // Real time counts, also while a screen rests. A pause counts once, although it has no frames.
  Frame(0.01);
  const std::int64_t start = time.Timestamp();
  // The sleep may last longer than requested, so the time that really passed is measured and used
  // for the comparison. The tolerance of 1 allows for whole seconds.
  const double begun = base::Uptime();
  std::this_thread::sleep_for(std::chrono::milliseconds(1100));
  Frame(0.01);
  const double passed = base::Uptime() - begun;
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), passed, 1);
  synced = 0;
  AppEvents::Pause.Raise(true);
  sinceBoot += 7200;
  AppEvents::Pause.Raise(false);
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), 7200 + passed, 1);
  FramesUntil([&] { return synced != 0; });  // the servers are asked again
  EXPECT_EQ(calls, 6);

  // 3725 seconds are 1 hour, 2 minutes and 5 seconds. A moment in the past gives zero, also for
  // the smallest integer, where subtracting the current time would overflow.
  EXPECT_EQ(time.GetRemainingTimeFormatted(time.Timestamp() + 3725), "01:02:05");
  EXPECT_EQ(time.GetRemainingTimeFormatted(5), "00:00:00");
  EXPECT_EQ(time.GetRemainingTimeFormatted(std::numeric_limits<std::int64_t>::min()), "00:00:00");
  // One address has the wrong scheme, one has no host and one has no scheme at all.
  for (const std::string refused : {"http://example.org", "https://", "example.org"}) {
    time.SetGameTimeEndpoint(refused);
    EXPECT_TRUE(log.Has("Ignoring game time endpoint '" + refused + "': an absolute https URL is required."));
  }
}

// Writes down each address before it waits or fails, so the text shows the order in which requests
// began. Web pages fail after a delay, which leaves time to change settings in between. The
// address is compared exactly, so the service must pass it on with its capital letters.
struct FakeServers : ITrustedTimeProvider {
  base::SharedTask<std::int64_t> GetTimeFromUrl(std::string url) override {
    asked += url + " ";
    co_await base::Delay(1);
    throw base::HttpError("away");
    co_return 0;
  }
  base::SharedTask<std::int64_t> GetMorvikTime(std::string url) override {
    asked += url + " ";
    if (url != "HTTPS://game/time") throw base::HttpError("gone");
    co_return 1900000000;
  }
  std::string asked;
};

TEST_F(Time, IsRequestedFromTheGamesServerOnceItsAddressIsSet) {
  const auto fake = std::make_shared<FakeServers>();
  bool mayAsk = false;  // the player has not answered the question for consent yet
  TrustedTimeService time(lifecycle, connectivity, fake, {{"page"}, "maker", [&] { return mayAsk; }},
                          [&] { return sinceBoot; });
  // Without consent no request may leave, however many frames pass. Once it is given, the page
  // fails, then the maker's server. Setting the address starts a new round, with the page first
  // and the game's server in place of the maker's.
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_EQ(fake->asked, "");
  mayAsk = true;
  FramesUntil([&] { return log.Has("[TrustedTime] gone"); });
  EXPECT_TRUE(log.Has("[TrustedTime] away. Falling back."));
  time.SetGameTimeEndpoint("HTTPS://game/time");
  FramesUntil([&] { return time.Trusted(); });
  EXPECT_EQ(fake->asked, "page maker page HTTPS://game/time ");

  fake->asked.clear();
  time.DEBUG_resetTime();
  Frame();
  // The address is cleared and set again while the page request is running. That round takes the
  // address valid when the page has failed, and the change must not start a second round. The five
  // frames afterwards would reveal a duplicate.
  time.SetGameTimeEndpoint("");
  time.SetGameTimeEndpoint("HTTPS://game/time");  // while the page is asked
  FramesUntil([&] { return time.Trusted(); });
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_EQ(fake->asked, "page HTTPS://game/time ")
      << "the game's server must be asked once, and no other server after it";
}

// Each request adds an open answer, so the test decides when and in which order the servers reply.
// The index is the order of the requests, whichever of the two methods was called.
struct SlowServers : ITrustedTimeProvider {
  base::SharedTask<std::int64_t> GetTimeFromUrl(std::string) override { return answers.emplace_back().Task(); }
  base::SharedTask<std::int64_t> GetMorvikTime(std::string url) override { return GetTimeFromUrl(url); }
  std::vector<base::SharedCompletion<std::int64_t>> answers;
};

TEST_F(Time, AnAnswerFromBeforeAPauseIsIgnored) {
  const auto slow = std::make_shared<SlowServers>();
  TrustedTimeService time(lifecycle, connectivity, slow, {{"page"}, ""}, [&] { return sinceBoot; });
  const std::int64_t start = time.Timestamp();
  Frame();
  AppEvents::Pause.Raise(true);
  // The answer is from before the pause and arrives during it. Taking it over at the end would
  // lose the two hours, so the service drops it, adds the 7200 seconds and asks again.
  slow->answers.at(0).TrySucceed(start);
  sinceBoot += 7200;
  AppEvents::Pause.Raise(false);
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), 7200, 60);
  ASSERT_EQ(slow->answers.size(), 2) << "the servers must be asked again after the pause";
  slow->answers[1].TrySucceed(start + 7205);
  Frame();
  EXPECT_TRUE(time.Trusted());
}

TEST_F(Time, KeepsTheServersTimeAfterAReconnection) {
  std::atomic<int> calls = 0;
  LocalServer server([&](const LocalServer::Request&) -> LocalServer::Answer {
    // The second request fails, which belongs to the first reconnection. The third one succeeds
    // and makes the time trusted again.
    if (++calls == 2) return {LocalServer::drop};
    return {200, R"({"epoch_seconds": 1900000000})"};
  });
  TrustedTimeService time(lifecycle, connectivity, servers, {{}, server.Url()}, [&] { return sinceBoot; });
  connectivity->StartMonitoring();
  FramesUntil([&] { return time.Trusted(); });
  // After a reconnection the time is no longer trusted but goes on from the server's value.
  // Falling back to the device's clock would make it jump.
  const auto reconnect = [&] {
    provider->Change(NetworkState::Disconnected);
    provider->Change(NetworkState::Connected);
    EXPECT_FALSE(time.Trusted());
    EXPECT_NEAR(static_cast<double>(time.Timestamp()), 1900000000, 60);
  };
  reconnect();
  FramesUntil([&] { return log.Has("ERROR in Morvik Trusted Time"); });
  reconnect();
  FramesUntil([&] { return time.Trusted(); });
}

TEST_F(Time, AReconnectionSendsANewRequestWithoutWaitingForTheOldOne) {
  const auto slow = std::make_shared<SlowServers>();
  TrustedTimeService time(lifecycle, connectivity, slow, {{"page"}, ""}, [&] { return sinceBoot; });
  connectivity->StartMonitoring();
  Frame();
  provider->Change(NetworkState::Disconnected);
  provider->Change(NetworkState::Connected);
  Frame();
  // The first request is never answered, so waiting for it would block the time for good. The size
  // is asserted because the next line uses the second entry.
  ASSERT_EQ(slow->answers.size(), 2);
  slow->answers[1].TrySucceed(1900000000);
  Frame();
  EXPECT_TRUE(time.Trusted());
}

TEST_F(Time, APauseIsCountedOnceIfTheNetworkReturnsWithIt) {
  connectivity->StartMonitoring();  // so that the connectivity service hears of the pause's end first
  TrustedTimeService time(lifecycle, connectivity, std::make_shared<SlowServers>(), {}, [&] { return sinceBoot; });
  const std::int64_t device = time.Timestamp();
  provider->Change(NetworkState::Disconnected);
  AppEvents::Pause.Raise(true);
  provider->Change(NetworkState::Connected);
  sinceBoot += 7200;  // the device's clock, which is used until a server answers, does not move here
  AppEvents::Pause.Raise(false);
  // A result near 7200 would mean that the pause was added to a clock reading taken when the
  // network returned.
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - device), 0, 60);
}

TEST_F(Time, TimeOnARestingScreenIsKeptAfterAPause) {
  TrustedTimeService time(lifecycle, connectivity, std::make_shared<SlowServers>(), {}, [&] { return sinceBoot; });
  const std::int64_t start = time.Timestamp();
  // Five seconds pass while the time since the device's start stays the same. Neither the
  // beginning nor the end of the pause may drop these seconds or count them twice.
  base::StepTasks(5);  // without a frame
  AppEvents::Pause.Raise(true);
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), 5, 1) << "the time must be right even without frames";
  AppEvents::Pause.Raise(false);
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), 5, 1);
  base::ReleaseTasks();
}

TEST_F(Time, IncludesTheSleepOfAComputerWithoutAPause) {
  TrustedTimeService time(lifecycle, connectivity, std::make_shared<SlowServers>(), {}, [&] { return sinceBoot; });
  const std::int64_t start = time.Timestamp();
  // The value is static, so it is set back right after the one frame that should notice it. The
  // time must keep the two hours from then on.
  DeviceSleep::seconds = 7200;
  Frame();
  DeviceSleep::seconds = 0;
  EXPECT_NEAR(static_cast<double>(time.Timestamp() - start), 7200, 60);
}

TEST_F(Time, TestersCanShiftAndResetTheTime) {
  const auto fake = std::make_shared<FakeServers>();
  const auto since = [](base::Date date) { return date.SecondsSince(base::Date::UtcNow()); };
  {
    TrustedTimeService time(lifecycle, connectivity, fake, {});
    const std::int64_t start = time.Timestamp();
    EXPECT_FALSE(time.DebugUsed());
    // 24 hours are 86,400 seconds. The reset below brings back the earlier time, with some
    // tolerance for the running test.
    time.DEBUG_addHours(24);
    EXPECT_TRUE(time.DebugUsed() && time.Timestamp() >= start + 86'400);
    time.DEBUG_resetTime();
    EXPECT_NEAR(static_cast<double>(time.Timestamp()), static_cast<double>(start), 30);

    time.IncreaseOffset(86'400);
    EXPECT_NEAR(since(time.UtcNow()), 0, 30);  // not applied until enabled
    time.SetDebugOverrideDateTime(true);
  }
  // The shift and the switch were set on the previous object, which is gone, so they must have
  // been stored and read again here.
  TrustedTimeService time(lifecycle, connectivity, fake, {});  // the next start
  EXPECT_NEAR(since(time.UtcNow()), 86'400, 30);
  // Together with the stored day this makes 4000 days, almost eleven years. That is above the
  // limit, so the whole shift is dropped and not just cut to the limit.
  time.IncreaseOffset(3999 * 86'400.0);
  EXPECT_NEAR(since(time.UtcNow()), 0, 30);
  EXPECT_TRUE(log.Has("[TrustedTime] Time debug offset is too large (10 years). Resetting to 0."));
  // Both values are stored beyond this object, so they are cleared for the tests that follow.
  time.ResetOffset();
  time.SetDebugOverrideDateTime(false);

  // 86,399 is the last second of the first day of 1970, hence 23:59.
  EXPECT_EQ(time.ToString(86'399, "%Y %H:%M"), "1970 23:59");
  EXPECT_EQ(time.UTCToLocal(base::Date::Parse("1999-12-31")), base::Date());
  const base::Date summer = base::Date::Parse("2026-07-01 12:00");
  // Holds in whatever zone the computer uses. The fixed zone set next allows exact numbers.
  EXPECT_EQ(time.LocalToUTC(time.UTCToLocal(summer)), summer);
  // The zone is one hour ahead of UTC and two in summer, so 12:00 on the first of July becomes
  // 14:00, which is 7200 seconds later. A date carries whether it is local, also after adding
  // seconds, so a repeated conversion in either direction changes nothing.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  const base::Date local = time.UTCToLocal(summer), utc = time.LocalToUTC(local);
  EXPECT_EQ(local, summer.AddSeconds(7200));
  EXPECT_EQ(time.UTCToLocal(local.AddSeconds(60)), local.AddSeconds(60)) << "a local time must not be converted again";
  EXPECT_EQ(time.LocalToUTC(utc), summer);
  // The zone belongs to the whole process, and the C library notices its removal through the call
  // below.
  unsetenv("TZ");
  tzset();
}

TEST(TimeZone, AnInvalidNameBecomesEmpty) {
  // Surrounding white space is cut off. Names that are not in the Area/City form of the time zone
  // database, such as "Local", become empty.
  for (const auto& [raw, id] : std::map<std::string, std::string>{
           {" Europe/Paris\n", "Europe/Paris"}, {"Local", ""}, {"Central European Time", ""}, {" ", ""}}) {
    EXPECT_EQ(TimeZoneResolver::Sanitize(raw), id);
  }
  const base::LogCapture log;
  const std::string local = TimeZoneResolver::GetIanaId();
  // Installs the reader, then refreshes, so that the question is answered by the new reader and
  // not from an earlier result.
  const auto askPhone = [](std::function<std::string()> read) {
    TimeZoneResolver::ReadAndroidZone = std::move(read);
    TimeZoneResolver::Refresh();
    return TimeZoneResolver::GetIanaId();
  };
  EXPECT_EQ(askPhone([] { return "Asia/Tokyo"; }), "Asia/Tokyo");
  // A reader that fails leads back to the zone found without a phone, not to Tokyo from the call
  // before. The last call passes null and so removes the reader for later tests.
  EXPECT_EQ(askPhone([]() -> std::string { throw std::runtime_error("no Java"); }), local);
  EXPECT_TRUE(log.Has("[TimeZoneResolver] Failed to read Android time zone: no Java"));
  EXPECT_EQ(askPhone([]() -> std::string { throw "not even that"; }), local);
  EXPECT_EQ(askPhone(nullptr), local);
}

TEST_F(Time, AnInvalidAnswerLeavesTheDevicesTimeUntrusted) {
  // The answer is well-formed JSON, but an epoch of 0 is not accepted as the current time.
  LocalServer server([](const LocalServer::Request&) { return LocalServer::Answer{200, R"({"epoch_seconds": 0})"}; });
  TrustedTimeService time(lifecycle, connectivity, servers, {{}, server.Url()}, [&] { return sinceBoot; });
  FramesUntil([&] { return log.Has("ERROR invalid epoch settings"); });
  EXPECT_FALSE(time.Trusted());
}

TEST_F(Time, ContinuesUntrustedWhenTheServersNoLongerAnswer) {
  std::atomic<bool> down = false;
  LocalServer server([&](const LocalServer::Request&) -> LocalServer::Answer {
    // The failing server still sends a readable date, about 76 days before the good one. The
    // tolerance of 60 seconds at the end shows that the date of a 503 answer is not used.
    return down ? LocalServer::Answer{503, "", "Date: Tue, 01 Jan 2030 00:00:00 GMT\r\n"}
                : LocalServer::Answer{200, "", "Date: Sun, 17 Mar 2030 17:46:40 GMT\r\n"};
  });
  TrustedTimeService time(lifecycle, connectivity, servers, {{server.Url()}, ""}, [&] { return sinceBoot; });
  const std::int64_t device = time.Timestamp();
  // The end of a pause that never began must add no time.
  AppEvents::Pause.Raise(false);  // some devices do this at the start
  EXPECT_EQ(time.Timestamp(), device);
  FramesUntil([&] { return time.Trusted(); });
  down = true;
  AppEvents::Pause.Raise(true);
  AppEvents::Pause.Raise(false);
  FramesUntil([&] { return !time.Trusted(); });
  EXPECT_NEAR(static_cast<double>(time.Timestamp()), 1900000000, 60);
}

TEST_F(Core, TheLanguageIsReadAgainWhenTheGameGetsTheFocus) {
  engine::Device::Pretend("fr_CA", true);
  const LocaleService service(*lifecycle);
  EXPECT_EQ(service.DeviceLocale(), "fr-CA");
  engine::Device::Pretend("", true);
  // A changed language is noticed only when the focus returns. Having no language is a valid
  // result and replaces the old one.
  AppEvents::Focus.Raise(true);
  EXPECT_EQ(service.DeviceLocale(), "");
}

TEST(Locale, TheLanguageChosenForTheGameHasPriorityOverThePhones) {
  const base::LogCapture log;
  engine::Device::Pretend("fr_CA", true);
  std::string app = "pt_BR";
  DeviceLocaleResolver::ReadAndroidLocale = [&app](const std::string& source) -> std::string {
    if (source == "app") return app;
    throw std::runtime_error("no resources");
  };
  EXPECT_EQ(DeviceLocaleResolver::GetDeviceLocale(), "pt-BR");
  // "und" means that no language is set, so the search goes on. The phone's own setting then
  // throws, which is logged, and the engine's "fr_CA" is used.
  app = "und";
  EXPECT_EQ(DeviceLocaleResolver::GetDeviceLocale(), "fr-CA");
  EXPECT_TRUE(log.Has("Failed to read Android system locale: no resources"));
  // The reader refers to a local variable of this test, so it must not stay installed after it.
  DeviceLocaleResolver::ReadAndroidLocale = nullptr;
}

TEST(Locale, TagsAreNormalized) {
  const struct {
    const char *raw, *tag;
  } rows[] = {{"en_US", "en-US"},
              {"en_US.UTF-8", "en-US"},
              {" fr_CA\n", "fr-CA"},
              {"de-DE-u-co-phonebk", "de-DE"},
              {"zh-Hant-TW-x-private", "zh-Hant-TW"},
              {"und", ""},
              {"UND", ""},
              {"", ""},
              {"pt", "pt"}};
  for (const auto& row : rows) EXPECT_EQ(LocaleService::Normalize(row.raw), row.tag) << row.raw;
}

// Shared by the packages in the tests below: a start appends the name, a shutdown appends it with
// a minus sign. A test clears it before the part it compares.
std::string started;
// The number has no use inside the class. It makes each instance a separate type, because the
// registry accepts a type once and can look packages up by type.
template <int number>
struct Package : IPackage {
  Package(std::string called, int priority, bool fails = false)
      : name_(std::move(called)), priority_(priority), fails_(fails) {}
  std::string Name() const override { return name_; }
  std::string DisplayName() const override { return name_; }
  std::string Version() const override { return "1"; }
  int Priority() const override { return priority_; }
  void Initialize() override {
    if (fails_) throw std::runtime_error("broken");
    started += name_;
  }
  void Shutdown() override { started += "-" + name_; }
  std::string name_;
  int priority_;
  bool fails_;
};

TEST(Packages, StartInOrderAndAFailureStopsNoOther) {
  const base::LogCapture log;
  started.clear();
  PackageRegistry registry;
  registry.AddPackage(std::make_shared<Package<1>>("b", 100));
  // The smallest priority has to sort first, which a comparison by subtraction could get wrong
  // through overflow.
  registry.AddPackage(std::make_shared<Package<2>>("core", INT_MIN));
  registry.AddPackage(std::make_shared<Package<3>>("a", 100));
  registry.AddPackage(std::make_shared<Package<4>>("x", 5, true));
  // The first refusal is for a type that is already registered, the second for name "a" at the
  // same priority. The name "core" is accepted twice further down, at different priorities.
  EXPECT_THROW(registry.AddPackage(std::make_shared<Package<1>>("c", 1)), base::ArgumentError);
  EXPECT_THROW(registry.AddPackage(std::make_shared<Package<5>>("a", 100)), base::ArgumentError);
  EXPECT_THROW(registry.WhenPackageInitialized("none", [](IPackage&) {}), base::InvalidOperation);
  registry.AddPackage(std::make_shared<Package<6>>("core", 200));
  EXPECT_THROW(registry.WhenPackageInitialized<Package<5>>([](auto&) {}), base::InvalidOperation);
  EXPECT_THROW(registry.WhenPackageInitialized("a", nullptr), base::ArgumentNullError);
  EXPECT_THROW(registry.IsPackageInitialized(" "), base::ArgumentNullError);
  EXPECT_THROW(registry.WhenAllPackagesInitialized(nullptr), base::ArgumentNullError);
  registry.WhenPackageInitialized<Package<3>>([](Package<3>& package) { started += "[" + package.Name() + "]"; });
  registry.WhenPackageInitialized("a", [](IPackage& package) { started += "(" + package.Name() + ")"; });
  registry.WhenPackageInitialized("x", [](IPackage&) { started += "never"; });
  registry.WhenAllPackagesInitialized([] { started += "!"; });
  registry.Initialize();
  registry.Initialize();
  // "core" comes first, then "x" fails and leaves no trace, then "a" precedes "b" by name since
  // their priorities are equal. The callbacks of "a" run before "b" starts. The second "core" has
  // priority 200, and "!" follows once. The repeated Initialize adds nothing.
  EXPECT_EQ(started, "corea[a](a)bcore!");
  registry.WhenAllPackagesInitialized([] { started += "!"; });
  EXPECT_TRUE(registry.IsPackageInitialized<Package<3>>() && !registry.IsPackageInitialized<Package<4>>());
  registry.Shutdown();
  // The second "!" comes from a callback added after the start, which runs at once. Shutdown uses
  // the same order as the start and includes "x", which had failed, so a package must cope with a
  // shutdown without a successful start.
  EXPECT_EQ(started, "corea[a](a)bcore!!-core-x-a-b-core");
  EXPECT_TRUE(registry.TryGetPackage<Package<3>>() && !registry.IsPackageInitialized("a"));
  EXPECT_TRUE(log.Has("Failed to initialize package x: broken"));
}

TEST(Packages, MayCallInitializeAndAddPackagesThemselves) {
  // Both are static because a local class cannot use ordinary local variables of the surrounding
  // function.
  static PackageRegistry registry;
  static std::string calls;
  struct Starter : Package<7> {
    using Package::Package;
    void Initialize() override {
      calls += "+";
      registry.Initialize();
    }
    void Shutdown() override {
      calls += "-";
      // The new package sorts before the one being shut down. A loop by position over the changed
      // list would reach "starter" a second time. The result shows one "-" for it, then "-last",
      // and no shutdown of the new package.
      registry.AddPackage(std::make_shared<Package<8>>("first", -1));
    }
  };
  registry.AddPackage(std::make_shared<Starter>("starter", 0));
  registry.AddPackage(std::make_shared<Package<9>>("last", 1));
  registry.Initialize();
  started.clear();
  registry.Shutdown();
  EXPECT_EQ(calls + started, "+--last");
}

TEST(Packages, AreNotStartedAfterAShutdownDuringTheStart) {
  PackageRegistry registry;
  registry.AddPackage(std::make_shared<Package<1>>("a", 0));
  registry.AddPackage(std::make_shared<Package<2>>("b", 1));
  registry.WhenPackageInitialized("a", [&](IPackage&) { registry.Shutdown(); });
  started.clear();
  registry.Initialize();
  // "a" starts and its callback shuts everything down, which gives "-a-b". The interrupted start
  // must not continue with "b". The next Initialize starts both, and the callback, already used,
  // does not run again.
  EXPECT_EQ(started, "a-a-b");
  EXPECT_FALSE(registry.IsInitialized() || registry.IsPackageInitialized("a"));
  registry.Initialize();
  EXPECT_EQ(started, "a-a-bab");
}

TEST_F(Core, MissingSettingsDoNotDeleteShadowCopies) {
  const std::string folder = testing::TempDir() + "nosettings" + std::to_string(getpid());
  std::filesystem::create_directories(folder + "/MorvikShadow/save");
  engine::Files::SetPlayerFolder(folder);
  engine::Files::SetAssetFolder("/nowhere");
  // Settings cached by an earlier test would hide that the asset folder is missing. The cache is
  // cleared again at the end, so that later tests read the real folder.
  SettingsAsset::ClearCache();
  CorePackage::Bootstrap();
  CorePackage::InitializePackages();
  EXPECT_TRUE(std::filesystem::exists(folder + "/MorvikShadow/save"));
  AppEvents::Quit.Raise();
  MorvikTevlaServices::Clear();
  engine::Files::SetAssetFolder("assets");
  SettingsAsset::ClearCache();
}

TEST_F(Core, TheStartCreatesAllServicesAndTheQuitDisposesThem) {
  CoreSettings settings = SettingsAsset::LoadOrDefault<CoreSettings>();
  settings.timeHeaderUrls.clear();  // tests ask no external server
  settings.bundleId = "com.morvik.test";
  // The changed copy has to be in place before the services are created, as they read their
  // settings from there.
  SettingsAsset::Preload(settings);
  const std::string folder = testing::TempDir() + "core" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  engine::Files::SetPlayerFolder(folder);
  // The registry is requested before the bootstrap, and neither of the two bootstraps may replace
  // it, or packages added early would be lost.
  const auto early = MorvikTevlaServices::Get<PackageRegistry>();
  CorePackage::Bootstrap();
  CorePackage::Bootstrap();
  EXPECT_EQ(MorvikTevlaServices::Get<PackageRegistry>(), early);
  CorePackage::InitializePackages();
  const auto files = MorvikTevlaServices::Get<CompressedFileSystem>();
  files->Write(folder + "/secret", "abc", CompressionAlgo::GZip, true);
  EXPECT_EQ(files->Read(folder + "/secret"), "abc");
  EXPECT_GT(MorvikTevlaServices::Get<ITrustedTimeService>()->Timestamp(), 1'700'000'000);
  EXPECT_EQ(MorvikTevlaServices::Get<IConnectivityService>()->CurrentState(), NetworkState::Connected);
  EXPECT_EQ(MorvikTevlaServices::Get<CoreSettings>()->bundleId, "com.morvik.test");
  Frame();
  // Quitting raises a pause, and this handler stores a value at that late moment. The folder was
  // emptied at the beginning, so the file found afterwards shows that the blackboard is written
  // during the quit.
  MorvikTevlaServices::Get<OstraLifecycleService>()->OnApplicationPauseEvent.Add(
      [](bool) { Blackboard::SetPersistent("last", 1); });
  AppEvents::Quit.Raise();
  EXPECT_TRUE(files->Exists(folder + "/blackboardData.json"));
  EXPECT_TRUE(MorvikTevlaServices::IsDisposed<MainThreadRunner>());
  EXPECT_TRUE(MorvikTevlaServices::IsDisposed<ITrustedTimeService>());
  EXPECT_TRUE(MorvikTevlaServices::IsDisposed<LocaleService>());
  EXPECT_FALSE(MorvikTevlaServices::Get<PackageRegistry>()->IsInitialized());
  EXPECT_FALSE(log.Has("Error"));
  MorvikTevlaServices::Clear();
}

// A phone whose keychain is available only at some starts.
struct LatePlugin : KeychainPlugin {
  // Static because each start creates a new plugin, while the phone keeps its values between
  // starts. The flag is atomic since it is changed while a read may be waiting on another thread.
  inline static std::map<std::string, std::string> values;
  inline static std::atomic<bool> ready = false;
  bool isReady() override { return ready; }
  bool setString(const std::string& key, const std::string& value) override { return values[key] = value, true; }
  bool hasKey(const std::string& key) override { return values.contains(key); }
  std::string getString(const std::string& key, const std::string& otherwise) override {
    return hasKey(key) ? values[key] : otherwise;
  }
  bool deleteKey(const std::string& key) override { return values.erase(key), true; }
};

TEST_F(Core, NothingIsLostIfThePhonesKeychainIsNotReadyAtEachStart) {
  const std::string folder = testing::TempDir() + "latekeychain" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  engine::Files::SetPlayerFolder(folder);
  KeychainPlugin::Create = [] { return std::make_unique<LatePlugin>(); };
  // One complete run of the game. The plugin's state is set before the bootstrap, and the registry
  // is cleared after the quit, so the next run begins with new services and shares just the folder
  // and the plugin's values.
  const auto start = [&](bool isReady, const std::function<void(CompressedFileSystem&, IKeychainService&)>& play) {
    LatePlugin::ready = isReady;
    CorePackage::Bootstrap();
    CorePackage::InitializePackages();
    play(*MorvikTevlaServices::Get<CompressedFileSystem>(), *MorvikTevlaServices::Get<IKeychainService>());
    AppEvents::Quit.Raise();
    MorvikTevlaServices::Clear();
  };
  const auto write = [&](CompressedFileSystem& files, const std::string& name) {
    files.Write(folder + "/" + name, name, CompressionAlgo::None, true);
  };
  const auto isThere = [&](CompressedFileSystem& files, const std::string& name) {
    return files.Read(folder + "/" + name) == name;
  };

  start(false, [&](auto& files, auto& keychain) {  // at the first start, only the keychain in a file is available
    write(files, "first");
    EXPECT_TRUE(keychain.SetString("session", "player"));
  });
  // The phone's keychain appears for the first time. What was kept in the file must still be
  // readable, and the session must have been copied into the phone's keychain.
  start(true, [&](auto& files, auto& keychain) {
    EXPECT_TRUE(isThere(files, "first"));
    EXPECT_TRUE(keychain.GetString("session") == "player" && LatePlugin::values.contains("session"));
    write(files, "second");
  });
  start(false, [&](auto& files, auto& keychain) {
    // The phone's keychain has been used before and is missing now, so writing is refused instead
    // of going on without it. Reading waits: it is still open after 0.02 seconds and ends once the
    // keychain is ready, without a restart.
    EXPECT_THROW(write(files, "second"), base::InvalidOperation);
    const auto reading = files.ReadAsync(folder + "/second");
    EXPECT_FALSE(reading.WaitHere(0.02));
    LatePlugin::ready = true;
    ASSERT_TRUE(reading.WaitHere(20));
    EXPECT_EQ(reading.Result(), "second");
    EXPECT_EQ(keychain.GetString("session"), "player");
    write(files, "third");
  });
  start(true, [&](auto& files, auto&) {
    for (const char* name : {"first", "second", "third"}) EXPECT_TRUE(isThere(files, name)) << name;
  });

  // The keychain never returns.
  bool isPlayable = false;
  // The keychain counts as ready in one of at most 20 starts although the plugin never is.
  // Otherwise a player whose phone lost its keychain could not play again.
  for (int starts = 0; starts < 20 && !isPlayable; ++starts) {
    start(false, [&](auto&, auto& keychain) { isPlayable = keychain.IsReady(); });
  }
  EXPECT_TRUE(isPlayable);
  KeychainPlugin::Create = nullptr;
}

}  // namespace
