#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "server/accounts/GrpcAccountClient.h"

using namespace server;

namespace {

TEST(AccountClient, FailsItsTasksAndSaysWhyInTheLog) {
  const base::LogCapture log;
  GrpcAccountClient client;
  const auto linking = client.LinkEmailAsync("", "", {});
  EXPECT_EQ(base::MessageOf(linking.Failure()), "Email cannot be null or empty");
  const auto reading = client.GetAccountAsync({}, {});  // nobody has initialised it
  EXPECT_TRUE(base::As<base::InvalidOperation>(reading.Failure()));
  EXPECT_TRUE(log.Has("GetAccountAsync failed"));
  EXPECT_FALSE(log.Has("LinkEmailAsync"));
}

}  // namespace
