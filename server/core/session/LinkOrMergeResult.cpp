/*
 * Names the enums of LinkOrMergeResult.h in the order of their values. The two lists of errors
 * number shared names differently: ReAuthFailed is 5 in the first and 4 in the second.
 */
#include "server/core/session/LinkOrMergeResult.h"

#include "base/Record.h"

namespace server {
ENUM_NAMES(LinkOrMergeStatus, Linked, Merged, Aborted, Failed)
ENUM_NAMES(LinkOrMergeErrorCode, None, ResolverRequired, ResolverLoadFailed, LinkFailed, NoPendingConflict,
           ReAuthFailed, MergeRpcFailed, Unknown, PostMergeAuthFailed, MergeInProgress, ConflictChanged,
           PlatformAccountSwitchInProgress)
ENUM_NAMES(MergeFailureReason, None, HandlerMissing, NoPendingConflict, Cancelled, ReAuthFailed, MergeRpcFailed,
           Unknown, PostMergeAuthFailed, MergeInProgress, ConflictChanged)
}  // namespace server
