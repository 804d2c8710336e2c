#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "sdk/core/Result.h"

namespace server {
class IOffer;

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

// A feature instance that the server has not described, and why.
using OffersSyncFailure = std::pair<const std::string, std::string>;

struct OffersSyncAllResult {
  OffersSyncAllStatus Status = OffersSyncAllStatus::Unspecified;
  std::vector<std::shared_ptr<IOffer>> Offers = {};  // that the player has now
  std::vector<std::string> Successes = {};           // the feature instances that the server has described
  std::map<std::string, std::string> Failures = {};  // each an OffersSyncFailure
};

}  // namespace server
