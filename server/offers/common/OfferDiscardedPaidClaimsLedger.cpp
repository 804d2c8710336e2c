/*
 * Records discarded paid claims one at a time, told apart by claim id, and announces new ones.
 * RecordAsync takes the turn, lets RecordInTurnAsync look the claim up and write it, and raises
 * the event before it gives the turn back. A claim that cannot be written stays in
 * unpersistedClaims_ and goes along with a later write. ApplyPendingInvalidation empties that list
 * when the store's generation has changed, so that claims of dropped data are not written.
 * CloseAsync makes the last attempt and ends the recording.
 */
#include "server/offers/common/OfferDiscardedPaidClaimsLedger.h"

#include <algorithm>

#include "server/core/NakamaMainThread.h"
#include "server/offers/common/OfferEventDispatch.h"
#include "server/offers/common/OffersLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;

static bool Has(const std::vector<OfferDiscardedPaidClaim>& claims, const std::string& claimId) {
  return std::ranges::find(claims, claimId, &OfferDiscardedPaidClaim::ClaimId) != claims.end();
}

// Drops only damaged records. All other records stay.
static bool IsMalformed(const OfferDiscardedPaidClaim& claim) { return claim.ClaimId.empty(); }

OfferDiscardedPaidClaimsLedger::OfferDiscardedPaidClaimsLedger(std::shared_ptr<IStorageService> storage,
                                                               StorageType type,
                                                               std::function<std::string()> currentUserId)
    : store_(storage ? OfferStore::Create(std::move(storage), type, std::move(currentUserId),
                                          "Failed to persist discarded paid claims. Flush status: ")
                     : nullptr) {}

FreeTask<bool> OfferDiscardedPaidClaimsLedger::RecordAsync(OfferDiscardedPaidClaim claim,
                                                           base::CancellationToken token) {
  if (claim.ClaimId.empty()) throw base::ArgumentError("A claim id is required.", "claimId");
  co_await turn_.Enter();
  // Settled holds a failure back, so that the turn is still given back; Result() at the end then
  // throws it to the caller.
  const auto recording = co_await base::Settled(RecordInTurnAsync(claim, std::move(token)));
  // Raised before the next caller has its turn, since CloseAsync would remove the subscribers.
  const bool isNews = recording.HasSucceeded() && recording.Result().isNews;
  if (isNews) co_await RunOn(main_, [this, claim] { Tell(claim); });
  turn_.Leave();
  co_return recording.Result().isKept;
}

// InvokeSafely logs what a subscriber throws, so RecordAsync still gets to leave its turn.
void OfferDiscardedPaidClaimsLedger::Tell(const OfferDiscardedPaidClaim& claim) const {
  OfferEventDispatch::InvokeSafely(OnPaidClaimDiscarded, "Offers OnPaidClaimDiscarded subscriber threw.", claim);
}

FreeTask<OfferDiscardedPaidClaimsLedger::Outcome> OfferDiscardedPaidClaimsLedger::RecordInTurnAsync(
    OfferDiscardedPaidClaim claim, base::CancellationToken token) {
  if (isClosed_) co_return Outcome();
  if (ApplyPendingInvalidation()) {
    OffersLog().Warn("Discarded paid-claim ledger was invalidated; reloading before recording the claim.");
  }
  const bool isNew = !Has(unpersistedClaims_, claim.ClaimId);
  if (!store_) {
    if (isNew) unpersistedClaims_.push_back(claim);
    co_return Outcome{true, isNew};
  }
  const auto loading = co_await base::Settled(ReadAsync(std::move(token)));
  if (base::As<OffersStorageInvalidatedException>(loading.Failure())) {
    OffersLog().Warn("Discarded paid-claim ledger was invalidated during load; claim was not recorded.");
    ApplyPendingInvalidation();
    co_return Outcome();
  }
  if (loading.HasSucceeded() && Has(loading.Result(), claim.ClaimId)) co_return Outcome{true, false};
  Claims claims = unpersistedClaims_;
  // An earlier record of the claim is replaced, since the new one may have more details.
  std::erase_if(claims, [&](const auto& earlier) { return earlier.ClaimId == claim.ClaimId; });
  // Must be the last element, since WriteAsync reports only on the last claim.
  claims.push_back(claim);
  // A failed load is passed on as a failed write, so that the claim is retained in memory in both
  // cases.
  const auto writing = co_await base::Settled(loading.Failure() ? base::FailedTask<bool>(loading.Failure())
                                                                : WriteAsync(std::move(claims)));
  if (writing.HasSucceeded()) {
    unpersistedClaims_.clear();
    co_return Outcome{true, isNew && writing.Result()};
  }
  if (base::As<OffersStorageInvalidatedException>(writing.Failure())) {
    OffersLog().Warn("Discarded paid claim '{}' was invalidated during persistence; it was not recorded.",
                     claim.ClaimId);
    ApplyPendingInvalidation();
    co_return Outcome();
  }
  if (isNew) unpersistedClaims_.push_back(claim);
  OffersLog().Warn("Failed to persist discarded paid claim '{}'; retaining it in memory: {}", claim.ClaimId,
                   base::Describe(writing.Failure()));
  // The claim is announced although it is not stored yet. When it is recorded again, it is found
  // in memory, so isNew is false and it is not announced twice.
  co_return Outcome{false, isNew};
}

