/*
 * Starts two device sign-ins back to back and checks that the callback of each, also of the one
 * that has to wait, is entered on the main thread.
 */
#include <gtest/gtest.h>

#include "server/auth/DeviceAuthOperations.h"

using namespace server;

TEST(DeviceSignIn, ASignInThatHadToWaitBeginsOnTheMainThread) {
  base::MainThread::Adopt();
  const auto operations = std::make_shared<DeviceAuthOperations>(std::make_shared<NakamaSettingsAsset>());
  std::atomic<int> elsewhere = 0;
  const auto signIn = [&](base::CancellationToken) -> base::SharedTask<SessionRef> {
    // Checked before the first co_await, since the coroutine may continue on another thread after
    // the delay.
    elsewhere += !base::MainThread::IsCurrent();
    co_await base::Delay(1);
    co_return std::make_shared<const Session>("token", "", "user");
  };
  const auto first = operations->AuthenticateDeviceOperationAsync(signIn, {}),
             second = operations->AuthenticateDeviceOperationAsync(signIn, {});
  while (!first.HasEnded() || !second.HasEnded()) base::MainThread::RunPosted();
  EXPECT_TRUE(first.HasSucceeded() && second.HasSucceeded());
  EXPECT_EQ(elsewhere, 0);
  base::MainThread::Abandon();
}
