#include "server/liveops/streaktournament/StreakTournamentTrackerRegistry.h"

#include "base/Cancellation.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {

void StreakTournamentTrackerRegistry::NotifyStepReached(
    const std::shared_ptr<const IStreakTournamentStepReachedEvent>& event) const {
  if (!event) return;
  Dispatch([&](IStreakTournamentEventTracker& tracker) { tracker.OnLiveOpsStepReachedStreakTournament(*event); },
           "OnLiveOpsStepReachedStreakTournament");
}
void StreakTournamentTrackerRegistry::NotifyEnded(
    const std::shared_ptr<const IStreakTournamentEndedEvent>& event) const {
  if (!event) return;
  Dispatch([&](IStreakTournamentEventTracker& tracker) { tracker.OnLiveOpsEndedStreakTournament(*event); },
           "OnLiveOpsEndedStreakTournament");
}
void StreakTournamentTrackerRegistry::LogWarning(const std::string& message) const {
  StreakTournamentLog().Warn("{}", message);
}

bool StreakTournamentTrackerRegistry::ShouldCatch(const std::exception_ptr& error) const {
  return !base::As<base::Cancelled>(error) && TrackerRegistryBase::ShouldCatch(error);
}

static void Send(const std::string& name, const char* defaultName, const sdk::Properties& parameters) {
  NakamaAnalyticsTracker::Send(name.empty() ? defaultName : name, KelEventContext::Build(parameters));
}
void StreakTournamentKelEventTracker::OnLiveOpsStepReachedStreakTournament(
    const IStreakTournamentStepReachedEvent& event) {
  Send(event.EventName(), event.DefaultName, event.ToLiveOpsStepReachedParameters());
}
void StreakTournamentKelEventTracker::OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent& event) {
  Send(event.EventName(), event.DefaultName, event.ToLiveOpsEndedParameters());
}

}  // namespace server
