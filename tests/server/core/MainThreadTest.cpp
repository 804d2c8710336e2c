// How work of the server client returns to the game's thread.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>
#include <tuple>

#include "base/Errors.h"
#include "sdk/facade/MtParamsBridge.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/PackageRegistryExtensions.h"
#include "server/core/clients/QdParams.h"

using namespace server;
using base::MainThread;
using base::SharedTask;

namespace {

struct ComingBack : testing::Test {
  ComingBack() { MainThread::Adopt(); }
  ~ComingBack() override { MainThread::Abandon(); }
  static SharedTask<> FromAnotherThread(const NakamaMainThread& thread, const std::function<SharedTask<>()>& work) {
    SharedTask<> task;
    std::thread([&] { task = thread.RunAsync(work); }).join();
    return task;
  }
  bool isAlive = true;
  int calls = 0;
  const std::function<SharedTask<>()> work = [this] {
    ++calls;
    return MainThread::IsCurrent() ? base::AllOf({}) : SharedTask<>();
  };
};

TEST_F(ComingBack, WorkRunsOnTheMainThreadUnlessItsOwnerIsGone) {
  const NakamaMainThread thread(MainThread::Current(), [this] { return isAlive; });
  thread.Post([this] { ++calls; });
  EXPECT_EQ(calls, 0) << "Post must never call the action at once";
  const SharedTask<> posted = FromAnotherThread(thread, work);
  EXPECT_FALSE(posted.HasEnded());
  MainThread::RunPosted();
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(posted.HasSucceeded());
  EXPECT_TRUE(thread.RunAsync(work).HasSucceeded()) << "on the main thread, RunAsync must run the work at once";
  EXPECT_EQ(calls, 3);

  thread.Post([this] { ++calls; });
  const SharedTask<> late = FromAnotherThread(thread, work);
  isAlive = false;
  MainThread::RunPosted();
  EXPECT_TRUE(late.WasCancelled());
  EXPECT_TRUE(thread.RunAsync(work).WasCancelled());
  EXPECT_EQ(calls, 3);
}

TEST_F(ComingBack, FailuresOfTheWorkEndOnlyItsTask) {
  const NakamaMainThread thread(MainThread::Current(), [] { return true; });
  const auto throwing = [](const auto& error) { return [error]() -> SharedTask<> { throw error; }; };
  for (const bool isThere : {true, false}) {
    const auto run = [&](const std::function<SharedTask<>()>& what) {
      const SharedTask<> task = isThere ? thread.RunAsync(what) : FromAnotherThread(thread, what);
      MainThread::RunPosted();
      return task;
    };
    EXPECT_TRUE(run(throwing(std::runtime_error("no"))).HasFailed());
    EXPECT_TRUE(run(throwing(base::Cancelled())).WasCancelled());
    EXPECT_EQ(base::MessageOf(run([] { return SharedTask<>(); }).Failure()), "The work returned no task.");
  }
  EXPECT_THROW(thread.Post(nullptr), base::ArgumentNullError);
  EXPECT_THROW(std::ignore = thread.RunAsync(nullptr), base::ArgumentNullError);
  EXPECT_THROW(NakamaMainThread(nullptr, [] { return true; }), base::ArgumentNullError);
  EXPECT_THROW(NakamaMainThread(MainThread::Current(), nullptr), base::ArgumentNullError);
}

TEST_F(ComingBack, ParametersAreReadOnTheMainThreadOnceItIsSet) {
  struct Generator : sdk::IMtParamsGenerator {
    std::map<std::string, std::string> GetParameters() override {
      return {{"thread", MainThread::IsCurrent() ? "main" : "another"}};
    }
  };
  sdk::MtParamsBridge::Register(std::make_shared<Generator>());
  const auto ask = [] {
    SharedTask<QdParams> facts;
    std::thread([&] { facts = QdParamsFactory::GetMTParamsAsync("7"); }).join();
    MainThread::RunPosted();
    return facts.Result().CustomParams.at("thread");
  };
  EXPECT_EQ(ask(), "another");
  QdParamsFactory::SetMainThreadContext(MainThread::Current());
  EXPECT_EQ(ask(), "main");
  EXPECT_TRUE(QdParamsFactory::GetMTParamsAsync("7").HasSucceeded())
      << "on the main thread, the parameters must be read at once";
  MainThread::Abandon();
  QdParamsFactory::SetMainThreadContext(MainThread::Current());
  EXPECT_TRUE(QdParamsFactory::GetMTParamsAsync("7").HasSucceeded())
      << "without a main thread, the parameters must be read at once";
  sdk::MtParamsBridge::Close();
}

TEST_F(ComingBack, WaitingForPackagesEndsWithTheirStartOrACancellation) {
  const auto wait = PackageRegistryExtensions::WhenAllPackagesInitializedAsync;
  const auto registry = std::make_shared<sdk::PackageRegistry>();
  base::CancellationSource source;
  const SharedTask<> givenUp = wait(registry, source.Token()), patient = wait(registry, {});
  source.Cancel();
  EXPECT_TRUE(givenUp.WaitHere(5) && givenUp.WasCancelled());
  EXPECT_FALSE(patient.HasEnded());
  registry->Initialize();
  EXPECT_TRUE(patient.WaitHere(5) && patient.HasSucceeded());
  EXPECT_TRUE(wait(registry, {}).WaitHere(5));
  EXPECT_TRUE(wait(nullptr, {}).HasFailed());
}

}  // namespace
