#include "server/auth/GoogleAuthenticators.h"

#include "base/Errors.h"
#include "server/auth/IdentityPlatformAccount.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

namespace {
std::string StatusNameOf(const std::exception_ptr& error) {
  const auto* refusal = base::As<base::RpcError>(error);
  return refusal ? base::NameOf(static_cast<StatusCode>(refusal->status)) : base::TypeNameOf(error);
}

// Returns true if the server's other call may accept the credential.
bool MayBeTheOtherKind(const std::exception_ptr& error) {
  return HasStatus(error, StatusCode::InvalidArgument) || HasStatus(error, StatusCode::Unauthenticated);
}

// Empty if the failure is unexpected.
std::optional<LinkResult> ResultOf(const base::SharedTask<>& linking) {
  if (linking.HasSucceeded()) return LinkResult::Success;
  if (base::As<base::Cancelled>(linking.Failure())) return LinkResult::Cancel;
  if (HasStatus(linking.Failure(), StatusCode::AlreadyExists)) return LinkResult::AnotherAccountAlreadyExists;
  return std::nullopt;
}
}  // namespace

struct GoogleAuthenticatorTexts {
  const char *refreshFailed, *refreshedNone, *refreshed;  // log texts about a new token for the sign-in
  const char *fetchFailed, *fetchedNone;                  // log texts about a token for linking
  const char *unlinking, *unlinked, *unlinkFailed;
  const char* checkFailed;
};

static constexpr GoogleAuthenticatorTexts signInTexts = {
    .refreshFailed = "Failed to refresh Google Sign-In token for merge re-auth: {}",
    .refreshedNone = "Identity returned an empty Google Sign-In token for merge re-auth.",
    .refreshed = "Fetched a fresh Google Sign-In token from Identity for merge re-auth (userId: {}).",
    .fetchFailed = "Failed to get Google Sign-In auth info: {}",
    .fetchedNone = "Google Sign-In token is still empty after identity fetch.",
    .unlinking = "Unlinking Google Sign-In...",
    .unlinked = "Google Sign-In unlinked.",
    .unlinkFailed = "Failed to unlink Google Sign-In: {}",
    .checkFailed = "Failed to check Google Sign-In link status: {}",
};
static constexpr GoogleAuthenticatorTexts playGamesTexts = {
    .refreshFailed = "Failed to refresh Google token for merge re-auth: {}",
    .refreshedNone = "Identity returned an empty Google token for merge re-auth.",
    .refreshed = "Fetched a fresh Google token from Identity for merge re-auth (userId: {}).",
    .fetchFailed = "Failed to get user and token auth info. {}",
    .fetchedNone = "Google Play Games token is still empty after identity fetch.",
    .unlinking = "Unlinking Google Play Games...",
    .unlinked = "Google Play Games unlinked.",
    .unlinkFailed = "Failed to unlink Google Play Games: {}",
    .checkFailed = "Failed to check Google Play Games link status: {}",
};

// ---- common parts ----

GoogleNakamaAuthenticatorBase::GoogleNakamaAuthenticatorBase(Settings settings, Identity identityService,
                                                             sdk::AuthProviderType provider,
                                                             const GoogleAuthenticatorTexts& texts)
    : NakamaAuthenticatorBase(std::move(settings), identityService),
      identityService_(std::move(identityService)),
      provider_(provider),
      texts_(texts) {}

bool GoogleNakamaAuthenticatorBase::IsUserCancelled(const std::string& error) {
  return NakamaAuthProviderMapping::IsUserCancelled(error);
}

base::SharedTask<sdk::UserAuthInfoResult> GoogleNakamaAuthenticatorBase::AskPlatformAsync(Token token) const {
  const auto asking = sdk::InvokeAsync(
      [whom = identityService_, of = provider_, token] { return whom->GetUserAuthInfoAsync(of, token); });
  return base::UnlessCancelled(asking, token);
}

base::SharedTask<std::string> GoogleNakamaAuthenticatorBase::RefreshTokenAsync(Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const sdk::UserAuthInfoResult result = co_await AskPlatformAsync(token);
  if (!result.Success) {
    log.ErrorTag(LogTag(), texts_.refreshFailed, result.Error);
    throw base::InvalidOperation("Failed to refresh platform token for merge: " + result.Error);
  }
  if (!result.UserAuthInfo || result.UserAuthInfo->Token.empty()) {
    log.ErrorTag(LogTag(), texts_.refreshedNone);
    throw base::InvalidOperation("Identity returned an empty platform token for merge.");
  }
  log.InfoTag(LogTag(), texts_.refreshed, result.UserAuthInfo->UserId);
  co_return result.UserAuthInfo->Token;
}

