#include "server/liveops/lavaquest/LavaQuestTrackerRegistry.h"

#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {

void LavaQuestTrackerRegistry::NotifyLiveOpsStepReachedLavaQuest(
    const std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent>& event) const {
  if (!event) return;
  Dispatch([&](ILavaQuestEventTracker& tracker) { tracker.OnLiveOpsStepReachedLavaQuest(*event); },
           "OnLiveOpsStepReachedLavaQuest");
}

void LavaQuestTrackerRegistry::LogWarning(const std::string& message) const { LavaQuestLog().Warn("{}", message); }

void LavaQuestKelEventTracker::OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) {
  const std::string& name = event.EventName();
  NakamaAnalyticsTracker::Send(name.empty() ? LavaQuestStepReachedEvent::DefaultName : name,
                               KelEventContext::Build(event.ToLiveOpsStepReachedParameters()));
}

}  // namespace server
