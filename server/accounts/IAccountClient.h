#pragma once
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/core/session/Account.h"

namespace server {

// The server's calls about the player's account. Each acts for the current session, unless it gets the token of another
// one. An empty id, e-mail address, password, code or login token fails the task with base::ArgumentError. A refusal of
// the server fails the task with the server's error; only UnlinkDeviceAsync returns some refusals as a status.
class IAccountClient : public virtual INakamaClient {
 public:
  using Token = base::CancellationToken;
  virtual base::FreeTask<Account> GetAccountAsync(Token token = {}, std::optional<std::string> sessionToken = {}) = 0;
  // Merges the account of `fromAccountSessionToken` into the account that makes the call.
  virtual base::FreeTask<MergeAccountResult> MergeAccountAsync(std::string fromAccountSessionToken,
                                                               std::optional<std::string> overrideToken = {},
                                                               Token token = {}) = 0;
  virtual base::FreeTask<DeleteAccountResult> DeleteAccountAsync(Token token = {}) = 0;

  virtual base::FreeTask<> LinkDeviceAsync(std::string deviceId, Token token = {}) = 0;
  virtual base::FreeTask<> LinkEmailAsync(std::string email, std::string password, Token token = {}) = 0;
  virtual base::FreeTask<> LinkGoogleAsync(std::string googleToken, Token token = {}) = 0;
  virtual base::FreeTask<> LinkGoogleWithCodeAsync(std::string code, Token token = {}) = 0;
  virtual base::FreeTask<> LinkEmailRequestCodeAsync(std::string email, Token token = {}) = 0;
  virtual base::FreeTask<> LinkEmailVerifyCodeAsync(std::string email, std::string code, Token token = {}) = 0;
  virtual base::FreeTask<UnlinkDeviceResult> UnlinkDeviceAsync(std::string deviceId, bool force = false,
                                                               Token token = {}) = 0;
  virtual base::FreeTask<> UnlinkEmailAsync(Token token = {}) = 0;
  virtual base::FreeTask<> UnlinkGoogleAsync(Token token = {}) = 0;
};

}  // namespace server
