// Random faults in random order: the player keeps the account, and nothing waits forever.
#include <gtest/gtest.h>

#include <random>

#include "server/accounts/IAccountClient.h"
#include "tests/server/support/RandomFault.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

TEST(RandomFaults, NeverLoseTheAccountOrTheSession) {
  for (unsigned seed = 1; seed <= 5; ++seed) {
    TestDevice device;
    std::mt19937 random(seed);
    device.Initialize();
    const std::string user = device.handler->UserId();
    for (int i = 0; i < 100; ++i) {
      SetRandomFault(*device.standIn, random, 3);
      std::vector<base::AnySharedTask> tasks;
      switch (random() % 8) {
        case 0:
          device.Launch();
          break;
        case 1:
          device.handler->Logout();
          break;
        case 2:
          device.standIn->Reject(device.handler->AuthToken());
          break;
        case 3:
          device.accounts.ForgetRefreshTokens();
          break;
        case 4:
          device.network->Set(random() % 2 ? sdk::NetworkState::Connected : sdk::NetworkState::Disconnected);
          break;
        case 5:
          tasks.push_back(device.handler->EnsureFreshSessionAsync());
          break;
        default:
          device.time.Pass(random() % 5000);
      }
      tasks.push_back(device.handler->InitializeAsync());
      if (const auto client = device.server->TryGetClient<IAccountClient>(); client->IsReady()) {
        tasks.push_back(client->GetAccountAsync());
      }
      if (random() % 2) device.time.Pass(random() % 3);
      for (const auto& task : tasks) device.time.WaitFor(task);
      const std::string now = device.handler->UserId();
      ASSERT_TRUE(now == user || now.empty()) << "seed " << seed << ", step " << i << ": " << now;
    }
    device.network->Set(sdk::NetworkState::Connected);
    device.standIn->CalmDown();
    device.time.Pass(200);
    device.Launch();
    EXPECT_TRUE(device.Initialize().IsSuccess()) << "seed " << seed;
    EXPECT_EQ(device.handler->UserId(), user) << "seed " << seed;
  }
}
