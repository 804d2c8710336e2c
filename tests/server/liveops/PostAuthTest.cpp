/*
 * Drives the retry loop, the steps after a sign-in, and the coordinator that gives a sign-in its
 * run, all on a fake clock. The first two parts squeeze an outcome into one short string, so an
 * expectation shows the path taken as well as the end. The coordinator tests hand out open
 * completions instead of real steps, and the test decides when and how each run ends. A run must
 * therefore have been started before its index can be used.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/liveops/PostAuthInitialization.h"
#include "tests/base/support/FakeTime.h"

using namespace server;
using base::CancellationSource;
using base::CancellationToken;

namespace {
// ExecuteAsync is told which code to use for a cancelled and for a failed end. ToText prints the
// code's name, so renaming an enumerator changes the texts that the tests expect.
enum class Code { None, Cancelled, Failed };
const base::EnumNames& NamesOf(Code);
ENUM_NAMES(Code, None, Cancelled, Failed)

// Runs a script of answers: '+' usable, '-' unusable, 'r' the network fails, 'c' the caller cancels and the call fails,
// 's' the server cancels, 'l' the caller cancels and the server cancels, 'p' the caller cancels in the pause after the
// call.
std::string Retry(const std::string& script, int attempts, std::function<bool(const std::exception_ptr&)> should = {}) {
  FakeTime time;
  const CancellationSource caller;
  std::string log;
  LiveOpsRetryPolicy policy{.maxAttempts = attempts, .operationLabel = "Sync"};
  policy.shouldRetry = std::move(should);
  // The pause has to outlast the 1000 ms after which 'p' cancels. With 2.0 for attempt 1 the
  // cancellation falls into the pause; a shorter pause would let the next attempt start first.
  policy.delayBeforeAttempt = [](int attempt) { return attempt * 2.0; };
  // Numbers count from 0 and name the attempt that just failed. For "r-+" the attempts 0 and 1
  // fail and attempt 2 is usable, which gives "01 success".
  policy.logRetry = [&](int attempt, const std::exception_ptr&) { log += std::to_string(attempt); };
  const std::function<base::SharedTask<char>(CancellationToken)> attempt =
      [&, at = std::size_t(0)](CancellationToken) mutable -> base::SharedTask<char> {
    // The position lives in the lambda, so each call reads the next character. A loop that makes
    // more calls than the script has characters fails here with std::out_of_range.
    const char what = script.at(at++);
    // The caller cancels before the call fails, so the loop already finds the token cancelled when
    // it looks at the error.
    if (what == 'c' || what == 'l') caller.Cancel();
    if (what == 'p') caller.CancelAfter(1000);
    if (what == 's' || what == 'l') throw base::RpcError(1, "cancelled there");
    if (what == 'c' || what == 'r' || what == 'p') throw base::RpcError(14, "gone");
    co_return what;
  };
  const std::function<bool(const char&)> isSuccess = [](const char& what) { return what == '+'; };
  const auto result = time.Finish(LiveOpsRetry::ExecuteAsync<char, Code>(attempt, policy, caller.Token(), isSuccess,
                                                                         Code::Cancelled, Code::Failed));
  return log + (result.IsSuccess() ? " success" : " " + result.GetError().ToText());
}

TEST(LiveOpsRetry, RetriesUpToTheLimitUnlessCancelled) {
  EXPECT_EQ(Retry("r-+", 3), "01 success");
  // Nothing is logged for the last attempt because no retry follows it: three unusable answers log
  // 0 and 1 only. The message begins with the operation label "Sync".
  EXPECT_EQ(Retry("---", 3), "01 Failed: \"Sync returned an invalid result.\" (LiveOpsInvalidResultException)");
  EXPECT_EQ(Retry("rc+", 3), "0 Cancelled: \"The operation was cancelled.\" (Cancelled)");
  // A cancellation by the server alone is an ordinary failure and is retried. It counts as
  // cancelled only if the caller has cancelled too, as in the next case, which keeps the server's
  // message.
  EXPECT_EQ(Retry("s+", 3), "0 success");
  EXPECT_EQ(Retry("l+", 3), " Cancelled: \"cancelled there\" (RpcError)");
  EXPECT_EQ(Retry("p+", 3), "0 Cancelled: \"cancelled\" (Cancelled)");
  // When shouldRetry refuses, the first error is returned as it is, without a retry number in the
  // log.
  EXPECT_EQ(Retry("r+", 3, [](const auto&) { return false; }), " Failed: \"gone\" (RpcError)");
  EXPECT_THROW(Retry("+", 0), base::ArgumentRangeError);
}

TEST(LiveOpsRetry, DefaultTextsReplaceMissingLabelsAndErrors) {
  FakeTime time;
  const std::function<base::SharedTask<int>(CancellationToken)> attempt =
      [](CancellationToken) -> base::SharedTask<int> { co_return 1; };
  const std::function<bool(const int&)> isSuccess = [](const int&) { return false; };
  // The empty policy has no label, so the message starts with "Operation" instead.
  const auto result =
      time.Finish(LiveOpsRetry::ExecuteAsync<int, Code>(attempt, {}, {}, isSuccess, Code::Cancelled, Code::Failed));
  EXPECT_EQ(result.GetError().Message(), "Operation returned an invalid result.");
  // There is no exception to take a message from, so the text falls back to "cancelled". The token
  // is cancelled from the start, which is what makes this an outcome to map at all.
  const auto gaveUp = LiveOpsCallerCancellation::TryMapCancelledAfterAttemptFailure(
      nullptr, CancellationToken::Cancelled(), "the sync", Code::Cancelled);
  EXPECT_EQ(gaveUp->Message(), "cancelled");
}

// ---- the steps after a sign-in ----

struct Instances : IFeatureInstanceService {
  // By default the request succeeds with an empty list. That is different from a failed request:
  // an empty list clears the player's containers, a failure keeps them.
  ListResult answer = FeatureInstanceListResult();
  // Runs inside the request, before its answer, so a test can change the player while the list is
  // under way.
  std::function<void()> meanwhile = [] {};
  // Thrown out of List, whereas an sdk::Error in `answer` is returned as a value. The tests cover
  // both ways to fail.
  std::exception_ptr fails;
  base::FreeTask<ListResult> List(CancellationToken) override {
    meanwhile();
    if (fails) std::rethrow_exception(fails);
    co_return answer;
  }
  void InvalidateListCache() override {}
};

// Keeps the state that the callbacks of one run share. Each callback adds a word to `log`, so the
// text shows which steps ran and in which order.
struct Feature : IEmptyOnlineSnapshotApplier {
  std::string log;
  bool isCurrent = true, syncs = true, leavesAtBind = false;
  std::exception_ptr bindFails, flushFails;
  // One container is bound from before. When the list can't be fetched, this is what makes a sync
  // still worthwhile.
  std::vector<std::string> bound{"old"};
  base::FreeTask<> ApplyEmptyOnlineSnapshotAsync(CancellationToken) override {
    log += "flush ";
    if (flushFails) std::rethrow_exception(flushFails);
    co_return;
  }
};

const std::exception_ptr timeout = std::make_exception_ptr(base::TimeoutError("late"));

// Runs the steps once for player 7, after `change` has altered the defaults. Returns the words of
// the callbacks, then the status as a number or the type name of the error: two bound containers
// and a good sync give "bind2 sync 0".
std::string Prepare(const std::function<void(Feature&, Instances&, PostAuthInitialization&)>& change) {
  FakeTime time;
  static const sdk::LogCategory log("Test");
  const base::LogCapture quiet;
  const auto feature = std::make_shared<Feature>();
  const auto instances = std::make_shared<Instances>();
  PostAuthInitialization run{.moduleName = "Quests",
                             .featureId = "quest",
                             .userId = "7",
                             .instances = instances,
                             .associations = {},
                             .bind = {},
                             .emptySnapshot = feature,
                             .syncAllAsync = {},
                             .getContainerCount = {},
                             .isCurrentUser = {},
                             .policy = &log};
  run.bind = [feature](std::vector<FeatureInstanceContainerEntry> entries, CancellationToken) -> base::SharedTask<> {
    // Fails before `bound` and `log` are touched, so a failed bind leaves the old container and no
    // word in the text.
    if (feature->bindFails) std::rethrow_exception(feature->bindFails);
    feature->bound = FeatureInstanceContainerFilter::ContainerIds(entries);
    feature->log += "bind" + std::to_string(entries.size()) + " ";
    if (feature->leavesAtBind) feature->isCurrent = false;
    co_return;
  };
  run.syncAllAsync = [feature](CancellationToken) -> base::SharedTask<bool> {
    feature->log += "sync ";
    co_return feature->syncs;
  };
  run.getContainerCount = [feature] { return static_cast<int>(feature->bound.size()); };
  run.isCurrentUser = [feature] { return feature->isCurrent; };
  // Comes after the defaults are filled in, so a test can replace or remove each of them.
  change(*feature, *instances, run);
  const auto running = PostAuthInitializationHelper::RunAsync(run, {});
  // Waits for the end without throwing the run's own error, which the next line turns into text.
  time.Finish(base::Settled(running));
  return feature->log + (running.HasSucceeded() ? std::to_string(static_cast<int>(running.Result()))
                                                : base::TypeNameOf(running.Failure()));
}

TEST(PostAuthInitialization, ReturnsTheStatusForEachOutcome) {
  const auto has = [](Instances& instances) {
    FeatureInstanceListResult list;
    list.PermanentInstances = {{"quest", "a", "", {}}, {"quest", "b", "", {}}};
    instances.answer = list;
  };
  const auto fails = [](FeatureInstanceError code, std::exception_ptr why) {
    return [=](Feature&, Instances& instances, auto&) { instances.answer = sdk::Error(code, "no", why); };
  };
  // In these cases 0 follows a good sync, 1 an empty list, 2 a step that failed, and 4 a change of
  // the player.
  EXPECT_EQ(Prepare([&](auto&, auto& i, auto&) { has(i); }), "bind2 sync 0");
  EXPECT_EQ(Prepare([&](auto& f, auto& i, auto&) { has(i), f.syncs = false; }), "bind2 sync 2");
  EXPECT_EQ(Prepare([&](auto& f, auto& i, auto&) { has(i), f.bindFails = timeout; }), "2");
  // The player changes while the list is requested, so the two entries that arrive are not bound.
  EXPECT_EQ(Prepare([&](auto& f, auto& i, auto&) { has(i), i.meanwhile = [&] { f.isCurrent = false; }; }), "4");
  EXPECT_EQ(Prepare([](auto&, auto&, auto&) {}), "bind0 flush 1");
  // The failed flush is attempted, as the log shows, but it does not change the status: the
  // containers were already unbound.
  EXPECT_EQ(Prepare([](auto& f, auto&, auto&) { f.flushFails = timeout; }), "bind0 flush 1");
  // The data belongs to the next player.
  EXPECT_EQ(Prepare([](auto& f, auto&, auto&) { f.leavesAtBind = true; }), "bind0 4");
  EXPECT_EQ(Prepare([](auto& f, auto&, auto&) { f.bindFails = timeout; }), "2");
  // Without a list the run syncs the container bound earlier. The status is 2 although that sync
  // succeeds, because the list itself is still missing.
  EXPECT_EQ(Prepare([](auto&, auto&, auto& run) { run.instances = nullptr; }), "sync 2");
  EXPECT_EQ(Prepare([](auto&, auto& i, auto&) { i.fails = timeout; }), "sync 2");
  // A timeout is absorbed into a status, but a FormatError leaves the run as an exception and no
  // sync follows.
  EXPECT_EQ(Prepare([](auto&, auto& i, auto&) { i.fails = std::make_exception_ptr(base::FormatError("")); }),
            "FormatError");
  EXPECT_EQ(Prepare([&](auto&, auto& i, auto& run) {
              has(i);
              // Without co_return this lambda is no coroutine, so it throws during the call and
              // not through its task. Both ways must end in the same status.
              run.bind = [](auto, auto) -> base::SharedTask<> { throw base::IoError("no coroutine"); };
            }),
            "2");
  EXPECT_EQ(Prepare([](auto&, auto&, auto& run) { run.userId = " "; }), "ArgumentError");
  EXPECT_EQ(Prepare([](auto&, auto&, auto& run) { run.featureId = " "; }), "ArgumentError");
  EXPECT_EQ(Prepare([](auto&, auto&, auto& run) { run.bind = {}; }), "ArgumentNullError");
  EXPECT_EQ(Prepare(fails(FeatureInstanceError::RequestFailed, timeout)), "sync 2");
  // The list fails and nothing is bound from before. Only then does bindKept appear in the log,
  // ahead of the sync.
  const auto isOffline = [&](Feature& feature, Instances& instances, auto& run) {
    fails(FeatureInstanceError::RequestFailed, timeout)(feature, instances, run);
    feature.bound.clear();
    run.bindKept = [&feature](CancellationToken) -> base::SharedTask<> {
      feature.bound = {"kept"};
      feature.log += "kept ";
      if (feature.leavesAtBind) feature.isCurrent = false;
      co_return;
    };
  };
  EXPECT_EQ(Prepare(isOffline), "kept sync 2");
  // The player is checked again after bindKept, so the sync is left out if the player changed in
  // the meantime.
  EXPECT_EQ(Prepare([&](auto& f, auto& i, auto& run) { isOffline(f, i, run), f.leavesAtBind = true; }), "kept 4");
  // NotReady and Cancelled end the run with an exception, unlike RequestFailed, which falls back
  // to the containers at hand.
  EXPECT_EQ(Prepare(fails(FeatureInstanceError::NotReady, nullptr)), "InvalidOperation");
  EXPECT_EQ(Prepare(fails(FeatureInstanceError::Cancelled, nullptr)), "Cancelled");
}

// ---- one run for each sign-in ----

struct Coordinator : testing::Test {
  using Run = base::SharedCompletion<PostAuthInitStatus>;
  Coordinator() { coordinator->SetAutoInitializeOnAuth(true); }
  // Returns the open task instead of waiting, since a run ends only when the test ends it. Pass(0)
  // lets waiting work proceed without moving the clock.
  base::SharedTask<> Start(const std::string& userId, CancellationToken token = {}) {
    const auto task = coordinator->RunOrJoinAsync(userId, token);
    time.Pass(0);
    return task;
  }
  void End(std::size_t run) {
    runs.at(run).TrySucceed(PostAuthInitStatus::Ready);
    time.Pass(0);
  }
  FakeTime time;
  std::vector<Run> runs;
  // Its lambda uses `runs`. Members are destroyed in reverse order, so the coordinator's handle
  // goes before the list.
  const std::shared_ptr<PostAuthInitCoordinator> coordinator = std::make_shared<PostAuthInitCoordinator>(
      [this](std::string, CancellationToken) { return runs.emplace_back().Task(); });
};

TEST_F(Coordinator, CallsForOnePlayerJoinOneRunAndLateRunsAreIgnored) {
  const CancellationSource first, second;
  EXPECT_TRUE(coordinator->OnSignIn("a", first.Token()));
  const auto one = Start("a", first.Token()), two = Start("a", first.Token());
  EXPECT_EQ(runs.size(), 1u);
  EXPECT_EQ(one, two);
  EXPECT_TRUE(coordinator->OnSignIn("b", second.Token()));
  // Player "b" has signed in by now. The callers of the old run still get their end, but no result
  // is stored for "a".
  End(0);
  EXPECT_TRUE(one.HasSucceeded() && two.HasSucceeded());
  EXPECT_FALSE(coordinator->ResultFor("a"));
  const auto three = Start("b", second.Token());
  End(1);
  EXPECT_TRUE(coordinator->IsReadyFor("b"));
  EXPECT_TRUE(coordinator->OnSignIn("b", second.Token()));  // the same session
  EXPECT_TRUE(coordinator->IsReadyFor("b"));
  EXPECT_TRUE(coordinator->OnSignIn("b", first.Token()));  // the same player with another session
  EXPECT_FALSE(coordinator->IsReadyFor("b"));
  EXPECT_THROW(time.Finish(coordinator->RunOrJoinAsync("", {})), base::ArgumentError);
}

TEST_F(Coordinator, TheResultOfTheLatestRunIsUsed) {
  using enum PostAuthInitStatus;
  const CancellationSource first, second;
  const auto one = Start("a", first.Token());
  first.Cancel();  // other calls do not join a cancelled run
  const auto two = Start("a", second.Token());
  ASSERT_EQ(runs.size(), 2u);
  End(1);
  // The older run ends after the newer one. Its cancellation reaches its own caller but must not
  // replace the Ready result of run 1.
  runs[0].TryCancel();
  time.Pass(0);
  EXPECT_TRUE(one.WasCancelled() && coordinator->IsReadyFor("a"));

  // Run 2 has a token that its caller cancels below, while run 3 has none. Both tasks end as
  // cancelled, yet only "a" is recorded as Cancelled.
  const auto given = Start("a", second.Token()), other = Start("b");
  second.Cancel();
  for (const Run& run : {runs.at(2), runs.at(3)}) run.TryCancel();
  time.Pass(0);
  EXPECT_TRUE(given.WasCancelled() && other.WasCancelled());
  EXPECT_EQ(coordinator->ResultFor("a")->ToText(), "Cancelled (a)");
  EXPECT_EQ(coordinator->ResultFor("b")->ToText(), "Failed (b): cancelled")
      << "a run that was not cancelled by its caller must count as failed";
}

TEST_F(Coordinator, ASequenceThatThrowsIsReportedAsFailed) {
  const auto broken = std::make_shared<PostAuthInitCoordinator>(
      [](std::string, CancellationToken) -> base::SharedTask<PostAuthInitStatus> { throw base::IoError("no disk"); });
  // The sequence throws before it returns a task. The caller gets the error itself, and the
  // coordinator still stores it as a failed result.
  EXPECT_THROW(time.Finish(broken->RunOrJoinAsync("a", {})), base::IoError);
  EXPECT_EQ(broken->ResultFor("a")->ToText(), "Failed (a): no disk");
  EXPECT_THROW(time.Finish(broken->RunOrJoinAsync(" ", {})), base::ArgumentError);
}

TEST_F(Coordinator, RunsAgainAfterAResetOfTheData) {
  const CancellationSource session;
  coordinator->OnSignIn("a", session.Token());
  const auto before = Start("a", session.Token());
  // The data is reset while run 0 is open. That run may have used the old data, so its success
  // does not count, and run 1 has to follow before the player is ready.
  const auto reset = coordinator->OnLocalDataResetAsync("a");
  time.Pass(0);
  End(0);
  EXPECT_FALSE(coordinator->IsReadyFor("a"));
  ASSERT_EQ(runs.size(), 2u);
  End(1);
  EXPECT_TRUE(coordinator->IsReadyFor("a"));
  EXPECT_TRUE(reset.HasSucceeded());

  const base::SharedTask<> last = Start("a", session.Token()), joined = coordinator->OnLocalDataResetAsync("a");
  time.Pass(0);
  // The reset requested during run 2 would need another run, which Reset cancels. Both tasks must
  // still end, or their callers would wait forever.
  coordinator->Reset();
  End(2);
  EXPECT_TRUE(last.HasSucceeded() && joined.HasSucceeded());
  EXPECT_EQ(runs.size(), 3u) << "after Reset, no run may start";
  EXPECT_FALSE(coordinator->ResultFor("a"));
  EXPECT_FALSE(coordinator->OnSignIn("a", session.Token()));
}

TEST_F(Coordinator, AResetBeforeOnSignInBelongsToTheAnnouncedSession) {
  const base::LogCapture log;
  const CancellationSource announced, next;
  base::CancellationRegistration broken;
  const auto early = std::make_shared<PostAuthInitCoordinator>(
      [&](std::string, CancellationToken token) {
        // The registration is kept outside the lambda so that it outlives the call. Its callback
        // throws when the session is cancelled, to show that the coordinator logs this and carries
        // on.
        broken = token.OnCancelled([] { throw base::IoError("no disk"); });
        // A copy shares its state with the element in `runs`, so a cancellation through the token
        // is visible in runs[1] later.
        const Run run = runs.emplace_back();
        run.CancelWith(token);
        return run.Task();
      },
      [&](const std::string& userId) { return userId == "a" ? std::optional(announced.Token()) : std::nullopt; });
  time.Finish(early->OnLocalDataResetAsync("a"));
  EXPECT_TRUE(runs.empty()) << "without SetAutoInitializeOnAuth, the game starts the runs itself";
  early->SetAutoInitializeOnAuth(true);
  // No sign-in has been reported yet, so the run belongs to the token that the second constructor
  // argument supplies. OnSignIn with that same token then keeps the run instead of starting over.
  const auto reset = early->OnLocalDataResetAsync("a");
  time.Pass(0);
  ASSERT_EQ(runs.size(), 1u);
  EXPECT_TRUE(early->OnSignIn("a", announced.Token()));  // the same session
  End(0);
  EXPECT_TRUE(reset.HasSucceeded() && early->IsReadyFor("a"));

  const auto stranger = early->OnLocalDataResetAsync("b");  // this player's session was not announced
  time.Pass(0);
  ASSERT_EQ(runs.size(), 2u);
  // The sign-in of "c" cancels the open run of "b". The waiting reset still succeeds, and no
  // result is left for "b".
  early->OnSignIn("c", next.Token());
  time.Pass(0);
  EXPECT_TRUE(stranger.HasSucceeded() && runs[1].Task().WasCancelled());
  EXPECT_FALSE(early->ResultFor("b"));
  EXPECT_TRUE(log.Has("A post-auth run's cancellation callback threw: ")) << log.text;
}
}  // namespace
