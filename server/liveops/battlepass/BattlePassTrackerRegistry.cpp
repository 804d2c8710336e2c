#include "server/liveops/battlepass/BattlePassTrackerRegistry.h"

#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {

void BattlePassTrackerRegistry::NotifyLiveOpsStepReachedBattlePass(
    const std::shared_ptr<const IBattlePassLiveOpsStepReachedBattlePassEvent>& event) const {
  if (!event) return;
  Dispatch([&](IBattlePassEventTracker& tracker) { tracker.OnLiveOpsStepReachedBattlePass(*event); },
           "OnLiveOpsStepReachedBattlePass");
}

void BattlePassTrackerRegistry::LogWarning(const std::string& message) const { BattlePassLog().Warn("{}", message); }

void BattlePassKelEventTracker::OnLiveOpsStepReachedBattlePass(
    const IBattlePassLiveOpsStepReachedBattlePassEvent& event) {
  const std::string& name = event.EventName();
  NakamaAnalyticsTracker::Send(name.empty() ? BattlePassStepReachedEvent::DefaultName : name,
                               KelEventContext::Build(event.ToLiveOpsStepReachedParameters()));
}

}  // namespace server
