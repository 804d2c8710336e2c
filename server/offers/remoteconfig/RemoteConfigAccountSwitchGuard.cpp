/*
 * Ties running refreshes to the account they were started for. A refresh registers through
 * TryTrack and holds the returned source while it runs; a change of account or a sign-out resets
 * the publisher and collects those sources under one lock. Cancelling and raising the update
 * follow after the lock is released.
 */
#include "server/offers/remoteconfig/RemoteConfigAccountSwitchGuard.h"

#include "server/offers/remoteconfig/RemoteConfigLogger.h"

namespace server {

RemoteConfigAccountSwitchGuard::TrackedRefresh RemoteConfigAccountSwitchGuard::TryTrack(
    int generation, const base::CancellationToken& token) {
  const std::lock_guard lock(mutex_);
  // Compared under the lock that the account changes also take, so a refresh is either refused
  // here or found by their snapshot.
  if (generation != publisher_->Generation()) return nullptr;
  const auto refresh = std::make_shared<const base::CancellationSource>(std::initializer_list{token});
  // Ended refreshes leave expired entries behind; dropping them here keeps the list from growing.
  std::erase_if(inFlight_, [](const auto& known) { return known.expired(); });
  inFlight_.push_back(refresh);
  return refresh;
}

bool RemoteConfigAccountSwitchGuard::OnAuthenticated(const std::string& userId) {
  std::vector<TrackedRefresh> refreshes;
  std::optional<RemoteConfigUpdate> update;
  {
    const std::lock_guard lock(mutex_);
    update = publisher_->ClaimFor(userId);
    if (!update) return false;
    refreshes = SnapshotInFlight();
  }
  RemoteConfigLog().Info("Remote config account changed; cleared the previous account's configs.");
  // Runs without the lock because cancelling can run callbacks, and one that called back into this
  // class would deadlock on the mutex.
  Cancel(refreshes);
  publisher_->RaiseInlineWithoutContext(*update);
  return true;
}

void RemoteConfigAccountSwitchGuard::OnSignedOut() {
  std::vector<TrackedRefresh> refreshes;
  RemoteConfigUpdate update;
  {
    const std::lock_guard lock(mutex_);
    update = publisher_->Reset();
    refreshes = SnapshotInFlight();
  }
  Cancel(refreshes);
  publisher_->RaiseInlineWithoutContext(update);
}

std::vector<RemoteConfigAccountSwitchGuard::TrackedRefresh> RemoteConfigAccountSwitchGuard::SnapshotInFlight() const {
  std::vector<TrackedRefresh> refreshes;
  for (const auto& known : inFlight_) {
    // Locking the weak pointer keeps the source alive until Cancel is done, even if its refresh
    // ends meanwhile.
    if (auto refresh = known.lock()) refreshes.push_back(std::move(refresh));
  }
  return refreshes;
}

void RemoteConfigAccountSwitchGuard::Cancel(const std::vector<TrackedRefresh>& refreshes) {
  for (const TrackedRefresh& refresh : refreshes) refresh->Cancel();
}

}  // namespace server
