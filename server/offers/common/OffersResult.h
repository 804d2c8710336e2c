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
  PartialFailure = 2,   // some of the server's offers cannot be used
  BindingsDropped = 3,  // the player has changed or the service has ended during the sync
};
const base::EnumNames& NamesOf(OffersSyncAllStatus);

// A feature instance without a usable answer, and the reason.
using OffersSyncFailure = std::pair<const std::string, std::string>;

struct OffersSyncAllResult {
  OffersSyncAllStatus Status = OffersSyncAllStatus::Unspecified;
  std::vector<std::shared_ptr<IOffer>> Offers = {};  // the player's current offers
  std::vector<std::string> Successes = {};           // feature instances with a usable answer
  std::map<std::string, std::string> Failures = {};  // OffersSyncFailure entries by instance
};

}  // namespace server
