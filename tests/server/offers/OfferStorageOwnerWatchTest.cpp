/*
 * Checks when an offers store is told to drop its data: on a change of player, on the start of a
 * logout and when the storage itself is invalidated. The watch compares user ids on Rearm and also
 * listens to the storage and to the global clear signal, until it is disposed.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferStorageOwnerWatch.h"
#include "tests/server/support/MemoryStorage.h"

using namespace server;
using enum StorageClearReason;

namespace {
TEST(OfferStorageOwnerWatch, CallsBackWhenThePlayerHasChanged) {
  const base::LogCapture log;
  const auto storage = std::make_shared<MemoryStorage>();
  std::string userId;
  int invalidated = 0;
  bool isBroken = false;
  const auto count = [&](const std::vector<StorageType>&) {
    ++invalidated;
    if (isBroken) throw std::runtime_error("broken");
  };
  const auto watch = OfferStorageOwnerWatch::Create(storage, count, [&] { return userId; });
  struct Step {
    const char* userId;
    int invalidated;
  };
  // An empty id means nobody is signed in. It neither calls back nor replaces the remembered
  // player, so b, nobody, b is no change, but a after b is.
  for (const Step& step : {Step{"a", 0}, {"a", 0}, {"b", 1}, {"", 1}, {"b", 1}, {"", 1}, {"a", 2}}) {
    userId = step.userId;
    watch->Rearm();
    EXPECT_EQ(invalidated, step.invalidated) << step.userId;
  }
  StorageClearedSignal::Cleared().Raise(LocalDataReset);
  StorageClearedSignal::Cleared().Raise(LogoutEnded);
  EXPECT_EQ(invalidated, 2);
  isBroken = true;
  // The callback's exception is logged and does not reach whoever raised the signal.
  StorageClearedSignal::Cleared().Raise(LogoutStarted);
  EXPECT_EQ(invalidated, 3);
  EXPECT_TRUE(log.Has("An offers store could not follow the storage clear (LogoutStarted). broken"));
  isBroken = false;
  storage->OnStorageInvalidated().RemoveAll();  // like a logout
  // The end of the logout only subscribes to the storage again; the call that follows comes from
  // Invalidate.
  StorageClearedSignal::Cleared().Raise(LogoutEnded);
  storage->Invalidate();
  EXPECT_EQ(invalidated, 4);
  watch->Dispose();
  storage->Invalidate();
  StorageClearedSignal::Cleared().Raise(LogoutStarted);
  userId = "c";
  watch->Rearm();
  EXPECT_EQ(invalidated, 4);
  EXPECT_THROW(OfferStorageOwnerWatch::Create(nullptr, count, {}), base::ArgumentNullError);
  EXPECT_THROW(OfferStorageOwnerWatch::Create(storage, {}, {}), base::ArgumentNullError);
}
}  // namespace
