#pragma once
#include "server/core/session/LinkOrMergeResult.h"

namespace game {

// How linking a login to the player's account ended.
enum class AccountLinkOutcome {
  Linked = 0,
  Merged = 1,           // two accounts are merged, and this device keeps its account
  SwitchedAccount = 2,  // two accounts are merged, and this device uses the other account now
  Aborted = 3,
  AlreadyLinked = 4,
  NotAuthenticated = 5,
  NotSupported = 6,
  InProgress = 7,
  Retry = 8,
  TimedOut = 9,
  Cancelled = 10,
  ResolverMissing = 11,
  MergedWithError = 12,  // like SwitchedAccount, but an error or a sign-out has interrupted the change of the account
  Failed = 13,
};

class AccountLinkOutcomes {
 public:
  static AccountLinkOutcome From(const server::LinkOrMergeResult& result);
  static AccountLinkOutcome FromError(server::LinkOrMergeErrorCode code);
};

}  // namespace game
