// The single connection, when several callers connect, also to another server, or while it shuts down.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "server/core/calls/ConnectivityAwaiter.h"
#include "server/core/calls/InFlightTaskGuard.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/GrpcPostcardsClient.h"
#include "tests/server/support/TestClient.h"

using namespace server;

namespace {

// Takes a second to become ready.
struct SlowClient : INakamaClient, IInitializableAsync {
  bool IsReady() const override { return isReady; }
  base::SharedTask<> InitializeAsync(std::shared_ptr<INakamaServer>) override {
    ++starts;
    co_await base::Delay(1000);
    isReady = true;
  }
  bool isReady = false;
  int starts = 0;
};

struct Connecting : testing::Test {
  Connecting() { client.server->RegisterClient<SlowClient>(slow); }
  base::SharedTask<> Connect(const char* url) {
    return client.server->InitializeAsync({.host = url, .serverKey = "key"});
  }
  FakeTime time;
  const std::shared_ptr<SlowClient> slow = std::make_shared<SlowClient>();
  TestClient client;
  const base::LogCapture log;
};

TEST_F(Connecting, CallsToTheSameServerShareAConnectionAndAnotherReplacesIt) {
  const auto first = Connect("a"), joined = Connect("a");
  EXPECT_EQ(first, joined);
  time.Pass(0.5);
  const auto other = Connect("b");
  time.Pass(0);
  EXPECT_TRUE(first.WasCancelled());
  time.Finish(other);
  EXPECT_TRUE(client.server->Channel());
  time.Finish(Connect("c"));
  EXPECT_TRUE(log.Has("Server already initialized"));
  EXPECT_EQ(slow->starts, 2);
  EXPECT_THROW((void)Connect(""), base::ArgumentError);
}

TEST_F(Connecting, AShutdownCancelsConnectingAndAllowsANewConnection) {
  const auto first = Connect("a");
  time.Pass(0.5);
  const auto down = client.server->ShutdownAsync();
  time.WaitFor(down);
  EXPECT_TRUE(first.WasCancelled());
  EXPECT_FALSE(client.server->Channel());
  EXPECT_EQ(client.server->TryGetClient<SlowClient>(), nullptr);
  time.Finish(Connect("a"));
  EXPECT_TRUE(client.server->Channel());
}

TEST_F(Connecting, ATypedClientFailsWhileThereIsNoConnection) {
  const auto postcards = std::make_shared<GrpcPostcardsClient>();
  int told = 0;
  postcards->OnIsReadyEvent.Add("broken", [] { throw std::runtime_error("no"); });
  postcards->OnIsReadyEvent.Add("test", [&] { ++told; });
  EXPECT_FALSE(postcards->IsReady());
  EXPECT_THROW(postcards->GrpcClient(), base::RpcError);
  postcards->Initialize(client.server);
  EXPECT_TRUE(postcards->IsReady());
  EXPECT_TRUE(log.Has("NakamaLogger.Server: OnIsReadyEvent subscriber threw"));
  const auto early = postcards->ListAsync(1);
  time.WaitFor(base::Settled(early));
  EXPECT_EQ(base::MessageOf(early.Failure()),
            "Nakama server channel unavailable: server not initialized or shut down.");
  time.Finish(Connect("a"));
  EXPECT_THROW(postcards->GrpcClient(), base::RpcError);
  postcards->Initialize(client.server);
  EXPECT_EQ(postcards->GrpcClient(), client.server->Channel());
  EXPECT_EQ(told, 1);
  time.Finish(client.server->ShutdownAsync());
  EXPECT_THROW(time.Finish(postcards->ListAsync(1)), base::Cancelled)
      << "after a shutdown, the call must be cancelled, so that no caller repeats it";
}

TEST_F(Connecting, AClientThatFailsToInitializeDoesNotStopOthers) {
  struct Broken : INakamaClient, IInitializable {
    bool IsReady() const override { return false; }
    void Initialize(const std::shared_ptr<INakamaServer>&) override { throw std::runtime_error("no"); }
  };
  struct Forgetful : INakamaClient, IInitializableAsync {
    bool IsReady() const override { return false; }
    base::SharedTask<> InitializeAsync(std::shared_ptr<INakamaServer>) override { return {}; }
  };
  client.server->RegisterClient<Broken>(std::make_shared<Broken>());
  client.server->RegisterClient<Forgetful>(std::make_shared<Forgetful>());
  time.Finish(Connect("a"));
  EXPECT_TRUE(slow->isReady);
  EXPECT_TRUE(log.Has("Failed to initialize client Forgetful"));
  EXPECT_TRUE(log.Has("Failed to initialize some clients"));
}

TEST_F(Connecting, TheLastAddedInterceptorGetsACallFirst) {
  struct Named : ICallInterceptor {
    Named(char name, std::shared_ptr<std::string> seen) : name(name), seen(std::move(seen)) {}
    void Start() override { *seen += name; }
    void Stop() override { *seen += name; }
    std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                     const std::shared_ptr<ICallInvoker>& next) override {
      *seen += name;
      return next->Start(std::move(context), std::move(request));
    }
    const char name;
    const std::shared_ptr<std::string> seen;
  };
  const auto seen = std::make_shared<std::string>();  // the client lives longer than the test
  for (const char name : {'a', 'b', 'c'}) client.server->AddInterceptor(std::make_shared<Named>(name, seen));
  time.Finish(Connect("a"));
  EXPECT_EQ(std::exchange(*seen, ""), "abc");
  client.server->Channel()->Start({"nakama.api.Postcards", "List"}, std::make_shared<const std::string>());
  EXPECT_EQ(std::exchange(*seen, ""), "cba");
  time.Finish(client.server->ShutdownAsync());
  EXPECT_EQ(*seen, "abc");
  EXPECT_THROW(client.server->AddInterceptor(nullptr), base::ArgumentNullError);
}

