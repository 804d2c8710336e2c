#pragma once
#include <map>

#include "server/offers/common/OfferInstance.h"
#include "server/offers/single/SingleOfferServerConfig.h"
#include "server/storage/StorageObject.h"

namespace server {

// The server's last description of an offer.
struct SingleOfferRecord : OfferInstance {
  SingleOfferServerConfig Config;
  SingleOfferRunState Run;
  static const base::Record& Fields();
};

// A claim that the server has not counted yet.
struct OfferClaimReport {
  std::string InstanceId, ClaimId, ProductId;
  base::Date ClaimedAt;  // by the server's clock
  static const base::Record& Fields();
};

// The stored data of a player's single offers. Each claim is in `Reports` until the server has counted it, and in the
// number of claims of its offer from then on. Both are in one object, so that they change together.
class SingleOfferClaimReportsCache : public StorageObject<SingleOfferClaimReportsCache> {
 public:
  std::string UserId;  // the owner of the data
  std::vector<SingleOfferRecord> Offers;
  std::vector<OfferClaimReport> Reports;  // in the order in which they were made
  static const base::Record& Fields();

  void BelongTo(const std::string& userId);  // clears the data if it belongs to another player
  // Replaces the offers. If the stored `Run` of an offer is newer than the given one, the stored one stays. `failures`
  // has the ids of instances that could not be described, with the reasons: their stored offers stay unchanged.
  void Describe(std::vector<SingleOfferRecord> offers, const std::map<std::string, std::string>& failures);
  void Forget(const std::string& instanceId);  // removes the offer, but keeps its claim reports
  void Owe(const OfferClaimReport& report);    // adds a report; repeated calls add it once
  void Settle(const std::string& claimId);     // removes the report: the server has counted the claim, or never will
  // Stores `offer.Run`, unless the stored `Run` is newer. Adds the offer if it is not stored yet.
  void KeepRun(const SingleOfferRecord& offer);
};

}  // namespace server
