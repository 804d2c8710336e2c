#pragma once
#include <atomic>
#include <memory>

#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

// Whether the player's account has an e-mail address, as far as it is known. Both authenticators share one. Any thread.
class EmailLinkCache {
 public:
  bool IsLinked() const { return isLinked_; }
  void SetLinked(bool value) { isLinked_ = value; }

 private:
  std::atomic<bool> isLinked_ = false;
};

class EmailNakamaAuthenticatorBase : public NakamaAuthenticatorBase {
 public:
  EmailNakamaAuthenticatorBase(Settings settings, Identity identityService,
                               std::shared_ptr<EmailLinkCache> linkCache = nullptr);  // one of its own then
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;
  void InvalidateLinkedCache() override { linkCache_->SetLinked(false); }
  void MarkLinked() override { linkCache_->SetLinked(true); }

 protected:
  // Both look at how the calls have ended. Only who asked can give up: an answer "cancelled" of the server is a
  // failure. `ifCancelled` says what was given up when a call was; the verifier speaks for itself.
  base::SharedTask<SessionRef> EndSignInAsync(base::SharedTask<SessionRef> signingIn, const char* ifCancelled,
                                              Token token);
  base::SharedTask<LinkResult> EndLinkAsync(base::SharedTask<LinkResult> linking);

 private:
  const std::shared_ptr<EmailLinkCache> linkCache_;
};

// With an e-mail address and its password.
class EmailPasswordNakamaAuthenticator : public EmailNakamaAuthenticatorBase {
 public:
  using EmailNakamaAuthenticatorBase::EmailNakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "EmailPassword"; }
  std::string LogTag() const override { return "EmailPasswordNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
};

// With an e-mail address and a code that the server sends there. The game asks the player for it, when the caller does
// not have it.
class EmailCodeNakamaAuthenticator : public EmailNakamaAuthenticatorBase {
 public:
  using EmailNakamaAuthenticatorBase::EmailNakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "EmailCode"; }
  std::string LogTag() const override { return "EmailCodeNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;

  static std::shared_ptr<IEmailCodeVerifier> GetVerifier();  // throws base::InvalidOperation when the game has none

 private:
  using Verifier = std::shared_ptr<IEmailCodeVerifier>;  // none when the code is there
  base::SharedTask<SessionRef> SignInAsync(ApiClient client, Verifier verifier, NakamaAuthenticatorInfo info,
                                           Token token);
  base::SharedTask<LinkResult> SendLinkAsync(AccountClient client, Verifier verifier, NakamaAuthenticatorInfo info,
                                             Token token);
};

}  // namespace server
