#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/liveops/battlepass/BattlePassStepReached.h"

namespace server {

class IBattlePassEventTracker {
 public:
  virtual ~IBattlePassEventTracker() = default;
  virtual void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent& event) = 0;
};

class IBattlePassTrackerRegistry : public ITrackerRegistry<IBattlePassEventTracker> {};

class BattlePassTrackerRegistry : public TrackerRegistryBase<IBattlePassEventTracker, IBattlePassTrackerRegistry> {
 public:
  void NotifyLiveOpsStepReachedBattlePass(
      const std::shared_ptr<const IBattlePassLiveOpsStepReachedBattlePassEvent>& event) const;  // ignores null

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends the events to analytics.
class BattlePassKelEventTracker : public IBattlePassEventTracker {
 public:
  void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent& event) override;
};

}  // namespace server
