#pragma once
#include <map>
#include <string>

#include "sdk/core/Result.h"

namespace server {

enum class OffersError {
  Success = 0,
  NotReady = 1,
  Cancelled = 2,
  RequestFailed = 3,
  InvalidArgument = 4,
  NotSupported = 5,
};
const base::EnumNames& NamesOf(OffersError);

enum class OffersSyncAllStatus {
  Unspecified = 0,
  AllSucceeded = 1,
  PartialFailure = 2,   // some of the server's offers are no use
  BindingsDropped = 3,  // the player has gone meanwhile
};
const base::EnumNames& NamesOf(OffersSyncAllStatus);

struct OffersSyncAllResult {
  OffersSyncAllStatus Status = OffersSyncAllStatus::Unspecified;
  int Count = 0;                                     // of the offers that the player has now
  std::map<std::string, std::string> Failures = {};  // why an offer is left out, by feature instance
  static OffersSyncAllResult Of(std::size_t count, std::map<std::string, std::string> failures);
};

}  // namespace server
