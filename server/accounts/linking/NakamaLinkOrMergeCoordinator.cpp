#include "server/accounts/linking/NakamaLinkOrMergeCoordinator.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/ExtensionLookup.h"
#include "server/accounts/ShownAccount.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Choice = AccountConflictChoice;
using Code = LinkOrMergeErrorCode;
using Option = AccountMergeOption;
using Result = LinkOrMergeResult;

namespace {
constexpr auto tag = "NakamaLinkOrMergeCoordinator";
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }

Code CodeOf(MergeFailureReason reason) {
  switch (reason) {
    case MergeFailureReason::NoPendingConflict:
      return Code::NoPendingConflict;
    case MergeFailureReason::ReAuthFailed:
      return Code::ReAuthFailed;
    case MergeFailureReason::MergeRpcFailed:
      return Code::MergeRpcFailed;
    case MergeFailureReason::PostMergeAuthFailed:
      return Code::PostMergeAuthFailed;
    case MergeFailureReason::MergeInProgress:
      return Code::MergeInProgress;
    case MergeFailureReason::ConflictChanged:
      return Code::ConflictChanged;
    default:
      return Code::Unknown;
  }
}

Result ResultOf(const AccountMergeResult& merge) {
  const Choice choice =
      merge.Option == Option::KeepOther ? Choice::SwitchToIncomingAccount : Choice::KeepCurrentAccount;
  if (merge.Success) return Result::Merged(choice, merge.ResultSession);
  if (merge.FailureReason == MergeFailureReason::Cancelled) return Result::Aborted();
  const bool isMerged = merge.FailureReason == MergeFailureReason::PostMergeAuthFailed;
  return Result::Failed(CodeOf(merge.FailureReason), merge.ErrorMessage, merge.ResultSession,
                        isMerged ? std::optional(choice) : std::nullopt);
}

SharedTask<Option> DecideAsync(std::shared_ptr<IAccountConflictResolver> resolver, AccountConflict conflict,
                               std::string currentUserId, base::CancellationToken token) {
  if (conflict.Current.UserId != currentUserId) {
    Log().WarnTag(tag,
                  "Account conflict current-side UserId mismatch (enriched={}, merge={}); falling back to a bare "
                  "AccountSide without DisplayName/CreatedAt.",
                  conflict.Current.UserId, currentUserId);
    conflict.Current = {.UserId = currentUserId, .IsCurrentSession = true};
  }
  const Choice choice = co_await sdk::InvokeAsync([=] { return resolver->ResolveAsync(conflict, token); });
  if (choice == Choice::KeepCurrentAccount) co_return Option::KeepCurrent;
  co_return choice == Choice::SwitchToIncomingAccount ? Option::KeepOther : Option::Cancel;
}
}  // namespace

SharedTask<Result> NakamaLinkOrMergeCoordinator::LinkOrMergeAccountAsync(NakamaLoginType loginType, Conflicts resolver,
                                                                         Token token) {
  const auto link = [by = linkingHandler_, loginType](Token until) {
    return by->LinkAccountAsync(loginType, std::move(until));
  };
  return LinkOrMergeAsync(loginType, link, std::move(resolver), std::move(token));
}
SharedTask<Result> NakamaLinkOrMergeCoordinator::LinkOrMergeEmailAccountAsync(std::string email, std::string password,
                                                                              Conflicts resolver, Token token) {
  const auto link = [by = linkingHandler_, email, password](Token until) {
    return by->LinkEmailAccountAsync(email, password, std::move(until));
  };
  return LinkOrMergeAsync(NakamaLoginType::EmailPassword, link, std::move(resolver), std::move(token));
}
SharedTask<Result> NakamaLinkOrMergeCoordinator::LinkOrMergeEmailAccountWithCodeAsync(std::string email,
                                                                                      Conflicts resolver,
                                                                                      std::string code, Token token) {
  const auto link = [by = linkingHandler_, email, code](Token until) {
    return by->LinkEmailAccountWithCodeAsync(email, code, std::move(until));
  };
  return LinkOrMergeAsync(NakamaLoginType::EmailCode, link, std::move(resolver), std::move(token));
}

