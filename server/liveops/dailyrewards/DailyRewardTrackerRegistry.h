#pragma once
#include "server/core/TrackerRegistryBase.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

// For whoever tracks what happens in the daily rewards. So far they have nothing to tell the analytics.
namespace server {

class IDailyRewardEventTracker {
 public:
  virtual ~IDailyRewardEventTracker() = default;
};

// Found in the service registry while the module runs.
class IDailyRewardTrackerRegistry {
 public:
  virtual ~IDailyRewardTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<IDailyRewardEventTracker> tracker) = 0;
};

class DailyRewardTrackerRegistry : public TrackerRegistryBase<IDailyRewardEventTracker>,
                                   public IDailyRewardTrackerRegistry {
 public:
  void Register(std::shared_ptr<IDailyRewardEventTracker> tracker) override {
    TrackerRegistryBase::Register(std::move(tracker));
  }

 private:
  void LogWarning(const std::string& message) const override { DailyRewardsLog().Warn("{}", message); }
};

class DailyRewardKelEventTracker : public IDailyRewardEventTracker {};

}  // namespace server
