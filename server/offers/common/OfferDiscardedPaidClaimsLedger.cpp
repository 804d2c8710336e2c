#include "server/offers/common/OfferDiscardedPaidClaimsLedger.h"

#include <algorithm>

#include "server/core/NakamaMainThread.h"
#include "server/offers/common/OffersLogger.h"

namespace server {
using base::SharedTask;

static bool Has(const std::vector<OfferDiscardedPaidClaim>& claims, const std::string& claimId) {
  return std::ranges::find(claims, claimId, &OfferDiscardedPaidClaim::ClaimId) != claims.end();
}

// Damage to one record costs no other.
static bool DropMalformed(std::vector<OfferDiscardedPaidClaim>& claims) {
  const std::size_t dropped = std::erase_if(claims, [](const OfferDiscardedPaidClaim& claim) {
    if (claim.ClaimId.empty()) OffersLog().Warn("Dropping malformed discarded paid claim record '<null>'.");
    return claim.ClaimId.empty();
  });
  return dropped > 0;
}

SharedTask<bool> OfferDiscardedPaidClaimsLedger::RecordAsync(OfferDiscardedPaidClaim claim) {
  if (claim.ClaimId.empty()) throw base::ArgumentError("A claim id is required.", "claimId");
  co_await turn_.Enter().Anywhere();
  const SharedTask<Outcome> recording = RecordInTurnAsync(claim);
  co_await base::Settled(recording).Anywhere();
  turn_.Leave();
  const Outcome outcome = recording.Result();
  // Without the turn, so that whoever hears of it may record another one.
  if (outcome.isNews) co_await RunOn(main_, [this, claim] { OnPaidClaimDiscarded.Raise(claim); }).Anywhere();
  co_return outcome.isKept;
}

SharedTask<OfferDiscardedPaidClaimsLedger::Outcome> OfferDiscardedPaidClaimsLedger::RecordInTurnAsync(
    OfferDiscardedPaidClaim claim) {
  if (isClosed_) co_return Outcome();
  if (ForgetOtherPlayers()) {
    OffersLog().Warn("Discarded paid-claim ledger was invalidated; reloading before recording the claim.");
  }
  const bool isNew = !Has(unwritten_, claim.ClaimId);
  const auto loading = store_->LoadAsync<OfferDiscardedPaidClaims>();
  co_await base::Settled(loading).Anywhere();
  if (isNew && loading.HasSucceeded() && Has(loading.Result()->Claims, claim.ClaimId)) co_return Outcome{true, false};
  if (isNew) unwritten_.push_back(claim);
  const SharedTask<bool> writing = WriteAsync(unwritten_);
  co_await base::Settled(writing).Anywhere();
  if (writing.HasSucceeded()) {
    unwritten_.clear();
    co_return Outcome{true, isNew && writing.Result()};
  }
  if (base::As<OffersStorageInvalidatedException>(writing.Failure())) {
    OffersLog().Warn("Discarded paid claim '{}' was invalidated during persistence; it was not recorded.",
                     claim.ClaimId);
    unwritten_.clear();
    co_return Outcome();
  }
  OffersLog().Warn("Failed to persist discarded paid claim '{}'; retaining it in memory: {}", claim.ClaimId,
                   base::MessageOf(writing.Failure()));
  co_return Outcome{false, isNew};
}

SharedTask<bool> OfferDiscardedPaidClaimsLedger::WriteAsync(Claims claims) {
  const auto isLastNew = std::make_shared<bool>(false);
  const auto add = [claims, isLastNew](OfferDiscardedPaidClaims& stored) {
    bool hasChanged = DropMalformed(stored.Claims);
    for (const OfferDiscardedPaidClaim& claim : claims) {
      *isLastNew = !Has(stored.Claims, claim.ClaimId);
      if (*isLastNew) stored.Claims.push_back(claim);
      hasChanged |= *isLastNew;
    }
    return hasChanged;
  };
  co_await store_->ChangeAsync<OfferDiscardedPaidClaims>(generation_, add).Anywhere();
  co_return *isLastNew;
}

bool OfferDiscardedPaidClaimsLedger::ForgetOtherPlayers() {
  const std::int64_t now = store_->Generation();
  const std::string userId = getUserId_();
  // The storage does not tell of a file that it could not read.
  const bool isAnother = !userId.empty() && !userId_.empty() && userId != userId_;
  const bool hasChanged = now != generation_ || isAnother;
  if (hasChanged) unwritten_.clear();
  generation_ = now;
  if (!userId.empty()) userId_ = userId;
  return hasChanged;
}

SharedTask<> OfferDiscardedPaidClaimsLedger::CloseAsync() {
  co_await turn_.Enter().Anywhere();
  ForgetOtherPlayers();
  if (!unwritten_.empty()) {
    const SharedTask<bool> writing = WriteAsync(std::exchange(unwritten_, {}));
    co_await base::Settled(writing).Anywhere();
    if (writing.Failure()) OffersLog().Error("Discarded paid claims are lost: {}", base::MessageOf(writing.Failure()));
  }
  isClosed_ = true;
  OnPaidClaimDiscarded.RemoveAll();
  turn_.Leave();
  co_await store_->CloseAsync().Anywhere();
}

}  // namespace server
