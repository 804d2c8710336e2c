#pragma once
#include "server/core/TrackerRegistryBase.h"
#include "server/liveops/lavaquest/LavaQuestStepReached.h"

namespace server {

class ILavaQuestEventTracker {
 public:
  virtual ~ILavaQuestEventTracker() = default;
  virtual void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) = 0;
};

// For whoever wants to hear of the player's steps, too. Found in the service registry while the module runs.
class ILavaQuestTrackerRegistry {
 public:
  virtual ~ILavaQuestTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<ILavaQuestEventTracker> tracker) = 0;
};

class LavaQuestTrackerRegistry : public TrackerRegistryBase<ILavaQuestEventTracker>, public ILavaQuestTrackerRegistry {
 public:
  void Register(std::shared_ptr<ILavaQuestEventTracker> tracker) override {
    TrackerRegistryBase::Register(std::move(tracker));
  }
  void NotifyLiveOpsStepReachedLavaQuest(
      const std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent>& event) const;  // none is ignored

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends them to the analytics.
class LavaQuestKelEventTracker : public ILavaQuestEventTracker {
 public:
  void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) override;
};

}  // namespace server
