/*
 * Keeps the pinned claims in the store, and beside them a set in memory of the ids that are in use
 * now. PinAsync and TakeAbandonedAsync reserve an id in that set, while UnpinAsync and Abandon
 * release it. The mark of SetGiven lives in Preferences and outlasts the pin, so that SettleAsync
 * can be repeated after a failure.
 */
#include "server/offers/common/OfferPaidClaimPinLedger.h"

#include <algorithm>

#include "base/Errors.h"
#include "engine/platform/Preferences.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using engine::Preferences;

static std::string GivenKey(const std::string& claimId) { return "nakama.offers.given_claim." + claimId; }

OfferPaidClaimPinLedger::OfferPaidClaimPinLedger(std::shared_ptr<IStorageService> storage, StorageType type,
                                                 std::function<std::string()> currentUserId)
    : currentUserId_(base::Given(std::move(currentUserId), "currentUserId")),
      store_(OfferStore::Create(std::move(storage), type, currentUserId_,
                                "Failed to persist paid claims. Flush status: ")) {}

std::int64_t OfferPaidClaimPinLedger::InvalidationGeneration() const {
  store_->Rearm();
  return store_->InvalidationGeneration();
}

FreeTask<> OfferPaidClaimPinLedger::PinAsync(OfferPaidClaimPin pin) {
  base::GivenText(pin.ClaimId, "claimId");
  {
    const std::lock_guard lock(mutex_);
    // The insertion tests and reserves the id in one step under the lock, so of two simultaneous
    // calls only one goes on to write.
    const bool isNew = pinnedByThisProcess_.insert(pin.ClaimId).second;
    if (!isNew) throw base::InvalidOperation("This claim is already being processed.");
  }
  const auto pinning = co_await base::Settled(
      store_->ChangeAsync<OfferPaidClaimPins>(InvalidationGeneration(), [pin](OfferPaidClaimPins& stored) {
        stored.Pins.push_back(pin);
        return true;
      }));
  if (!pinning.Failure()) co_return;
  // Without this, a claim whose write failed would count as in use, and could not be pinned again
  // in this process.
  Abandon(pin.ClaimId);
  std::rethrow_exception(pinning.Failure());
}

FreeTask<bool> OfferPaidClaimPinLedger::UnpinAsync(std::string claimId) {
  const auto wasPinned = std::make_shared<bool>(false);
  // The user is read before the write is awaited, so a change of account meanwhile does not alter
  // which pin matches. An empty user id matches the pins of any account.
  const auto remove = [=, userId = currentUserId_()](OfferPaidClaimPins& stored) {
    return *wasPinned = std::erase_if(stored.Pins, [&](const OfferPaidClaimPin& pin) {
                          return pin.ClaimId == claimId && (userId.empty() || pin.UserId == userId);
                        }) > 0;
  };
  const auto removing =
      co_await base::Settled(store_->ChangeAsync<OfferPaidClaimPins>(InvalidationGeneration(), remove));
  Abandon(claimId);
  if (removing.Failure()) std::rethrow_exception(removing.Failure());
  co_return *wasPinned;
}

void OfferPaidClaimPinLedger::Abandon(const std::string& claimId) {
  const std::lock_guard lock(mutex_);
  pinnedByThisProcess_.erase(claimId);
}

void OfferPaidClaimPinLedger::SetGiven(const std::string& claimId) { Preferences::Set(GivenKey(claimId), 1); }
bool OfferPaidClaimPinLedger::IsGiven(const std::string& claimId) const { return Preferences::Has(GivenKey(claimId)); }

SharedTask<> OfferPaidClaimPinLedger::SettleAsync(std::string claimId) {
  co_await base::Yield();  // the caller has given the product by the end of this frame
  if (!Preferences::Save()) throw base::InvalidOperation("The player's reward could not be stored.");
  // The mark goes last: if it were deleted before the pin, a kill in between would leave a pin
  // that looks undelivered, and the product would be given twice.
  if (co_await UnpinAsync(claimId)) Preferences::Delete(GivenKey(claimId));
}

FreeTask<std::vector<OfferPaidClaimPin>> OfferPaidClaimPinLedger::TakeAbandonedAsync() {
  std::vector<OfferPaidClaimPin> pins = (co_await store_->ReadAsync<OfferPaidClaimPins>()).Pins;
  const std::string userId = currentUserId_();
  const std::lock_guard lock(mutex_);
  std::erase_if(pins, [&](const OfferPaidClaimPin& pin) {
    // The insertion comes last in the condition, so that ids of skipped pins are not reserved. It
    // also drops a second pin with the same id.
    return pin.ClaimId.empty() || pin.UserId != userId || !pinnedByThisProcess_.insert(pin.ClaimId).second;
  });
  co_return pins;
}

}  // namespace server
