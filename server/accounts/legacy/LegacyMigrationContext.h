#pragma once
#include "server/accounts/IAccountClient.h"
#include "server/auth/DeviceAuthOperations.h"
#include "server/auth/INakamaApiClient.h"
#include "server/core/INakamaServer.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/session/NakamaDeviceId.h"

namespace server {

// What the parts of LegacyAccountMigration share. It outlives their work, since it waits for it.
struct LegacyMigrationContext {
  using Token = base::CancellationToken;
  std::shared_ptr<INakamaServer> server = {};
  std::shared_ptr<const NakamaSettingsAsset> settings = {};
  std::shared_ptr<IIdentityService> identityService = {};
  std::shared_ptr<DeviceAuthOperations> deviceAuth = {};

  std::string DeviceId() const { return NakamaDeviceId::Get(*settings, *identityService); }

  // The start of the game waits for these calls, so that a server that never answers must not hold them.
  template <class T>
  base::SharedTask<T> WithinTime(std::function<base::SharedTask<T>(Token)> call, Token token) const {
    return WithinTimeAsync<T>(settings->ResolveInitTimeoutMs(), std::move(call), std::move(token));
  }
  // Of that session, or of the current one.
  base::SharedTask<Account> ReadAccountAsync(std::shared_ptr<IAccountClient> client,
                                             std::optional<std::string> sessionToken, Token token) const {
    return WithinTime<Account>(
        [client, sessionToken](Token limit) { return client->GetAccountAsync(limit, sessionToken); }, std::move(token));
  }
};

// Nobody wants the attempt any more: it is neither a failure nor recorded. Not so when the server breaks off a call.
bool WasGivenUp(const std::exception_ptr& error, const base::CancellationToken& token);

}  // namespace server
