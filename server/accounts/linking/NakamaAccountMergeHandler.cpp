#include "server/accounts/linking/NakamaAccountMergeHandler.h"

#include "base/Errors.h"
#include "server/core/NakamaLogger.h"
#include "server/core/RpcStatus.h"

namespace server {
using base::SharedTask;
using Option = AccountMergeOption;
using Reason = MergeFailureReason;
using Result = AccountMergeResult;

namespace {
constexpr auto tag = "NakamaAccountMergeHandler";
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }

Result Fail(Reason reason, const std::string& message, Option option = Option::Cancel) {
  Log().ErrorTag(tag, message);
  return Result::Failed(message, reason, nullptr, option);
}
Result Fail(Reason reason, const char* where, const std::exception_ptr& error) {
  if (IsCancellation(error)) return Result::Cancelled();
  Log().Exception(error, std::string("Account merge failed ") + where);
  return Result::Failed(base::MessageOf(error), reason);
}
}  // namespace

NakamaAccountMergeHandler::NakamaAccountMergeHandler(const AccountNeeds& needs,
                                                     std::shared_ptr<NakamaLinkingHandler> linkingHandler,
                                                     const std::shared_ptr<LinkedProvidersService>& linkedProviders)
    : needs_(needs),
      linkingHandler_(std::move(linkingHandler)),
      sessions_(std::make_shared<NakamaMergeSessionProvider>(needs, linkingHandler_)),
      executor_(std::make_shared<NakamaAccountMergeExecutor>(needs, linkingHandler_, linkedProviders)) {}

SharedTask<Result> NakamaAccountMergeHandler::RunMergeAsync(Decision decide, LinkInfo conflict, Token token) {
  if (!conflict || !linkingHandler_->LastLinkInfo()) {
    co_return Fail(Reason::NoPendingConflict,
                   "No pending link conflict: it was cleared before the merge; retry LinkOrMerge*Async.");
  }
  if (!attempt_.expired()) {
    co_return Fail(Reason::MergeInProgress,
                   "A merge is already in progress; overlapping merges are not supported. Await the first call before "
                   "starting another.");
  }
  const SharedTask<Result> attempt = RunMergeAttemptAsync(decide, conflict, token);
  co_await base::Settled(attempt);
  sessions_->ClearSession();
  const Result result = attempt.Result();
  if (result.Success || result.FailureReason == Reason::Cancelled) OnAccountMerged.Raise(result.Option);
  co_return result;
}

bool NakamaAccountMergeHandler::HasChanged(const LinkInfo& conflict, const std::string& userId) const {
  return needs_.handler->UserId() != userId ||
         NakamaMergeSessionProvider::HasLinkConflictChanged(conflict, linkingHandler_->LastLinkInfo());
}

SharedTask<Result> NakamaAccountMergeHandler::RunMergeAttemptAsync(Decision decide, LinkInfo conflict, Token token) {
  const std::shared_ptr<void> attempt = needs_.handler->SwitchGate()->BeginAccountCall();
  attempt_ = attempt;
  sessions_->SetInFlightExpectedLinkInfo(conflict);
  const std::string userId = needs_.handler->UserId();
  Log().InfoTag(tag, "Merge started (loginType: {}).", NakamaLoginTypeNames::ToName(conflict->LoginType));

  const SharedTask<Option> deciding = GetMergeDecisionAsync(decide, token);
  co_await base::Settled(deciding);
  if (deciding.Failure()) co_return Fail(Reason::Unknown, "while resolving the merge decision", deciding.Failure());
  const Option option = deciding.Result();
  if (option != Option::KeepCurrent && option != Option::KeepOther) co_return Result::Cancelled();
  constexpr auto changed =
      "The pending link conflict or the player changed while the merge was prepared. Aborting to avoid merging the "
      "wrong account; retry LinkOrMerge*Async, which links again and shows the real conflict.";
  if (HasChanged(conflict, userId)) co_return Fail(Reason::ConflictChanged, changed, option);

  const SharedTask<SessionRef> signingIn = sessions_->ResolveMergeSessionAsync(token);
  co_await base::Settled(signingIn);
  if (signingIn.Failure()) co_return Fail(Reason::ReAuthFailed, "at the re-auth step", signingIn.Failure());
  const SessionRef incoming = signingIn.Result();
  if (!IsUsableSession(incoming)) {
    co_return Fail(Reason::ReAuthFailed,
                   "Merge re-authentication failed: no platform session (could not obtain a fresh platform token). See "
                   "logs for the platform token refresh failure.");
  }
  // The merge may need the current session as long as the other one. Without a new one, it tries with what there is.
  const SharedTask<SessionRef> refreshing = needs_.handler->EnsureFreshSessionAsync(token);
  co_await base::Settled(refreshing);
  if (refreshing.WasCancelled()) co_return Result::Cancelled();
  const SessionRef current = needs_.handler->CurrentSession();
  if (!current || HasChanged(conflict, userId)) co_return Fail(Reason::ConflictChanged, changed, option);
  if (incoming->UserId == userId) {
    co_return Fail(Reason::ConflictChanged, "The login leads to the player's own account: there is nothing to merge.");
  }

  const SharedTask<Result> merging = executor_->ExecuteMergeAsync({.option = option,
                                                                   .current = current,
                                                                   .incoming = incoming,
                                                                   .loginType = conflict->LoginType,
                                                                   .attempt = attempt},
                                                                  token);
  co_await base::Settled(merging);
  if (merging.WasCancelled()) {
    throw base::Cancelled(token, "Account merge cancelled during or after the merge RPC.", merging.Failure());
  }
  if (merging.Failure()) co_return Fail(Reason::MergeRpcFailed, "while executing the merge RPC", merging.Failure());
  co_return merging.Result();
}

SharedTask<Option> NakamaAccountMergeHandler::GetMergeDecisionAsync(Decision decide, Token token) const {
  const SharedTask<Option> deciding = decide(needs_.handler->UserId(), token);
  const int limitMs = needs_.settings->mergeDecisionTimeoutMs;
  if (co_await base::EndsWithin(deciding, limitMs < 1 ? -1 : limitMs)) co_return deciding.Result();
  Log().WarnTag(tag, "The merge handler did not choose within {} ms; merge cancelled.", limitMs);
  co_return Option::Cancel;
}

}  // namespace server
