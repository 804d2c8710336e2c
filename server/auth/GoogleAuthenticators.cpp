#include "server/auth/GoogleAuthenticators.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Time.h"
#include "server/core/NakamaLogger.h"
#include "server/core/RpcStatus.h"

namespace server {

bool IsUserCancelled(const std::string& error) { return base::HasInAnyCase(error, "cancel"); }

static std::string StatusNameOf(const std::exception_ptr& error) {
  const auto* refusal = base::As<base::RpcError>(error);
  return refusal ? base::NameOf(static_cast<StatusCode>(refusal->status)) : base::TypeNameOf(error);
}

// The server takes it in another form, if at all.
static bool MayBeTheOtherKind(const std::exception_ptr& error) {
  return HasStatus(error, StatusCode::InvalidArgument) || HasStatus(error, StatusCode::Unauthenticated);
}

GoogleNakamaAuthenticator::GoogleNakamaAuthenticator(Provider provider,
                                                     std::shared_ptr<IIdentityService> identityService)
    : provider_(provider), identity_(std::move(identityService)) {
  if (!identity_) throw base::ArgumentNullError("identityService");
}

base::SharedTask<SessionRef> GoogleNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                          NakamaAuthenticatorInfo info, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  std::string credential = info.Token;
  if (credential.empty()) {
    log.InfoTag(Tag(), "{} token missing for merge re-auth; fetching a fresh token from Identity.", Name());
    const UserAuthInfoResult result = co_await identity_->GetUserAuthInfoAsync(Type(), token);
    if (!result.Success) {
      log.ErrorTag(Tag(), "Failed to refresh {} token for merge re-auth: {}", Name(), result.Error);
      throw base::InvalidOperation("Failed to refresh platform token for merge: " + result.Error);
    }
    credential = result.UserAuthInfo ? result.UserAuthInfo->Token : "";
    if (credential.empty()) {
      log.ErrorTag(Tag(), "Identity returned an empty {} token for merge re-auth.", Name());
      throw base::InvalidOperation("Identity returned an empty platform token for merge.");
    }
    log.InfoTag(Tag(), "Fetched a fresh {} token from Identity for merge re-auth (userId: {}).", Name(),
                result.UserAuthInfo->UserId);
  }
  const bool sendsCode = SendsCodes();
  log.InfoTag(Tag(), "Authenticating with {} token (mode={})", Name(), sendsCode ? "AuthCode" : "IdToken");
  const auto send = [&](bool asCode) {
    return asCode ? client->AuthenticateGoogleWithCodeAsync(credential, token)
                  : client->AuthenticateGoogleAsync(credential, token);
  };
  const base::SharedTask<SessionRef> first = send(sendsCode);
  co_await base::Settled(first);
  if (!IsSignIn() || !MayBeTheOtherKind(first.Failure())) co_return first.Result();
  log.WarnTag(Tag(), "Primary Google auth RPC failed ({}); trying alternate token mode.",
              StatusNameOf(first.Failure()));
  co_return co_await send(!sendsCode);
}

base::SharedTask<LinkResult> GoogleNakamaAuthenticator::LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                                  Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  std::string credential = info.Token;
  if (credential.empty()) {
    log.InfoTag(Tag(), "Token absent in authenticator info; fetching from Identity.");
    const base::SharedTask<UserAuthInfoResult> asking = identity_->GetUserAuthInfoAsync(Type(), token);
    co_await base::Settled(asking);
    if (asking.WasCancelled()) co_return LinkResult::Cancel;
    const UserAuthInfoResult result = asking.Result();
    if (!result.Success && IsUserCancelled(result.Error)) co_return LinkResult::Cancel;
    credential = result.Success && result.UserAuthInfo ? result.UserAuthInfo->Token : "";
    if (credential.empty()) {
      result.Success ? log.ErrorTag(Tag(), "{} token is still empty after identity fetch.", Name())
                     : log.ErrorTag(Tag(), "Failed to get {} auth info: {}", Name(), result.Error);
      co_return LinkResult::Fail;
    }
  }
  constexpr const char *withToken = "LinkGoogleAsync", *withCode = "LinkGoogleWithCodeAsync";
  bool asCode = SendsCodes();
  for (int call = 0;; ++call, asCode = !asCode) {
    const base::SharedTask<> linking =
        asCode ? client->LinkGoogleWithCodeAsync(credential, token) : client->LinkGoogleAsync(credential, token);
    co_await base::Settled(linking);
    const std::exception_ptr error = linking.Failure();
    if (!error) co_return LinkResult::Success;
    if (IsCancellation(error)) co_return LinkResult::Cancel;
    if (HasStatus(error, StatusCode::AlreadyExists)) co_return LinkResult::AnotherAccountAlreadyExists;
    if (call == 0 && MayBeTheOtherKind(error)) {
      log.WarnTag(Tag(), "{} failed ({}). Trying {} fallback.", asCode ? withCode : withToken, StatusNameOf(error),
                  asCode ? withToken : withCode);
      continue;
    }
    log.WarnTag(Tag(), "Failed to link {}: {}", Name(), base::MessageOf(error));
    std::rethrow_exception(error);
  }
}

base::SharedTask<bool> GoogleNakamaAuthenticator::UnlinkAsync(AccountClient client, Info, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  log.InfoTag(Tag(), "Unlinking {}...", Name());
  const base::SharedTask<> unlinking = client->UnlinkGoogleAsync(token);
  co_await base::Settled(unlinking);
  unlinking.Failure() ? log.ErrorTag(Tag(), "Failed to unlink {}: {}", Name(), base::MessageOf(unlinking.Failure()))
                      : log.InfoTag(Tag(), "{} unlinked.", Name());
  co_return unlinking.HasSucceeded();
}

base::SharedTask<bool> GoogleNakamaAuthenticator::IsLinkedAsync(AccountClient client, Token token) {
  const base::SharedTask<Account> reading = client->GetAccountAsync(token);
  co_await base::Settled(reading);
  if (reading.Failure()) {
    NakamaLogger::Auth().ErrorTag(Tag(), "Failed to check {} link status: {}", Name(),
                                  base::MessageOf(reading.Failure()));
    co_return false;
  }
  const Account account = reading.Result();
  co_return account.User && !account.User->GoogleId.empty();
}

base::SharedTask<std::string> GoogleNakamaAuthenticator::GetCurrentPlatformUserIdAsync(int budgetMs, Token token) {
  constexpr std::int64_t pollMs = 250;
  const auto provider = identity_->GetUserAuthProvider(Type());
  if (!provider) co_return "";
  const double end = base::Uptime() + (IsSignIn() ? 0 : budgetMs / 1000.0);
  for (;;) {
    const std::string id = provider->IsAuthenticated() ? provider->GetCachedUserId() : "";
    if (!id.empty() || base::Uptime() >= end) co_return id;
    co_await base::Delay(pollMs, token);
  }
}

}  // namespace server
