#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <ctime>
#include <future>
#include <thread>

#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/AsyncKeyedLock.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/CancellationConsentRequest.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/LazyRef.h"
#include "sdk/core/LruCache.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/ReaderWriterLockExecutor.h"
#include "sdk/core/Result.h"
#include "tests/sdk/core/DeviceSleep.h"

using namespace sdk;
using Services = MorvikTevlaServices;
using base::FreeTask;
using base::SharedTask;

extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {  // simulates a device that has slept
  const auto answer = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
  if (clock == CLOCK_BOOTTIME) time->tv_sec += DeviceSleep::seconds;
  return answer;
}

namespace {
constexpr double patience = 30;

struct IClock {
  virtual ~IClock() = default;
  virtual int Now() = 0;
};
struct Clock : Disposable, IClock {  // the interface need not be the first base
  int Now() override { return 7; }
  void Dispose() override { ++disposed; }
  inline static int disposed = 0;
};
struct Concrete {
  int value = 3;
};

struct Registry : testing::Test {
  ~Registry() override { Services::Clear(); }
};

TEST_F(Registry, AddsCreatesReplacesAndRemovesServices) {
  std::string heard;
  Services::WhenServiceRegistered<IClock>(
      [&](const std::shared_ptr<IClock>& clock) { heard += std::to_string(clock->Now()); });
  EXPECT_THROW(Services::Get<IClock>(), base::InvalidOperation);
  Services::Add<IClock, Clock>(ServiceLifeCycle::Singleton);
  EXPECT_EQ(heard, "7");
  Services::Remove<IClock>();
  Services::Add<IClock, Clock>(ServiceLifeCycle::Singleton);
  EXPECT_EQ(heard, "7");
  EXPECT_EQ(Services::TryGet<IClock>(), nullptr);
  EXPECT_FALSE(Services::Exists<IClock>());
  const auto clock = Services::Get<IClock>();
  EXPECT_EQ(Services::TryGet<IClock>(), clock);
  EXPECT_THROW(Services::Add<IClock>(std::make_shared<Clock>()), base::ArgumentError);
  Clock::disposed = 0;
  Services::Replace<IClock>(clock);
  EXPECT_EQ(Clock::disposed, 0);
  Services::Replace<IClock>(std::make_shared<Clock>());
  EXPECT_EQ(Clock::disposed, 1);
  Services::Add<std::string>(std::make_shared<std::string>("plain"));
  Services::DisposeAll();
  Services::DisposeAll();
  EXPECT_TRUE(Clock::disposed == 2 && Services::IsDisposed<IClock>() && Services::Get<IClock>());
  EXPECT_FALSE(Services::IsDisposed<std::string>());  // it is not Disposable
  EXPECT_TRUE(Services::Remove<IClock>() && !Services::Remove<IClock>());
  EXPECT_EQ(Clock::disposed, 2);
}

TEST_F(Registry, AThrowingCallbackIsLoggedAndClearRemovesCallbacks) {
  const base::LogCapture log;
  Services::WhenServiceRegistered<IClock>([](const auto&) { throw std::runtime_error("early"); });
  Services::Add<IClock, Clock>(ServiceLifeCycle::Singleton);
  Services::WhenServiceRegistered<IClock>([](const auto&) { throw std::runtime_error("late"); });
  for (const char* error : {"early", "late"}) {
    EXPECT_TRUE(log.Has("IClock'. " + std::string(error))) << log.text;
  }
  int heard = 0;
  Services::WhenServiceRegistered<Concrete>([&](const auto&) { ++heard; });
  Services::ServicesCleared().Add("test", [&] { heard += 10; });
  Services::Clear();
  Services::Add<Concrete>(std::make_shared<Concrete>());
  Services::Clear();
  EXPECT_EQ(heard, 10);
}

TEST_F(Registry, AServiceMayUseOthersInDisposeWithoutRecreatingThem) {
  struct User : Disposable {
    void Dispose() override { value = Services::Get<Concrete>()->value; }
    int value = 0;
  };
  Services::Add<Concrete>(std::make_shared<Concrete>(4));
  const auto user = std::make_shared<User>();
  Services::Add<User>(user);
  Services::Clear();
  EXPECT_EQ(user->value, 4);
  EXPECT_TRUE(Services::GetRegistrations().empty());
}

TEST_F(Registry, AServiceIsDisposedOnceEvenIfItThrowsOrRemovesItself) {
  static int ended;
  ended = 0;
  struct Failing : Disposable {
    void Dispose() override { throw std::runtime_error("stuck " + std::to_string(++ended)); }
  };
  struct Leaving : Disposable {
    void Dispose() override { Services::Remove<Leaving>(), ended += 10; }
  };
  const base::LogCapture log;
  Services::Add<Leaving>(std::make_shared<Leaving>());
  Services::Add<Failing>(std::make_shared<Failing>());
  Services::DisposeAll();
  EXPECT_EQ(log.text, "Error: CoreLogger.Core: Service dispose failed during DisposeAll. stuck 1\n");
  EXPECT_FALSE(Services::IsRegistered<Leaving>() || Services::IsDisposed<Leaving>());
  Services::Clear();
  EXPECT_EQ(ended, 11);
  EXPECT_TRUE(Services::GetRegistrations().empty());
}

TEST_F(Registry, AServiceThatThrowsInDisposeCanBeReplacedAndRemoved) {
  struct Failing : Disposable {
    void Dispose() override { throw std::runtime_error("stuck"); }
  };
  const auto next = std::make_shared<Failing>();
  Services::Add<Failing>(std::make_shared<Failing>());
  const base::LogCapture log;
  Services::Replace<Failing>(next);
  EXPECT_EQ(Services::Get<Failing>(), next);
  EXPECT_TRUE(log.Has("Failing'. stuck")) << log.text;
  Services::Add<Concrete>(std::make_shared<Concrete>());
  Services::Clear();
  EXPECT_TRUE(Services::GetRegistrations().empty());
  Services::Add<Failing>(next);
  EXPECT_TRUE(Services::Remove<Failing>());
  EXPECT_FALSE(Services::IsRegistered<Failing>());
}

TEST_F(Registry, AFactoryMayRegisterItsServiceItself) {
  const auto make = [value = std::make_shared<int>(5)] {
    Services::Replace<Concrete>(std::make_shared<Concrete>(6));
    return std::make_shared<Concrete>(*value);
  };
  Services::Add<Concrete>(make, ServiceLifeCycle::Singleton);
  EXPECT_EQ(Services::Get<Concrete>()->value, 5);
}

TEST_F(Registry, TransientServicesAreCreatedForEachCall) {
  Services::Add<IClock, Clock>(ServiceLifeCycle::Transient);
  EXPECT_NE(Services::Get<IClock>(), Services::Get<IClock>());
  EXPECT_EQ(Services::TryGet<IClock>(), nullptr);
  EXPECT_THROW(Services::Add<Concrete>(std::make_shared<Concrete>(), ServiceLifeCycle::Transient), base::ArgumentError);
  EXPECT_EQ(Services::Get<Concrete>(), Services::Get<Concrete>());
  EXPECT_THROW(Services::Add<Concrete>(std::make_shared<Concrete>()), base::ArgumentError);
  const std::vector<ServiceRegistration> all = Services::GetRegistrations();
  ASSERT_EQ(all.size(), 2u);
  EXPECT_TRUE(*all[0].ContractType == typeid(IClock) && *all[0].ImplementationType == typeid(Clock));
  EXPECT_TRUE(all[0].LifeCycle == ServiceLifeCycle::Transient && !all[0].IsInstantiated && all[1].IsInstantiated);
}

TEST_F(Registry, ACallbackIsCalledOnceIfTheServiceIsReplacedMeanwhile) {
  int heard = 0;
  Services::ServiceRegistered().Add("replaces", [](const ServiceRegistration&) {
    if (!Services::Exists<Concrete>()) return;
    if (Services::Get<Concrete>()->value == 3) Services::Replace<Concrete>(std::make_shared<Concrete>(4));
  });
  Services::WhenServiceRegistered<Concrete>([&](const auto& service) { heard += service->value; });
  Services::Add<Concrete>(std::make_shared<Concrete>());
  EXPECT_EQ(heard, 4);
  EXPECT_THROW(Services::WhenServiceRegistered<Concrete>(nullptr), base::ArgumentNullError);
}

TEST_F(Registry, ManyThreadsGetTheSameSingleton) {
  static std::atomic<int> made;
  made = 0;
  Services::Add<Concrete>([] { return ++made, std::make_shared<Concrete>(); }, ServiceLifeCycle::Singleton);
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i) threads.emplace_back([] { EXPECT_EQ(Services::Get<Concrete>()->value, 3); });
  }
  EXPECT_EQ(made, 1);
}

