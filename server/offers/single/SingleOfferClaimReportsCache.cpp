#include "server/offers/single/SingleOfferClaimReportsCache.h"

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

// In one second of the server, more claims come later.
static bool IsOlder(const SingleOfferRunState& run, const SingleOfferRunState& than) {
  return std::pair(run.ServerTime, run.ClaimCount) < std::pair(than.ServerTime, than.ClaimCount);
}

void SingleOfferClaimReportsCache::KeepRun(const std::string& instanceId, const SingleOfferRunState& run) {
  for (SingleOfferRecord& offer : Offers) {
    if (offer.InstanceId == instanceId && !IsOlder(run, offer.Run)) offer.Run = run;
  }
}

void SingleOfferClaimReportsCache::Describe(std::vector<SingleOfferRecord> offers) {
  const std::vector<SingleOfferRecord> earlier = std::exchange(Offers, std::move(offers));
  for (const SingleOfferRecord& offer : earlier) KeepRun(offer.InstanceId, offer.Run);
}

void SingleOfferClaimReportsCache::Owe(const OfferClaimReport& report) {
  std::erase_if(Reports, [&](const OfferClaimReport& one) { return one.ClaimId == report.ClaimId; });
  Reports.push_back(report);
}

void SingleOfferClaimReportsCache::Settle(const OfferClaimReport& report,
                                          const std::optional<SingleOfferRunState>& run) {
  std::erase_if(Reports, [&](const OfferClaimReport& one) { return one.ClaimId == report.ClaimId; });
  if (run) KeepRun(report.InstanceId, *run);
}

}  // namespace server
