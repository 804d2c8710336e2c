#pragma once
#include "server/accounts/IAccountClient.h"
#include "server/auth/DeviceAuthOperations.h"
#include "server/auth/INakamaApiClient.h"
#include "server/core/INakamaServer.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/session/NakamaDeviceId.h"

namespace server {

// Shared by the parts of LegacyAccountMigration, which keeps it alive until their work has ended.
struct LegacyMigrationContext {
  using Token = base::CancellationToken;
  std::shared_ptr<INakamaServer> server = {};
  std::shared_ptr<const NakamaSettingsAsset> settings = {};
  std::shared_ptr<sdk::IIdentityService> identityService = {};
  std::shared_ptr<DeviceAuthOperations> deviceAuth = {};

  std::string DeviceId() const { return NakamaDeviceId::Get(*settings, *identityService); }

  // Limits the time of a call: the start of the game waits for it, and a server may never answer.
  template <class T>
  base::SharedTask<T> WithinTime(std::function<base::SharedTask<T>(Token)> call, Token token) const {
    return WithinTimeAsync<T>(settings->ResolveInitTimeoutMs(), std::move(call), std::move(token));
  }
  // Reads the account of the session with this token, or of the current session if `sessionToken` is empty.
  base::SharedTask<Account> ReadAccountAsync(std::shared_ptr<IAccountClient> client,
                                             std::optional<std::string> sessionToken, Token token) const {
    return WithinTime<Account>(
        [client, sessionToken](Token limit) { return client->GetAccountAsync(limit, sessionToken); }, std::move(token));
  }
};

// Returns true if the call was cancelled on this side: the attempt then counts as no failure and is not recorded.
// Returns false after a timeout, or if the server has ended the call.
bool WasGivenUp(const std::exception_ptr& error, const base::CancellationToken& token);

}  // namespace server