struct Collector : ILogAdapter {
  LogChannelType ChannelFilter() const override { return LogChannelType::Remote; }
  void Debug(const LogCategory&, const std::string& message) override { lines += "D " + message + "|"; }
  void Info(const LogCategory&, const std::string& message) override { lines += "I " + message + "|"; }
  void Warn(const LogCategory&, const std::string& message) override { lines += "W " + message + "|"; }
  void Error(const LogCategory&, const std::string& message) override {
    lines += "E " + message + "|";
    if (!message.ends_with("bad")) return;
    base::LogError("sending failed");  // reaches no adapter
    throw std::runtime_error("no connection");
  }
  void Exception(const LogCategory& category, const std::exception_ptr& error) override {
    Exception(category, error, category.Name());
  }
  void Exception(const LogCategory&, const std::exception_ptr& error, const std::string& message) override {
    lines += message + " (" + base::MessageOf(error) + ")|";
  }
  std::string lines;
};

TEST_F(Registry, LogCategoriesFilterByVerbosityAndChannel) {
  const base::LogCapture log;
  LogContext context("X");
  LogCategory& all = context.GetOrCreateCategory("Y");
  LogCategory& remote = context.GetOrCreateCategory("R", LogChannelType::Remote);
  EXPECT_EQ(&all, &context.GetOrCreateCategory("Y"));
  const auto collector = std::make_shared<Collector>();
  Services::Add<DiagnosticsService>(std::make_shared<DiagnosticsService>(LogVerbosity::Warning));
  Services::Get<DiagnosticsService>()->Register(collector);
  all.Info("dropped {}", 1);
  all.WarnTag("Auth", "ok {}");
  remote.Warn("{} far", 2);
  Services::Get<DiagnosticsService>()->Verbosity = LogVerbosity::Error;
  all.Enabled = false;
  all.Warn("dropped");
  all.Error("kept");
  all.Exception(std::make_exception_ptr(std::runtime_error("broken")), "Loading");
  all.ExceptionTag(std::make_exception_ptr(std::runtime_error("late")), "Auth", "");
  all.Exception("{} lost", 3);
  LogCategory(" ").Error("nameless");
  EXPECT_EQ(log.text,
            "Warning: X.Y: [Auth] ok {}\nError: X.Y: kept\nError: X.Y: Loading: broken\n"
            "Error: X.Y: [Auth] : late\nError: X.Y: 3 lost\n"
            "Error: CoreLogger.Core: Category name cannot be null or whitespace (ArgumentError 'name')\n"
            "Error: Unknown: nameless\n");
  EXPECT_EQ(collector->lines,
            "W X.Y: [Auth] ok {}|W X.R: 2 far|E X.Y: kept|X.Y: Loading (broken)|X.Y: [Auth]  (late)|X.Y (3 lost)|"
            "CoreLogger.Core (Category name cannot be null or whitespace)|E Unknown: nameless|");
}

