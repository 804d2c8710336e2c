#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/liveops/lavaquest/LavaQuestStepReached.h"

namespace server {

class ILavaQuestEventTracker {
 public:
  virtual ~ILavaQuestEventTracker() = default;
  virtual void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) = 0;
};

class ILavaQuestTrackerRegistry : public ITrackerRegistry<ILavaQuestEventTracker> {};

class LavaQuestTrackerRegistry : public TrackerRegistryBase<ILavaQuestEventTracker, ILavaQuestTrackerRegistry> {
 public:
  void NotifyLiveOpsStepReachedLavaQuest(
      const std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent>& event) const;  // ignores null

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends the events to analytics.
class LavaQuestKelEventTracker : public ILavaQuestEventTracker {
 public:
  void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) override;
};

}  // namespace server
