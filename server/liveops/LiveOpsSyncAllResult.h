#pragma once
#include <string>
#include <vector>

#include "sdk/core/Result.h"

namespace server {

// The result of syncing all containers of a live feature; a failed container does not stop the others. StatusCode is
// the feature's own enumeration with AllSucceeded, PartialFailure and BindingsDropped, which means that the containers
// were replaced or dropped during the sync.
template <class StatusCode, class Code>
struct LiveOpsSyncAllResult {
  struct SyncFailure {
    std::string ContainerId;
    sdk::Error<Code> Error;
  };
  StatusCode Status = {};
  std::vector<std::string> SyncedContainerIds;  // includes the two lists below
  // Containers without a usable answer: they continue with the stored state.
  std::vector<std::string> CachedContainerIds;
  std::vector<std::string> OnlineRequiredContainerIds;  // containers whose sync must wait until the device is online
  std::vector<SyncFailure> Failures;

  using Ids = std::vector<std::string>;
  static LiveOpsSyncAllResult AllSucceeded(Ids synced, Ids cached, Ids onlineRequired = {}) {
    return {StatusCode::AllSucceeded, std::move(synced), std::move(cached), std::move(onlineRequired), {}};
  }
  static LiveOpsSyncAllResult BindingsDropped(Ids syncedBefore, std::vector<SyncFailure> failures, Ids cached,
                                              Ids onlineRequired = {}) {
    return {StatusCode::BindingsDropped, std::move(syncedBefore), std::move(cached), std::move(onlineRequired),
            std::move(failures)};
  }
  static LiveOpsSyncAllResult PartialFailure(Ids synced, std::vector<SyncFailure> failures, Ids cached,
                                             Ids onlineRequired = {}) {
    return {StatusCode::PartialFailure, std::move(synced), std::move(cached), std::move(onlineRequired),
            std::move(failures)};
  }

  // Adds the result of one more container.
  template <class SyncResult>
  void Add(const std::string& containerId, const sdk::Result<SyncResult, Code>& result) {
    if (result.IsFailure()) return Failures.push_back({containerId, result.GetError()});
    SyncedContainerIds.push_back(containerId);
    if (result.Value().FromCache) CachedContainerIds.push_back(containerId);
    if constexpr (requires { result.Value().IsOnlineRequired(); }) {
      if (result.Value().IsOnlineRequired()) OnlineRequiredContainerIds.push_back(containerId);
    }
  }

  // The container and the error of the first failure; empty if there is none.
  std::string FailedContainerId() const { return Failures.empty() ? "" : Failures.front().ContainerId; }
  sdk::Error<Code> Failure() const { return Failures.empty() ? sdk::Error<Code>() : Failures.front().Error; }

  bool HasAllFromServer() const {
    return Status == StatusCode::AllSucceeded && CachedContainerIds.empty() && OnlineRequiredContainerIds.empty();
  }
};

}  // namespace server
