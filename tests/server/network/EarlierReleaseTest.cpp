// A player of an earlier release keeps the account, even if the connection breaks at any call of the first launch.
#include <gtest/gtest.h>

#include "tests/server/support/TestPhone.h"

using namespace server;

TEST(EarlierReleaseOverTheNetwork, KeepsTheAccountIfTheConnectionBreaksAtAnyCall) {
  const base::LogCapture log;
  for (const bool isSessionGood : {true, false}) {
    int calls = 1;  // in three launches
    for (int broken = 1; broken <= calls; ++broken) {
      SCOPED_TRACE(testing::Message() << "call " << broken << " of " << calls);
      TestPhone phone;
      const std::string player = phone.ComeFromEarlierRelease(isSessionGood);
      phone.standIn->At(broken, Fault::Cut());
      for (int launch = 0; launch < 3; ++launch) {
        ASSERT_TRUE(phone.Finish(phone.handler->InitializeAsync()).IsSuccess());
        ASSERT_EQ(phone.handler->UserId(), player);
        if (broken == 1) calls = static_cast<int>(phone.standIn->WasAsked().size());
        phone.Launch();
      }
      EXPECT_EQ(phone.accounts.UserOf("device"), player);
      EXPECT_EQ(phone.accounts.UserOf("former"), "");
    }
  }
}
