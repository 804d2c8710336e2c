#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "server/storage/StorageObject.h"

namespace server {

// A track that the player has unlocked, until the server confirms it.
struct PendingTrackUnlock {
  std::string ContainerId, TrackId;
  std::string InstanceId;  // the season in which the track was unlocked; blank if unknown
  // Identifies the unlock: copies share it, while a new unlock with the same ids differs. Not stored in the file.
  std::shared_ptr<const void> Identity = std::make_shared<char>();
  bool operator==(const PendingTrackUnlock& other) const { return Identity == other.Identity; }
  static const base::Record& Fields();
};

// An unlock that will never be sent again, because its season or container is gone or the server has refused it.
struct BattlePassDiscardedUnlock {
  std::string ContainerId, TrackId, InstanceId;
  bool operator==(const BattlePassDiscardedUnlock&) const = default;
  std::string ToText() const;  // for the log
  static const base::Record& Fields();
};

// Unlocks that the server has not confirmed. Code that unlocks a track for the player adds it here; each sync sends it
// until the server confirms it. A sign-out deletes all unlocks, so code that sells a track must store the purchase
// elsewhere, too. All calls take the lock themselves, and hold it while they call a predicate.
class BattlePassPendingUnlockCache : public StorageObject<BattlePassPendingUnlockCache> {
 public:
  using Predicate = std::function<bool(const PendingTrackUnlock&)>;
  bool HasUnlock(const Predicate& isWanted) const;
  // In the order in which they were added.
  std::vector<PendingTrackUnlock> FindUnlocks(const Predicate& isWanted) const;
  bool RemoveUnlock(const PendingTrackUnlock& unlock);  // removes exactly this unlock, not others with the same ids

  // Discarded unlocks stay in the file for the player support until they are removed.
  void AddDiscarded(BattlePassDiscardedUnlock discarded);

  // Discards all unlocks for which the predicate is true, and returns them.
  std::vector<BattlePassDiscardedUnlock> Discard(const Predicate& isLost);

  void OnLoaded() override;
  std::vector<PendingTrackUnlock> Unlocks;
  std::vector<BattlePassDiscardedUnlock> Discarded;
  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void AddUnlock(PendingTrackUnlock unlock);
  int UnlockCount() const;
  std::vector<BattlePassDiscardedUnlock> CopyDiscarded() const;
  bool RemoveFirstDiscarded(const std::function<bool(const BattlePassDiscardedUnlock&)>& isWanted);
};

}  // namespace server
