#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/liveops/streaktournament/StreakTournamentLiveOpsGameplayEvent.h"

namespace server {

class IStreakTournamentEventTracker {
 public:
  virtual ~IStreakTournamentEventTracker() = default;
  virtual void OnLiveOpsStepReachedStreakTournament(const IStreakTournamentStepReachedEvent& event) = 0;
  virtual void OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent& event) = 0;
};

class IStreakTournamentTrackerRegistry : public ITrackerRegistry<IStreakTournamentEventTracker> {};

class StreakTournamentTrackerRegistry
    : public TrackerRegistryBase<IStreakTournamentEventTracker, IStreakTournamentTrackerRegistry> {
 public:
  void NotifyStepReached(const std::shared_ptr<const IStreakTournamentStepReachedEvent>& event) const;
  void NotifyEnded(const std::shared_ptr<const IStreakTournamentEndedEvent>& event) const;

 private:
  void LogWarning(const std::string& message) const override;
  // Like the base class, but also returns false for cancellations, so that they reach the caller of Dispatch.
  bool ShouldCatch(const std::exception_ptr& error) const override;
};

// Sends the events to analytics.
class StreakTournamentKelEventTracker : public IStreakTournamentEventTracker {
 public:
  void OnLiveOpsStepReachedStreakTournament(const IStreakTournamentStepReachedEvent& event) override;
  void OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent& event) override;
};

}  // namespace server
