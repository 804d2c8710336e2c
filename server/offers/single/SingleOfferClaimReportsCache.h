#pragma once
#include <map>

#include "server/offers/common/OfferInstance.h"
#include "server/offers/single/SingleOfferServerConfig.h"
#include "server/storage/StorageObject.h"

namespace server {

// An offer as the server described it last.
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

// What the device knows of a player's single offers. Both lists are in one object, so that no claim is ever in neither.
class SingleOfferClaimReportsCache : public StorageObject<SingleOfferClaimReportsCache> {
 public:
  std::string UserId;  // whose they are
  std::vector<SingleOfferRecord> Offers;
  std::vector<OfferClaimReport> Reports;  // in order
  static const base::Record& Fields();

  void BelongTo(const std::string& userId);  // empty when it was another one's
  // These are the offers now, and those that the server has failed with stay as they were.
  void Describe(std::vector<SingleOfferRecord> offers, const std::map<std::string, std::string>& failures);
  void Forget(const std::string& instanceId);    // the offer, not what is owed for it
  void Owe(const OfferClaimReport& report);      // once, however often it is asked
  void Settle(const std::string& claimId);       // the server has counted it, or never will
  void KeepRun(const SingleOfferRecord& offer);  // unless it is older; the offer itself may not have been written
};

}  // namespace server
