// What the calls without a session, and the calls about the game itself, send to the server.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/core/updates/GrpcUpdateCheckClient.h"
#include "server/wire/nakama.pb.h"
#include "server/wire/updatecheck.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

using namespace server;
using testing::HasSubstr;
namespace api = nakama::api;

namespace {

struct ApiClientTest : testing::Test {
  ApiClientTest() {
    game.standIn->On<google::protobuf::Empty, api::EchoResponse>("nakama.api.Nakama/Echo", [](const auto&, auto&) {
      api::EchoResponse answer;
      answer.add_ips("10.0.0.1");
      answer.add_ips("10.0.0.2");
      return answer;
    });
    game.standIn->On<api::AuthenticateDeviceRequest, api::Session>("nakama.api.Nakama/AuthenticateDevice",
                                                                   [](const auto&, auto&) { return api::Session(); });
    game.standIn->On<api::OnSessionInitReq, api::OnSessionInitResp>(
        "nakama.api.Nakama/OnSessionInit", [](const auto&, auto&) { return api::OnSessionInitResp(); });
    game.standIn->On<api::UpdateCheckRequest, api::UpdateCheckResponse>(
        "nakama.api.UpdateCheck/UpdateCheck", [this](const auto&, auto&) {
          api::UpdateCheckResponse answer;
          // The cast also lets through numbers the enum does not name, which the update check test
          // relies on.
          answer.set_action(static_cast<api::UpdateCheckAction>(action));
          return answer;
        });
    game.server->RegisterClient<INakamaApiClient>(client);
    game.server->RegisterClient<IUpdateCheckClient>(updates);
    game.Connect();
    time.Pass(0);
  }
  StandInServer::Asked Latest() const { return game.standIn->WasAsked().back(); }
  std::string Authorization() const {
    // Find points into the metadata and Latest returns a temporary, so a local copy has to outlive
    // the pointer.
    const Metadata metadata = Latest().metadata;
    const std::string* found = metadata.Find("authorization");
    return found ? *found : "";
  }

  // Declared first and so destroyed last: the clock outlives the client that runs on it.
  FakeTime time;
  TestClient game;
  const std::shared_ptr<GrpcNakamaApiClient> client = std::make_shared<GrpcNakamaApiClient>();
  const std::shared_ptr<GrpcUpdateCheckClient> updates = std::make_shared<GrpcUpdateCheckClient>();
  int action = 0;
};

TEST_F(ApiClientTest, AnEchoSendsNoMetadata) {
  EXPECT_THAT(time.Finish(client->EchoAsync()).Ips, testing::ElementsAre("10.0.0.1", "10.0.0.2"));
  for (const char* name : {"authorization", "version", "platform", "sentat"}) {
    EXPECT_EQ(Latest().metadata.Find(name), nullptr) << name;
  }
}

TEST_F(ApiClientTest, ADeviceSendsItsPreviousIdOrItsPreferredUserId) {
  time.Finish(client->AuthenticateDeviceAsync({"new", "morvik", "old"}, {}));
  // The whole text is compared, so this also shows that no preferred id is sent here, and below no
  // previous or morvik id.
  EXPECT_EQ(Latest().request, R"(account { id: "new" } morvik_id: "morvik" previous_device_id: "old")");
  EXPECT_THAT(Authorization(), HasSubstr("Basic "));
  const SessionRef session = time.Finish(client->AuthenticateDeviceWithPreferredIdAsync("new", "", "wanted", {}));
  EXPECT_EQ(Latest().request, R"(account { id: "new" } preferred_id: "wanted")");
  EXPECT_EQ(session->Token, "");
}

TEST_F(ApiClientTest, OnSessionInitSendsPlatformVersionAndBundleId) {
  // With a player signed in, the authorization changes from Basic to Bearer.
  time.Finish(game.player->SignIn("7"));
  time.Finish(client->OnSessionInitAsync({}));
  for (const char* part : {R"(platform: "android")", "version: ", R"(install_source: "DeveloperBuild")",
                           "player_context {", R"(bundle_id: "com.morvik.tower")"}) {
    EXPECT_THAT(Latest().request, HasSubstr(part));
  }
  EXPECT_THAT(Authorization(), HasSubstr("Bearer "));
}

TEST_F(ApiClientTest, AnUpdateCheckRefusesUnknownValuesAndTimesOutAfterTenSeconds) {
  const auto fails = [&](MobilePlatform platform) {
    const auto check = updates->UpdateCheck(platform, "1.0", {});
    time.WaitFor(base::Settled(check));
    // Gives null for a check that succeeded, as the one for iOS below does.
    return check.Failure();
  };
  const auto asked = game.standIn->WasAsked().size();
  const auto platform = fails(static_cast<MobilePlatform>(2));
  ASSERT_TRUE(base::As<base::ArgumentRangeError>(platform));
  // An unknown platform is refused before anything is sent; an unknown action, further down, only
  // once the answer has arrived.
  EXPECT_EQ(game.standIn->WasAsked().size(), asked);
  EXPECT_FALSE(fails(MobilePlatform::Ios));
  action = 3;
  const auto unknown = fails(MobilePlatform::Android);
  ASSERT_TRUE(base::As<base::ArgumentRangeError>(unknown));
  EXPECT_EQ(base::As<base::ArgumentRangeError>(unknown)->parameter, "action");
  // The answer would take 30 seconds, so ending near 10 with DeadlineExceeded shows that the call
  // has a shorter limit.
  game.standIn->Next("nakama.api.UpdateCheck/UpdateCheck", Fault::Slow(30));
  const double begin = base::Uptime();
  EXPECT_TRUE(HasStatus(fails(MobilePlatform::Android), StatusCode::DeadlineExceeded));
  EXPECT_NEAR(base::Uptime() - begin, 10, 1);
}

}  // namespace
