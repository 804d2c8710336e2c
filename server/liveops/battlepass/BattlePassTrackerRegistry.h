#pragma once
#include "server/core/TrackerRegistryBase.h"
#include "server/liveops/battlepass/BattlePassStepReached.h"

namespace server {

class IBattlePassEventTracker {
 public:
  virtual ~IBattlePassEventTracker() = default;
  virtual void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent& event) = 0;
};

// For whoever wants to hear how far the player is, too. Found in the service registry while the module runs.
class IBattlePassTrackerRegistry {
 public:
  virtual ~IBattlePassTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<IBattlePassEventTracker> tracker) = 0;
};

class BattlePassTrackerRegistry : public TrackerRegistryBase<IBattlePassEventTracker>,
                                  public IBattlePassTrackerRegistry {
 public:
  void Register(std::shared_ptr<IBattlePassEventTracker> tracker) override {
    TrackerRegistryBase::Register(std::move(tracker));
  }
  void NotifyLiveOpsStepReachedBattlePass(
      const std::shared_ptr<const IBattlePassLiveOpsStepReachedBattlePassEvent>& event) const;  // none is ignored

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends them to the analytics.
class BattlePassKelEventTracker : public IBattlePassEventTracker {
 public:
  void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent& event) override;
};

}  // namespace server
