#include "server/core/Account.h"

namespace server {
ENUM_NAMES(UnlinkDeviceStatus, Failure, Success, FailureIdNotFound, FailureOnlyLoginMethod)
}  // namespace server
