#pragma once
#include <atomic>
#include <functional>

#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/lavaquest/ILavaQuestClient.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestCooldown.h"

namespace server {

// What all containers of a service share.
struct LavaQuestNeeds {
  std::shared_ptr<ILavaQuestClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;
  std::function<std::string(const std::string& containerId)> featureInstanceOf;  // for the analytics
};

// Syncs one container and keeps its latest state on the device. Made by the service with the caches loaded; begins with
// the state that they have.
class LavaQuestContainerHandler : public ILavaQuestContainer,
                                  public std::enable_shared_from_this<LavaQuestContainerHandler> {
 public:
  using Cache = LavaQuestDataCache;
  using Result = sdk::Result<LavaQuestSyncResult, LavaQuestError>;
  LavaQuestContainerHandler(std::string containerId, std::shared_ptr<const LavaQuestNeeds> needs,
                            std::shared_ptr<LiveOpsCaches> caches);

  const std::string& ContainerId() const override { return containerId_; }
  Data CurrentData() const override { return current_.load(); }
  base::SharedTask<Result> SyncAsync(base::CancellationToken token) override;
  void Shutdown();  // nobody hears of it any more, and answers that come later change nothing

 private:
  using Run = std::optional<LavaQuestLocalRunSnapshot>;
  Run LocalRun() const;
  void Apply(const LavaQuestClientSyncResult& answer, const Run& pushed);
  bool IsLocalRunOver(LavaQuestSyncStatus status, const Run& pushed) const;
  void DropLocalRun();
  void Install(LavaQuestData data, bool isAuthoritative);
  void RaiseTransition(const LavaQuestRun* before, const LavaQuestRun& now) const;

  // With the lock of the cache held:
  bool IsOver() const;
  void Set(LavaQuestData data);
  bool Reconcile(const LavaQuestRun& local, LavaQuestRun& run) const;
  bool IsNewStep(const LavaQuestRun& run, int totalLevels);
  int ResolveEffectiveTotalLevels(const LavaQuestData& data);

  const std::string containerId_;
  const std::shared_ptr<const LavaQuestNeeds> needs_;
  const std::shared_ptr<LiveOpsCaches> caches_;
  const std::shared_ptr<LavaQuestDataCache> cache_;  // its lock guards all that changes here
  std::atomic<Data> current_;
  LavaQuestCooldown cooldown_;
  bool isShutDown_ = false, hasWarnedOfLength_ = false;
};

}  // namespace server
