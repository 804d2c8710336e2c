#include "server/offers/common/OffersResult.h"

namespace server {
ENUM_NAMES(OffersError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument, NotSupported)
ENUM_NAMES(OffersSyncAllStatus, Unspecified, AllSucceeded, PartialFailure, BindingsDropped)

OffersSyncAllResult OffersSyncAllResult::Of(std::size_t count, std::map<std::string, std::string> failures) {
  using enum OffersSyncAllStatus;
  return {failures.empty() ? AllSucceeded : PartialFailure, static_cast<int>(count), std::move(failures)};
}

}  // namespace server
