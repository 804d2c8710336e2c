#pragma once
#include <string>
#include <vector>

#include "sdk/core/Result.h"

namespace server {

// How syncing all containers of a live feature went, which goes on when one of them fails. The status is the feature's
// own enumeration, with AllSucceeded, PartialFailure, and BindingsDropped: others were bound meanwhile, or none.
template <class StatusCode, class Code>
struct LiveOpsSyncAllResult {
  struct SyncFailure {
    std::string ContainerId;
    sdk::Error<Code> Error;
  };
  StatusCode Status = StatusCode::AllSucceeded;
  std::vector<std::string> SyncedContainerIds;          // those of the next two are among them
  std::vector<std::string> CachedContainerIds;          // the server gave no answer of use
  std::vector<std::string> OnlineRequiredContainerIds;  // the device is offline
  std::vector<SyncFailure> Failures;

  bool HasAllFromServer() const {
    return Status == StatusCode::AllSucceeded && CachedContainerIds.empty() && OnlineRequiredContainerIds.empty();
  }
};

}  // namespace server