TEST_F(Registry, TheGamesLogIsFilteredAndItsErrorsReachRemoteAdapters) {
  const base::LogCapture log;
  CoreSettings settings;
  settings.captureOstraLogs = true;
  settings.logVerbosityRelease = LogVerbosity::Warning;
  settings.logFilteringSettings = {
      .filterOstraLogsWithVerbosity = true, .enablePrefixLogFiltering = true, .logFilteringPrefixes = {" ", "[Noise]"}};
  const auto collector = std::make_shared<Collector>();
  const auto diagnostics = std::make_shared<DiagnosticsService>(settings);
  Services::Add<DiagnosticsService>(diagnostics);
  diagnostics->Register(collector);
  diagnostics->StartCaptureOstraLogs();
  diagnostics->StartListeningForApplicationLogs();
  std::string seen;
  diagnostics->OnLogReceivedEvent.Add("console", [&](const std::string& line, const std::string&, base::LogLevel) {
    seen += line + "|";
    base::LogWarning("heard");  // is written, but raises no event
  });
  base::LogInfo("dropped");
  base::LogWarning("[noise] dropped");
  base::LogError("[noise] bad");
  try {
    throw std::runtime_error("why");
  } catch (...) {
    base::LogException("Tower");
    base::LogException("[noise] dropped");
  }
  CoreLog().Warn("own");
  EXPECT_EQ(collector->lines,
            "E CoreLogger.External: [noise] bad|CoreLogger.External: Tower: why (why)|"
            "W CoreLogger.Core: own|");
  EXPECT_EQ(seen,
            "[noise] bad|CoreLogger.External: A log adapter failed: no connection|Tower: why|"
            "CoreLogger.Core: own|")
      << log.text;
  EXPECT_FALSE(log.Has("dropped"));
  diagnostics->StopCaptureOstraLogs();
  base::LogInfo("written");
  EXPECT_TRUE(log.Has("Info: written"));
}

