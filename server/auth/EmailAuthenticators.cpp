#include "server/auth/EmailAuthenticators.h"

#include "base/Errors.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

// ---- common parts ----

EmailNakamaAuthenticatorBase::EmailNakamaAuthenticatorBase(Settings settings, Identity identityService,
                                                           std::shared_ptr<EmailLinkCache> linkCache)
    : NakamaAuthenticatorBase(std::move(settings), std::move(identityService)),
      linkCache_(linkCache ? std::move(linkCache) : std::make_shared<EmailLinkCache>()) {}

base::SharedTask<SessionRef> EmailNakamaAuthenticatorBase::EndSignInAsync(base::SharedTask<SessionRef> signingIn,
                                                                          const char* ifCancelled, Token token) {
  co_await base::Settled(signingIn);
  const std::exception_ptr error = signingIn.Failure();
  const std::exception_ptr answer = base::CauseOf(error);
  if (base::As<base::Cancelled>(error) && HasStatus(answer, StatusCode::Cancelled)) {
    throw base::Cancelled(token, ifCancelled, answer);
  }
  co_return signingIn.Result();
}

base::SharedTask<LinkResult> EmailNakamaAuthenticatorBase::EndLinkAsync(base::SharedTask<LinkResult> linking) {
  co_await base::Settled(linking);
  const std::exception_ptr error = linking.Failure();
  if (base::As<base::Cancelled>(error)) co_return LinkResult::Cancel;
  if (HasStatus(error, StatusCode::AlreadyExists)) co_return LinkResult::AnotherAccountAlreadyExists;
  if (base::As<base::RpcError>(error)) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Failed to link email (RpcException): {}", base::Describe(error));
  } else if (error) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Failed to link email {}", base::MessageOf(error));
  }
  const LinkResult result = linking.Result();
  if (result == LinkResult::Success) linkCache_->SetLinked(true);
  co_return result;
}

base::SharedTask<bool> EmailNakamaAuthenticatorBase::UnlinkAsync(AccountClient client, Info, Token token) {
  const auto unlinking =
      co_await base::Settled(Ask(client, [=](IAccountClient& account) { return account.UnlinkEmailAsync(token); }));
  if (unlinking.Failure()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Failed to unlink email: {}", base::MessageOf(unlinking.Failure()));
    co_return false;
  }
  linkCache_->SetLinked(false);
  co_return true;
}

base::SharedTask<bool> EmailNakamaAuthenticatorBase::IsLinkedAsync(AccountClient client, Token token) {
  const auto reading =
      co_await base::Settled(Ask(client, [=](IAccountClient& account) { return account.GetAccountAsync(token); }));
  if (reading.Failure()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Failed to check email link status: {}",
                                  base::MessageOf(reading.Failure()));
    co_return false;
  }
  const bool isLinked = !reading.Result().Email.empty();
  linkCache_->SetLinked(isLinked);
  co_return isLinked;
}

// ---- with a password ----

base::SharedTask<SessionRef> EmailPasswordNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                                 NakamaAuthenticatorInfo info,
                                                                                 Token token) {
  if (info.Email.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(),
                                  "Email is not set. Set the Email property before calling AuthenticateAsync.");
    throw base::InvalidOperation("Email must be set before authenticating with email and password.");
  }
  if (info.Password.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(),
                                  "Password is not set. Set the Password property before calling AuthenticateAsync.");
    throw base::InvalidOperation("Password must be set before authenticating with email and password.");
  }
  const auto signingIn =
      Ask(client, [=](INakamaApiClient& api) { return api.AuthenticateEmailAsync(info.Email, info.Password, token); });
  co_return co_await EndSignInAsync(signingIn, "Email authentication cancelled.", token);
}

base::SharedTask<LinkResult> EmailPasswordNakamaAuthenticator::LinkAsync(AccountClient client,
                                                                         NakamaAuthenticatorInfo info, Token token) {
  if (info.Email.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Email is null or empty.");
    co_return LinkResult::Fail;
  }
  if (info.Password.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Password is null or empty.");
    co_return LinkResult::Fail;
  }
  const auto send = [](AccountClient to, NakamaAuthenticatorInfo who, Token limit) -> base::SharedTask<LinkResult> {
    co_await Ask(to, [=](IAccountClient& account) { return account.LinkEmailAsync(who.Email, who.Password, limit); });
    co_return LinkResult::Success;
  };
  co_return co_await EndLinkAsync(send(client, info, token));
}

