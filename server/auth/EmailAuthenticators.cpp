#include "server/auth/EmailAuthenticators.h"

#include "base/Errors.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/NakamaLogger.h"
#include "server/core/RpcStatus.h"

namespace server {
namespace {
std::shared_ptr<IEmailCodeVerifier> GetVerifier() {
  if (auto verifier = sdk::MorvikTevlaServices::TryGet<IEmailCodeVerifier>()) return verifier;
  throw base::InvalidOperation(
      "No IEmailCodeVerifier registered. Register one via MorvikTevlaServices.Add<IEmailCodeVerifier>(...) before "
      "initiating the email/code flow, or provide VerificationCode on NakamaAuthenticatorInfo.");
}

void Require(const std::string& text, const char* reason) {
  if (!text.empty()) return;
  NakamaLogger::Auth().Error(reason);
  throw base::InvalidOperation(reason);
}
}  // namespace

// ---- signing in ----

base::SharedTask<SessionRef> EmailNakamaAuthenticator::AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info,
                                                                         Token token) {
  const bool hasPassword = proof_ == Proof::Password;
  Require(info.Email, hasPassword ? "Email must be set before authenticating with email and password."
                                  : "Email must be set before authenticating with email verification code.");
  if (hasPassword) Require(info.Password, "Password must be set before authenticating with email and password.");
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
    const auto verifier = GetVerifier();  // before anything is sent
    co_await client->AuthenticateEmailRequestCodeAsync(info.Email, token);
    code = co_await verifier->GetVerificationCodeAsync(info.Email, token);
    if (code.empty()) throw base::Cancelled(token, "Email verification cancelled.");
  }
  co_return co_await client->AuthenticateEmailVerifyCodeAsync(info.Email, code, token);
}

// ---- linking ----

base::SharedTask<LinkResult> EmailNakamaAuthenticator::LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                                 Token token) {
  if (info.Email.empty() || (proof_ == Proof::Password && info.Password.empty())) {
    NakamaLogger::Auth().Error("Email or password is null or empty.");
    co_return LinkResult::Fail;
  }
  if (proof_ == Proof::Code && info.VerificationCode.empty() &&
      !sdk::MorvikTevlaServices::TryGet<IEmailCodeVerifier>()) {
    NakamaLogger::Auth().Error("There is nobody to ask for the verification code.");
    co_return LinkResult::Fail;
  }
  const base::SharedTask<LinkResult> linking = LinkWithCodeAsync(client, info, token);
  co_await base::Settled(linking);
  const std::exception_ptr error = linking.Failure();
  if (IsCancellation(error)) co_return LinkResult::Cancel;
  if (HasStatus(error, StatusCode::AlreadyExists)) co_return LinkResult::AnotherAccountAlreadyExists;
  if (error) NakamaLogger::Auth().Error("Failed to link email {}", base::MessageOf(error));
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
    const auto verifier = GetVerifier();
    co_await client->LinkEmailRequestCodeAsync(info.Email, token);
    code = co_await verifier->GetVerificationCodeAsync(info.Email, token);
    if (code.empty()) co_return LinkResult::Cancel;
  }
  co_await client->LinkEmailVerifyCodeAsync(info.Email, code, token);
  co_return LinkResult::Success;
}

base::SharedTask<bool> EmailNakamaAuthenticator::UnlinkAsync(AccountClient client, Token token) {
  const base::SharedTask<> unlinking = client->UnlinkEmailAsync(token);
  co_await base::Settled(unlinking);
  if (unlinking.Failure()) {
    NakamaLogger::Auth().Error("Failed to unlink email: {}", base::MessageOf(unlinking.Failure()));
  }
  co_return unlinking.HasSucceeded();
}

base::SharedTask<bool> EmailNakamaAuthenticator::IsLinkedAsync(AccountClient client, Token token) {
  const base::SharedTask<Account> reading = client->GetAccountAsync(token);
  co_await base::Settled(reading);
  if (reading.Failure()) {
    NakamaLogger::Auth().Error("Failed to check email link status: {}", base::MessageOf(reading.Failure()));
    co_return false;
  }
  co_return !reading.Result().Email.empty();
}

}  // namespace server
