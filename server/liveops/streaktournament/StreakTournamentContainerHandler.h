#pragma once
#include <functional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentEvents.h"

namespace server {

// What all containers of a service share.
struct StreakTournamentNeeds {
  std::shared_ptr<IStreakTournamentClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity;
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;
  std::function<std::string(const std::string& containerId)> featureInstanceOf;  // for the analytics
  std::function<std::string()> localUserId;
};

class StreakTournamentContainerHandler
    : public LiveOpsContainerHandler<IStreakTournamentContainer, StreakTournamentDataCache, StreakTournamentSyncResult,
                                     StreakTournamentError> {
 public:
  StreakTournamentContainerHandler(std::string containerId, std::shared_ptr<const StreakTournamentNeeds> needs,
                                   std::shared_ptr<LiveOpsCaches> caches);

  base::SharedTask<Result> SyncAsync(base::CancellationToken token);
  void EmitPendingRaceFinishedIfNeeded();  // of a race that had finished before; once it is bound
  void Shutdown();                         // nobody hears of it any more, and answers that come later change nothing

 private:
  using Milestones = std::vector<StreakTournamentMilestone>;
  base::SharedTask<Result> ExecuteSyncAsync(bool mayBeginNextRace, base::CancellationToken token);
  StreakTournamentSyncInput BuildSyncInput() const;
  bool IsNextRaceDue(const StreakTournamentClientSyncResult& answer);
  void Apply(StreakTournamentClientSyncResult answer);
  void DropLocalRaceProgress();
  void Install(StreakTournamentData data, bool isAuthoritative, bool keepsProgress);
  void ReportEnd(const Data& data);
  StreakTournamentEvents::Moment MomentOf(const Data& data) const;

  // With the lock of the cache held:
  Milestones CollectNewlyClaimableMilestones(const StreakTournamentRaceData& race, int previousProgress);

  const std::shared_ptr<const StreakTournamentNeeds> needs_;
  int lastClaimableMilestone_ = 0;         // that was announced or claimed, in this race
  std::optional<int> claimedRaceCycleId_;  // its race is settled; the next one has to be asked for
  bool hasFinishedBefore_ = false;
};

}  // namespace server
