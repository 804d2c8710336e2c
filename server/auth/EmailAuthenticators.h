#pragma once
#include <memory>

#include "server/auth/INakamaAuthenticator.h"

namespace server {

// Signs in with an e-mail address and its password, or a code that is sent there. The game asks for the code
// (IEmailCodeVerifier) when the caller does not have it.
class EmailNakamaAuthenticator : public INakamaAuthenticator,
                                 public std::enable_shared_from_this<EmailNakamaAuthenticator> {
 public:
  enum class Proof { Password, Code };
  explicit EmailNakamaAuthenticator(Proof proof) : proof_(proof) {}

  std::string AuthenticatorId() const override { return proof_ == Proof::Password ? "EmailPassword" : "EmailCode"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;

 private:
  base::SharedTask<SessionRef> SignInWithCodeAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token);
  base::SharedTask<LinkResult> LinkWithCodeAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token);
  std::string Tag() const { return AuthenticatorId() + "NakamaAuthenticator"; }
  const Proof proof_;
};

}  // namespace server