SharedTask<Result> NakamaLinkOrMergeCoordinator::LinkOrMergeAsync(NakamaLoginType provider, Link link,
                                                                  Conflicts resolver, Token token) {
  std::string problem;
  if (!resolver && AccountConflictResolverProvider::TryGet(needs_.settings.get(), resolver, problem) !=
                       AccountConflictResolverLookup::Found) {
    if (!problem.empty()) {
      Log().ErrorTag(tag, "LinkOrMerge aborted: {}", problem);
      co_return Result::Failed(Code::ResolverLoadFailed, problem);
    }
    Log().ErrorTag(tag,
                   "LinkOrMerge aborted: an IAccountConflictResolver is required (pass one, or set "
                   "AccountConflictResolverClass in Nakama Settings).");
    co_return Result::Failed(Code::ResolverRequired,
                             "An IAccountConflictResolver is required (pass one, or set AccountConflictResolverClass "
                             "in Nakama Settings).");
  }
  const auto hold = needs_.handler->SwitchGate()->BeginAccountCall();
  if (const auto refusal = co_await RefuseDuringPlatformAccountSwitchAsync(token)) co_return *refusal;

  const auto linking = co_await base::Settled(sdk::InvokeAsync([link, token] { return link(token); }));
  if (linking.Failure()) {
    Log().ExceptionTag(linking.Failure(), tag, "LinkOrMerge failed during the link step.");
    co_return Result::Failed(Code::LinkFailed, base::MessageOf(linking.Failure()));
  }
  switch (linking.Result()) {
    case LinkResult::Success:
      co_return Result::Linked();
    case LinkResult::Fail:
      co_return Result::Failed(Code::LinkFailed, "Link failed; see logs for the underlying reason.");
    case LinkResult::Cancel:
      co_return Result::Aborted();
    case LinkResult::AnotherAccountAlreadyExists:
      if (const LinkInfo info = linkingHandler_->LastLinkInfo()) {
        if (info->LoginType == provider) co_return co_await ResolveConflictAsync(info, resolver, token);
        co_return Result::Failed(Code::ConflictChanged,
                                 "Another link has begun before the merge could start: nothing was merged.");
      }
      co_return Result::Failed(
          Code::NoPendingConflict,
          "The pending link conflict was cleared (logout or user switch) before the merge could start.");
  }
  co_return Result::Failed(Code::Unknown, base::Format("Unknown link result: {}.", base::NameOf(linking.Result())));
}

// Returns the refusal if the signed-in player is not the player that the game knows, or is about to change. Empty
// otherwise.
SharedTask<std::optional<Result>> NakamaLinkOrMergeCoordinator::RefuseDuringPlatformAccountSwitchAsync(Token token) {
  const std::string calledFor = needs_.handler->UserIdTheGameKnows();
  if (co_await needs_.handler->SwitchGate()->AdmitAsync(PlatformAccountSwitchWaiter::AccountCall, token)) {
    if (needs_.handler->UserId() == calledFor) co_return std::nullopt;
    Log().WarnTag(tag, "LinkOrMerge refused: the signed-in player is not the one the game was told about.");
    co_return Result::Failed(Code::PlatformAccountSwitchInProgress,
                             "The signed-in player is not the one the game was told about (a platform account "
                             "switch): nothing was linked.");
  }
  if (token.IsCancelled()) co_return Result::Aborted();
  Log().WarnTag(tag, "LinkOrMerge refused: a platform account switch or its announce is in progress.");
  co_return Result::Failed(Code::PlatformAccountSwitchInProgress,
                           "A platform account switch or its announce is in progress: nothing was linked.");
}

SharedTask<Result> NakamaLinkOrMergeCoordinator::ResolveConflictAsync(LinkInfo info, Conflicts resolver, Token token) {
  const auto reading = co_await base::Settled(BuildCurrentSideAsync(token));
  if (base::As<base::Cancelled>(reading.Failure())) co_return Result::Aborted();
  const auto merges = mergeHandler_;
  const std::string provider = NakamaLoginTypeNames::ToName(info->LoginType);
  const AccountConflict conflict{.Current = reading.Result(),
                                 .Incoming = {},
                                 .Provider = provider,
                                 .Reason = "This " + provider + " account is already linked to another player.",
                                 .RequiresFreshEmailCode = info->LoginType == NakamaLoginType::EmailCode,
                                 .PreviewIncomingHook = [merges, info](Token until) {
                                   return merges->PreviewConflictingAccountAsync(info, std::move(until));
                                 }};
  const auto decide = [resolver, conflict](const std::string& currentUserId, Token until) {
    return DecideAsync(resolver, conflict, currentUserId, std::move(until));
  };
  co_return ResultOf(co_await merges->RunMergeAsync(decide, info, token));
}

SharedTask<AccountSide> NakamaLinkOrMergeCoordinator::BuildCurrentSideAsync(Token token) {
  AccountSide side{.UserId = needs_.server->UserId(), .IsCurrentSession = true};
  const auto reading = co_await base::Settled(needs_.ReadAccountAsync(ShownAccountReadMs, token));
  if (base::As<base::Cancelled>(reading.Failure())) std::rethrow_exception(reading.Failure());
  if (reading.Failure()) {
    Log().WarnTag(tag, "Could not fetch current-account metadata for conflict UI (non-fatal): {}",
                  base::MessageOf(reading.Failure()));
  } else {
    ShowAccount(reading.Result(), side);
  }
  co_return side;
}

}  // namespace server
