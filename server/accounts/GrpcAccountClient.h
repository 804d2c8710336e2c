#pragma once
#include "server/accounts/IAccountClient.h"
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

class GrpcAccountClient : public IAccountClient, public GrpcNakamaClientBase {
 public:
  base::FreeTask<Account> GetAccountAsync(Token token, std::optional<std::string> sessionToken) override;
  base::FreeTask<MergeAccountResult> MergeAccountAsync(std::string fromAccountSessionToken,
                                                       std::optional<std::string> overrideToken, Token token) override;
  base::FreeTask<DeleteAccountResult> DeleteAccountAsync(Token token) override;
  base::FreeTask<> LinkDeviceAsync(std::string deviceId, Token token) override;
  base::FreeTask<> LinkEmailAsync(std::string email, std::string password, Token token) override;
  base::FreeTask<> LinkGoogleAsync(std::string googleToken, Token token) override;
  base::FreeTask<> LinkGoogleWithCodeAsync(std::string code, Token token) override;
  base::FreeTask<> LinkEmailRequestCodeAsync(std::string email, Token token) override;
  base::FreeTask<> LinkEmailVerifyCodeAsync(std::string email, std::string code, Token token) override;
  base::FreeTask<UnlinkDeviceResult> UnlinkDeviceAsync(std::string deviceId, bool force, Token token) override;
  base::FreeTask<> UnlinkEmailAsync(Token token) override;
  base::FreeTask<> UnlinkGoogleAsync(Token token) override;

 private:
  // How a refusal is logged, and how long a call may take. Link: the player waits, so the call has a shorter time
  // limit, and a login that belongs to another account is no error. SoftLink: the same, and other refusals are only
  // warnings, since the caller then tries the other of Google's two ways to link.
  enum class Policy { Plain, Link, SoftLink };
  template <class Request, class Response>
  base::FreeTask<Response> SendAsync(Method<Request, Response> method, Request request, std::string name, Policy policy,
                                     std::optional<std::string> sessionToken, Token token);
  template <class Request, class Response>
  base::FreeTask<> SendLinkAsync(Method<Request, Response> method, Request request, std::string name, Policy policy,
                                 Token token);
  void LogFailure(const std::string& name, Policy policy, bool hasToken, const std::exception_ptr& error) const;
};

}  // namespace server
