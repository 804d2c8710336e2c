#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

// Receives events of the daily rewards for analytics. There are no such events yet.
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
