#pragma once
#include <functional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentTrackerRegistry.h"

namespace server {

// What all containers of a service share.
struct StreakTournamentNeeds {
  std::shared_ptr<IStreakTournamentClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity = {};  // none: the device counts as online
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;
  // For the analytics, which hear nothing without it; empty when nobody knows.
  std::function<std::string(const std::string& containerId)> featureInstanceOf = {};
  std::function<std::string()> localUserId = {};                   // without it none in the ranking is the player
  std::shared_ptr<StreakTournamentTrackerRegistry> trackers = {};  // none: nobody hears of milestones and ends
  std::function<double(int attempt)> delayBeforeAttempt = LiveOpsRetryPolicy::GetInlineDelayBeforeAttempt;  // seconds
};

class StreakTournamentContainerHandler
    : public LiveOpsContainerHandler<IStreakTournamentContainer, StreakTournamentDataCache, StreakTournamentSyncResult,
                                     StreakTournamentError> {
 public:
  StreakTournamentContainerHandler(std::string containerId, std::shared_ptr<const StreakTournamentNeeds> needs,
                                   std::shared_ptr<LiveOpsCaches> caches);

  bool IsInitialized() const override { return isInitialized_; }
  void SetCurrentData(StreakTournamentData data) override;
  double ComputeTimeUntilCycleEndOrZero() const;  // seconds

  base::SharedTask<Result> SyncAsync(base::CancellationToken token);
  void EmitPendingRaceFinishedIfNeeded();  // of a race that had finished before; once it is bound
  void ReportPending();                    // what the analytics have not heard yet, once the server has listed it
  void Shutdown();                         // nobody hears of it any more, and answers that come later change nothing

 private:
  using Milestones = std::vector<StreakTournamentMilestone>;
  base::SharedTask<Result> ExecuteSyncAsync(bool mayBeginNextRace, base::CancellationToken token);
  StreakTournamentSyncResult Complete(StreakTournamentSyncResult result) const;  // tells of it, and gives it
  StreakTournamentSyncInput BuildSyncInput() const;
  bool IsNextRaceDue(const StreakTournamentClientSyncResult& answer, int question);
  // Gives what the sync has brought.
  Data ApplyClientSyncResult(StreakTournamentClientSyncResult answer, int question, int pushedCycleId);
  void DropLocalRaceProgress(int question, int pushedCycleId);
  Data Install(StreakTournamentData data, int question, StreakTournamentSyncStatus status, int pushedCycleId);
  void Announce(const Data& before, const Data& now, const Milestones& claimable) const;
  void RaiseRaceChanges(const Data& before, const Data& now) const;
  void ReportSteps(const Data& data, const Milestones& reached) const;
  void ReportEnd(const Data& data);
  StreakTournamentLiveOpsGameplayPayloadBuilder::Moment MomentOf(const Data& data) const;
  std::optional<base::Date> SyncAnchorUtc() const;

  // With the lock of the cache held; `local` is the same race as it was, if there was one.
  Milestones CollectNewlyClaimableMilestones(const StreakTournamentRaceData* local, const StreakTournamentData& data);

  const std::shared_ptr<const StreakTournamentNeeds> needs_;
  int lastClaimableMilestone_ = 0;         // that was announced or claimed, in this race
  std::optional<int> claimedRaceCycleId_;  // its race is settled; the next one has to be asked for
  bool hasFinishedBefore_ = false;
  std::atomic<bool> isInitialized_ = false;
};

}  // namespace server
