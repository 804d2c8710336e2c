#include "game/accounts/linkanddelete/AccountLinkOutcome.h"

namespace game {
using server::AccountConflictChoice;
using server::LinkOrMergeErrorCode;
using server::LinkOrMergeStatus;

AccountLinkOutcome AccountLinkOutcomes::From(const server::LinkOrMergeResult& result) {
  switch (result.Status) {
    case LinkOrMergeStatus::Linked:
      return AccountLinkOutcome::Linked;
    case LinkOrMergeStatus::Merged:
      return result.Choice == AccountConflictChoice::SwitchToIncomingAccount ? AccountLinkOutcome::SwitchedAccount
                                                                             : AccountLinkOutcome::Merged;
    case LinkOrMergeStatus::Aborted:
      return AccountLinkOutcome::Aborted;
    case LinkOrMergeStatus::Failed:
      break;
  }
  return FromError(result.ErrorCode);
}

AccountLinkOutcome AccountLinkOutcomes::FromError(LinkOrMergeErrorCode code) {
  switch (code) {
    case LinkOrMergeErrorCode::ResolverRequired:
    case LinkOrMergeErrorCode::ResolverLoadFailed:
      return AccountLinkOutcome::ResolverMissing;
    case LinkOrMergeErrorCode::PostMergeAuthFailed:
      return AccountLinkOutcome::MergedWithError;
    case LinkOrMergeErrorCode::MergeInProgress:
      return AccountLinkOutcome::InProgress;
    case LinkOrMergeErrorCode::ConflictChanged:
      return AccountLinkOutcome::Retry;
    default:
      return AccountLinkOutcome::Failed;
  }
}

}  // namespace game