base::SharedTask<GoogleNakamaAuthenticatorBase::Fetched> GoogleNakamaAuthenticatorBase::FetchTokenAsync(Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto asking = co_await base::Settled(AskPlatformAsync(token));
  if (asking.WasCancelled()) co_return Fetched{.otherwise = LinkResult::Cancel};
  const sdk::UserAuthInfoResult result = asking.Result();
  if (!result.Success && IsUserCancelled(result.Error)) co_return Fetched{.otherwise = LinkResult::Cancel};
  if (!result.Success) {
    log.ErrorTag(LogTag(), texts_.fetchFailed, result.Error);
    co_return Fetched();
  }
  if (!result.UserAuthInfo || result.UserAuthInfo->Token.empty()) {
    log.ErrorTag(LogTag(), texts_.fetchedNone);
    co_return Fetched();
  }
  co_return Fetched{.token = result.UserAuthInfo->Token};
}

base::SharedTask<bool> GoogleNakamaAuthenticatorBase::UnlinkAsync(AccountClient client, Info, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  log.InfoTag(LogTag(), texts_.unlinking);
  const auto unlinking =
      co_await base::Settled(Ask(client, [=](IAccountClient& account) { return account.UnlinkGoogleAsync(token); }));
  if (unlinking.Failure()) {
    log.ErrorTag(LogTag(), texts_.unlinkFailed, base::MessageOf(unlinking.Failure()));
    co_return false;
  }
  log.InfoTag(LogTag(), texts_.unlinked);
  co_return true;
}

base::SharedTask<bool> GoogleNakamaAuthenticatorBase::IsLinkedAsync(AccountClient client, Token token) {
  const auto reading =
      co_await base::Settled(Ask(client, [=](IAccountClient& account) { return account.GetAccountAsync(token); }));
  if (reading.Failure()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), texts_.checkFailed, base::MessageOf(reading.Failure()));
    co_return false;
  }
  const Account account = reading.Result();
  co_return account.User && !account.User->GoogleId.empty();
}

base::SharedTask<GoogleNakamaAuthenticatorBase::Link> GoogleNakamaAuthenticatorBase::SendLinkAsync(
    AccountClient client, std::string credential, bool asCode, const char* refused, Token token) {
  const auto send = [&](bool code) {
    return Ask(client, [=](IAccountClient& account) {
      return code ? account.LinkGoogleWithCodeAsync(credential, token) : account.LinkGoogleAsync(credential, token);
    });
  };
  const auto primary = co_await base::Settled(send(asCode));
  if (!MayBeTheOtherKind(primary.Failure())) co_return Link{primary};
  NakamaLogger::Auth().WarnTag(LogTag(), refused, StatusNameOf(primary.Failure()));
  const auto fallback = co_await base::Settled(send(!asCode));
  co_return Link{fallback, true};
}

// ---- Google Sign-In ----

GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator(Settings settings, Identity identityService)
    : GoogleNakamaAuthenticatorBase(std::move(settings), std::move(identityService),
                                    sdk::AuthProviderType::GoogleSignIn, signInTexts) {}

base::SharedTask<SessionRef> GoogleSignInNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                                NakamaAuthenticatorInfo info,
                                                                                Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  std::string credential = info.Token;
  if (credential.empty()) {
    log.InfoTag(LogTag(), "Google Sign-In token missing for merge re-auth; fetching a fresh token from Identity.");
    credential = co_await RefreshTokenAsync(token);
  }
  log.InfoTag(LogTag(), "Authenticating with Google Sign-In token (mode={})",
              base::NameOf(sdk::GoogleSignInAuthConfig::TokenMode));
  co_return co_await AuthenticateWithConfiguredModeAsync(client, credential, token);
}

base::SharedTask<SessionRef> GoogleSignInNakamaAuthenticator::AuthenticateWithConfiguredModeAsync(
    ApiClient client, std::string credential, Token token) {
  const bool isCode = sdk::GoogleSignInAuthConfig::TokenMode == sdk::GoogleSignInTokenMode::AuthCode;
  const auto send = [&](bool asCode) {
    return Ask(client, [=](INakamaApiClient& api) {
      return asCode ? api.AuthenticateGoogleWithCodeAsync(credential, token)
                    : api.AuthenticateGoogleAsync(credential, token);
    });
  };
  const auto primary = co_await base::Settled(send(isCode));
  if (!MayBeTheOtherKind(primary.Failure())) co_return primary.Result();
  NakamaLogger::Auth().WarnTag(LogTag(), "Primary Google auth RPC failed ({}); trying alternate token mode.",
                               StatusNameOf(primary.Failure()));
  co_return co_await send(!isCode);
}