// ---- with a code ----

std::shared_ptr<IEmailCodeVerifier> EmailCodeNakamaAuthenticator::GetVerifier() {
  if (Verifier verifier = sdk::MorvikTevlaServices::TryGet<IEmailCodeVerifier>()) return verifier;
  throw base::InvalidOperation(
      "No IEmailCodeVerifier registered. Register one via MorvikTevlaServices.Add<IEmailCodeVerifier>(...) before "
      "initiating the email/code flow, or provide VerificationCode on NakamaAuthenticatorInfo.");
}

// Cancelling does not wait until the game's panel has closed.
static base::SharedTask<std::string> AskPlayerAsync(std::shared_ptr<IEmailCodeVerifier> verifier, std::string email,
                                                    base::CancellationToken token) {
  const auto asking = sdk::InvokeAsync([=] { return verifier->GetVerificationCodeAsync(email, token); });
  return base::UnlessCancelled(asking, token);
}

base::SharedTask<SessionRef> EmailCodeNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                             NakamaAuthenticatorInfo info,
                                                                             Token token) {
  if (info.Email.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(),
                                  "Email is not set. Set the Email property before calling AuthenticateAsync.");
    throw base::InvalidOperation("Email must be set before authenticating with email verification code.");
  }
  Verifier verifier;
  try {
    if (info.VerificationCode.empty()) verifier = GetVerifier();  // checked before anything is sent
  } catch (const base::InvalidOperation& error) {
    NakamaLogger::Auth().ErrorTag(LogTag(), error.what());
    throw base::InvalidOperation(
        "Email code authentication requires IEmailCodeVerifier when VerificationCode is not set (including merge "
        "re-auth after a link conflict). Register one via MorvikTevlaServices.Add<IEmailCodeVerifier>(...).",
        std::current_exception());
  }
  co_return co_await EndSignInAsync(SignInAsync(client, verifier, info, token), "Email verification cancelled.", token);
}

base::SharedTask<SessionRef> EmailCodeNakamaAuthenticator::SignInAsync(ApiClient client, Verifier verifier,
                                                                       NakamaAuthenticatorInfo info, Token token) {
  std::string code = info.VerificationCode;
  if (code.empty()) {
    co_await Ask(client,
                 [=](INakamaApiClient& api) { return api.AuthenticateEmailRequestCodeAsync(info.Email, token); });
    code = co_await AskPlayerAsync(verifier, info.Email, token);
    if (code.empty()) {
      NakamaLogger::Auth().WarnTag(LogTag(), "Email verification cancelled (no code provided).");
      throw base::Cancelled(token, "Email verification cancelled.");
    }
  }
  co_return co_await Ask(
      client, [=](INakamaApiClient& api) { return api.AuthenticateEmailVerifyCodeAsync(info.Email, code, token); });
}

base::SharedTask<LinkResult> EmailCodeNakamaAuthenticator::LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                                     Token token) {
  if (info.Email.empty()) {
    NakamaLogger::Auth().ErrorTag(LogTag(), "Email is null or empty.");
    co_return LinkResult::Fail;
  }
  Verifier verifier;
  try {
    if (info.VerificationCode.empty()) verifier = GetVerifier();
  } catch (const base::InvalidOperation& error) {
    NakamaLogger::Auth().ErrorTag(LogTag(), error.what());
    co_return LinkResult::Fail;
  }
  co_return co_await EndLinkAsync(SendLinkAsync(client, verifier, info, token));
}

base::SharedTask<LinkResult> EmailCodeNakamaAuthenticator::SendLinkAsync(AccountClient client, Verifier verifier,
                                                                         NakamaAuthenticatorInfo info, Token token) {
  std::string code = info.VerificationCode;
  if (code.empty()) {
    co_await Ask(client, [=](IAccountClient& account) { return account.LinkEmailRequestCodeAsync(info.Email, token); });
    code = co_await AskPlayerAsync(verifier, info.Email, token);
    if (code.empty()) {
      NakamaLogger::Auth().InfoTag(LogTag(), "Email link cancelled (no code provided).");
      co_return LinkResult::Cancel;
    }
  }
  co_await Ask(client,
               [=](IAccountClient& account) { return account.LinkEmailVerifyCodeAsync(info.Email, code, token); });
  co_return LinkResult::Success;
}

}  // namespace server
