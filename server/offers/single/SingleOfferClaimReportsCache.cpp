/*
 * Keeps the stored offers and the unsettled claim reports of one player consistent. Answers can
 * arrive out of order, so KeepRun and Describe order runs by server time and then by claim count
 * before they replace one. Reports are matched by claim id and stay when offers are replaced or
 * forgotten.
 */
#include "server/offers/single/SingleOfferClaimReportsCache.h"

#include <algorithm>

namespace server {
RECORD_FIELDS(SingleOfferRecord, InstanceId, State, StartUtc, EndUtc, Config, Run)
RECORD_FIELDS(OfferClaimReport, InstanceId, ClaimId, ProductId, ClaimedAt)
RECORD_FIELDS(SingleOfferClaimReportsCache, UserId, Offers, Reports)

void SingleOfferClaimReportsCache::BelongTo(const std::string& userId) {
  if (UserId == userId) return;
  UserId = userId;
  Offers.clear();
  Reports.clear();
}

// Within the same second of the server's clock, the higher number of claims is newer.
static bool IsOlder(const SingleOfferRunState& run, const SingleOfferRunState& than) {
  return std::pair(run.ServerTime, run.ClaimCount) < std::pair(than.ServerTime, than.ClaimCount);
}

// Replaces only the run; the stored state and config stay. At equal server times, a run with 2
// claims does not replace one with 3. An equal run is written again.
void SingleOfferClaimReportsCache::KeepRun(const SingleOfferRecord& offer) {
  const auto known = std::ranges::find(Offers, offer.InstanceId, &SingleOfferRecord::InstanceId);
  if (known == Offers.end()) {
    Offers.push_back(offer);
  } else if (!IsOlder(offer.Run, known->Run)) {
    known->Run = offer.Run;
  }
}

// A stored offer that is neither in `offers` nor in `failures` is dropped. On a tie the stored run
// stays.
void SingleOfferClaimReportsCache::Describe(std::vector<SingleOfferRecord> offers,
                                            const std::map<std::string, std::string>& failures) {
  for (const SingleOfferRecord& earlier : Offers) {
    const auto offer = std::ranges::find(offers, earlier.InstanceId, &SingleOfferRecord::InstanceId);
    if (offer == offers.end()) {
      if (failures.contains(earlier.InstanceId)) offers.push_back(earlier);
    } else if (!IsOlder(earlier.Run, offer->Run)) {
      offer->Run = earlier.Run;
    }
  }
  Offers = std::move(offers);
}

void SingleOfferClaimReportsCache::Forget(const std::string& instanceId) {
  std::erase_if(Offers, [&](const SingleOfferRecord& offer) { return offer.InstanceId == instanceId; });
}

void SingleOfferClaimReportsCache::Owe(const OfferClaimReport& report) {
  // Removes an earlier report with this id first, so a repeated one moves to the end: A, B becomes
  // B, A.
  Settle(report.ClaimId);
  Reports.push_back(report);
}

void SingleOfferClaimReportsCache::Settle(const std::string& claimId) {
  std::erase_if(Reports, [&](const OfferClaimReport& report) { return report.ClaimId == claimId; });
}

}  // namespace server
