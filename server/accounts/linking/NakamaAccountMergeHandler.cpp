#include "server/accounts/linking/NakamaAccountMergeHandler.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Option = AccountMergeOption;
using Reason = MergeFailureReason;
using Result = AccountMergeResult;

namespace {
constexpr auto tag = "NakamaAccountMergeHandler";
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }

Result Fail(Reason reason, const std::string& message, Option option = Option::Cancel) {
  Log().ErrorTag(tag, "Merge aborted: {}", message);
  return Result::Failed(message, reason, nullptr, option);
}
Result Fail(Reason reason, const char* what, const std::exception_ptr& error) {
  if (base::As<base::Cancelled>(error)) return Result::Cancelled();
  Log().ExceptionTag(error, tag, what);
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
  if (!decide) throw base::ArgumentNullError("decision");
  if (!conflict) {
    co_return Result::Failed("No pending link conflict: it was cleared before the merge; retry LinkOrMerge*Async.",
                             Reason::NoPendingConflict);
  }
  if (!attempt_.expired()) {
    Log().WarnTag(tag, "Overlapping merge rejected: a merge is already in progress. Serialize your calls.");
    co_return Result::Failed(
        "A merge is already in progress; overlapping merges are not supported. Await the first call before starting "
        "another.",
        Reason::MergeInProgress);
  }
  const auto attempt = co_await base::Settled(RunMergeAttemptAsync(decide, conflict, token));
  sessions_->EndMerge(conflict);
  const Result result = attempt.Result();
  if (result.FailureReason == Reason::Cancelled) RaiseMergeCompleted(Option::Cancel);
  co_return result;
}

void NakamaAccountMergeHandler::RaiseMergeCompleted(Option option) {
  attempt_.reset();  // a subscriber may begin the next merge
  const auto report = [option](const std::exception_ptr& error) {
    Log().ExceptionTag(error, tag,
                       "An OnAccountMerged subscriber threw while handling the '{}' merge completion. The merge "
                       "outcome itself is unaffected.",
                       base::NameOf(option));
  };
  OnAccountMerged.RaiseReporting(report, option);
}

bool NakamaAccountMergeHandler::HasChanged(const Attempt& attempt) const {
  return needs_.handler->UserId() != attempt.userId ||
         NakamaMergeSessionProvider::HasLinkConflictChanged(attempt.conflict, linkingHandler_->LastLinkInfo());
}

SharedTask<Result> NakamaAccountMergeHandler::RunMergeAttemptAsync(Decision decide, LinkInfo conflict, Token token) {
  if (!linkingHandler_->LastLinkInfo()) {
    co_return Fail(Reason::NoPendingConflict,
                   "No pending link conflict. A merge needs a preceding link that returned "
                   "LinkResult.AnotherAccountAlreadyExists; retry LinkOrMerge*Async, which links again first.");
  }
  const Attempt attempt{.conflict = conflict,
                        .userId = needs_.handler->UserId(),
                        .call = needs_.handler->SwitchGate()->BeginAccountCall()};
  attempt_ = attempt.call;
  sessions_->SetInFlightExpectedLinkInfo(conflict);
  Log().InfoTag(tag, "Merge started (loginType: {}, oldToken present: {}).",
                NakamaLoginTypeNames::ToName(conflict->LoginType),
                needs_.handler->IsAuthenticated() ? "True" : "False");

  const auto deciding = co_await base::Settled(GetMergeDecisionAsync(decide, token));
  if (deciding.Failure()) {
    co_return Fail(Reason::Unknown, "Account merge failed while resolving the merge decision", deciding.Failure());
  }
  const Option option = deciding.Result();
  Log().InfoTag(tag, "Merge decision: {}.", base::NameOf(option));
  if (option == Option::Cancel) {
    Log().InfoTag(tag, "Merge cancelled (re-auth skipped / preview cache cleared).");
    co_return Result::Cancelled();
  }
  if (HasChanged(attempt)) {
    co_return Fail(Reason::ConflictChanged,
                   "The pending link conflict changed while the merge decision was pending (a concurrent Link*Async "
                   "replaced it). Aborting to avoid merging the wrong account. The replacement conflict is real and "
                   "mergeable, but is a DIFFERENT identity than the one shown to the resolver: retry "
                   "LinkOrMerge*Async, which links again and shows the real conflict.",
                   option);
  }
  co_return co_await SignInAndMergeAsync(attempt, option, token);
}