TEST_F(Connecting, MetadataOfACallContainItsAuthorization) {
  time.Finish(Connect("a"));
  const auto signedBy = [](const Metadata& metadata) {
    std::string keys;
    for (const auto& [key, value] : metadata.Entries()) keys += key + " ";
    const std::string* authorization = metadata.Find("authorization");
    EXPECT_EQ(keys, std::string(authorization ? "authorization " : "") + "version platform sentat ");
    EXPECT_EQ(*metadata.Find("sentat"), std::to_string(base::Date::UtcNow().UnixSeconds()));
    return authorization ? *authorization : "nobody";
  };
  EXPECT_EQ(signedBy(client.server->GetServerMetadata()), "Basic a2V5Og==");  // "key:"
  EXPECT_EQ(signedBy(client.server->GetUserMetadata()), "nobody");
  time.Finish(client.player->SignIn("7"));
  EXPECT_EQ(signedBy(client.server->GetUserMetadata()), "Bearer " + client.player->AuthToken());
  EXPECT_EQ(signedBy(client.server->GetUserMetadata("next")), "Bearer next");
  EXPECT_EQ(signedBy(client.server->GetUserMetadata("")), "nobody");
}

TEST_F(Connecting, AClientIsReplacedOnlyOnRequest) {
  const auto other = std::make_shared<SlowClient>();
  const auto problem = [](const auto& call) -> std::string {
    try {
      call();
    } catch (const base::InvalidOperation& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(problem([&] { client.server->RegisterClient<SlowClient>(other); }),
            "Client of type SlowClient is already registered. Use replace=true to override.");
  EXPECT_EQ(client.server->GetClient<SlowClient>(), slow);
  client.server->RegisterClient<SlowClient>(other, true);
  EXPECT_EQ(client.server->GetClient<SlowClient>(), other);
  EXPECT_TRUE(client.server->UnregisterClient<SlowClient>());
  EXPECT_FALSE(client.server->UnregisterClient<SlowClient>());
  EXPECT_EQ(problem([&] { (void)client.server->GetClient<SlowClient>(); }), "No client registered for type SlowClient");
}

TEST_F(Connecting, ClientsAreOrderedByTheirRegistration) {
  struct One : SlowClient {};
  struct Other : SlowClient {};
  const auto one = std::make_shared<One>();
  const auto other = std::make_shared<Other>();
  client.server->RegisterClient<One>(one);
  client.server->RegisterClient<Other>(other);
  EXPECT_THAT(client.server->GetClients(), testing::ElementsAre(slow, one, other));
  client.server->UnregisterClient<One>();
  client.server->RegisterClient<One>(one);
  EXPECT_THAT(client.server->GetClients(), testing::ElementsAre(slow, other, one));
}

TEST_F(Connecting, WaitingForTheNetworkEndsWithAConnectionOrATimeout) {
  struct Connectivity : sdk::IConnectivityService {
    sdk::NetworkState CurrentState() const override { return state; }
    void StartMonitoring() override {}
    void StopMonitoring() override {}
    sdk::NetworkState state = sdk::NetworkState::Disconnected;
  };
  const auto network = std::make_shared<Connectivity>();
  const auto ends = ConnectivityAwaiter::WaitForConnectedAsync(network, 5000);
  network->OnConnectivityChanged.Raise(sdk::NetworkState::Disconnected);
  time.Pass(4);
  EXPECT_FALSE(ends.HasEnded());
  network->OnConnectivityChanged.Raise(sdk::NetworkState::Connected);
  time.Pass(0);
  EXPECT_TRUE(ends.HasSucceeded());
  const auto late = ConnectivityAwaiter::WaitForConnectedAsync(network, 5000);
  time.Pass(5);
  EXPECT_TRUE(late.HasSucceeded());
  const auto pause = ConnectivityAwaiter::PauseAsync(network, 2000, 5000, {});
  base::Date::Pretend(base::Date::UtcNow().AddSeconds(-86400));  // by the player
  time.Pass(4);
  EXPECT_FALSE(pause.HasEnded());
  time.Pass(2);
  EXPECT_TRUE(pause.HasSucceeded());
  const base::CancellationSource stop;
  const auto cancelled = ConnectivityAwaiter::WaitForConnectedAsync(network, 5000, stop.Token());
  stop.Cancel();
  time.Pass(0);
  EXPECT_TRUE(cancelled.WasCancelled());
  EXPECT_TRUE(network->OnConnectivityChanged.Handlers().empty());
}

TEST_F(Connecting, RunOrJoinSharesWorkWhileTheSessionLasts) {
  InFlightTaskGuard guard;
  int starts = 0;
  const auto work = [&]() -> base::SharedTask<> {
    ++starts;
    return base::Delay(1000);
  };
  const base::CancellationSource session;
  const auto first = guard.RunOrJoin("7", {}, work), second = guard.RunOrJoin("7", session.Token(), work);
  EXPECT_EQ(first, second);
  EXPECT_EQ(starts, 0);  // the caller continues first
  session.Cancel();
  const auto third = guard.RunOrJoin("7", {}, work);
  EXPECT_FALSE(first == third);
  time.Finish(third);
  EXPECT_EQ(starts, 2);
  const auto broken = guard.RunOrJoin("7", {}, [] { return base::SharedTask<>(); });
  time.Pass(0);
  EXPECT_TRUE(broken.HasFailed());
}

}  // namespace
