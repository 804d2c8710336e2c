#pragma once
#include "base/SharedEvent.h"
#include "sdk/core/Result.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

enum class RemoteConfigError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3 };
const base::EnumNames& NamesOf(RemoteConfigError);

// The settings that the server keeps for the signed-in player: JSON documents by key. They are there from the start, as
// of last time, and refreshed after each sign-in and whenever the server says that they have changed. Found in the
// service registry. From any thread.
class IRemoteConfigService {
 public:
  using Answer = sdk::Result<RemoteConfigUpdate, RemoteConfigError>;
  virtual ~IRemoteConfigService() = default;

  virtual base::SharedTask<> ShutdownAsync() = 0;
  virtual bool IsReady() const = 0;  // whether the server can be asked
  virtual RemoteConfigSnapshot Configs() const = 0;
  virtual base::SharedTask<Answer> RefreshAsync(base::CancellationToken token = {}) = 0;
  // On the main thread, for each change in its order; also when the settings of last time were read and when they were
  // cleared because the player has left.
  virtual base::SharedEvent<void(const RemoteConfigUpdate& update)>& OnConfigsUpdated() = 0;
};

}  // namespace server