TEST_F(Registry, LogSubscribersNeedNoRegistry) {
  const base::LogCapture log;
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  std::string seen;
  diagnostics->OnLogReceivedEvent.Add(
      "console", [&](const std::string& line, const std::string&, base::LogLevel) { seen += line + "|"; });
  diagnostics->StartListeningForApplicationLogs();
  base::LogInfo("game");
  CoreLog().Info("own");
  EXPECT_EQ(seen, "game|CoreLogger.Core: own|");
}

TEST_F(Registry, ALogLineHasATimeOnlyIfTheSettingsSaySo) {
  const LogCategory category("X.Y");
  EXPECT_EQ(category.FormatMessage("a"), "X.Y: a");
  Services::Add<DiagnosticsService>(std::make_shared<DiagnosticsService>(LogVerbosity::Info, true));
  const std::string line = category.FormatMessage("a");
  ASSERT_EQ(line.size(), std::string("[12:00:00] X.Y: a").size());
  EXPECT_TRUE(line[0] == '[' && line[3] == ':' && line.ends_with("] X.Y: a")) << line;
}

enum class Fault { None, Lost, Late };
const base::EnumNames& NamesOf(Fault);
ENUM_NAMES(Fault, None, Lost, Late)

TEST(Result, CarriesAValueOrAnError) {
  using Number = Result<int, Fault>;
  const Number good = 4, bad = Error<Fault>(Fault::Lost, "gone");
  EXPECT_EQ(good.Map([](int n) { return n * 2; }).Value(), 8);
  EXPECT_EQ(good.ToText() + bad.ToText(), "Success(4)Failure(Lost: \"gone\")");
  EXPECT_EQ(bad.Map([](int n) { return n * 2; }).GetError().Message(), "gone");
  EXPECT_EQ(good.Bind([](int) { return Number(Fault::Late); }), Number(Error<Fault>(Fault::Late, "other text")));
  EXPECT_EQ(good.Ensure([](int n) { return n > 9; }, Fault::Late), Number(Fault::Late));
  EXPECT_EQ(Result<Fault>::Success().Ensure([] { return false; }, [] { return Fault::Late; }).GetError(), Fault::Late);
  int value = 0;
  EXPECT_FALSE(Number::Failure(Fault::Lost, 7).TryGetValue(value));
  EXPECT_EQ(Number::Failure(Fault::Lost, 7), Number::Failure(Fault::Lost, 8));
  EXPECT_EQ(value + bad.GetValueOrDefault(1), 8);
  const auto failed = Try([]() -> int { throw std::runtime_error("why"); }, Fault::Lost);
  EXPECT_EQ(failed.GetError().ToText(), "Lost: \"why\" (runtime_error)");
  EXPECT_THROW(Try([]() -> int { throw base::Cancelled(); }, Fault::Lost), base::Cancelled);
  EXPECT_EQ(Try([&]() -> const int& { return value; }, Fault::Lost), Number(7));
}