SharedTask<Result> NakamaAccountMergeHandler::SignInAndMergeAsync(Attempt attempt, Option option, Token token) {
  const auto signingIn = co_await base::Settled(sessions_->ResolveMergeSessionAsync(token));
  if (signingIn.Failure()) {
    co_return Fail(Reason::ReAuthFailed, "Account merge failed at the re-auth step", signingIn.Failure());
  }
  const SessionRef incoming = signingIn.Result();
  if (!IsUsableSession(incoming)) {
    Log().ErrorTag(tag, "Merge failed at re-auth step: no platform session (could not obtain a fresh platform token).");
    co_return Result::Failed(
        "Merge re-authentication failed: no platform session (could not obtain a fresh platform token). See logs for "
        "the platform token refresh failure.",
        Reason::ReAuthFailed);
  }
  sessions_->ClearSession();  // the merge uses this session alone: a later preview gets another one
  const auto refreshing = co_await base::Settled(executor_->EnsureCurrentSessionFreshAsync(token));
  if (refreshing.Failure()) {
    co_return Fail(Reason::ReAuthFailed, "Account merge failed while refreshing the current session",
                   refreshing.Failure());
  }
  const SessionRef current = needs_.handler->CurrentSession();
  if (!current || HasChanged(attempt)) {
    co_return Fail(Reason::ConflictChanged, "The player or the link conflict changed while the merge was prepared.",
                   option);
  }
  if (incoming->UserId == attempt.userId) {
    co_return Fail(Reason::ConflictChanged,
                   "The login belongs to the player's own account: there is nothing to merge.");
  }
  Log().InfoTag(tag, "Merge re-auth succeeded (other-account userId: {}); executing merge RPC.", incoming->UserId);
  const auto completed = [self = shared_from_this(), call = attempt.call](Option merged) {
    self->RaiseMergeCompleted(merged);
  };
  co_return co_await ExecuteMergeAsync({.option = option,
                                        .current = current,
                                        .incoming = incoming,
                                        .loginType = attempt.conflict->LoginType,
                                        .onMergeCompleted = completed},
                                       token);
}

SharedTask<Result> NakamaAccountMergeHandler::ExecuteMergeAsync(NakamaAccountMergeExecutor::Merge merge, Token token) {
  const auto merging = co_await base::Settled(executor_->ExecuteMergeAsync(std::move(merge), token));
  if (base::As<base::Cancelled>(merging.Failure())) std::rethrow_exception(merging.Failure());
  if (IsCancellation(merging.Failure())) {  // cancelled by the server, not by the player
    throw base::Cancelled(token, "Account merge cancelled during or after the merge RPC.", merging.Failure());
  }
  if (merging.Failure()) {
    co_return Fail(Reason::MergeRpcFailed, "Account merge failed while executing the merge RPC", merging.Failure());
  }
  const Result result = merging.Result();
  Log().InfoTag(tag, "Merge finished (success: {}, option: {}).", result.Success ? "True" : "False",
                base::NameOf(result.Option));
  co_return result;
}

SharedTask<Option> NakamaAccountMergeHandler::GetMergeDecisionAsync(Decision decide, Token token) const {
  const base::CancellationSource wanted({token});
  const auto ask = [this, decide, until = wanted.Token()] { return decide(needs_.handler->UserId(), until); };
  // `deciding` keeps this object until the decision, however late.
  const SharedTask<Option> deciding = sdk::InvokeAsync(ask);
  const int limitMs = needs_.settings->mergeDecisionTimeoutMs;
  if (co_await base::EndsWithin(deciding, limitMs < 1 ? -1 : limitMs)) co_return deciding.Result();
  Log().WarnTag(tag, "The merge handler did not choose within {} ms; merge cancelled.", limitMs);
  CancelLogged(wanted, Log(), "Merge decision cancellation callback threw");  // closes the question to the player
  co_return Option::Cancel;
}

}  // namespace server
