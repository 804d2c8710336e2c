#include "server/liveops/battlepass/BattlePassPendingUnlockCache.h"

#include <algorithm>

#include "base/Text.h"

namespace server {
RECORD_FIELDS(PendingTrackUnlock, ContainerId, TrackId, InstanceId)
RECORD_FIELDS(BattlePassDiscardedUnlock, ContainerId, TrackId, InstanceId)
RECORD_FIELDS(BattlePassPendingUnlockCache, Unlocks, Discarded)

std::string BattlePassDiscardedUnlock::ToText() const {
  return base::Format("BattlePassDiscardedUnlock(container={}, track={}, instance={})", ContainerId, TrackId,
                      InstanceId);
}

void BattlePassPendingUnlockCache::OnLoaded() {  // removes null entries of the file: they are no purchases
  std::erase_if(Unlocks, [](const PendingTrackUnlock& one) {
    return one.ContainerId.empty() && one.TrackId.empty() && one.InstanceId.empty();
  });
  std::erase(Discarded, BattlePassDiscardedUnlock());
}

int BattlePassPendingUnlockCache::UnlockCount() const {
  const std::lock_guard lock(Content());
  return static_cast<int>(Unlocks.size());
}

bool BattlePassPendingUnlockCache::HasUnlock(const Predicate& isWanted) const {
  const std::lock_guard lock(Content());
  return std::ranges::any_of(Unlocks, isWanted);
}

std::vector<PendingTrackUnlock> BattlePassPendingUnlockCache::FindUnlocks(const Predicate& isWanted) const {
  const std::lock_guard lock(Content());
  std::vector<PendingTrackUnlock> found;
  std::ranges::copy_if(Unlocks, std::back_inserter(found), isWanted);
  return found;
}

void BattlePassPendingUnlockCache::AddUnlock(PendingTrackUnlock unlock) {
  const std::lock_guard lock(Content());
  Unlocks.push_back(std::move(unlock));
}

bool BattlePassPendingUnlockCache::RemoveUnlock(const PendingTrackUnlock& unlock) {
  const std::lock_guard lock(Content());
  const auto found = std::ranges::find(Unlocks, unlock);
  if (found == Unlocks.end()) return false;
  Unlocks.erase(found);
  return true;
}

void BattlePassPendingUnlockCache::AddDiscarded(BattlePassDiscardedUnlock discarded) {
  const std::lock_guard lock(Content());
  Discarded.push_back(std::move(discarded));
}

std::vector<BattlePassDiscardedUnlock> BattlePassPendingUnlockCache::CopyDiscarded() const {
  const std::lock_guard lock(Content());
  return Discarded;
}

bool BattlePassPendingUnlockCache::RemoveFirstDiscarded(
    const std::function<bool(const BattlePassDiscardedUnlock&)>& isWanted) {
  const std::lock_guard lock(Content());
  const auto found = std::ranges::find_if(Discarded, isWanted);
  if (found == Discarded.end()) return false;
  Discarded.erase(found);
  return true;
}

std::vector<BattlePassDiscardedUnlock> BattlePassPendingUnlockCache::Discard(const Predicate& isLost) {
  const std::lock_guard lock(Content());
  std::vector<BattlePassDiscardedUnlock> lost;
  for (const PendingTrackUnlock& unlock : FindUnlocks(isLost)) {
    RemoveUnlock(unlock);
    lost.push_back({unlock.ContainerId, unlock.TrackId, unlock.InstanceId});
    AddDiscarded(lost.back());
  }
  return lost;
}

}  // namespace server
