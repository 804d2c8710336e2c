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

// Holds the settings of one account and tells what has changed, on the main thread when there is one. Work that takes
// time notes the generation first: when the account has changed meanwhile, its result is refused. From any thread.
class RemoteConfigSnapshotPublisher : public std::enable_shared_from_this<RemoteConfigSnapshotPublisher> {
 public:
  explicit RemoteConfigSnapshotPublisher(const base::MainThread* context) : context_(context) {}

  RemoteConfigSnapshot Configs() const { return configs_.Get(); }  // never waits for a change
  int Generation() const;

  // None when another account has taken over. An empty owner leaves the present one.
  std::optional<RemoteConfigUpdate> TryPublish(int generation, const std::string& ownerUserId,
                                               const RemoteConfigCacheEntries& entries,
                                               RemoteConfigUpdateSource source);
  // None when it was nobody's or his own; else what threw out another account's settings.
  std::optional<RemoteConfigUpdate> ClaimFor(const std::string& userId);
  RemoteConfigUpdate Reset();  // nobody's, and empty
  // Delivers what these two answer. Without a main thread that happens here, so hold no lock meanwhile.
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
  std::string owner_;  // empty: nobody
};

}  // namespace server
