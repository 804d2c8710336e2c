#pragma once
#include <functional>

#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/lavaquest/ILavaQuestClient.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestCooldown.h"
#include "server/liveops/lavaquest/LavaQuestTrackerRegistry.h"

namespace server {

// Shared by all containers of a service.
struct LavaQuestNeeds {
  std::shared_ptr<ILavaQuestClient> client;
  std::function<bool()> isOnlineReady = {};  // required by the service; a single container works without it
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;
  std::function<std::string(const std::string& containerId)> featureInstanceOf = {};  // for analytics
  std::shared_ptr<LavaQuestTrackerRegistry> trackers = {};                            // null: steps are not reported
  std::function<double(int attempt)> delayBeforeAttempt = LiveOpsRetryPolicy::GetInlineDelayBeforeAttempt;  // seconds
};

class LavaQuestContainerHandler
    : public LiveOpsContainerHandler<ILavaQuestContainer, LavaQuestDataCache, LavaQuestSyncResult, LavaQuestError> {
 public:
  LavaQuestContainerHandler(std::string containerId, std::shared_ptr<const LavaQuestNeeds> needs,
                            std::shared_ptr<LiveOpsCaches> caches);

  void SetCurrentData(LavaQuestData data) override;
  base::FreeTask<Result> SyncAsync(base::CancellationToken token) override;
  void Shutdown();  // removes all subscribers; later answers change nothing

 private:
  using Run = std::optional<LavaQuestLocalRunSnapshot>;
  struct Question {
    int changes;  // the handler's Changes() when the request was sent
    Run pushed;
    int number = 0;
  };
  Run BuildLocalRunSnapshot() const;
  void ApplyClientSyncResult(const LavaQuestClientSyncResult& answer, const Question& question);
  void DropLocalRunIfOver(LavaQuestSyncStatus status, const Question& question);
  void Install(LavaQuestData data, bool isAuthoritative, const Question& question);
  void ReportStep(const LavaQuestData& data, int totalLevels) const;
  void RaiseTransition(const LavaQuestRun* before, const LavaQuestRun& now) const;

  // Call these with the cache's lock held:
  bool IsLocalRunOver(const LavaQuestRun* run, LavaQuestSyncStatus status, const Run& pushed) const;
  bool Reconcile(const LavaQuestRun& local, std::optional<LavaQuestRun>& run, bool isAuthoritative, int changes) const;
  int TakeNewStepLevels(const LavaQuestData& data);  // returns the length of the quest; 0 if there is no step to report
  int ResolveEffectiveTotalLevels(const LavaQuestData& data);

  const std::shared_ptr<const LavaQuestNeeds> needs_;
  LavaQuestCooldown cooldown_;
  bool hasWarnedOfInferredLength_ = false, hasWarnedOfNoLength_ = false;
};

}  // namespace server
