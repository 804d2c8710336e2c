// The presence stream over a real connection.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "base/Time.h"
#include "server/core/calls/GrpcChannelFactory.h"
#include "server/core/calls/InFlightRequestGate.h"
#include "server/presence/GrpcPresenceClient.h"
#include "server/presence/PresenceService.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/TestClient.h"

using namespace server;

namespace {
// Polls every 5 ms for up to 20 s and returns as soon as the condition holds. The condition is
// evaluated once more at the end, so a change during the last sleep still counts. It runs on the
// test's thread while other threads work, so it may read only what can be read concurrently.
template <class Condition>
bool Soon(Condition condition) {
  for (const double end = base::Uptime() + 20; !condition() && base::Uptime() < end;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  return condition();
}

// The test raises the events.
struct ApiEvents : INakamaApiEvents {
  base::SharedEvent<OnPostAuthenticationDelegate>& OnPostAuthentication() override { return onPost; }
  base::SharedEvent<OnAuthenticationCompletedDelegate>& OnAuthenticationCompleted() override { return onCompleted; }
  base::SharedEvent<OnAuthenticationFailedDelegate>& OnAuthenticationFailed() override { return onFailed; }
  base::SharedEvent<OnPreLogoutDelegate>& OnPreLogout() override { return onPreLogout; }
  base::SharedEvent<OnLogoutDelegate>& OnLogout() override { return onLogout; }
  base::SharedEvent<OnClearLocalDataDelegate>& OnClearLocalData() override { return onClear; }
  base::SharedEvent<OnPostAuthenticationDelegate> onPost{""};
  base::SharedEvent<OnAuthenticationCompletedDelegate> onCompleted{""};
  base::SharedEvent<OnAuthenticationFailedDelegate> onFailed{""};
  base::SharedEvent<OnPreLogoutDelegate> onPreLogout{""};
  base::SharedEvent<OnLogoutDelegate> onLogout{""}, onClear{""};
};

struct PresenceStream : testing::Test {
  void SetUp() override {
    const auto grpc = std::make_shared<GrpcPresenceClient>();
    client.server->RegisterClient<IPresenceClient>(grpc);
    client.Connect(network.Url());
    // The connection belongs to player 7 from here on. The service learns of a player only when a
    // test raises an event, and the ids in those events may differ from 7.
    ASSERT_TRUE(client.player->SignIn("7").WaitHere(20));
    const auto settings = std::make_shared<NakamaSettingsAsset>();
    settings->enableAutoPresence = true;
    settings->presenceMode = PresenceMode::Stream;
    service = PresenceService::Create({.client = grpc,
                                       .identityService = std::make_shared<TestIdentity>(),
                                       .apiEvents = events,
                                       .settings = settings});
  }

  const base::LogCapture log;
  TestClient client{std::make_shared<GrpcChannelFactory>()};
  StandInPresence presence{client.standIn};
  const StandInNetwork network{client.standIn};
  const std::shared_ptr<ApiEvents> events = std::make_shared<ApiEvents>();
  std::shared_ptr<PresenceService> service;
};

TEST_F(PresenceStream, SendsAndReceivesPresenceReconnectsAndAcceptsARefusal) {
  presence.SetFriend("anna", 1);
  const auto seen = [&] { return presence.Seen("7"); };
  const auto friends = service->FriendsPresence();
  events->OnAuthenticationCompleted().Raise("7", false);
  EXPECT_TRUE(Soon([&] { return friends->Friends().contains("anna"); }));
  ASSERT_TRUE(Soon([&] { return !seen().empty(); }));
  EXPECT_EQ(seen().front(), "Online");
  EXPECT_TRUE(InFlightRequestGate::Process().HasOpenLongLived())
      << "the stream must count as long-lived, otherwise the end of the program would wait for it";
  presence.CutStreams();
  // Waiting for zero streams first shows that the cut has taken effect. Without this step, the
  // next wait for one open stream could be satisfied by the old stream.
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 0; }));
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 1 && friends->IsLive(); }));
  // The refusal is queued before the cut, so that the reconnection caused by the cut meets it. A
  // refused permission makes the service change to heartbeats, whereas the plain cut above led to
  // a new stream.
  client.standIn->Next("nakama.api.Presence/PresenceStreamConnect", Fault::Refuse(StatusCode::PermissionDenied));
  presence.CutStreams();
  EXPECT_TRUE(Soon([&] { return service->DebugView()->Transport() == PresenceTransport::HeartbeatFallback; }));
  EXPECT_TRUE(service->ShutdownAsync().WaitHere(20));
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 0; }));
}

TEST_F(PresenceStream, IsThreadSafeDuringReconnectionsAndSignOuts) {
  std::atomic<bool> hasEnded = false;
  // Plays the server's side: five friends change their status in turn, and about every 50 ms all
  // streams break, so reconnections overlap with the sign-ins and sign-outs below.
  std::thread others([&] {
    for (int i = 0; !hasEnded; ++i) {
      presence.SetFriend(std::to_string(i % 5), i % 4);
      if (i % 3 == 0) presence.Ask();
      if (i % 50 == 0) presence.CutStreams();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  });
  // Reads and requests reconnections without any coordination with the test's thread. The values
  // are ignored, since the access itself is what is tested.
  std::thread testers([&] {
    while (!hasEnded) {
      service->FriendsDebugView()->RequestReconnect();
      service->FriendsPresence()->Friends();
      service->DebugView()->LastSend();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  });
  // Every third round signs out, which makes ten sign-outs, at i = 0, 3 up to 27. The pause of 0
  // to 30 ms lets them meet the connection at different stages. The checks use EXPECT because an
  // early return would destroy threads that are not joined, and that ends the program.
  for (int i = 0, signOuts = 0; i < 30; ++i) {
    events->OnAuthenticationCompleted().Raise(std::to_string(i % 2), false);
    std::this_thread::sleep_for(std::chrono::milliseconds(i % 4 * 10));
    if (i % 3 > 0) continue;
    // The handlers are called directly because each returns a task, and the checks below hold only
    // after that work has ended.
    for (const auto& handler : events->OnPreLogout().Handlers()) EXPECT_TRUE(handler({}).WaitHere(20));
    // Exactly one "Offline" per sign-out: 1 at i = 0, 2 at i = 3, 10 at i = 27. They are counted
    // under 7, the player of the connection, although the events name 0 and 1.
    EXPECT_EQ(std::ranges::count(presence.Seen("7"), "Offline"), ++signOuts);
    EXPECT_TRUE(service->FriendsPresence()->Friends().empty());
  }
  events->OnAuthenticationCompleted().Raise("7", false);
  EXPECT_TRUE(Soon([&] { return service->DebugView()->IsStreamConnected(); }));
  // Set only after the last reconnection, so that the disturbance lasts until then. Both threads
  // must be joined before the shutdown, since they use the service and local variables.
  hasEnded = true;
  others.join();
  testers.join();
  EXPECT_TRUE(service->ShutdownAsync().WaitHere(20));
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 0; }));
}
}  // namespace
