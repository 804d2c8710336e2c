/*
 * Checks that changes made to a cache while a slow synchronization is still open reach the
 * device's storage before the program is killed. The test requests a flush after each of three
 * changes, restarts the device and expects a fresh load to return all three in order.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;

namespace {
// Like two rewards that the player claims one after the other.
TEST(LiveOpsCaches, ChangesDuringASlowSynchronizationSurviveAKill) {
  const base::LogCapture log;
  FakeTime time;
  const auto standIn = std::make_shared<StandInServer>();
  const StandInStorage storage(standIn);
  StorageDevice device(standIn);
  time.Finish(device.player->SignIn("7"));
  time.Finish(device->SynchronizeAsync({}));
  static constexpr LiveOpsTexts texts{};
  const auto caches = LiveOpsCaches::Create(
      texts, DailyRewardsLog(), device.storage, {{StorageType::Of<Claims>()}}, [] { return [] {}; }, [] {});
  time.Finish(caches->RunAsync([] { return base::AllOf({}); }));

  // The delay of 40 outlasts the four one-second steps below, so the synchronization is still open
  // when the device restarts. With a quick answer the changes would not overlap it.
  standIn->Next(StandInStorage::synchronize, Fault::Slow(40));
  sdk::Forget(device->EnsureSyncedAsync({}));
  time.Pass(1);
  for (const std::string reward : {"first", "second", "third"}) {
    caches->Get<Claims>()->ids.push_back(reward);
    caches->RequestCacheFlush<Claims>();
    time.Pass(1);
  }
  device.Restart();
  EXPECT_EQ(time.Finish(device->LoadAsync<Claims>())->ids, (std::vector<std::string>{"first", "second", "third"}));
  time.Pass(60);  // finishes whatever the killed program still does
}
}  // namespace
