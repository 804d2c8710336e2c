/*
 * Describes how linking a login or merging two accounts ended. Static factories build the results,
 * so that status, choice, error and session fit together; a result made without them counts as a
 * failure. One type covers the whole link or merge, the other a single merge attempt, and each has
 * its own list of errors.
 */
#pragma once
#include <optional>
#include <string>

#include "base/Record.h"
#include "server/core/session/Account.h"
#include "server/core/session/AccountConflict.h"
#include "server/core/session/NakamaLoginType.h"
#include "server/core/session/Session.h"

namespace server {

enum class LinkOrMergeStatus { Linked = 0, Merged = 1, Aborted = 2, Failed = 3 };
const base::EnumNames& NamesOf(LinkOrMergeStatus);
// Convert to and from MergeFailureReason by name, not by a cast: MergeRpcFailed is 6 here and 5
// there.
enum class LinkOrMergeErrorCode {
  None = 0,
  ResolverRequired = 1,
  ResolverLoadFailed = 2,
  LinkFailed = 3,
  NoPendingConflict = 4,
  ReAuthFailed = 5,
  MergeRpcFailed = 6,
  Unknown = 7,
  PostMergeAuthFailed = 8,
  MergeInProgress = 9,
  ConflictChanged = 10,
  PlatformAccountSwitchInProgress = 11,
};
const base::EnumNames& NamesOf(LinkOrMergeErrorCode);

// The result of linking a login to the player's account, or of merging the two accounts of a conflict.
struct LinkOrMergeResult {
  // Failed until a factory says otherwise, so a status that nobody has set does not read as
  // success.
  LinkOrMergeStatus Status = LinkOrMergeStatus::Failed;
  std::optional<AccountConflictChoice> Choice = {};
  LinkOrMergeErrorCode ErrorCode = LinkOrMergeErrorCode::None;
  std::string ErrorMessage = {};
  SessionRef Session = {};  // null unless the merge has switched the player to the other account

  static LinkOrMergeResult Linked() { return {.Status = LinkOrMergeStatus::Linked}; }
  static LinkOrMergeResult Merged(AccountConflictChoice choice, SessionRef session = nullptr) {
    return {.Status = LinkOrMergeStatus::Merged, .Choice = choice, .Session = std::move(session)};
  }
  // Sets Choice to Abort, unlike Failed, whose choice stays empty unless the caller passes one.
  static LinkOrMergeResult Aborted() {
    return {.Status = LinkOrMergeStatus::Aborted, .Choice = AccountConflictChoice::Abort};
  }
  // The braces fill the fields by position: status, choice, code, message, session. Keep this
  // order in step with the declarations above.
  static LinkOrMergeResult Failed(LinkOrMergeErrorCode code, std::string message, SessionRef session = nullptr,
                                  std::optional<AccountConflictChoice> choice = {}) {
    return {LinkOrMergeStatus::Failed, choice, code, std::move(message), std::move(session)};
  }
};

// Has Cancelled, which LinkOrMergeErrorCode lacks; there, an abort is a status and not an error.
enum class MergeFailureReason {
  None = 0,
  HandlerMissing = 1,
  NoPendingConflict = 2,
  Cancelled = 3,
  ReAuthFailed = 4,
  MergeRpcFailed = 5,
  Unknown = 6,
  PostMergeAuthFailed = 7,
  MergeInProgress = 8,
  ConflictChanged = 9,
};
const base::EnumNames& NamesOf(MergeFailureReason);

// The result of one attempt to merge two accounts.
struct AccountMergeResult {
  bool Success = false;
  // Cancel is also the value when no option was given, so read it together with Success and
  // FailureReason.
  AccountMergeOption Option = AccountMergeOption::Cancel;
  std::string ErrorMessage = {};
  MergeFailureReason FailureReason = MergeFailureReason::None;
  SessionRef ResultSession = {};

  static AccountMergeResult Succeeded(AccountMergeOption option, SessionRef session = nullptr) {
    return {.Success = true, .Option = option, .ResultSession = std::move(session)};
  }
  // Leaves Success false; only FailureReason tells that the merge was cancelled and did not fail.
  static AccountMergeResult Cancelled(std::string message = "") {
    return {.ErrorMessage = std::move(message), .FailureReason = MergeFailureReason::Cancelled};
  }
  // `option` is the last parameter but the second field, so the braces do not follow the order of
  // the parameters.
  static AccountMergeResult Failed(std::string message, MergeFailureReason reason = MergeFailureReason::Unknown,
                                   SessionRef session = nullptr,
                                   AccountMergeOption option = AccountMergeOption::Cancel) {
    return {false, option, std::move(message), reason, std::move(session)};
  }
};

}  // namespace server
