/*
 * Checks that a paid claim's pin reaches storage even if its ledger is let go, and that no pin is
 * written when the payment provider is missing. Storage is in memory and writes take fake time, so
 * a test can act in the middle of a write.
 */
#include <gtest/gtest.h>

#include "server/offers/common/OfferPaidClaimRecovery.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/MemoryStorage.h"

using namespace server;
using Cache = SingleOfferPaidClaimPinsCache;

namespace {
struct PaidClaimPins : testing::Test {
  PaidClaimPins() { pin.ClaimId = "a"; }
  FakeTime time;
  const std::shared_ptr<MemoryStorage> storage = std::make_shared<MemoryStorage>();
  std::shared_ptr<OfferPaidClaimPinLedger> ledger =
      std::make_shared<OfferPaidClaimPinLedger>(storage, StorageType::Of<Cache>(), [] { return std::string("7"); });
  OfferPaidClaimPin pin;
};

TEST_F(PaidClaimPins, AreWrittenEvenIfTheLedgerIsReleasedMeanwhile) {
  storage->writingMs = 1000;
  const auto pinning = ledger->PinAsync(pin);
  // The exchanged pointer dies with this statement, so from here on only the running write keeps
  // the ledger alive.
  const std::weak_ptr<OfferPaidClaimPinLedger> known = std::exchange(ledger, nullptr);
  ASSERT_FALSE(known.expired());
  time.WaitFor(pinning);
  EXPECT_TRUE(pinning.HasSucceeded());
  EXPECT_TRUE(known.expired());
}

TEST_F(PaidClaimPins, AreNotCreatedWithoutAPaymentProvider) {
  struct Family : IOfferPaidClaimRecoveryFamily {
    OfferDiscardedPaidClaimReason WhyGone(const OfferPaidClaimPin&) const override { return {}; }
    base::SharedTask<> KeepClaimAsync(OfferPaidClaimPin) override { co_return; }
  };
  const auto family = std::make_shared<Family>();
  const auto record = [](OfferDiscardedPaidClaim) -> base::SharedTask<bool> { co_return true; };
  const auto recovery = std::make_shared<OfferPaidClaimRecovery>(ledger, record, family);
  EXPECT_THROW(time.Finish(recovery->PayAsync(nullptr, pin)), base::ArgumentNullError);
  EXPECT_THROW(time.Finish(recovery->RecoverAsync(nullptr)), base::ArgumentNullError);
  // The provider is checked before the pin is stored; otherwise a pin would remain for a payment
  // that never began.
  EXPECT_EQ(storage->Flushed(StorageType::Of<Cache>()), "");
}
}  // namespace
