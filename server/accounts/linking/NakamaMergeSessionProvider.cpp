#include "server/accounts/linking/NakamaMergeSessionProvider.h"

#include "base/Errors.h"
#include "server/accounts/ShownAccount.h"
#include "server/core/NakamaLogger.h"
#include "server/core/ReadyClient.h"
#include "server/core/RpcStatus.h"

namespace server {
using base::SharedTask;

namespace {
constexpr auto tag = "NakamaAccountMergeHandler";
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }

std::string BuildLinkFingerprint(const NakamaMergeSessionProvider::LinkInfo& info) {
  if (!info || (info->UserId.empty() && info->Email.empty())) return "";
  return base::Format("{}|{}|{}", static_cast<int>(info->LoginType), info->UserId, info->Email);
}
}  // namespace

bool NakamaMergeSessionProvider::HasLinkConflictChanged(const LinkInfo& before, const LinkInfo& after) {
  const std::string one = BuildLinkFingerprint(before), other = BuildLinkFingerprint(after);
  return one.empty() || other.empty() ? before != after : one != other;
}

void NakamaMergeSessionProvider::ClearSession() {
  conflict_ = nullptr;
  session_ = nullptr;
  shownUserId_.clear();
}

// ---- a look at it ----

SharedTask<AccountConflictIncomingPreview> NakamaMergeSessionProvider::PreviewConflictingAccountAsync(LinkInfo expected,
                                                                                                      Token token) {
  const LinkInfo pending = linkingHandler_->LastLinkInfo();
  if (!pending || HasLinkConflictChanged(expected, pending)) {
    throw base::InvalidOperation(
        "The pending link conflict has changed since this AccountConflict was built. Refusing to preview a different "
        "account under this conflict's label.");
  }
  for (int look = 0;; ++look) {
    const bool mayBeOld = session_ != nullptr;  // one that was just made is not made again
    const SessionRef session = co_await GetSessionAsync(token);
    if (!IsUsableSession(session)) {
      throw base::InvalidOperation(
          "Merge preview re-authentication failed: no usable platform session. See logs for the platform token refresh "
          "failure.");
    }
    const auto reading = GetReadyClient<IAccountClient>(*needs_.server)->GetAccountAsync(token, session->Token);
    co_await base::Settled(reading);
    const std::exception_ptr error = reading.Failure();
    if (IsCancellation(error)) throw base::Cancelled(token, "Incoming account preview cancelled.", error);
    if (look == 0 && mayBeOld &&
        (HasStatus(error, StatusCode::Unauthenticated) || HasStatus(error, StatusCode::PermissionDenied))) {
      session_ = nullptr;
      continue;
    }
    shownUserId_ = session->UserId;
    AccountConflictIncomingPreview preview{.UserId = session->UserId, .SessionToken = session->Token};
    if (error) {
      Log().WarnTag(tag, "Incoming preview metadata fetch failed (continuing with UserId/Token only): {}",
                    base::MessageOf(error));
    } else {
      ShowAccount(reading.Result(), preview);
    }
    co_return preview;
  }
}

// ---- a session of it ----

SharedTask<SessionRef> NakamaMergeSessionProvider::ResolveMergeSessionAsync(Token token) {
  const SessionRef session = co_await GetSessionAsync(token);
  if (!session || shownUserId_.empty() || session->UserId == shownUserId_) co_return session;
  Log().ErrorTag(tag, "The login leads to account {} now, but the player was shown {}: nothing is merged.",
                 session->UserId, shownUserId_);
  co_return nullptr;
}

SharedTask<SessionRef> NakamaMergeSessionProvider::GetSessionAsync(Token token) {
  const LinkInfo pending = linkingHandler_->LastLinkInfo();
  if (!pending) throw base::InvalidOperation("Cannot authenticate for merge: no pending link conflict.");
  if (HasLinkConflictChanged(conflict_, pending)) ClearSession();
  SessionRef session = session_ ? co_await RefreshAsync(session_, token) : nullptr;
  if (!session) session = co_await SignInAsync(*pending, token);
  if (!HasLinkConflictChanged(pending, linkingHandler_->LastLinkInfo())) {
    conflict_ = pending;
    session_ = session;
  }
  co_return session;
}

SharedTask<SessionRef> NakamaMergeSessionProvider::RefreshAsync(SessionRef session, Token token) const {
  if (session->RefreshToken.empty()) co_return session;
  const auto refreshing =
      GetReadyClient<INakamaApiClient>(*needs_.server)->SessionRefreshAsync(session->RefreshToken, token);
  co_await base::Settled(refreshing);
  if (IsCancellation(refreshing.Failure())) std::rethrow_exception(refreshing.Failure());
  if (refreshing.HasSucceeded() && IsUsableSession(refreshing.Result())) {
    const SessionRef fresh = refreshing.Result();
    if (!fresh->RefreshToken.empty()) co_return fresh;
    co_return std::make_shared<const Session>(fresh->Token, session->RefreshToken, fresh->UserId);
  }
  Log().WarnTag(tag, "SessionRefreshAsync failed for Incoming preview ({}); will fall back to platform re-auth.",
                refreshing.Failure() ? base::MessageOf(refreshing.Failure()) : "no usable session");
  co_return nullptr;
}

// A token is good for one use, so the platform is asked for another one. The player may choose another person there.
SharedTask<SessionRef> NakamaMergeSessionProvider::SignInAsync(NakamaAuthenticatorInfo info, Token token) const {
  const std::string name = NakamaLoginTypeNames::ToName(info.LoginType);
  if (!info.UserId.empty() && info.Token.empty()) {
    const LinkInfoFetchResult fetched =
        co_await NakamaPlatformLinkInfoFetcher::FetchAsync(needs_.identityService, info.LoginType, token);
    if (!fetched.Info && fetched.EarlyResult == LinkResult::Cancel) {
      throw base::Cancelled(token, "Merge re-auth cancelled for " + name + ".");
    }
    if (!fetched.Info) co_return nullptr;
    if (fetched.Info->UserId != info.UserId) {
      Log().ErrorTag(tag, "Another {} account was chosen than the one in conflict: nothing is merged.", name);
      co_return nullptr;
    }
    info = *fetched.Info;
  }
  const SessionRef session = co_await needs_.handler->AuthenticateWithPlatformAsyncFromAuthInfo(info, token);
  Log().InfoTag(tag, "Merge re-auth platform authentication completed for {} (session: {}).", name,
                session ? "obtained" : "null");
  co_return session;
}

}  // namespace server
