#pragma once
#include "server/core/session/LinkOrMergeResult.h"

namespace game {

// How linking a login to the player's account ended.
enum class AccountLinkOutcome {
  Linked = 0,
  Merged = 1,           // the player has kept the account of this device
  SwitchedAccount = 2,  // this device uses the other account now
  Aborted = 3,
  AlreadyLinked = 4,
  NotAuthenticated = 5,
  NotSupported = 6,
  InProgress = 7,
  Retry = 8,
  TimedOut = 9,
  Cancelled = 10,
  ResolverMissing = 11,
  MergedWithError = 12,  // the accounts are merged, but this device has not completely changed to the other account
  Failed = 13,
};

class AccountLinkOutcomes {
 public:
  static AccountLinkOutcome From(const server::LinkOrMergeResult& result);
  static AccountLinkOutcome FromError(server::LinkOrMergeErrorCode code);
};

}  // namespace game
