#include "server/accounts/linking/NakamaAccountMergeExecutor.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "server/accounts/ThisDeviceIds.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/FormerAccounts.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Option = AccountMergeOption;
using Reason = MergeFailureReason;
using Result = AccountMergeResult;

namespace {
constexpr auto tag = "NakamaAccountMergeHandler";
constexpr std::int64_t callMs = 15000, patienceMs = 60000;
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }

bool IsAnswerLost(const std::exception_ptr& error) {
  return TransientNetworkFailure::IsLikely(error) || IsCancellation(error);
}
bool IsRefused(const std::exception_ptr& error) {
  return HasStatus(error, StatusCode::Unauthenticated) || HasStatus(error, StatusCode::NotFound);
}
}  // namespace

SharedTask<> NakamaAccountMergeExecutor::EnsureCurrentSessionFreshAsync(base::CancellationToken token) const {
  const std::shared_ptr<NakamaAuthenticationHandler> handler = needs_.handler;
  const std::string refreshToken = handler->RefreshToken();
  if (refreshToken.empty()) co_return;
  // Only refreshes. A recovery would sign the device in if the server refuses, maybe to another player's account.
  const auto refresh = [=](base::CancellationToken limit) {
    return handler->RefreshSessionAsync(refreshToken, std::move(limit));
  };
  const auto refreshing = co_await base::Settled(WithinTimeAsync<SessionRef>(callMs, refresh, token));
  if (base::As<base::Cancelled>(refreshing.Failure())) std::rethrow_exception(refreshing.Failure());
  const std::string userId = handler->UserId();
  if (refreshing.Failure()) {
    Log().WarnTag(tag, "Current-session SessionRefreshAsync failed ({}); using ambient AuthToken.",
                  base::MessageOf(refreshing.Failure()));
  } else if (!IsUsableSession(refreshing.Result())) {
    Log().WarnTag(tag, "Current-session SessionRefreshAsync returned an unusable session; using ambient AuthToken.");
  } else if (refreshing.Result()->UserId != userId) {
    Log().WarnTag(tag,
                  "Current-session refresh returned a different userId ({} vs {}); ignoring refresh and using ambient "
                  "AuthToken.",
                  refreshing.Result()->UserId, userId);
  } else {
    handler->ReplaceSession(refreshing.Result());
    Log().InfoTag(tag, "Current session tokens refreshed before merge RPC (userId: {}).", userId);
  }
}

SharedTask<Result> NakamaAccountMergeExecutor::ExecuteMergeAsync(Merge merge, base::CancellationToken token) {
  base::Given(merge.current, "current");
  base::Given(merge.incoming, "incoming");
  base::Given(merge.onMergeCompleted, "onMergeCompleted");
  const bool isSwitch = merge.option == Option::KeepOther;
  if (isSwitch) {
    Log().InfoTag(tag, "Executing KeepOther merge (switch session to other account userId: {}).",
                  merge.incoming->UserId);
  } else if (merge.option == Option::KeepCurrent) {
    Log().InfoTag(tag, "Executing KeepCurrent merge (merge other account into the current session).");
  } else {
    Log().ErrorTag(tag, "Unknown merge option: {}.", base::NameOf(merge.option));
    co_return Result::Failed("Unknown merge option");
  }
  // Blocked, since a call with the session of the deleted account would otherwise create a new account for the device.
  auto block = isSwitch ? needs_.handler->BlockDeviceAuthForPlatformAccountSwitch() : nullptr;
  const base::CancellationSource patience({token});
  patience.CancelAfter(patienceMs);
  const SharedTask<> merging = MergeAsync(merge, patience.Token());
  const SharedTask<Result> finishing = FinishAsync(merge, merging, std::move(block));
  co_await base::FirstOf({merging, base::Delay(-1, patience.Token())});
  if (!merging.HasEnded()) {
    token.ThrowIfCancelled();
    throw base::TimeoutError("The server has not reported yet whether the accounts are merged.");
  }
  patience.CancelAfter(-1);
  co_return co_await finishing;
}

// Returns true if the account that stays has taken over the other account's login, or this device.
bool NakamaAccountMergeExecutor::HasTakenOver(const Account& stays, const Merge& merge) const {
  if (merge.option == Option::KeepCurrent) {
    const auto group = NakamaAuthProviderMapping::ToIdentityGroup(merge.loginType);
    return group && NakamaAuthProviderMapping::IsGroupLinkedOnServer(*group, stays);
  }
  const std::set<std::string> ids = ThisDeviceIds::Collect(*needs_.identityService, *needs_.settings);
  return std::ranges::any_of(stays.Devices, [&](const Device& device) { return ids.contains(device.Id); });
}

