#include "server/offers/common/OffersResult.h"

namespace server {
ENUM_NAMES(OffersError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument, NotSupported)
ENUM_NAMES(OffersSyncAllStatus, Unspecified, AllSucceeded, PartialFailure, BindingsDropped)

}  // namespace server
