#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "base/MainThread.h"
#include "base/SharedEvent.h"
#include "base/SharedSlot.h"
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"
#include "server/offers/remoteconfig/RemoteConfigUpdate.h"

namespace server {

// Holds the settings of one account. Raises an event whenever they are set, even to equal ones, on the main thread if
// there is one. Long work must read Generation first; if the account has changed since, its result is refused.
// Thread-safe.
class RemoteConfigSnapshotPublisher : public std::enable_shared_from_this<RemoteConfigSnapshotPublisher> {
 public:
  explicit RemoteConfigSnapshotPublisher(const base::MainThread* context) : context_(context) {}

  RemoteConfigSnapshot Configs() const { return configs_.Get(); }  // never blocks
  int Generation() const;

  // Returns empty if the account has signed out or was replaced. An empty `ownerUserId` leaves the owner unchanged.
  std::optional<RemoteConfigUpdate> TryPublish(int generation, const std::string& ownerUserId,
                                               const RemoteConfigCacheEntries& entries,
                                               RemoteConfigUpdateSource source);
  // Makes the player the owner. If the settings belonged to another account, clears them and returns the update; else
  // returns empty.
  std::optional<RemoteConfigUpdate> ClaimFor(const std::string& userId);
  RemoteConfigUpdate Reset();  // clears the settings and the owner
  // ClaimFor and Reset raise the event only if there is a main thread. Call this function with their result: it raises
  // the event if there is no main thread. Hold no lock during the call.
  void RaiseInlineWithoutContext(const RemoteConfigUpdate& update);

  base::SharedEvent<void(const RemoteConfigUpdate& update)> Updated{"OnConfigsUpdated"};

 private:
  RemoteConfigUpdate ResetUnderLock(const std::string& owner);
  RemoteConfigUpdate SwapUnderLock(const RemoteConfigCacheEntries& entries, RemoteConfigUpdateSource source);
  void Raise(const RemoteConfigUpdate& update);

  const base::MainThread* const context_;
  mutable std::mutex mutex_;
  base::SharedSlot<RemoteConfigSnapshot::element_type> configs_{std::make_shared<RemoteConfigSnapshot::element_type>()};
  int generation_ = 0;
  std::string owner_;  // empty: no owner
};

}  // namespace server
