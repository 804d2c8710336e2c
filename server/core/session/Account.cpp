/*
 * Gives the enums of Account.h their names, each list in the order of the values from 0.
 */
#include "server/core/session/Account.h"

namespace server {
ENUM_NAMES(UnlinkDeviceStatus, Failure, Success, FailureIdNotFound, FailureOnlyLoginMethod)
ENUM_NAMES(LinkResult, Success, Fail, Cancel, AnotherAccountAlreadyExists)
ENUM_NAMES(AccountMergeOption, KeepCurrent, KeepOther, Cancel)
}  // namespace server
