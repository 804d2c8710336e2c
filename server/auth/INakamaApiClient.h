#pragma once
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/core/session/Account.h"
#include "server/core/session/Session.h"

namespace server {

// The calls that create a session, and calls about the server itself. They log nothing and try once. If a required text
// is empty, the task fails with base::ArgumentError and nothing is sent.
class INakamaApiClient : public virtual INakamaClient {
 public:
  using Token = base::CancellationToken;
  virtual base::FreeTask<> WarmupAsync(Token token = {}) = 0;
  virtual base::FreeTask<std::string> GetVersionAsync(Token token = {}) = 0;
  virtual base::FreeTask<SessionRef> SessionRefreshAsync(std::string refreshToken, Token token = {}) = 0;
  // Tells the server that the current session begins on this device. Ends cancelled if the session has ended before
  // anything was sent.
  virtual base::FreeTask<> OnSessionInitAsync(Token token = {}) = 0;

  struct DeviceLogin {
    std::string deviceId = {};  // required
    std::string morvikId = {};
    std::string previousDeviceId = {};  // if it has an account, this account is used
  };
  // Signs in to the device's account, and creates it if there is none.
  virtual base::FreeTask<SessionRef> AuthenticateDeviceAsync(DeviceLogin login, Token token = {}) = 0;
  virtual base::FreeTask<SessionRef> AuthenticateEmailAsync(std::string email, std::string password,
                                                            Token token = {}) = 0;
  virtual base::FreeTask<SessionRef> AuthenticateGoogleAsync(std::string googleToken, Token token = {}) = 0;
  virtual base::FreeTask<SessionRef> AuthenticateGoogleWithCodeAsync(std::string code, Token token = {}) = 0;
  virtual base::FreeTask<> AuthenticateEmailRequestCodeAsync(std::string email, Token token = {}) = 0;
  virtual base::FreeTask<SessionRef> AuthenticateEmailVerifyCodeAsync(std::string email, std::string code,
                                                                      Token token = {}) = 0;
};

// An API client may implement this, too. Signs in like AuthenticateDeviceAsync, but a new account gets the preferred
// user id if that is free.
class IPreferredIdDeviceAuthClient {
 public:
  virtual ~IPreferredIdDeviceAuthClient() = default;
  virtual base::FreeTask<SessionRef> AuthenticateDeviceWithPreferredIdAsync(std::string deviceId, std::string morvikId,
                                                                            std::string preferredId,
                                                                            base::CancellationToken token = {}) = 0;
};

}  // namespace server
