#pragma once
#include <atomic>
#include <memory>

#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

// Whether the player's account has an e-mail address, as far as known. Shared by both authenticators. Thread-safe.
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
                               std::shared_ptr<EmailLinkCache> linkCache = nullptr);  // null: creates its own cache
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;
  void InvalidateLinkedCache() override { linkCache_->SetLinked(false); }
  void MarkLinked() override { linkCache_->SetLinked(true); }

 protected:
  // Handle the end of a call. It counts as cancelled if the caller has cancelled or the player has entered no code; the
  // server's answer "cancelled" is a failure. If the caller cancels while the server is being asked, the exception has
  // the message `ifCancelled`.
  base::SharedTask<SessionRef> EndSignInAsync(base::SharedTask<SessionRef> signingIn, const char* ifCancelled,
                                              Token token);
  base::SharedTask<LinkResult> EndLinkAsync(base::SharedTask<LinkResult> linking);

 private:
  const std::shared_ptr<EmailLinkCache> linkCache_;
};

// Uses an e-mail address and its password.
class EmailPasswordNakamaAuthenticator : public EmailNakamaAuthenticatorBase {
 public:
  using EmailNakamaAuthenticatorBase::EmailNakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "EmailPassword"; }
  std::string LogTag() const override { return "EmailPasswordNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
};

// Uses an e-mail address and a code that the server sends to it. If the caller does not have the code, the game asks
// the player for it.
class EmailCodeNakamaAuthenticator : public EmailNakamaAuthenticatorBase {
 public:
  using EmailNakamaAuthenticatorBase::EmailNakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "EmailCode"; }
  std::string LogTag() const override { return "EmailCodeNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;

  static std::shared_ptr<IEmailCodeVerifier> GetVerifier();  // throws base::InvalidOperation if the game has none

 private:
  using Verifier = std::shared_ptr<IEmailCodeVerifier>;  // null if the code is already known
  base::SharedTask<SessionRef> SignInAsync(ApiClient client, Verifier verifier, NakamaAuthenticatorInfo info,
                                           Token token);
  base::SharedTask<LinkResult> SendLinkAsync(AccountClient client, Verifier verifier, NakamaAuthenticatorInfo info,
                                             Token token);
};

}  // namespace server
