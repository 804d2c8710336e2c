#include "server/accounts/linking/NakamaMergeSessionProvider.h"

#include "base/Errors.h"
#include "server/accounts/ShownAccount.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Preview = AccountConflictIncomingPreview;

namespace {
constexpr auto tag = "NakamaAccountMergeHandler";
constexpr std::int64_t callMs = 15000;  // short, since the player waits
const sdk::LogCategory& Log() { return NakamaLogger::Accounts(); }
}  // namespace

NakamaMergeSessionProvider::NakamaMergeSessionProvider(const AccountNeeds& needs,
                                                       std::shared_ptr<NakamaLinkingHandler> linkingHandler)
    : needs_(needs.Checked()), linkingHandler_(base::Given(std::move(linkingHandler), "linkingHandler")) {}

// ---- comparing conflicts ----

std::string NakamaMergeSessionProvider::BuildLinkFingerprint(const LinkInfo& info) {
  if (!info || (info->UserId.empty() && info->Email.empty())) return "";
  return base::Format("{}|{}|{}", static_cast<int>(info->LoginType), info->UserId, info->Email);
}

bool NakamaMergeSessionProvider::HasLinkConflictChanged(const LinkInfo& before, const LinkInfo& after) {
  const std::string one = BuildLinkFingerprint(before), other = BuildLinkFingerprint(after);
  return one.empty() || other.empty() ? before != after : one != other;
}

// The conflict for which a session is kept. It includes the password: a wrong one leads to the same account, but must
// not open it.
static std::string KeptFor(const NakamaMergeSessionProvider::LinkInfo& info) {
  const std::string fingerprint = NakamaMergeSessionProvider::BuildLinkFingerprint(info);
  return fingerprint.empty() ? fingerprint : fingerprint + '|' + info->Password;
}

void NakamaMergeSessionProvider::ClearSession() {
  ForgetPreviewSession();
  shown_ = nullptr;
  shownUserId_.clear();
}

void NakamaMergeSessionProvider::EndMerge(const LinkInfo& conflict) {
  if (inFlightExpectedLinkInfo_ && inFlightExpectedLinkInfo_ != conflict) return;
  ClearSession();
  inFlightExpectedLinkInfo_ = nullptr;
}

void NakamaMergeSessionProvider::SetPreviewSession(SessionRef session, const std::string& fingerprint) {
  previewMergeSession_ = std::move(session);
  if (!fingerprint.empty()) previewLinkFingerprint_ = fingerprint;
}

void NakamaMergeSessionProvider::ForgetPreviewSession() {
  previewMergeSession_ = nullptr;
  previewLinkFingerprint_.clear();
}

SessionRef NakamaMergeSessionProvider::TryGetCachedPreviewSession(const std::string& fingerprint) {
  const bool isOfThis = !fingerprint.empty() && previewLinkFingerprint_ == fingerprint;
  if (!isOfThis || !IsUsableSession(previewMergeSession_)) ForgetPreviewSession();
  return previewMergeSession_;
}

// ---- the preview ----

SharedTask<Preview> NakamaMergeSessionProvider::PreviewConflictingAccountAsync(LinkInfo expected, Token token) {
  const auto previewing = co_await base::Settled(PreviewConflictingAccountInternalAsync(token, expected));
  if (base::As<base::Cancelled>(previewing.Failure())) {
    throw base::Cancelled(token, "Incoming account preview cancelled.", previewing.Failure());
  }
  co_return previewing.Result();
}

