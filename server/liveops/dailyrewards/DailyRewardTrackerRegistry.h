#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

// For whoever tracks what happens in the daily rewards. So far they have nothing to tell the analytics.
namespace server {

class IDailyRewardEventTracker {
 public:
  virtual ~IDailyRewardEventTracker() = default;
};

class IDailyRewardTrackerRegistry : public ITrackerRegistry<IDailyRewardEventTracker> {};

class DailyRewardTrackerRegistry : public TrackerRegistryBase<IDailyRewardEventTracker, IDailyRewardTrackerRegistry> {
 private:
  void LogWarning(const std::string& message) const override { DailyRewardsLog().Warn("{}", message); }
};

class DailyRewardKelEventTracker : public IDailyRewardEventTracker {};

}  // namespace server
