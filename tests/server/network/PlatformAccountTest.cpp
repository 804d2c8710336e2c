// Another person signs in on the phone, and the player follows in the game. The change happens completely or not at
// all, even if the connection breaks at any of its calls.
#include <gtest/gtest.h>

#include "tests/server/support/TestPhone.h"
#include "tests/server/support/TestPlatformChange.h"

using namespace server;

struct NoConflict : IAccountConflictResolver {
  // The test expects that linking Anna's Google id raises no conflict. If the resolver is asked
  // all the same, the failure is recorded and Abort keeps the accounts as they are.
  base::SharedTask<AccountConflictChoice> ResolveAsync(AccountConflict, base::CancellationToken) override {
    ADD_FAILURE();
    co_return AccountConflictChoice::Abort;
  }
};

TEST(PlatformAccountOverTheNetwork, TheSwitchIsCompleteOrNotDoneIfAnyCallFails) {
  constexpr auto google = NakamaLoginType::GoogleSignIn;
  const base::LogCapture log;
  TestPlatformChange game;
  int stayed = 0, followed = 0, calls = 1;
  // Each round cuts one request of the launch, counted by its position. The number of requests is
  // not known beforehand, so calls starts at 1 and grows to the largest number seen. If the first
  // round shows 7 requests, the loop goes on until the seventh has been cut.
  for (int broken = 1; broken <= calls; ++broken) {
    SCOPED_TRACE(testing::Message() << "call " << broken << " of " << calls);
    TestPhone phone;
    phone.Finish(phone.handler->InitializeAsync());
    const std::string anna = phone.handler->UserId();
    phone.identity->googleId = "anna";
    phone.Finish(phone.api->LinkOrMergeAccountAsync(google, std::make_shared<NoConflict>(), {}));
    phone.Finish(phone.handler->PlatformAccounts()->RecordAsync(google, anna));
    const auto client = phone.server->GetClient<INakamaApiClient>();
    const std::string ben = phone.Finish(client->AuthenticateGoogleAsync("ben"))->UserId;

    phone.Launch();
    const std::size_t before = phone.standIn->WasAsked().size();
    game.Decide(PlatformAccountChangeDecision::SwitchToPlatformAccount);
    phone.identity->googleId = "ben";
    phone.standIn->At(broken, Fault::Cut());
    EXPECT_TRUE(phone.Finish(phone.handler->InitializeAsync()).IsSuccess());
    const std::string player = phone.handler->UserId();
    // The record, the device's link and the current player must name the same person. A mixture,
    // such as Ben as the player with Anna's Google id in the record, would be half a change.
    const auto recorded = phone.Finish(phone.handler->PlatformAccounts()->CheckRecordedAsync(player));
    ASSERT_EQ(recorded.size(), 1u);
    EXPECT_EQ(recorded[0].StoredPlatformUserId, player == ben ? "ben" : "anna");
    EXPECT_EQ(phone.accounts.UserOf("device"), player);
    EXPECT_TRUE(player == anna || player == ben) << player;
    ++(player == ben ? followed : stayed);
    // Subtracting what was asked before the launch leaves out the requests of the setup.
    calls = std::max(calls, static_cast<int>(phone.standIn->WasAsked().size() - before));

    phone.standIn->CalmDown();  // the next launch repairs what has failed
    phone.Launch();
    EXPECT_TRUE(phone.Finish(phone.handler->InitializeAsync()).IsSuccess());
    EXPECT_EQ(phone.handler->UserId(), ben);
    EXPECT_EQ(phone.accounts.UserOf("device"), ben);
  }
  // Both outcomes must occur. Otherwise the cuts fell on just one side of the point where the
  // change takes effect, and the other side was not tested.
  EXPECT_GT(stayed, 0);
  EXPECT_GT(followed, 0);
}