TEST(Result, SupportsResultsWithoutAValueAndAsynchronousSteps) {
  using Saved = Result<Fault>;
  using Number = Result<int, Fault>;
  const Saved good = Saved::Success(), bad = Fault::Lost;
  EXPECT_TRUE(good != bad && bad == Saved(Error<Fault>(Fault::Lost, "text")));
  EXPECT_EQ(good.ToText() + good.Map([] { return 3; }).ToText(), "SuccessSuccess(3)");
  EXPECT_EQ(good.Map([] { return LogVerbosity::Info; }).ToText() + good.Map([] { return true; }).ToText(),
            "Success(Info)Success(True)");
  EXPECT_EQ(good.Map([] { return std::optional(5); }).ToText() + good.Map([] { return Concrete(); }).ToText(),
            "Success(5)Success((anonymous namespace)::Concrete)");
  EXPECT_EQ(good.Map([] { return std::shared_ptr<int>(); }).ToText(), "Success(null)");
  EXPECT_EQ(good.Map([]() -> const char* { return nullptr; }).ToText(), "Success(null)");
  EXPECT_EQ(bad.Match([] { return 1; }, [](const Error<Fault>& error) { return static_cast<int>(error.GetCode()); }),
            1);
  EXPECT_EQ(std::hash<Number>()(Number::Failure(Fault::Lost, 7)), std::hash<Number>()(Fault::Lost));

  const auto later = [](auto value) -> SharedTask<decltype(value)> {
    co_await base::Yield();
    co_return value;
  };
  const auto ended = [](const auto& task) {
    EXPECT_TRUE(task.WaitHere(patience));
    return task.Result();
  };
  const Number four = 4, lost = Fault::Lost;
  EXPECT_EQ(ended(four.MapAsync([&](int n) { return later(n + 1); })), Number(5));
  EXPECT_EQ(ended(lost.MapAsync([&](int n) { return later(n + 1); })), lost);
  EXPECT_EQ(ended(four.BindAsync([&](int) { return later(lost); })), lost);
  EXPECT_EQ(ended(four.EnsureAsync([&](int n) { return later(n > 9); }, Fault::Late)), Number(Fault::Late));
  EXPECT_EQ(ended(four.EnsureAsync([&](int n) { return later(n > 9); }, [](int) { return Fault::Lost; })), lost);
  EXPECT_EQ(ended(lost.GetValueOrDefaultAsync([&] { return later(8); })), 8);
  EXPECT_EQ(lost.GetValueOrDefault([](const Error<Fault>&) { return 9; }), 9);
  int heard = 0;
  const auto hear = [&](const auto&) { return heard += 1, later(true); };
  EXPECT_EQ(ended(four.OnSuccessAsync(hear)), four);
  EXPECT_EQ(ended(four.OnFailureAsync(hear)), four);
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(ended(TryAsync(base::Delay(1), Fault::Lost)).IsSuccess());
  EXPECT_EQ(ended(TryAsync([&] { return later(4); }, Fault::Lost)), four);
  EXPECT_EQ(ended(TryAsync([]() -> SharedTask<int> { throw std::runtime_error("at the call"); }, Fault::Lost)), lost);
}

TEST(LazyRef, CreatesItsValueOnceAndAgainAfterReset) {
  std::atomic<int> made = 0;
  LazyRef<int> lazy([&] { return ++made; });
  EXPECT_FALSE(lazy.IsValueCreated());
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i) threads.emplace_back([&] { EXPECT_EQ(lazy.Reference(), 1); });
  }
  lazy.Reset();
  EXPECT_EQ(lazy.Reference(), 2);
  EXPECT_THROW(LazyRef<int>(nullptr), base::ArgumentNullError);
}

TEST(LazyRef, ResetDoesNotWaitForAValueBeingCreated) {
  std::promise<void> begun, finish;
  std::atomic<int> made = 0;
  LazyRef<int> lazy([&] {
    const int number = ++made;
    if (number == 1) {
      begun.set_value();
      finish.get_future().wait_for(std::chrono::seconds(1));
    }
    return number;
  });
  std::jthread first([&] { EXPECT_EQ(lazy.Reference(), 1); });
  begun.get_future().wait();
  EXPECT_FALSE(lazy.IsValueCreated());
  lazy.Reset();
  EXPECT_EQ(lazy.Reference(), 2);
  finish.set_value();
  first.join();
  EXPECT_EQ(lazy.Reference(), 2);
}

TEST(BackOff, RandomDelaysGrowUpToTheLimit) {
  BackOff backOff(5, 2000, 30000);
  for (const int most : {2000, 4000, 8000, 16000, 30000}) {
    const int delay = backOff.NextDelayMs();
    EXPECT_TRUE(delay >= 1000 && delay <= most) << delay;
  }
  EXPECT_TRUE(backOff.IsExhausted() && backOff.NextDelayMs() == -1);
  EXPECT_FALSE(BackOff(0, 500, 100).TryDelayAsync().Result());
  SharedTask<> pause;
  int delay = 0;
  EXPECT_TRUE(!BackOff(0, 500, 100).TryDelay(pause, delay) && delay == -1 && !pause);
  EXPECT_TRUE(BackOff(1, 2, 2).TryDelay(pause, delay) && delay >= 1 && pause.WaitHere(patience));
  BackOff shortest(3, 1, 0);
  EXPECT_LE(shortest.NextDelayMs(), 2);
  EXPECT_THROW(BackOff(-1, 1, 1), base::ArgumentRangeError);
}

