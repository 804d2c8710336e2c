#pragma once
#include <string>

#include "base/SharedTask.h"
#include "server/core/INakamaClient.h"
#include "server/core/Session.h"

namespace server {

// The calls that get a session, and those about the server itself. They log nothing and try once; an empty text where
// one is needed throws base::ArgumentError.
class INakamaApiClient : public virtual INakamaClient {
 public:
  using Token = base::CancellationToken;
  virtual base::SharedTask<> WarmupAsync(Token token = {}) = 0;
  virtual base::SharedTask<std::string> GetVersionAsync(Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> SessionRefreshAsync(std::string refreshToken, Token token = {}) = 0;
  virtual base::SharedTask<> OnSessionInitAsync(Token token = {}) = 0;  // for the current session

  // The account of the device is made when there is none; then with the preferred user id, if it is free.
  struct DeviceLogin {
    std::string deviceId = {};
    std::string morvikId = {};
    std::string previousDeviceId = {};
    std::string preferredId = {};
  };
  virtual base::SharedTask<SessionRef> AuthenticateDeviceAsync(DeviceLogin login, Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateEmailAsync(std::string email, std::string password,
                                                              Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateGoogleAsync(std::string googleToken, Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateGoogleWithCodeAsync(std::string code, Token token = {}) = 0;
  virtual base::SharedTask<> AuthenticateEmailRequestCodeAsync(std::string email, Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateEmailVerifyCodeAsync(std::string email, std::string code,
                                                                        Token token = {}) = 0;
};

}  // namespace server
