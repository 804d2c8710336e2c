#pragma once
#include <functional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentTrackerRegistry.h"

namespace server {

// Shared by all containers of a service.
struct StreakTournamentNeeds {
  std::shared_ptr<IStreakTournamentClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity = {};  // null: the device counts as online
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;
  // For analytics; null: nothing is reported. Returns empty if the instance is unknown.
  std::function<std::string(const std::string& containerId)> featureInstanceOf = {};
  std::function<std::string()> localUserId = {};                   // null: analytics events have no rank
  std::shared_ptr<StreakTournamentTrackerRegistry> trackers = {};  // null: milestones and ends are not reported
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

  base::FreeTask<Result> SyncAsync(base::CancellationToken token);
  // Call when the service has bound the container. Raises OnRaceFinished if the race had finished before.
  void EmitPendingRaceFinishedIfNeeded();
  // Sends outstanding analytics events. Call once the server has listed the container. Events that cannot wait any
  // longer are sent earlier, without the feature instance.
  void ReportPending() { ReportPending(IsListed); }
  void Shutdown();  // removes all subscribers; later answers change nothing

 private:
  using Milestones = std::vector<StreakTournamentMilestone>;
  base::FreeTask<Result> ExecuteSyncAsync(bool mayBeginNextRace, base::CancellationToken token);
  // Raises OnSyncCompleted and returns the result.
  StreakTournamentSyncResult Complete(StreakTournamentSyncResult result) const;
  StreakTournamentSyncInput BuildSyncInput() const;
  bool IsNextRaceDue(const StreakTournamentClientSyncResult& answer, int question);
  // Returns the data for the sync result. It may differ from CurrentData if the answer was not applied.
  Data ApplyClientSyncResult(StreakTournamentClientSyncResult answer, int question,
                             const StreakTournamentSyncInput& pushed);
  void DropLocalRaceProgress(int question, int pushedCycleId);
  Data Install(StreakTournamentData data, int question, StreakTournamentSyncStatus status,
               const StreakTournamentSyncInput& pushed);
  void Announce(const Data& before, const Data& now, const Milestones& claimable) const;
  void RaiseRaceChanges(const Data& before, const Data& now) const;
  void ReportPending(bool isSent);
  // If `isSent` is false, these events wait for ReportPending.
  void ReportSteps(const Data& data, const Milestones& reached, bool isSent) const;
  void ReportEnd(const Data& data, bool isSent);
  StreakTournamentLiveOpsGameplayPayloadBuilder::Moment MomentOf(const Data& data) const;
  std::optional<base::Date> SyncAnchorUtc() const;

  // Call with the cache's lock held. `local` is the previous state of the same race, or null.
  Milestones CollectNewlyClaimableMilestones(const StreakTournamentRaceData* local, const StreakTournamentData& data);

  const std::shared_ptr<const StreakTournamentNeeds> needs_;
  int lastClaimableMilestone_ = 0;  // the latest milestone of this race that was announced or claimed
  // The cycle of a finished race whose rewards were claimed. Set until the server has sent the next race.
  std::optional<int> claimedRaceCycleId_;
  bool hasFinishedBefore_ = false;
  std::atomic<bool> isInitialized_ = false;
};

}  // namespace server
