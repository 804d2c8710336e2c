// Random faults as in the tests of the session, but over a real connection and with several threads, for the
// sanitizers.
#include <gtest/gtest.h>

#include "tests/server/support/RandomFault.h"
#include "tests/server/support/TestPhone.h"

using namespace server;

namespace {
TEST(RandomFaults, NeverChangeThePlayerOverARealConnection) {
  const base::LogCapture log;
  TestPhone phone;
  // The fixed seed repeats the same sequence of random numbers in each run. The timing of the
  // threads still differs.
  std::mt19937 random(7);
  ASSERT_TRUE(phone.WaitFor(phone.handler->InitializeAsync()));
  const std::string user = phone.handler->UserId();
  const auto accounts = phone.server->GetClient<IAccountClient>();
  for (int i = 0; i < 500; ++i) {
    SetRandomFault(*phone.standIn, random, 0.01);
    // In rounds 0, 150, 300 and 450 the server rejects the current token and also forgets the
    // refresh tokens, so the session cannot simply be renewed.
    if (i % 3 == 0) phone.standIn->Reject(phone.handler->AuthToken());
    if (i % 50 == 0) phone.accounts.ForgetRefreshTokens();
    std::vector<base::AnySharedTask> tasks;
    for (int call = 0; call < 4; ++call) tasks.push_back(accounts->GetAccountAsync());
    if (i % 10 == 0) phone.handler->Logout();
    tasks.push_back(phone.handler->InitializeAsync());
    // Only the end of each task is required, since a call may fail because of a fault or the
    // logout. A task that hangs stops the test.
    for (const auto& task : tasks) ASSERT_TRUE(phone.WaitFor(task)) << i;
    const std::string now = phone.handler->UserId();
    // The id may be empty after a logout, but another player's id would mean that a new account
    // had replaced the old one.
    ASSERT_TRUE(now == user || now.empty()) << i;
  }
  phone.standIn->CalmDown();
  phone.handler->Logout();
  const auto last = phone.handler->InitializeAsync();
  ASSERT_TRUE(phone.WaitFor(last));
  EXPECT_TRUE(last.Result().IsSuccess()) << last.Result().ErrorMessage;
  EXPECT_EQ(phone.handler->UserId(), user);
}
}  // namespace