base::SharedTask<LinkResult> GoogleSignInNakamaAuthenticator::LinkAsync(AccountClient client,
                                                                        NakamaAuthenticatorInfo info, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  std::string credential = info.Token;
  if (credential.empty()) {
    log.InfoTag(LogTag(), "Token absent in authenticator info; fetching from Identity.");
    const Fetched fetched = co_await FetchTokenAsync(token);
    if (fetched.token.empty()) co_return fetched.otherwise;
    credential = fetched.token;
  }
  const bool isCode = sdk::GoogleSignInAuthConfig::TokenMode == sdk::GoogleSignInTokenMode::AuthCode;
  const Link link =
      co_await SendLinkAsync(client, credential, isCode,
                             isCode ? "LinkGoogleWithCodeAsync failed ({}). Trying LinkGoogleAsync fallback."
                                    : "LinkGoogleAsync failed ({}). Trying LinkGoogleWithCodeAsync fallback.",
                             token);
  if (const auto result = ResultOf(link.last)) co_return *result;
  const std::exception_ptr error = link.last.Failure();
  if (link.isFallback && base::As<base::RpcError>(error)) {
    log.WarnTag(LogTag(),
                isCode ? "LinkGoogleAsync fallback failed: {}:{}" : "LinkGoogleWithCodeAsync fallback failed: {}:{}",
                StatusNameOf(error), base::Describe(error));
  }
  log.WarnTag(LogTag(), "Failed to link Google Sign-In: {}", base::MessageOf(error));
  std::rethrow_exception(error);
}

base::SharedTask<std::string> GoogleSignInNakamaAuthenticator::GetCurrentPlatformUserIdAsync(int, Token token) {
  return IdentityPlatformAccount::ReadAsync(identityService_, "GoogleSignIn", 0, std::move(token));
}

// ---- Play Games ----

GooglePlayGamesNakamaAuthenticator::GooglePlayGamesNakamaAuthenticator(Settings settings, Identity identityService)
    : GoogleNakamaAuthenticatorBase(std::move(settings), std::move(identityService), sdk::AuthProviderType::Google,
                                    playGamesTexts) {}

base::SharedTask<SessionRef> GooglePlayGamesNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                                   NakamaAuthenticatorInfo info,
                                                                                   Token token) {
  std::string code = info.Token;
  if (code.empty()) {
    NakamaLogger::Auth().InfoTag(LogTag(),
                                 "Google token missing for merge re-auth; fetching a fresh token from Identity.");
    code = co_await RefreshTokenAsync(token);
  }
  NakamaLogger::Auth().InfoTag(LogTag(), "Authenticating with Google platform token.");
  co_return co_await Ask(client,
                         [=](INakamaApiClient& api) { return api.AuthenticateGoogleWithCodeAsync(code, token); });
}

base::SharedTask<LinkResult> GooglePlayGamesNakamaAuthenticator::LinkAsync(AccountClient client,
                                                                           NakamaAuthenticatorInfo info, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  std::string code = info.Token;
  if (code.empty()) {
    log.ErrorTag(LogTag(), "Server token is null or empty. Try to auth first.");
    const Fetched fetched = co_await FetchTokenAsync(token);
    if (fetched.token.empty()) co_return fetched.otherwise;
    code = fetched.token;
  }
  const Link link = co_await SendLinkAsync(
      client, code, true, "LinkGoogleWithCodeAsync failed ({}); trying LinkGoogleAsync fallback.", token);
  if (const auto result = ResultOf(link.last)) co_return *result;
  const std::exception_ptr error = link.last.Failure();
  if (!link.isFallback) {
    log.ErrorTag(LogTag(), "Failed to link Google Play Games: {}", base::MessageOf(error));
  } else if (base::As<base::RpcError>(error)) {
    log.WarnTag(LogTag(), "Fallback LinkGoogleAsync also failed (RpcException): {}:{}.", StatusNameOf(error),
                base::Describe(error));
  } else {
    log.WarnTag(LogTag(), "Fallback LinkGoogleAsync failed: {}", base::MessageOf(error));
  }
  std::rethrow_exception(error);
}

base::SharedTask<std::string> GooglePlayGamesNakamaAuthenticator::GetCurrentPlatformUserIdAsync(int budgetMs,
                                                                                                Token token) {
  return IdentityPlatformAccount::ReadOrRestoreAsync(identityService_, "Google", budgetMs, std::move(token));
}

}  // namespace server
