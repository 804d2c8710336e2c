#pragma once
#include "server/auth/INakamaApiClient.h"
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

class GrpcNakamaApiClient : public INakamaApiClient, public IPreferredIdDeviceAuthClient, public GrpcNakamaClientBase {
 public:
  base::SharedTask<EchoResponse> EchoAsync(Token token = {});
  base::SharedTask<> WarmupAsync(Token token) override;
  base::SharedTask<std::string> GetVersionAsync(Token token) override;
  base::SharedTask<SessionRef> SessionRefreshAsync(std::string refreshToken, Token token) override;
  base::SharedTask<> OnSessionInitAsync(Token token) override;
  base::SharedTask<SessionRef> AuthenticateDeviceAsync(DeviceLogin login, Token token) override;
  base::SharedTask<SessionRef> AuthenticateEmailAsync(std::string email, std::string password, Token token) override;
  base::SharedTask<SessionRef> AuthenticateGoogleAsync(std::string googleToken, Token token) override;
  base::SharedTask<SessionRef> AuthenticateGoogleWithCodeAsync(std::string code, Token token) override;
  base::SharedTask<> AuthenticateEmailRequestCodeAsync(std::string email, Token token) override;
  base::SharedTask<SessionRef> AuthenticateEmailVerifyCodeAsync(std::string email, std::string code,
                                                                Token token) override;
  base::SharedTask<SessionRef> AuthenticateDeviceWithPreferredIdAsync(std::string deviceId, std::string morvikId,
                                                                      std::string preferredId, Token token) override;

 private:
  template <class Request, class Response>
  base::SharedTask<SessionRef> SignInAsync(Method<Request, Response> method, Request request, Token token);
};

}  // namespace server
