/*
 * Checks that an offers store applies its changes one after another and keeps only those that were
 * written. Changes are queued with ChangeLater or ChangeAsync, and writing takes fake time, so the
 * tests can fail, cancel, sign out or close in between.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferStore.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"

using namespace server;
using Cache = EndlessOffersDiscardedPaidClaimsCache;

namespace {
struct OfferStores : testing::Test {
  // The store must finish while the clock and the storage still exist.
  ~OfferStores() override { time.WaitFor(store->CloseAsync()); }
  void AddLater(const std::string& claimId) {
    store->ChangeLater<Cache>("add claim " + claimId,
                              [claimId](Cache& cache) { cache.Claims.emplace_back().ClaimId = claimId; });
  }

  base::LogCapture log;
  FakeTime time;
  const std::shared_ptr<MemoryStorage> storage = std::make_shared<MemoryStorage>();
  const std::shared_ptr<OfferStore> store =
      OfferStore::Create(storage, StorageType::Of<Cache>(), [] { return std::string("7"); }, "Flush status: ");
};

TEST_F(OfferStores, AFailedChangeLeavesTheDataUnchanged) {
  AddLater("a");
  time.Pass(1);
  // The claims are cleared before the exception, so the store must not keep what a failed change
  // has done to them.
  const auto changing = store->ChangeAsync<Cache>(0, [](Cache& cache) -> bool {
    cache.Claims.clear();
    throw base::InvalidOperation("not now");
  });
  time.Pass(1);
  EXPECT_TRUE(changing.HasFailed());
  EXPECT_EQ(time.Finish(store->ReadAsync<OfferDiscardedPaidClaims>()).Claims.size(), 1u);
}

TEST_F(OfferStores, AWriteInterruptedByASignOutIsLogged) {
  storage->writingMs = 2000;
  AddLater("a");
  AddLater("b");  // not started yet, so nothing can be lost
  // One second into a write of two seconds, a is half done and b is still waiting.
  time.Pass(1);
  storage->Invalidate();
  time.Pass(5);
  EXPECT_TRUE(log.Has("Could not add claim a: ")) << log.text;
  EXPECT_FALSE(log.Has("add claim b")) << log.text;
}

TEST_F(OfferStores, ACancelledWriteIsNotLoggedAsAnError) {
  storage->isCancelling = true;
  AddLater("a");
  time.Pass(1);
  EXPECT_TRUE(log.Has("Cancelled while trying to add claim a.")) << log.text;
  // The cancelled change must not stay visible in memory either.
  EXPECT_TRUE(time.Finish(store->ReadAsync<OfferDiscardedPaidClaims>()).Claims.empty());
}

TEST_F(OfferStores, CloseWritesEarlierChangesAndRefusesLaterOnes) {
  storage->writingMs = 2000;
  AddLater("a");
  const auto closing = store->CloseAsync();
  // Comes while the store is still writing a: the call to CloseAsync sets the limit, not its
  // completion.
  AddLater("b");
  time.WaitFor(closing);
  AddLater("c");
  time.Pass(5);
  const std::string written = storage->Flushed(StorageType::Of<Cache>());
  EXPECT_NE(written.find("\"a\""), std::string::npos) << written;
  EXPECT_EQ(written.find("\"b\""), std::string::npos) << written;
  EXPECT_EQ(written.find("\"c\""), std::string::npos) << written;
  const auto reading = store->ReadAsync<OfferDiscardedPaidClaims>();
  time.Pass(1);
  EXPECT_TRUE(base::As<OffersStorageInvalidatedException>(reading.Failure()));
}
}  // namespace