TEST(LruCache, RemovesTheOldestAndTheExpiredEntries) {
  LruCache<std::string, int> cache(2);
  cache.Set("a", 1);
  cache.Set("b", 2);
  cache.TryGet("a");
  cache.Set("c", 3);
  EXPECT_TRUE(cache.TryGet("a") == 1 && !cache.TryGet("b") && cache.TryGet("c") == 3);
  LruCache<int, int> brief(9, std::chrono::milliseconds(1));
  brief.Set(1, 1);
  std::this_thread::sleep_for(std::chrono::milliseconds(3));
  EXPECT_TRUE(!brief.TryGet(1) && brief.Count() == 0);
  LruCache<int, int> longer(9, std::chrono::minutes(5));
  longer.Set(1, 1);
  EXPECT_EQ(longer.TryGet(1), 1);
  DeviceSleep::seconds = 3600;
  EXPECT_FALSE(longer.TryGet(1));
  DeviceSleep::seconds = 0;
}

TEST(CancellationConsent, CancelsTheRequestAccordingToItsPolicy) {
  const auto endless = [](base::CancellationToken token) -> SharedTask<int> {
    co_await base::Delay(-1, token);
    co_return 1;
  };
  const base::CancellationSource a, b;
  CancellationConsentRequest<int> all(endless, CancellationPolicy::CancelWhenAll);
  CancellationConsentRequest<int> any(endless, CancellationPolicy::CancelWhenAny);
  for (auto* request : {&all, &any})
    EXPECT_TRUE(request->TryRegisterCaller(a.Token()) && request->TryRegisterCaller(b.Token()));
  a.Cancel();
  ASSERT_TRUE(any.Task().WaitHere(patience));
  EXPECT_TRUE(any.Task().WasCancelled() && !all.Task().HasEnded() && !any.TryRegisterCaller(b.Token()));
  b.Cancel();
  ASSERT_TRUE(all.Task().WaitHere(patience));
}

// CancellationConsentRequest and ReaderWriterLockExecutor cancel work in their destructors, where an exception would
// end the program.
TEST(CancellationConsent, AThrowingCancellationCallbackIsLogged) {
  const base::LogCapture log;
  base::CancellationRegistration first, second;
  const auto work = [](base::CancellationRegistration& kept) {
    return [&kept](base::CancellationToken token) {
      kept = token.OnCancelled([] { throw std::runtime_error("from a callback"); });
      return base::Delay(-1, token);
    };
  };
  {
    const CancellationConsentRequest<void> request(work(first), CancellationPolicy::CancelWhenAny);
  }
  SharedTask<> running;
  {
    ReaderWriterLockExecutor executor("Storage");
    running = executor.ExecuteReadAsync(work(second));
  }
  ASSERT_TRUE(running.WaitHere(patience));
  EXPECT_TRUE(log.Has("A shared request's cancellation callback threw: "));
  EXPECT_TRUE(log.Has("An operation's cancellation callback threw at the shutdown: ")) << log.text;
}

