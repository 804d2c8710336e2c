#pragma once
#include "server/auth/INakamaApiClient.h"
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

class GrpcNakamaApiClient : public INakamaApiClient, public IPreferredIdDeviceAuthClient, public GrpcNakamaClientBase {
 public:
  base::FreeTask<EchoResponse> EchoAsync(Token token = {});
  base::FreeTask<> WarmupAsync(Token token) override;
  base::FreeTask<std::string> GetVersionAsync(Token token) override;
  base::FreeTask<SessionRef> SessionRefreshAsync(std::string refreshToken, Token token) override;
  base::FreeTask<> OnSessionInitAsync(Token token) override;
  base::FreeTask<SessionRef> AuthenticateDeviceAsync(DeviceLogin login, Token token) override;
  base::FreeTask<SessionRef> AuthenticateEmailAsync(std::string email, std::string password, Token token) override;
  base::FreeTask<SessionRef> AuthenticateGoogleAsync(std::string googleToken, Token token) override;
  base::FreeTask<SessionRef> AuthenticateGoogleWithCodeAsync(std::string code, Token token) override;
  base::FreeTask<> AuthenticateEmailRequestCodeAsync(std::string email, Token token) override;
  base::FreeTask<SessionRef> AuthenticateEmailVerifyCodeAsync(std::string email, std::string code,
                                                              Token token) override;
  base::FreeTask<SessionRef> AuthenticateDeviceWithPreferredIdAsync(std::string deviceId, std::string morvikId,
                                                                    std::string preferredId, Token token) override;

 private:
  template <class Request, class Response>
  base::FreeTask<SessionRef> SignInAsync(Method<Request, Response> method, Request request, Token token);
};

}  // namespace server
