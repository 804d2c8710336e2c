#include "server/auth/EmailAuthenticators.h"

#include "base/Errors.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/NakamaLogger.h"
#include "server/core/RpcStatus.h"

namespace server {
namespace {
constexpr const char* noVerifier =
    "No IEmailCodeVerifier registered. Register one via MorvikTevlaServices.Add<IEmailCodeVerifier>(...) before "
    "initiating the email/code flow, or provide VerificationCode on NakamaAuthenticatorInfo.";

std::shared_ptr<IEmailCodeVerifier> FindVerifier() { return sdk::MorvikTevlaServices::TryGet<IEmailCodeVerifier>(); }
std::shared_ptr<IEmailCodeVerifier> GetVerifierToSignIn() {
  if (auto verifier = FindVerifier()) return verifier;
  throw base::InvalidOperation(
      "Email code authentication requires IEmailCodeVerifier when VerificationCode is not set (including merge re-auth "
      "after a link conflict). Register one via MorvikTevlaServices.Add<IEmailCodeVerifier>(...).",
      std::make_exception_ptr(base::InvalidOperation(noVerifier)));
}
}  // namespace

// ---- signing in ----

base::SharedTask<SessionRef> EmailNakamaAuthenticator::AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info,
                                                                         Token token) {
  const bool hasPassword = proof_ == Proof::Password;
  const auto require = [&](const std::string& text, const char* what) {
    if (!text.empty()) return;
    NakamaLogger::Auth().ErrorTag(Tag(), "{} is not set. Set the {} property before calling AuthenticateAsync.", what,
                                  what);
    throw base::InvalidOperation(base::Format("{} must be set before authenticating with email {}.", what,
                                              hasPassword ? "and password" : "verification code"));
  };
  require(info.Email, "Email");
  if (hasPassword) require(info.Password, "Password");
  const base::SharedTask<SessionRef> signingIn = hasPassword
                                                     ? client->AuthenticateEmailAsync(info.Email, info.Password, token)
                                                     : SignInWithCodeAsync(client, info, token);
  co_await base::Settled(signingIn);
  if (HasStatus(signingIn.Failure(), StatusCode::Cancelled)) {
    throw base::Cancelled(token, hasPassword ? "Email authentication cancelled." : "Email verification cancelled.",
                          signingIn.Failure());
  }
  co_return signingIn.Result();
}

base::SharedTask<SessionRef> EmailNakamaAuthenticator::SignInWithCodeAsync(ApiClient client,
                                                                           NakamaAuthenticatorInfo info, Token token) {
  std::string code = info.VerificationCode;
  if (code.empty()) {
    const auto verifier = GetVerifierToSignIn();  // before anything is sent
    co_await client->AuthenticateEmailRequestCodeAsync(info.Email, token);
    code = co_await verifier->GetVerificationCodeAsync(info.Email, token);
    if (code.empty()) {
      NakamaLogger::Auth().WarnTag(Tag(), "Email verification cancelled (no code provided).");
      throw base::Cancelled(token, "Email verification cancelled.");
    }
  }
  co_return co_await client->AuthenticateEmailVerifyCodeAsync(info.Email, code, token);
}

// ---- linking ----

base::SharedTask<LinkResult> EmailNakamaAuthenticator::LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                                 Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const bool lacksPassword = proof_ == Proof::Password && info.Password.empty();
  if (info.Email.empty() || lacksPassword) {
    log.ErrorTag(Tag(), "{} is null or empty.", info.Email.empty() ? "Email" : "Password");
    co_return LinkResult::Fail;
  }
  if (proof_ == Proof::Code && info.VerificationCode.empty() && !FindVerifier()) {
    log.ErrorTag(Tag(), noVerifier);
    co_return LinkResult::Fail;
  }
  const base::SharedTask<LinkResult> linking = LinkWithCodeAsync(client, info, token);
  co_await base::Settled(linking);
  const std::exception_ptr error = linking.Failure();
  if (IsCancellation(error)) co_return LinkResult::Cancel;
  if (HasStatus(error, StatusCode::AlreadyExists)) co_return LinkResult::AnotherAccountAlreadyExists;
  if (error) {
    log.ErrorTag(
        Tag(), base::As<base::RpcError>(error) ? "Failed to link email (RpcException): {}" : "Failed to link email {}",
        base::MessageOf(error));
  }
  co_return linking.Result();
}

base::SharedTask<LinkResult> EmailNakamaAuthenticator::LinkWithCodeAsync(AccountClient client,
                                                                         NakamaAuthenticatorInfo info, Token token) {
  if (proof_ == Proof::Password) {
    co_await client->LinkEmailAsync(info.Email, info.Password, token);
    co_return LinkResult::Success;
  }
  std::string code = info.VerificationCode;
  if (code.empty()) {
    const auto verifier = FindVerifier();
    co_await client->LinkEmailRequestCodeAsync(info.Email, token);
    code = co_await verifier->GetVerificationCodeAsync(info.Email, token);
    if (code.empty()) {
      NakamaLogger::Auth().InfoTag(Tag(), "Email link cancelled (no code provided).");
      co_return LinkResult::Cancel;
    }
  }
  co_await client->LinkEmailVerifyCodeAsync(info.Email, code, token);
  co_return LinkResult::Success;
}

base::SharedTask<bool> EmailNakamaAuthenticator::UnlinkAsync(AccountClient client, Info, Token token) {
  const base::SharedTask<> unlinking = client->UnlinkEmailAsync(token);
  co_await base::Settled(unlinking);
  if (unlinking.Failure()) {
    NakamaLogger::Auth().ErrorTag(Tag(), "Failed to unlink email: {}", base::MessageOf(unlinking.Failure()));
  }
  co_return unlinking.HasSucceeded();
}

base::SharedTask<bool> EmailNakamaAuthenticator::IsLinkedAsync(AccountClient client, Token token) {
  const base::SharedTask<Account> reading = client->GetAccountAsync(token);
  co_await base::Settled(reading);
  if (reading.Failure()) {
    NakamaLogger::Auth().ErrorTag(Tag(), "Failed to check email link status: {}", base::MessageOf(reading.Failure()));
    co_return false;
  }
  co_return !reading.Result().Email.empty();
}

}  // namespace server