TEST(AsyncExtensions, ForgetLogsFailuresAndInvokeAllCallsEveryHandler) {
  const base::LogCapture log;
  const auto fail = [](std::string why) -> SharedTask<> {
    throw std::runtime_error(why);
    co_return;
  };
  Forget(fail("broken"));
  EXPECT_EQ(log.text, base::Format("Error: CoreLogger.Core: FoundationTest.cpp, line {}: broken\n", __LINE__ - 1));
  Forget(base::AllOf({fail("one"), fail("another")}));
  EXPECT_TRUE(log.Has(": one\n") && log.Has(": another\n")) << log.text;
  std::string ends;
  const auto note = [&](const std::exception_ptr& error) { ends += base::MessageOf(error); };
  EXPECT_TRUE(Then(fail("late"), [&] { ends += "never"; }, note).HasSucceeded());
  const auto hear = [&](const auto& result) { ends += result.GetError().Message(); };
  EXPECT_TRUE(Then(TryAsync(fail("x"), Fault::Lost), hear, note).HasSucceeded());
  EXPECT_EQ(ends, "latex");
  base::SharedEvent<SharedTask<>(int)> event("Event");
  int sum = 0;
  event.Add("a", [&](int) -> SharedTask<> { throw std::runtime_error("a"); });
  event.Add("b", [&](int n) { return sum += n, SharedTask<>(); });
  event.Add("c", [&](int n) { return sum += n, fail("c"); });
  const SharedTask<> task = InvokeAllAsync(event, 2);
  ASSERT_TRUE(task.WaitHere(patience));
  EXPECT_EQ(sum, 4);
  EXPECT_EQ(base::Describe(task.Failure()), "One or more handlers failed. (AggregateError) <- a <- c");
  event.RemoveAll();
  event.Add("waits", [&, own = std::vector<int>{1, 2, 3}](int n) -> SharedTask<> {
    co_await base::Yield();
    sum += n * own.at(2);
  });
  const SharedTask<> waiting = InvokeAllAsync(event, 2);
  event.RemoveAll();
  ASSERT_TRUE(waiting.WaitHere(patience));
  EXPECT_EQ(sum, 10);
  base::SharedEvent<void(int)> plain("Plain");
  plain.Add("a", [](int) { throw std::runtime_error("a"); });
  plain.Add("b", [&](int n) { sum += n; });
  EXPECT_TRUE(InvokeAllAsync(plain, 2).HasFailed() && sum == 12);
}

TEST(AsyncKeyedLock, OneCallerAtATimeHasTheLockOfAKey) {
  AsyncKeyedLock locks;
  auto first = locks.LockAsync("a").Result();
  const auto second = locks.LockAsync("a");
  EXPECT_TRUE(locks.LockAsync("b").HasSucceeded() && !second.HasEnded());
  first.reset();
  ASSERT_TRUE(second.WaitHere(patience));
  EXPECT_EQ(locks.KeyCount(), 1u);
  const auto third = locks.LockAsync("a"), fourth = locks.LockAsync("a");
  for (int i = 0; i < 2; ++i) second.Result()->Dispose();  // while its task still exists
  EXPECT_TRUE(third.WaitHere(patience) && !fourth.HasEnded());

  base::MainThread::Adopt();  // the main thread may rest; the tasks must still get the lock
  first = locks.LockAsync("c").Result();
  const auto next = locks.LockAsync("c");
  first.reset();
  EXPECT_TRUE(next.WaitHere(patience));
  base::MainThread::Abandon();

  AsyncBarrier barrier(3);
  const SharedTask<> a = barrier.SignalAndWait(), b = barrier.SignalAndWait();
  EXPECT_FALSE(a.HasEnded() || b.HasEnded());
  EXPECT_TRUE(barrier.SignalAndWait().WaitHere(patience) && a.WaitHere(patience) && b.WaitHere(patience));
  EXPECT_FALSE(barrier.SignalAndWait().HasEnded());
}

TEST(ReaderWriterLock, ReadersShareTheLockAndWritersHaveItAloneInOrder) {
  ReaderWriterLockExecutor executor("Storage", true);
  const base::SharedCompletion<> gate;
  std::mutex mutex;
  std::string order;
  const auto step = [&](const char* name) {
    return [&, name](base::CancellationToken) -> FreeTask<> {
      const SharedTask<> open = gate.Task();
      if (*name == 'r') co_await open;
      const std::lock_guard lock(mutex);
      order += *name;
    };
  };
  const auto r1 = executor.ExecuteReadAsync(step("r")), r2 = executor.ExecuteReadAsync(step("r"));
  const auto w = executor.ExecuteWriteAsync(step("w")), r3 = executor.ExecuteReadAsync(step("R"));
  EXPECT_FALSE(w.HasEnded() || r3.HasEnded());
  gate.TrySucceed();
  for (const SharedTask<>& task : {r1, r2, w, r3}) ASSERT_TRUE(task.WaitHere(patience));
  EXPECT_EQ(order, "rrwR");

  for (const bool onWorker : {false, true}) {
    const auto nested = executor.ExecuteReadAsync(
        [&](base::CancellationToken) { return executor.ExecuteWriteAsync(step("w")); }, {}, onWorker);
    ASSERT_TRUE(nested.WaitHere(patience));
    EXPECT_TRUE(base::As<ReentrantLockException>(nested.Failure()));
  }
  EXPECT_TRUE(executor.ExecuteWriteAsync(step("w")).WaitHere(patience));
}

