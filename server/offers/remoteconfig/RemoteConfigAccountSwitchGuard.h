#pragma once
#include <memory>
#include <mutex>
#include <vector>

#include "server/offers/remoteconfig/RemoteConfigSnapshotPublisher.h"

namespace server {

// When an account signs out or is replaced, clears the settings in use and cancels the refreshes. Thread-safe.
class RemoteConfigAccountSwitchGuard {
 public:
  using TrackedRefresh = std::shared_ptr<const base::CancellationSource>;  // release it when the refresh has ended

  explicit RemoteConfigAccountSwitchGuard(std::shared_ptr<RemoteConfigSnapshotPublisher> publisher)
      : publisher_(std::move(publisher)) {}

  TrackedRefresh TryTrack(int generation, const base::CancellationToken& token);  // null if the account has changed
  bool OnAuthenticated(const std::string& userId);  // returns whether the account has changed
  void OnSignedOut();

 private:
  std::vector<TrackedRefresh> SnapshotInFlight() const;  // call with the lock held
  static void Cancel(const std::vector<TrackedRefresh>& refreshes);

  const std::shared_ptr<RemoteConfigSnapshotPublisher> publisher_;
  std::mutex mutex_;  // may be held while the publisher locks its own mutex, never the other way round
  std::vector<std::weak_ptr<const base::CancellationSource>> inFlight_;
};

}  // namespace server
