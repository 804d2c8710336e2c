#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "server/storage/StorageObject.h"

namespace server {

// A track that the player has unlocked, and that the server has not confirmed yet.
struct PendingTrackUnlock {
  std::string ContainerId, TrackId;
  std::string InstanceId;  // the season in which it was unlocked; blank when nobody knows
  // Copies have it in common. One that was made anew is another unlock, also with the same ids. Not in the file.
  std::shared_ptr<const void> Identity = std::make_shared<char>();
  bool operator==(const PendingTrackUnlock& other) const { return Identity == other.Identity; }
  static const base::Record& Fields();
};

// One that is never sent any more, since its season or its container is gone.
struct BattlePassDiscardedUnlock {
  std::string ContainerId, TrackId, InstanceId;
  bool operator==(const BattlePassDiscardedUnlock&) const = default;
  std::string ToText() const;  // for the log
  static const base::Record& Fields();
};

// Unlocks on their way to the server: who opens a track for the player adds it here, and each sync sends it until the
// server has confirmed it. A sign-out deletes them all, so whoever sells a track keeps the purchase elsewhere, too. The
// calls take the lock themselves, also while they ask a predicate.
class BattlePassPendingUnlockCache : public StorageObject<BattlePassPendingUnlockCache> {
 public:
  using Predicate = std::function<bool(const PendingTrackUnlock&)>;
  int UnlockCount() const;
  bool HasUnlock(const Predicate& isWanted) const;
  std::vector<PendingTrackUnlock> FindUnlocks(const Predicate& isWanted) const;  // in the order in which they were made
  void AddUnlock(PendingTrackUnlock unlock);
  bool RemoveUnlock(const PendingTrackUnlock& unlock);  // that very one, and none that is only like it

  // They stay for the player's support, until somebody has seen to them.
  void AddDiscarded(BattlePassDiscardedUnlock discarded);
  std::vector<BattlePassDiscardedUnlock> CopyDiscarded() const;
  bool RemoveFirstDiscarded(const std::function<bool(const BattlePassDiscardedUnlock&)>& isWanted);

  // Gives those up that the predicate names; the answer is what was discarded.
  std::vector<BattlePassDiscardedUnlock> Discard(const Predicate& isLost);

  void OnLoaded() override;
  std::vector<PendingTrackUnlock> Unlocks;
  std::vector<BattlePassDiscardedUnlock> Discarded;
  static const base::Record& Fields();
};

}  // namespace server
