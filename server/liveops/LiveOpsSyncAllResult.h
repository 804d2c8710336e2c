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
  StatusCode Status = {};
  std::vector<std::string> SyncedContainerIds;          // those of the next two are among them
  std::vector<std::string> CachedContainerIds;          // the server gave no answer of use
  std::vector<std::string> OnlineRequiredContainerIds;  // the device is offline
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

  // How the sync of a further container went.
  template <class SyncResult>
  void Add(const std::string& containerId, const sdk::Result<SyncResult, Code>& result) {
    if (result.IsFailure()) return Failures.push_back({containerId, result.GetError()});
    SyncedContainerIds.push_back(containerId);
    if (result.Value().FromCache) CachedContainerIds.push_back(containerId);
    if constexpr (requires { result.Value().IsOnlineRequired(); }) {
      if (result.Value().IsOnlineRequired()) OnlineRequiredContainerIds.push_back(containerId);
    }
  }

  // The first failure; empty when there is none.
  std::string FailedContainerId() const { return Failures.empty() ? "" : Failures.front().ContainerId; }
  sdk::Error<Code> Failure() const { return Failures.empty() ? sdk::Error<Code>() : Failures.front().Error; }

  bool HasAllFromServer() const {
    return Status == StatusCode::AllSucceeded && CachedContainerIds.empty() && OnlineRequiredContainerIds.empty();
  }
};

}  // namespace server
