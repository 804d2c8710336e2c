/*
 * Records discarded paid claims in a ledger and checks that each claim is stored and announced
 * once, even if the disk is full, the ledger is closed or released, or a subscriber interferes.
 * The ledger writes to a storage in memory under a simulated clock. The fixture collects the
 * announced ids in one text and reads the stored ids from the flushed file, so the tests can
 * compare what was told with what was kept.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/offers/common/OfferDiscardedPaidClaimsLedger.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"

using namespace server;
using Cache = SingleOffersDiscardedPaidClaimsCache;

namespace {
struct DiscardedPaidClaims : testing::Test {
  DiscardedPaidClaims() { Open(); }
  // Closing lets pending writes end while the members that the subscriber uses still exist.
  ~DiscardedPaidClaims() override { time.WaitFor(ledger->CloseAsync()); }
  // Replaces the ledger with a new one on the same storage, which acts as a restart. The list of
  // announced ids is not reset, so a claim announced again after a restart would appear twice. The
  // player is asked for through a lambda, so a test changes players by assigning userId.
  void Open() {
    ledger =
        std::make_shared<OfferDiscardedPaidClaimsLedger>(storage, StorageType::Of<Cache>(), [this] { return userId; });
    ledger->OnPaidClaimDiscarded.Add("", [this](const OfferDiscardedPaidClaim& claim) { told += claim.ClaimId; });
  }
  // Returns true if the claim is on the disk, whether it was written now or earlier.
  bool Record(const std::string& claimId) { return time.Finish(ledger->RecordAsync(Claim(claimId))); }
  static OfferDiscardedPaidClaim Claim(const std::string& claimId) {
    OfferDiscardedPaidClaim claim;
    claim.ClaimId = claimId;
    claim.OfferId = "o1";
    claim.InstanceId = "i1";
    claim.SlotId = "s1";
    claim.Rewards = {{"gems", 50}};
    claim.Reason = OfferDiscardedPaidClaimReason::InstanceGone;
    return claim;
  }
  std::string Kept() const {  // returns the claims on the disk, in order
    Cache cache;
    StorageType::Of<Cache>().FromJson(storage->Flushed(StorageType::Of<Cache>()), cache);
    std::string ids;
    for (const OfferDiscardedPaidClaim& claim : cache.Claims) ids += claim.ClaimId;
    return ids;
  }

  base::LogCapture log;
  FakeTime time;
  const std::shared_ptr<MemoryStorage> storage = std::make_shared<MemoryStorage>();
  std::shared_ptr<OfferDiscardedPaidClaimsLedger> ledger;
  std::string told, userId = "7";
};

TEST_F(DiscardedPaidClaims, AreStoredAndReportedOnceEvenAfterARestart) {
  EXPECT_TRUE(Record("a"));
  // Recording the same claim again succeeds, but it is neither stored nor announced a second time.
  EXPECT_TRUE(Record("a"));
  EXPECT_TRUE(Record("b"));
  time.WaitFor(ledger->CloseAsync());
  EXPECT_FALSE(Record("c"));  // the ledger is closed
  Open();
  EXPECT_TRUE(Record("b"));
  EXPECT_TRUE(Record("d"));
  const auto last = ledger->RecordAsync(Claim("e"));
  time.WaitFor(ledger->CloseAsync());  // while the claim is being recorded
  EXPECT_TRUE(time.Finish(last));
  // The claim "b" is repeated after the restart and found in the file, "c" was refused, and "e"
  // was accepted before the closing began. This leaves a, b, d and e.
  EXPECT_EQ(told, "abde");
  EXPECT_EQ(Kept(), "abde");
  EXPECT_THROW(Record(""), base::ArgumentError);
  EXPECT_EQ(Claim("c1").ToText(),
            "OfferDiscardedPaidClaim(claim=c1, offer=o1, instance=i1, slot=s1, reason=InstanceGone)");
}

TEST_F(DiscardedPaidClaims, ASubscriberMayCloseTheLedger) {
  base::SharedTask<bool> next;
  ledger->OnPaidClaimDiscarded.Add("", [&](const OfferDiscardedPaidClaim& claim) {
    if (claim.ClaimId != "a") return;
    // The claim "b" is recorded just before the closing, so it must still be accepted, written and
    // announced, even though all this happens during the announcement of "a".
    next = ledger->RecordAsync(Claim("b"));
    sdk::Forget(ledger->CloseAsync());
  });
  EXPECT_TRUE(Record("a"));
  EXPECT_TRUE(time.Finish(next));
  EXPECT_EQ(told, "ab");
  EXPECT_EQ(Kept(), "ab");
}

TEST_F(DiscardedPaidClaims, AreStoredEvenIfTheLedgerIsReleasedMeanwhile) {
  storage->writingMs = 1000;
  const auto recording = ledger->RecordAsync(Claim("a"));
  // Open drops the fixture's reference while the write still takes a second. The earlier ledger
  // must then be kept alive by its own recording, or the claim would be lost.
  const std::weak_ptr earlier = ledger;
  Open();
  ASSERT_FALSE(earlier.expired());
  EXPECT_TRUE(time.Finish(recording));
  EXPECT_EQ(Kept(), "a");
}

TEST_F(DiscardedPaidClaims, AreStoredOnceAFullDiskHasSpaceAgain) {
  storage->isFull = true;
  // False means that the claim is not on the disk yet. It is announced all the same and stays in
  // memory, so the repeated "a" is not announced again.
  EXPECT_FALSE(Record("a"));
  EXPECT_FALSE(Record("b"));
  EXPECT_FALSE(Record("a"));
  EXPECT_EQ(told, "ab");
  storage->isFull = false;
  // The write of "c" also carries "a" and "b", which were waiting, in the order in which they were
  // recorded.
  EXPECT_TRUE(Record("c"));
  EXPECT_EQ(Kept(), "abc");
  storage->isFull = true;
  EXPECT_FALSE(Record("d"));
  EXPECT_TRUE(Record("a")) << "this claim is already on the disk";
  storage->isFull = false;
  // Closing tries once more to write what is waiting, here the claim "d".
  time.WaitFor(ledger->CloseAsync());
  EXPECT_EQ(Kept(), "abcd");
  EXPECT_EQ(told, "abcd");
  Open();
  EXPECT_FALSE(time.Finish(ledger->RecordAsync(Claim("a"), base::CancellationToken::Cancelled())));
  storage->isFull = true;
  EXPECT_TRUE(Record("a")) << "this claim is already on the disk, although the first read was cancelled";
  EXPECT_FALSE(Record("e"));
  storage->isFull = false;
  // The id is known already, but this copy has a transaction id that the stored one lacks. The
  // ledger must complete the stored claim instead of ignoring the repetition.
  OfferDiscardedPaidClaim later = Claim("e");
  later.StoreTransactionId = "t1";
  EXPECT_TRUE(time.Finish(ledger->RecordAsync(later)));
  EXPECT_NE(storage->Flushed(StorageType::Of<Cache>()).find("t1"), std::string::npos)
      << "the transaction id must be added to the stored claim";
}

TEST_F(DiscardedPaidClaims, ADamagedEntryDoesNotLoseTheOthers) {
  // The first entry has an unknown reason but an id, so it is kept. The second has no id and is
  // dropped. Entries read from the file count as announced, so only "c" is told.
  storage->Put(StorageType::Of<Cache>(), R"({"Claims":[{"ClaimId":"a","Reason":9},{},{"ClaimId":"b"}]})");
  EXPECT_TRUE(Record("c"));
  EXPECT_EQ(Kept(), "abc");
  EXPECT_EQ(told, "c");
}

TEST_F(DiscardedPaidClaims, ACancelledRemovalOfADamagedEntryLosesNoOthers) {
  storage->Put(StorageType::Of<Cache>(), R"({"Claims":[{"ClaimId":"a"},{}]})");
  // Reading and removing the damaged entry must not be mistaken for a failure when the storage
  // cancels. The claim "b" waits in memory and is written together with "c".
  storage->isCancelling = true;
  EXPECT_FALSE(Record("b"));
  EXPECT_FALSE(log.Has("Failed to remove")) << log.text;
  storage->isCancelling = false;
  EXPECT_TRUE(Record("c"));
  EXPECT_EQ(Kept(), "abc");
  EXPECT_EQ(told, "bc");
}

TEST_F(DiscardedPaidClaims, AnInvalidationWhileRemovingADamagedEntryFailsTheRecording) {
  storage->Put(StorageType::Of<Cache>(), R"({"Claims":[{},{"ClaimId":"a"}]})");
  storage->writingMs = 2000;
  const auto recording = ledger->RecordAsync(Claim("a"));
  // The entry without an id makes the ledger rewrite the file, which takes 2 s. After one second
  // the data is invalidated. The claim "a" was in the file, but it is no longer certain to be
  // there, so the result must be false.
  time.Pass(1);
  storage->Invalidate();
  EXPECT_FALSE(time.Finish(recording));
}

TEST_F(DiscardedPaidClaims, AreKeptWithoutAStorageAndAfterACancellation) {
  const auto stop = base::CancellationToken::Cancelled();
  // A cancelled recording reports false, yet the claim is not forgotten: the next successful write
  // stores both.
  EXPECT_FALSE(time.Finish(ledger->RecordAsync(Claim("a"), stop)));
  EXPECT_EQ(Kept(), "");
  EXPECT_TRUE(Record("b"));
  EXPECT_EQ(Kept(), "ab");
  // Without a storage the ledger works in memory: a claim counts as recorded, and its repetition
  // is still recognized. After closing it refuses claims like any other ledger.
  const auto memory = std::make_shared<OfferDiscardedPaidClaimsLedger>(nullptr, StorageType::Of<Cache>(), nullptr);
  memory->OnPaidClaimDiscarded.Add("", [this](const OfferDiscardedPaidClaim& claim) { told += claim.ClaimId; });
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(time.Finish(memory->RecordAsync(Claim("c"))));
  time.WaitFor(memory->CloseAsync());
  EXPECT_FALSE(time.Finish(memory->RecordAsync(Claim("d"))));
  EXPECT_EQ(told, "abc");
}

TEST_F(DiscardedPaidClaims, BelongToOnePlayer) {
  storage->isFull = true;
  EXPECT_FALSE(Record("a"));
  storage->isFull = false;
  // Another type: does not concern the ledger.
  storage->Invalidate({StorageType::Of<EndlessOffersDiscardedPaidClaimsCache>()});
  // Without a list of types the invalidation also concerns the ledger, so the waiting claim "a" is
  // dropped and only "b" reaches the file.
  storage->Invalidate();
  EXPECT_TRUE(Record("b"));
  EXPECT_EQ(Kept(), "b");
  storage->isFull = true;
  EXPECT_FALSE(Record("d"));
  storage->isFull = false;
  userId = "8";
  EXPECT_TRUE(Record("e"));
  EXPECT_EQ(Kept(), "be") << "a claim that was not written must not be stored for another player";

  const auto recording = ledger->RecordAsync(Claim("c"));  // another player signs in during the write
  storage->Invalidate();
  EXPECT_FALSE(time.Finish(recording));
  // The claim "c" is missing because its recording failed before it was announced. "d" was
  // announced to the earlier player but not stored.
  EXPECT_EQ(told, "abde");
  EXPECT_EQ(Kept(), "");
  log.text.clear();
  EXPECT_TRUE(Record("f"));
  EXPECT_EQ(log.text, "");  // was logged before
}

TEST_F(DiscardedPaidClaims, ASubscriberMayRecordAnotherClaim) {
  ledger->OnPaidClaimDiscarded.Add("", [this](const OfferDiscardedPaidClaim& claim) {
    // Recording from inside an announcement must not block, and the exception that follows must
    // not stop either claim from being written.
    if (claim.ClaimId == "a") (void)ledger->RecordAsync(Claim("b"));
    throw std::runtime_error("a subscriber's own fault");
  });
  EXPECT_TRUE(Record("a"));
  time.Pass(1);
  EXPECT_EQ(Kept(), "ab");
}
}  // namespace