SharedTask<Preview> NakamaMergeSessionProvider::PreviewConflictingAccountInternalAsync(Token token, LinkInfo expected) {
  const LinkInfo pending = linkingHandler_->LastLinkInfo();
  if (!pending) {
    ClearSession();
    throw base::InvalidOperation(
        "No pending link conflict. PreviewConflictingAccountAsync requires a preceding Link*Async call that returned "
        "LinkResult.AnotherAccountAlreadyExists (or an in-progress LinkOrMerge*Async conflict).");
  }
  if (expected && HasLinkConflictChanged(expected, pending)) {
    throw base::InvalidOperation(
        "The pending link conflict has changed since this AccountConflict was built (a concurrent Link*Async replaced "
        "it, and the merge attempt this conflict belonged to has already finished). Refusing to preview a different "
        "account under this conflict's label.");
  }
  if (!expected && inFlightExpectedLinkInfo_ && HasLinkConflictChanged(inFlightExpectedLinkInfo_, pending)) {
    throw base::InvalidOperation(
        "The pending link conflict changed since the in-flight merge decision started (a concurrent Link*Async "
        "replaced it). Refusing to preview a different account under the original conflict's label; the merge attempt "
        "will abort with MergeFailureReason.ConflictChanged.");
  }
  const std::string fingerprint = KeptFor(pending);
  const auto isStillPending = [&] { return !HasLinkConflictChanged(pending, linkingHandler_->LastLinkInfo()); };
  if (const SessionRef cached = TryGetCachedPreviewSession(fingerprint)) {
    const SessionRef fresh = co_await TryRefreshPreviewSessionAsync(cached, token);
    if (IsUsableSession(fresh)) {
      if (isStillPending()) SetPreviewSession(fresh, fingerprint);
      const std::optional<Preview> preview = co_await BuildIncomingPreviewAsync(fresh, pending, token, true);
      if (preview) co_return *preview;
    }
    ForgetPreviewSession();
    co_return co_await PreviewConflictingAccountInternalAsync(token, expected);  // another conflict may be pending now
  }
  const SessionRef session = co_await AuthenticateWithPlatformForMergeAsync(token);
  if (!IsUsableSession(session)) {
    throw base::InvalidOperation(
        "Merge preview re-authentication failed: no usable platform session. See logs for the platform token refresh "
        "failure.");
  }
  if (fingerprint.empty()) {
    ForgetPreviewSession();
    Log().WarnTag(tag,
                  "Incoming preview not cached: LastLinkInfo has empty UserId and Email (degenerate fingerprint).");
  } else if (isStillPending()) {
    SetPreviewSession(session, fingerprint);
    Log().InfoTag(tag, "Incoming account preview cached (userId: {}). Ambient session unchanged.", session->UserId);
  }
  co_return *co_await BuildIncomingPreviewAsync(session, pending, token, false);
}

// Empty if the server refuses a session that was kept.
SharedTask<std::optional<Preview>> NakamaMergeSessionProvider::BuildIncomingPreviewAsync(SessionRef session,
                                                                                         LinkInfo conflict, Token token,
                                                                                         bool invalidateOnAuthFailure) {
  const auto reading = co_await base::Settled(needs_.ReadAccountAsync(ShownAccountReadMs, token, session->Token));
  const std::exception_ptr error = reading.Failure();
  if (base::As<base::Cancelled>(error)) std::rethrow_exception(error);
  const bool isRefused =
      HasStatus(error, StatusCode::Unauthenticated) || HasStatus(error, StatusCode::PermissionDenied);
  if (invalidateOnAuthFailure && isRefused) {
    Log().WarnTag(tag, "Incoming preview metadata fetch failed with auth error (invalidating preview session): {}",
                  base::MessageOf(error));
    co_return std::nullopt;
  }
  shown_ = conflict;
  shownUserId_ = session->UserId;
  Preview preview{.UserId = session->UserId, .SessionToken = session->Token};
  if (error) {
    Log().WarnTag(tag, "Incoming preview metadata fetch failed (continuing with UserId/Token only): {}",
                  base::MessageOf(error));
  } else {
    ShowAccount(reading.Result(), preview);
  }
  co_return preview;
}

// ---- a session for the other account ----

SharedTask<SessionRef> NakamaMergeSessionProvider::ResolveMergeSessionAsync(Token token) {
  const LinkInfo pending = linkingHandler_->LastLinkInfo();
  SessionRef session = TryGetCachedPreviewSession(KeptFor(pending));
  if (session) {
    session = co_await TryRefreshPreviewSessionAsync(session, token);
    if (IsUsableSession(session)) {
      Log().InfoTag(tag, "Reusing Incoming preview session for merge after Nakama refresh (userId: {}).",
                    session->UserId);
    } else {
      Log().InfoTag(tag, "Preview session refresh unavailable or failed; falling back to platform re-auth for merge.");
      ForgetPreviewSession();
      session = nullptr;
    }
  }
  if (!session) session = co_await AuthenticateWithPlatformForMergeAsync(token);
  const bool wasShown = !shownUserId_.empty() && !HasLinkConflictChanged(shown_, pending);
  if (!session || !wasShown || session->UserId == shownUserId_) co_return session;
  Log().ErrorTag(
      tag,
      "The login belongs to account {} now, but the preview that the player saw was of account {}: nothing is merged.",
      session->UserId, shownUserId_);
  co_return nullptr;
}