FreeTask<OfferDiscardedPaidClaimsLedger::Claims> OfferDiscardedPaidClaimsLedger::ReadAsync(
    base::CancellationToken token) {
  Claims claims = (co_await store_->ReadAsync<OfferDiscardedPaidClaims>(std::move(token))).Claims;
  const std::size_t malformed = std::erase_if(claims, IsMalformed);
  for (std::size_t i = 0; i < malformed; ++i) {
    OffersLog().Warn("Dropping malformed discarded paid claim record '<null>'.");
  }
  if (malformed > 0) co_await RemoveMalformedAsync();
  co_return claims;
}

FreeTask<> OfferDiscardedPaidClaimsLedger::RemoveMalformedAsync() {
  const auto remove = [](OfferDiscardedPaidClaims& stored) { return std::erase_if(stored.Claims, IsMalformed) > 0; };
  const auto removing = co_await base::Settled(store_->ChangeAsync<OfferDiscardedPaidClaims>(generation_, remove));
  if (!removing.Failure()) co_return;
  const bool isInvalidated = base::As<OffersStorageInvalidatedException>(removing.Failure()) != nullptr;
  // The caller must see these two failures, since they end the reading as a whole. Any other
  // failure is only logged, because ReadAsync has already dropped the damaged records from its own
  // copy.
  if (isInvalidated || removing.WasCancelled()) std::rethrow_exception(removing.Failure());
  OffersLog().Warn("Failed to remove malformed discarded paid claims: {}", base::Describe(removing.Failure()));
}

FreeTask<bool> OfferDiscardedPaidClaimsLedger::WriteAsync(Claims claims) {
  // The flag is shared, since the lambda captures by value: the copy that the store runs must
  // write to the same flag that is read after the change.
  const auto isLastNew = std::make_shared<bool>(false);
  const auto add = [claims, isLastNew](OfferDiscardedPaidClaims& stored) {
    bool hasChanged = false;
    // Compares with the list that is being changed, since only the new claim was looked up before,
    // not the retained ones. If A is retained but already stored and B is new, only B is added and
    // the flag ends as true.
    for (const OfferDiscardedPaidClaim& claim : claims) {
      *isLastNew = !Has(stored.Claims, claim.ClaimId);
      if (*isLastNew) stored.Claims.push_back(claim);
      hasChanged |= *isLastNew;
    }
    return hasChanged;
  };
  co_await store_->ChangeAsync<OfferDiscardedPaidClaims>(generation_, add);
  co_return *isLastNew;
}

bool OfferDiscardedPaidClaimsLedger::ApplyPendingInvalidation() {
  // Without a store, the list in memory is the only record and must be kept.
  if (!store_) return false;
  store_->Rearm();
  // If claims were retained at generation 2 and the store is now at 3, the list is emptied and the
  // result is true. The next call compares 3 with 3 and returns false.
  const std::int64_t earlier = std::exchange(generation_, store_->InvalidationGeneration());
  const bool hasChanged = earlier != generation_;
  if (hasChanged) unpersistedClaims_.clear();
  return hasChanged;
}

FreeTask<> OfferDiscardedPaidClaimsLedger::CloseAsync() {
  co_await turn_.Enter();
  ApplyPendingInvalidation();
  const Claims left = std::exchange(unpersistedClaims_, {});
  if (store_ && !left.empty()) {
    const auto writing = co_await base::Settled(WriteAsync(left));
    if (writing.Failure())
      OffersLog().Error("The list of discarded paid claims could not be stored and is lost: {}",
                        base::Describe(writing.Failure()));
  }
  // Callers that still wait for the turn find this set and record nothing; RecordAsync then
  // returns false.
  isClosed_ = true;
  OnPaidClaimDiscarded.RemoveAll();
  turn_.Leave();
  if (store_) co_await store_->CloseAsync();
}

}  // namespace server
