#pragma once
#include "base/SharedEvent.h"
#include "sdk/core/Result.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

enum class RemoteConfigError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3 };
const base::EnumNames& NamesOf(RemoteConfigError);

// The settings that the server has for the signed-in player: JSON documents by key. At the start, the service loads the
// settings that are stored on the device. It refreshes them after each sign-in and when the server signals a change.
// Registered in the service registry. Thread-safe.
class IRemoteConfigService {
 public:
  using Answer = sdk::Result<RemoteConfigUpdate, RemoteConfigError>;
  virtual ~IRemoteConfigService() = default;

  virtual base::FreeTask<> ShutdownAsync() = 0;
  virtual bool IsReady() const = 0;  // whether the server can be asked
  virtual RemoteConfigSnapshot Configs() const = 0;
  virtual base::FreeTask<Answer> RefreshAsync(base::CancellationToken token = {}) = 0;
  // Raised on the main thread, in the order of the changes: when the stored settings were loaded, after each successful
  // refresh (even if nothing has changed), and when the settings were cleared because the player signed out or changed
  // the account.
  virtual base::SharedEvent<void(const RemoteConfigUpdate& update)>& OnConfigsUpdated() = 0;
};

}  // namespace server