TEST(ReaderWriterLock, WorkThatOutlivesItsOperationMayTakeTheLockAgain) {
  ReaderWriterLockExecutor executor("Storage", true);
  const base::SharedCompletion<> gate;
  SharedTask<> started;
  const auto nothing = [](base::CancellationToken) -> SharedTask<> { co_return; };
  const auto work = [&]() -> FreeTask<> {
    co_await gate.Task();
    co_await executor.ExecuteWriteAsync(nothing);
  };
  const auto begin = [&](base::CancellationToken) -> SharedTask<> {
    started = work();
    co_return;
  };
  EXPECT_TRUE(executor.ExecuteReadAsync(begin).WaitHere(patience));
  gate.TrySucceed();
  ASSERT_TRUE(started.WaitHere(patience));
  EXPECT_TRUE(started.HasSucceeded()) << base::MessageOf(started.Failure());
}

TEST(ReaderWriterLock, ShutdownCancelsAndWaits) {
  const base::LogCapture log;
  base::MainThread::Adopt();  // the executor does not need it
  ReaderWriterLockExecutor executor("Storage");
  const base::SharedCompletion<> stubborn;
  const auto running = executor.ExecuteReadAsync([](base::CancellationToken token) { return base::Delay(-1, token); });
  const auto other = executor.ExecuteReadAsync([&](base::CancellationToken) { return stubborn.Task(); });
  const SharedTask<> late = executor.ShutdownAsync(20);
  ASSERT_TRUE(late.WaitHere(patience) && running.WaitHere(patience));
  EXPECT_EQ(base::MessageOf(late.Failure()), "Storage shutdown timed out. Pending operations: 1");
  EXPECT_TRUE(running.WasCancelled());
  EXPECT_EQ(
      base::MessageOf(executor.ExecuteReadAsync([](base::CancellationToken) { return SharedTask<>(); }).Failure()),
      "Storage is shutting down. All further tasks are rejected.");
  const SharedTask<> joined = executor.ShutdownAsync();
  stubborn.TrySucceed();
  ASSERT_TRUE(joined.WaitHere(patience) && other.WaitHere(patience));
  base::MainThread::Abandon();
}

TEST(ReaderWriterLock, DestroyingTheExecutorCancelsWaitingOperations) {
  EXPECT_THROW(ReaderWriterLockExecutor(" "), base::ArgumentNullError);
  auto executor = std::make_unique<ReaderWriterLockExecutor>("Storage");
  const base::SharedCompletion<> stubborn;
  std::weak_ptr<int> scope;
  const auto writing = executor->ExecuteWriteAsync([&](base::CancellationToken) { return stubborn.Task(); }, {}, false,
                                                   [&scope] {
                                                     const auto made = std::make_shared<int>(1);
                                                     scope = made;
                                                     return made;
                                                   });
  const auto waiting = executor->ExecuteReadAsync([](base::CancellationToken) { return SharedTask<>(); });
  executor->Dispose();  // stops waiting
  executor.reset();
  ASSERT_TRUE(waiting.WaitHere(patience));
  EXPECT_TRUE(waiting.WasCancelled() && !writing.HasEnded() && !scope.expired());
  stubborn.TrySucceed();
  ASSERT_TRUE(writing.WaitHere(patience));
  for (int i = 0; i < 5000 && !scope.expired(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_TRUE(scope.expired());
}

TEST(ReaderWriterLock, WritersHaveTheLockAloneUnderLoad) {
  ReaderWriterLockExecutor executor("Storage");
  std::atomic<int> readers = 0, writers = 0, wrong = 0;
  std::vector<base::AnySharedTask> tasks;
  for (int i = 0; i < 400; ++i) {
    const bool writes = i % 5 == 0;
    const auto action = [&, writes](base::CancellationToken) -> SharedTask<> {
      (writes ? writers : readers)++;
      co_await base::Yield();
      if (writers > 1 || (writers == 1 && readers > 0)) ++wrong;
      (writes ? writers : readers)--;
    };
    tasks.push_back(writes ? executor.ExecuteWriteAsync(action, {}, true) : executor.ExecuteReadAsync(action));
  }
  ASSERT_TRUE(base::AllOf(tasks).WaitHere(patience));
  EXPECT_EQ(wrong, 0);
}

}  // namespace
