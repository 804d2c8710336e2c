/*
 * Supplies the texts for the link-or-merge error codes through ENUM_NAMES; there is no other logic
 * here.
 */
#include "server/core/LinkOrMergeResult.h"

#include "base/Record.h"

namespace server {
ENUM_NAMES(LinkOrMergeErrorCode, None, ResolverRequired, ResolverLoadFailed, LinkFailed, NoPendingConflict,
           ReAuthFailed, MergeRpcFailed, Unknown, PostMergeAuthFailed, MergeInProgress, ConflictChanged,
           PlatformAccountSwitchInProgress)
}  // namespace server
