// The presence stream over a real connection.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/Time.h"
#include "server/core/GrpcChannelFactory.h"
#include "server/presence/GrpcPresenceClient.h"
#include "server/presence/PresenceTransportRunner.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/TestClient.h"

using namespace server;

namespace {
template <class Condition>
bool Soon(Condition condition) {
  for (const double end = base::Uptime() + 20; !condition() && base::Uptime() < end;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  return condition();
}

TEST(PresenceStream, CarriesPresenceBothWaysComesBackAndTakesANo) {
  const base::LogCapture log;
  TestClient client(std::make_shared<GrpcChannelFactory>());
  StandInPresence presence(client.standIn);
  presence.SetFriend("anna", 1);
  const StandInNetwork network(client.standIn);
  const auto grpc = std::make_shared<GrpcPresenceClient>();
  client.server->RegisterClient<IPresenceClient>(grpc);
  client.Connect(network.Url());
  ASSERT_TRUE(client.player->SignIn("7").WaitHere(20));
  const auto seen = [&] { return presence.Seen("7"); };

  const auto friends = std::make_shared<FriendsPresenceService>();
  const auto runner = std::make_shared<PresenceTransportRunner>(
      grpc, PresenceMode::Stream,
      [] { return std::make_shared<const PlayerPresence>(PlayerPresence{PresenceStatus::InGame, {{"level", "7"}}}); },
      friends);
  const base::CancellationSource stop;
  const auto running = runner->RunAsync(stop.Token());
  EXPECT_TRUE(Soon([&] { return friends->Friends().contains("anna"); }));
  ASSERT_TRUE(Soon([&] { return !seen().empty(); }));
  EXPECT_EQ(seen().front(), "InGame");
  presence.CutStreams();
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 0; }));
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 1 && friends->IsLive(); }));
  client.standIn->Next("nakama.api.Presence/PresenceStreamConnect", Fault::Refuse(StatusCode::PermissionDenied));
  presence.CutStreams();
  EXPECT_TRUE(Soon([&] { return runner->InUse() == PresenceTransport::HeartbeatFallback; }));
  stop.Cancel();
  EXPECT_TRUE(running.WaitHere(20) && running.HasSucceeded());
  EXPECT_TRUE(Soon([&] { return presence.OpenStreams() == 0; }));
}
}  // namespace
