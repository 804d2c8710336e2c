#pragma once
#include "server/liveops/LiveOpsService.h"
#include "server/liveops/streaktournament/StreakTournamentContainerHandler.h"

namespace server {

class StreakTournamentService : public LiveOpsService<IStreakTournamentService, StreakTournamentContainerHandler>,
                                public IStreakTournamentServiceHooks {
 public:
  static std::shared_ptr<StreakTournamentService> Create(StreakTournamentNeeds needs,
                                                         std::shared_ptr<IStorageService> storage);
  base::FreeTask<sdk::Result<StreakTournamentSyncAllResult, StreakTournamentError>> SyncAllAsync(
      base::CancellationToken token = {}) override;
  // Returns when the server last sent the start and the end of the container's current cycle; empty if unknown.
  std::optional<base::Date> TryGetLastSyncAnchorUtc(const std::string& containerId) const;

 private:
  explicit StreakTournamentService(StreakTournamentNeeds needs)
      : needs_(std::make_shared<const StreakTournamentNeeds>(std::move(needs))) {}
  std::shared_ptr<StreakTournamentContainerHandler> MakeHandler(const std::string& containerId) override {
    return std::make_shared<StreakTournamentContainerHandler>(containerId, needs_, caches_);
  }
  bool AreBoundAlready(const std::vector<std::string>& containerIds) const override;
  base::FreeTask<> BindAsync(std::vector<std::string> containerIds, bool isListed,
                             base::CancellationToken token) override;
  base::FreeTask<> PruneCacheToBoundContainers(std::vector<std::string> containerIds) override;
  base::FreeTask<> ForgetAllAsync() override;
  void ApplyCacheSchemaMigration();
  const std::shared_ptr<const StreakTournamentNeeds> needs_;
  std::weak_ptr<StreakTournamentDataCache> migrated_;
};

}  // namespace server