// Ends when the accounts are merged, and fails if both accounts still exist. When the caller no longer waits, this
// function sends no further merge, and only finds out the outcome.
SharedTask<> NakamaAccountMergeExecutor::MergeAsync(Merge merge, base::CancellationToken wanted) {
  wanted.ThrowIfCancelled();
  const auto client = GetReadyClient<IAccountClient>(*needs_.server);
  const NakamaSettingsAsset& settings = *needs_.settings;
  sdk::BackOff backOff(settings.maxAuthRetries, settings.authRetryBaseDelayMs, settings.authRetryMaxDelayMs);
  const std::string from = merge.Gone()->Token, into = merge.Stays()->Token;
  const auto send = [=](base::CancellationToken limit) { return client->MergeAccountAsync(from, into, limit); };
  const auto readWith = [client](const std::string& session) {
    const auto read = [=](base::CancellationToken limit) { return client->GetAccountAsync(limit, session); };
    return WithinTimeAsync<Account>(callMs, read, {});
  };
  const int signOuts = needs_.handler->SignOutGeneration();
  const auto isWanted = [&] { return !wanted.IsCancelled() && needs_.handler->SignOutGeneration() == signOuts; };
  std::exception_ptr failure;
  for (;;) {
    const bool isSent = isWanted();
    if (isSent) {
      const auto sending = co_await base::Settled(WithinTimeAsync<MergeAccountResult>(callMs, send, {}));
      failure = sending.Failure();
      if (!failure) co_return;
    }
    // Even a refusal may mean that the accounts are merged: a proxy repeats calls that take long, and the server
    // refuses the second one. So the accounts themselves are read.
    const auto reading = co_await base::Settled(readWith(from));
    bool isKnown = !reading.Failure();  // the account still exists
    bool isHopeless = false;
    if (IsRefused(reading.Failure())) {
      const auto readingOther =
          co_await base::Settled(readWith(into));  // the session may be refused for another reason
      isKnown = !readingOther.Failure();
      if (isKnown && HasTakenOver(readingOther.Result(), merge)) co_return;
      isHopeless = IsRefused(readingOther.Failure());
    }
    if (isKnown && (!isWanted() || !IsAnswerLost(failure))) std::rethrow_exception(failure);
    if (!needs_.server->Channel()) std::rethrow_exception(failure);  // the program ends
    if (isSent)
      Log().WarnTag(tag, "The server's answer to the merge request was lost ({}); sending the request again.",
                    base::MessageOf(failure));
    if (co_await backOff.TryDelayAsync()) continue;
    if (isKnown || isHopeless) std::rethrow_exception(failure);
    co_await base::Delay(settings.authRetryMaxDelayMs);
  }
}

SharedTask<Result> NakamaAccountMergeExecutor::FinishAsync(Merge merge, SharedTask<> merging,
                                                           std::shared_ptr<void> block) {
  const int signOuts = needs_.handler->SignOutGeneration();
  co_await base::Settled(merging);
  if (merging.Failure()) std::rethrow_exception(merging.Failure());
  FormerAccounts::SetMerged(merge.Gone()->UserId, merge.Stays()->UserId);
  const bool hasSignedOut = needs_.handler->SignOutGeneration() != signOuts;
  if (!hasSignedOut) linkingHandler_->ClearLastLinkInfo();
  Result result = Result::Succeeded(merge.option);
  if (merge.option == Option::KeepCurrent) {
    Log().InfoTag(tag, "KeepCurrent merge RPC succeeded; current session retained.");
  } else if (hasSignedOut) {
    Log().WarnTag(tag, "The accounts are merged, but the player signed out before the merge was complete.");
    result = Result::Failed("The player has signed out.", Reason::PostMergeAuthFailed, nullptr, merge.option);
  } else {
    result = co_await SwitchAsync(merge, std::move(block));
  }
  if (result.Success && needs_.handler->UserId() == merge.Stays()->UserId) {
    co_await base::EndsWithin(linkedProviders_->RecordLinkedProviderAsync(merge.loginType),
                              LinkedProvidersService::PatienceMs);
  }
  merge.onMergeCompleted(merge.option);
  co_return result;
}

SharedTask<Result> NakamaAccountMergeExecutor::SwitchAsync(Merge merge, std::shared_ptr<void> block) {
  Log().InfoTag(tag,
                "KeepOther merge RPC succeeded; re-firing auth completion (OnPostAuthentication / "
                "OnAuthenticationCompleted) so downstream modules (e.g. Storage) re-sync to the merged account.");
  const auto follow = [&] {
    needs_.handler->ReplaceSession(merge.incoming);
    block = nullptr;  // subscribers that learn of the new account may send calls with the device's id
    return needs_.handler->ProcessAuthenticationResult(merge.incoming, false, merge.current->UserId);
  };
  const auto announcing = co_await base::Settled(sdk::InvokeAsync(follow));
  const std::exception_ptr error = announcing.Failure();
  if (!error) co_return Result::Succeeded(merge.option, merge.incoming);
  if (base::As<base::Cancelled>(error)) {
    Log().WarnTag(tag,
                  "KeepOther merge RPC succeeded but post-merge processing was cancelled; session is already switched "
                  "to the merged account.");
  } else {
    Log().ExceptionTag(error, tag,
                       "KeepOther merge RPC succeeded but post-merge processing failed; session is already switched to "
                       "the merged account.");
  }
  co_return Result::Failed(base::MessageOf(error), Reason::PostMergeAuthFailed, merge.incoming, merge.option);
}

}  // namespace server
