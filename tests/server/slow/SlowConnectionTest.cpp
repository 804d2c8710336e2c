#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "server/core/calls/GrpcChannelFactory.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/postcards.pb.h"

using namespace server;
namespace api = nakama::api;

// Like the network of a full café: the device is connected, but no data arrive for half a minute.
TEST(SlowConnection, ACallWaitsUntilTheConnectionTransfersData) {
  const auto standIn = std::make_shared<StandInServer>();
  standIn->On<api::PostcardsListReq, api::PostcardsListResp>(
      "nakama.api.Postcards/List", [](const auto&, auto&) { return api::PostcardsListResp(); });
  StandInNetwork network(standIn);

  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
  ASSERT_EQ(listen(listener, 8), 0);
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);

  const auto channel =
      GrpcChannelFactory().CreateChannel("http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
  Metadata metadata;
  metadata.Add("authorization", "Basic x");
  const auto call = channel->CreateCallInvoker()->Start({"nakama.api.Postcards", "List", metadata},
                                                        std::make_shared<const std::string>());
  const int connection = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
  std::this_thread::sleep_for(std::chrono::seconds(30));
  network.Take(connection);
  ASSERT_TRUE(call->ResponseAsync().WaitHere(10));
  EXPECT_EQ(base::MessageOf(call->ResponseAsync().Failure()), "");
  close(listener);
}
