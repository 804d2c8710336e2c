/*
 * Checks how feature containers are mapped to instance ids, and how the list of instances is
 * requested, cached and retried. The first test works on plain values; the others share a fixture
 * whose client talks to a scripted standIn under a clock that the test moves by hand. A request
 * goes from the registered service through the client to the standIn, and comes back as the first
 * instance id or the name of an error code. Tests connect, then sign in, before they expect a
 * list. Faults are queued before the request they are meant to hit, and the number of calls that
 * arrived shows whether an answer came from the cache.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/FeatureInstanceModule.h"
#include "server/liveops/FeatureInstanceService.h"
#include "server/wire/feature_instance.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto method = "nakama.api.FeatureInstanceService/FeatureInstanceList";
using Entries = std::vector<FeatureInstanceContainerEntry>;

FeatureInstance Instance(std::string feature, std::string container, std::string id) {
  FeatureInstance instance;
  instance.FeatureId = std::move(feature);
  instance.ContainerId = std::move(container);
  instance.InstanceId = std::move(id);
  instance.State = FeatureState::Running;
  return instance;
}

// The feature id is matched with case, so "Quest" drops out, and so does the instance with an
// empty container. Permanent entries follow the ordinary ones, use the container id as instance id
// and have no StateKind, which the string shows as an exclamation mark.
TEST(FeatureInstances, MapContainersOfAFeatureToTheirInstances) {
  const FeatureInstanceListResult list{.Instances = {Instance("quest", "a", "1"), Instance("Quest", "b", "2"),
                                                     Instance("quest", "", "3"), Instance("quest", "a", "4")},
                                       .PermanentInstances = {{"quest", "a", "", {}}, {"quest", "c", "", {}}}};
  const Entries entries = FeatureInstanceContainerFilter::Enumerate(list, "quest");
  std::string seen;
  for (const auto& entry : entries) seen += entry.ContainerId + entry.InstanceId + (entry.StateKind ? "." : "! ");
  EXPECT_EQ(seen, "a1.a4.aa! cc! ");

  FeatureInstanceAssociationCache cache;
  cache.UpdateFromList(entries);
  // Container "a" occurs three times, with ids 1, 4 and, from the permanent entry, "a". The later
  // ordinary instance replaces the earlier one, but the permanent entry does not replace either.
  // Container "c" has just its permanent entry, so it maps to itself.
  EXPECT_EQ(cache.TryGetInstanceId("a"), "4");
  EXPECT_EQ(cache.TryGetInstanceId("c"), "c");
  EXPECT_FALSE(cache.TryGetInstanceId(""));
  // An update replaces the whole mapping instead of merging into it, so an empty list clears it.
  cache.UpdateFromList({});
  EXPECT_FALSE(cache.TryGetInstanceId("a"));
}

struct FeatureInstanceList : testing::Test {
  FeatureInstanceList() {
    // The answer carries the id of the user who asked, so a list kept from another player would
    // show up in the result.
    client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(method, [](const auto&, auto& who) {
      api::FeatureInstanceListResp answer;
      answer.add_instances()->set_instance_id("of " + who.userId);
      return answer;
    });
    client.StartFeatureInstances();
  }
  // Shutdown has to finish in the destructor body, while the clock that drives it and the client
  // are still alive; members are destroyed after the body.
  ~FeatureInstanceList() override { time.WaitFor(FeatureInstanceModule::Shutdown()); }
  // Looks the service up on every call, so it also works after the module has been restarted and
  // registered a new one. Reading the front element relies on the standIn putting an instance in
  // each answer.
  std::string List(base::CancellationToken token = {}) {
    const auto service = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
    const auto list = time.Finish(service->List(token));
    return list.IsSuccess() ? list.Value().Instances.front().InstanceId : base::NameOf(list.GetError().GetCode());
  }
  std::size_t Calls() const { return client.standIn->WasAsked(method).size(); }
  // Declared first, so it is built before the client and destroyed after it.
  base::LogCapture log;
  FakeTime time;
  TestClient client;
};

TEST_F(FeatureInstanceList, IsRequestedOncePerSignIn) {
  EXPECT_EQ(List(), "NotReady");
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  EXPECT_EQ(List() + List(), "of 7of 7");
  EXPECT_EQ(Calls(), 1u);
  // Signing in again drops the cached list even when the user is the same, hence the second call.
  time.Finish(client.player->SignIn("7"));
  EXPECT_EQ(List(), "of 7");
  EXPECT_EQ(Calls(), 2u);
  time.Finish(client.player->SignIn("8"));
  EXPECT_EQ(List(), "of 8");
}

TEST_F(FeatureInstanceList, IsRequestedAgainAfterARestartOfTheModule) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  EXPECT_EQ(List(), "of 7");
  time.WaitFor(FeatureInstanceModule::Shutdown());
  // Shutdown must take its handler off the player, which outlives the module here; otherwise the
  // restart would leave two of them.
  EXPECT_TRUE(client.player->OnPostAuthentication().Handlers().empty());
  time.WaitFor(client.server->ShutdownAsync());
  client.StartFeatureInstances();
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  EXPECT_EQ(List(), "of 7");
  EXPECT_EQ(Calls(), 2u);
}

TEST_F(FeatureInstanceList, ConcurrentRequestsShareACallUntilTheCacheIsInvalidated) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  const auto service = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
  client.standIn->Next(method, Fault::Slow(5));
  const auto one = service->List(), two = service->List();
  time.Pass(1);
  EXPECT_EQ(Calls(), 1u);
  // The call in flight still completes for its two waiters, but its answer must not fill the cache
  // that was just invalidated.
  service->InvalidateListCache();
  client.standIn->Next(method, Fault::Slow(20));
  const auto later = service->List();
  EXPECT_TRUE(time.Finish(one).IsSuccess() && time.Finish(two).IsSuccess());
  // The second call is slower, 20 against 5. If the first answer had been cached, this would
  // return at once and the later request would still be pending on the next line.
  EXPECT_EQ(List(), "of 7");  // not the answer to the earlier call
  EXPECT_TRUE(later.HasEnded());
  EXPECT_EQ(Calls(), 2u);
}

TEST_F(FeatureInstanceList, ExceptionsBecomeFailedResults) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  const auto instances = client.server->GetClient<IFeatureInstanceClient>();
  // Throws while the service is preparing the request, after the user client has reported that it
  // is ready. The error text keeps both the message and the exception type.
  struct Broken : IUserClient {
    bool IsReady() const override { return true; }
    std::string UserId() const override { throw base::InvalidOperation("no session"); }
  };
  const auto broken = std::make_shared<Broken>();
  const auto service = std::make_shared<FeatureInstanceService>(instances, broken);
  EXPECT_EQ(time.Finish(service->List()).GetError().ToText(), "RequestFailed: \"no session\" (InvalidOperation)");
  EXPECT_THROW(FeatureInstanceService(nullptr, broken), base::ArgumentNullError);

  struct Throwing : IFeatureInstanceClient {
    bool IsReady() const override { return true; }
    // Not a coroutine, so the exception leaves the call itself before any task exists to carry it.
    base::FreeTask<FeatureInstanceListResult> List(base::CancellationToken) override {
      throw base::InvalidOperation("gone");
    }
  };
  const auto users = client.server->GetClient<IUserClient>();
  const auto asking = std::make_shared<FeatureInstanceService>(std::make_shared<Throwing>(), users);
  EXPECT_EQ(time.Finish(asking->List()).GetError().GetCode(), FeatureInstanceError::RequestFailed);
}

TEST_F(FeatureInstanceList, ALogSubscriberMayRequestTheList) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  const auto diagnostics = std::make_shared<sdk::DiagnosticsService>();
  sdk::MorvikTevlaServices::Add<sdk::DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  const auto service = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
  base::SharedTask<IFeatureInstanceService::ListResult> asked;
  // Calls back into the service from inside its own logging, so the service must be able to take a
  // new request at that point.
  diagnostics->OnLogReceivedEvent.Add("", [&](const std::string& line, const std::string&, base::LogLevel) {
    if (line.find("degraded") != std::string::npos) asked = service->List();
  });
  client.standIn->Next(method, Fault::Refuse(StatusCode::Internal), 2);
  EXPECT_EQ(List(), "RequestFailed");
  EXPECT_EQ(List(), "of 7");
  ASSERT_TRUE(asked);
  EXPECT_TRUE(time.Finish(asked).IsSuccess());
  EXPECT_EQ(Calls(), 3u) << "two requests at the same time must share one call";
  sdk::MorvikTevlaServices::Remove<sdk::DiagnosticsService>();
}

// The old request belongs to the session before the second sign-in. Its failure must not count
// towards the degraded state, so the next list succeeds without that log line.
TEST_F(FeatureInstanceList, AFailureFromBeforeTheSignInIsNotCounted) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  client.standIn->Next(method, Fault::Slow(1000), 2);
  const auto old = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>()->List();
  time.Pass(1);
  time.Finish(client.player->SignIn("7"));
  EXPECT_FALSE(time.Finish(old).IsSuccess());
  EXPECT_EQ(List(), "of 7");
  EXPECT_FALSE(log.Has("degraded"));
}

TEST_F(FeatureInstanceList, AFailedRequestIsRepeatedOnce) {
  client.Connect();
  time.Finish(client.player->SignIn("7"));
  client.standIn->Next(method, Fault::Refuse(StatusCode::Internal), 3);
  EXPECT_EQ(List(), "RequestFailed");
  // One failed request is reported to the caller without the degraded line; it appears during the
  // following request, which recovers by itself.
  EXPECT_FALSE(log.Has("degraded"));
  EXPECT_EQ(List(), "of 7");
  EXPECT_TRUE(log.Has("degraded") && log.Has("retry succeeded"));
  // Without this the cached list would answer, and the cancellation would have nothing to
  // interrupt.
  sdk::MorvikTevlaServices::Get<IFeatureInstanceService>()->InvalidateListCache();
  client.standIn->Next(method, Fault::Slow(10));
  const base::CancellationSource caller;
  caller.CancelAfter(1000);
  EXPECT_EQ(List(caller.Token()), "Cancelled");
}
}  // namespace
