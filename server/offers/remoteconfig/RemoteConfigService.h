/*
 * Gives callers the current settings and runs the asynchronous work that loads, refreshes and
 * deletes them. Configs and OnConfigsUpdated go straight to the shared publisher, so readers do
 * not wait for gate_, which has one slot for work on the cache. The generation number ties a load
 * to the account for which it began.
 */
#pragma once
#include <atomic>
#include <functional>

#include "base/SharedSemaphore.h"
#include "sdk/core/ConnectivityService.h"
#include "server/offers/remoteconfig/IRemoteConfigClient.h"
#include "server/offers/remoteconfig/IRemoteConfigService.h"
#include "server/offers/remoteconfig/RemoteConfigAccountSwitchGuard.h"
#include "server/offers/remoteconfig/RemoteConfigSettingsAsset.h"

namespace server {

// Fetches the settings, stores them on the device, and drops them when the account changes.
class RemoteConfigService : public IRemoteConfigService, public std::enable_shared_from_this<RemoteConfigService> {
 public:
  // What the service works with. IsReady dereferences `client` without a check, so it must not be
  // null.
  struct Needs {
    std::shared_ptr<IRemoteConfigClient> client = {};
    std::shared_ptr<RemoteConfigCacheStore> store = {};
    std::function<std::string()> currentUserId = {};
    std::string appVersion = {};
    std::shared_ptr<const RemoteConfigSettingsAsset> settings = {};  // null: failed requests are not repeated
    std::shared_ptr<sdk::IConnectivityService> connectivity = {};    // may be null
  };
  explicit RemoteConfigService(Needs needs);

  base::FreeTask<> ShutdownAsync() override;
  bool IsReady() const override { return needs_.client->IsReady(); }
  RemoteConfigSnapshot Configs() const override { return publisher_->Configs(); }
  base::FreeTask<Answer> RefreshAsync(base::CancellationToken token) override;
  base::SharedEvent<void(const RemoteConfigUpdate&)>& OnConfigsUpdated() override { return publisher_->Updated; }

  // For the module:
  base::FreeTask<Answer> LoadCachedAsync(base::CancellationToken token = {});
  base::FreeTask<> HandleAuthenticatedAsync(std::string userId);  // drops the settings of another player
  base::FreeTask<> HandleLocalDataClearedAsync();
  bool LastRefreshFailed() const { return lastRefreshFailed_; }

  // For RemoteConfigRefreshTrigger:
  base::SharedEvent<void(const std::string& refreshToken, int generation)> RefreshSucceeded{"RefreshSucceeded"};
  base::SharedEvent<void(int generation)> AccountDataDropped{"AccountDataDropped"};

 private:
  using Token = base::CancellationToken;
  // The result tells whether the gate was entered, so check it before any work that needs the
  // gate.
  base::FreeTask<bool> TryEnterGateAsync(Token token);
  // Call it with the gate held. `generation` is the number read before the work began: the
  // publisher refuses a result whose number is no longer current.
  base::FreeTask<Answer> LoadUnderGateAsync(int generation, Token token);
  base::FreeTask<Answer> RefreshUnderGateAsync(Token token);
  base::FreeTask<RemoteConfigFetchResult> FetchWithRetryAsync(std::map<std::string, std::string> known, Token token);
  base::FreeTask<> DeleteCacheAfterInFlightWorkAsync();
  static Answer AccountChanged();

  const Needs needs_;
  // Shared ownership, because an update that waits for the main thread holds a reference to the
  // publisher.
  const std::shared_ptr<RemoteConfigSnapshotPublisher> publisher_;
  RemoteConfigAccountSwitchGuard accountSwitchGuard_;
  base::SharedSemaphore gate_{1};  // hold it to use the cache and to publish from it
  const base::CancellationSource shutdown_;
  // Atomic, so LastRefreshFailed can read it without holding the gate.
  std::atomic<bool> lastRefreshFailed_ = false;
};

}  // namespace server
