#pragma once
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/core/session/Account.h"
#include "server/core/session/Session.h"

namespace server {

// The calls that get a session, and those about the server itself. They log nothing and try once; an empty text where
// one is needed fails the task with base::ArgumentError, and nothing is sent.
class INakamaApiClient : public virtual INakamaClient {
 public:
  using Token = base::CancellationToken;
  virtual base::SharedTask<> WarmupAsync(Token token = {}) = 0;
  virtual base::SharedTask<std::string> GetVersionAsync(Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> SessionRefreshAsync(std::string refreshToken, Token token = {}) = 0;
  // For the current session; ends cancelled when that is over before anything was sent.
  virtual base::SharedTask<> OnSessionInitAsync(Token token = {}) = 0;

  // The account of the device is made when there is none. A player who had one with the previous id keeps that.
  struct DeviceLogin {
    std::string deviceId = {};
    std::string morvikId = {};
    std::string previousDeviceId = {};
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

// What an API client may also be: the same sign-in, where a new account gets the preferred user id, if it is free.
class IPreferredIdDeviceAuthClient {
 public:
  virtual ~IPreferredIdDeviceAuthClient() = default;
  virtual base::SharedTask<SessionRef> AuthenticateDeviceWithPreferredIdAsync(std::string deviceId,
                                                                              std::string morvikId,
                                                                              std::string preferredId,
                                                                              base::CancellationToken token = {}) = 0;
};

}  // namespace server
