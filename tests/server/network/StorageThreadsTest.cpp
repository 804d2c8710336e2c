#include <gtest/gtest.h>
#include <time.h>

#include <thread>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/TextExtensions.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;

namespace {
constexpr double patience = 60;

// The crypto library frees a thread's data only if it was initialized before the worker threads.
const std::string first = sdk::ToSha1("");

// Counts only the processor time of the calling thread, so waiting and the work of other threads
// do not add to it. 2 s and 500,000 ns give 2000.5.
double ThreadMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// For the thread sanitizer: the game changes an object while it is written, uploaded and refilled.
TEST(StorageThreads, TheGameMayChangeObjectsWhileTheyAreSavedAndSynchronized) {
  const auto standIn = std::make_shared<StandInServer>();
  StandInStorage server(standIn);
  StorageDevice device(standIn);
  ASSERT_TRUE(device.player->SignIn("7").WaitHere(patience));
  ASSERT_TRUE(device->EnsureSyncedAsync({}).WaitHere(patience));
  const auto loading = device->LoadAsync<Purse>();
  ASSERT_TRUE(loading.WaitHere(patience));
  const auto purse = loading.Result();

  std::atomic<bool> isOver = false;
  std::thread other([&] {
    for (int i = 0; !isOver; ++i) {
      // The server's copy has a name but no coins, counts or skins, while the game never changes
      // the name. Whatever is lost in merging can therefore be attributed to one side.
      server.Override("7", "purse", R"({"name":"winner )" + std::to_string(i) + "\"}");
      base::Settled(device->EnsureSyncedAsync({})).WaitHere(patience);
      base::Settled(device->LoadWithOriginAsync<Purse>()).WaitHere(patience);
    }
  });
  double longest = 0, shortest = 1e9;
  for (int i = 1; i <= 300; ++i) {
    {
      // The three changes belong together, so they are made under the lock of the content. It is
      // released before MarkDirty, which keeps it out of the measured time.
      const std::lock_guard lock(purse->Content());
      purse->coins = i;
      purse->counts["change " + std::to_string(i)] = i;
      purse->skins.push_back(i);
    }
    const double start = ThreadMilliseconds();
    device->MarkDirty<Purse>();
    if (i % 5 == 0) sdk::Forget(device->FlushDirtyNow());
    // Only the 60 rounds that start a write count here, as the others would make the minimum
    // meaningless. The minimum is compared with the limit, because a busy machine or a sanitizer
    // can slow down single rounds. The longest time is just recorded.
    if (i % 5 == 0) shortest = std::min(shortest, ThreadMilliseconds() - start);
    longest = std::max(longest, ThreadMilliseconds() - start);
    std::this_thread::sleep_for(std::chrono::microseconds(300));
  }
  isOver = true;
  other.join();
  RecordProperty("longest", std::to_string(longest));
  EXPECT_LT(shortest, 0.3) << "saving must not block the main thread";

  // With the other thread gone, one last synchronization, write and upload bring the device and
  // the server to the same state.
  ASSERT_TRUE(base::Settled(device->EnsureSyncedAsync({})).WaitHere(patience));
  ASSERT_TRUE(base::Settled(device->FlushDirty({})).WaitHere(patience));
  ASSERT_TRUE(base::Settled(device->UploadBeforeLogoutAsync({})).WaitHere(patience));
  const std::lock_guard lock(purse->Content());
  // The last round set 300, and each round added its own key, so no change of the game may be
  // missing.
  EXPECT_EQ(purse->coins, 300);
  EXPECT_EQ(purse->counts.size(), 300u);
  EXPECT_TRUE(purse->name.starts_with("winner"));
  const auto saved = SyncedStorageSerializer::Deserialize(purse->Type(), server.Find("7", "purse")->data);
  // Compares the form that is sent to the server, so the server's copy must equal the object in
  // memory field by field.
  EXPECT_EQ(SyncedStorageSerializer::Serialize(*saved).Remote, SyncedStorageSerializer::Serialize(*purse).Remote);
}

// A sign-out has deleted the device's data. The server sends no rows, since this device was the last to write them.
TEST(StorageThreads, ALoadDuringASynchronizationReturnsTheServersCopy) {
  const auto standIn = std::make_shared<StandInServer>();
  StandInStorage server(standIn);
  const StorageDevice device(standIn);
  ASSERT_TRUE(device.player->SignIn("7").WaitHere(patience));
  // While the client is starting.
  while (!device->IsSynced()) ASSERT_TRUE(device->SynchronizeAsync({}).WaitHere(patience));
  server.Put("7", "purse", {5, R"({"coins":9})"});
  for (int i = 0; i < 300; ++i) {
    // Empties the device again, so that every round begins without local data. The load then
    // starts while the synchronization is still running. If it did not wait for the server's copy,
    // it would return a purse without the 9 coins. The many rounds give the threads different
    // timings.
    ASSERT_TRUE(device->ShutdownAsync(true).WaitHere(patience));
    const auto syncing = device->SynchronizeAsync({});
    const auto loading = device->LoadAsync<Purse>();
    ASSERT_TRUE(syncing.WaitHere(patience) && loading.WaitHere(patience));
    ASSERT_EQ(loading.Result()->coins, 9) << i;
  }
}
}  // namespace