SharedTask<SessionRef> NakamaMergeSessionProvider::TryRefreshPreviewSessionAsync(SessionRef cached, Token token) const {
  if (base::Given(cached, "cached")->RefreshToken.empty()) co_return cached;
  const auto refresh = [server = needs_.server, with = cached->RefreshToken](Token until) {
    return GetReadyClient<INakamaApiClient>(*server)->SessionRefreshAsync(with, std::move(until));
  };
  const auto refreshing = co_await base::Settled(WithinTimeAsync<SessionRef>(callMs, refresh, token));
  if (base::As<base::Cancelled>(refreshing.Failure())) std::rethrow_exception(refreshing.Failure());
  if (refreshing.Failure()) {
    Log().WarnTag(tag, "SessionRefreshAsync failed for Incoming preview ({}); will fall back to platform re-auth.",
                  base::MessageOf(refreshing.Failure()));
    co_return nullptr;
  }
  const SessionRef fresh = refreshing.Result();
  if (!IsUsableSession(fresh)) {
    Log().WarnTag(tag,
                  "SessionRefreshAsync returned an unusable session for Incoming preview; will fall back to platform "
                  "re-auth.");
    co_return nullptr;
  }
  if (!fresh->RefreshToken.empty()) co_return fresh;
  co_return std::make_shared<const Session>(fresh->Token, cached->RefreshToken, fresh->UserId);
}

SharedTask<SessionRef> NakamaMergeSessionProvider::AuthenticateWithPlatformForMergeAsync(Token token) const {
  const LinkInfo pending = linkingHandler_->LastLinkInfo();
  if (!pending) {
    Log().ErrorTag(tag, "Cannot authenticate for merge: LastLinkInfo is null (no pending link conflict).");
    throw base::InvalidOperation("Cannot authenticate for merge: no pending link conflict (LastLinkInfo is null).");
  }
  const std::string name = NakamaLoginTypeNames::ToName(pending->LoginType);
  if (pending->Token.empty()) {
    Log().InfoTag(
        tag, "Token refresh required for merge re-auth ({}); authenticator will fetch a fresh token from Identity.",
        name);
  } else {
    Log().InfoTag(tag, "Merge re-auth with existing {} token.", name);
  }
  const auto signingIn = co_await base::Settled(SignInAsync(*pending, token));
  if (base::As<base::Cancelled>(signingIn.Failure())) {
    Log().WarnTag(tag, "Merge re-auth cancelled for {}.", name);
  } else if (signingIn.Failure()) {
    Log().ExceptionTag(signingIn.Failure(), tag,
                       "Merge re-auth failed for {} (token refresh or platform authentication error).", name);
  } else {
    Log().InfoTag(tag, "Merge re-auth platform authentication completed for {} (session: {}).", name,
                  signingIn.Result() ? "obtained" : "null");
  }
  co_return signingIn.Result();
}

// When the platform is asked for a new token, the player may sign in on the platform as another person. In this case
// nothing is merged.
SharedTask<SessionRef> NakamaMergeSessionProvider::SignInAsync(NakamaAuthenticatorInfo info, Token token) const {
  if (!info.UserId.empty() && info.Token.empty()) {
    const LinkInfoFetchResult fetched =
        co_await NakamaPlatformLinkInfoFetcher::FetchAsync(needs_.identityService, info.LoginType, token);
    if (fetched.EarlyResult == LinkResult::Cancel) throw base::Cancelled(token);
    if (!fetched.Info) co_return nullptr;
    if (fetched.Info->UserId != info.UserId) {
      Log().ErrorTag(tag, "Not signed in to the {} account in conflict: nothing is merged.",
                     NakamaLoginTypeNames::ToName(info.LoginType));
      co_return nullptr;
    }
    info = *fetched.Info;
  }
  const auto signIn = [handler = needs_.handler, info](Token until) {
    return handler->AuthenticateWithPlatformAsyncFromAuthInfo(info, std::move(until));
  };
  if (info.Token.empty()) co_return co_await signIn(token);  // no time limit: the player may be asked for something
  co_return co_await WithinTimeAsync<SessionRef>(callMs, signIn, token);
}

}  // namespace server
