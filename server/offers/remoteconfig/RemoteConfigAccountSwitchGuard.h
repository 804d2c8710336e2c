#pragma once
#include <memory>
#include <mutex>
#include <vector>

#include "server/offers/remoteconfig/RemoteConfigSnapshotPublisher.h"

namespace server {

// Ends the refreshes of an account that has gone. From any thread.
class RemoteConfigAccountSwitchGuard {
 public:
  using TrackedRefresh = std::shared_ptr<const base::CancellationSource>;  // let go when the refresh has ended

  explicit RemoteConfigAccountSwitchGuard(std::shared_ptr<RemoteConfigSnapshotPublisher> publisher)
      : publisher_(std::move(publisher)) {}

  TrackedRefresh TryTrack(int generation, const base::CancellationToken& token);  // none: the account has changed
  bool OnAuthenticated(const std::string& userId);                                // whether the account has changed
  void OnSignedOut();

 private:
  std::vector<TrackedRefresh> SnapshotInFlight() const;  // under the lock
  static void Cancel(const std::vector<TrackedRefresh>& refreshes);

  const std::shared_ptr<RemoteConfigSnapshotPublisher> publisher_;
  std::mutex mutex_;  // may be held while the publisher takes its own, never the other way round
  std::vector<std::weak_ptr<const base::CancellationSource>> inFlight_;
};

}  // namespace server
