#pragma once
#include "server/core/TrackerRegistryBase.h"
#include "server/liveops/streaktournament/StreakTournamentLiveOpsGameplayEvent.h"

namespace server {

class IStreakTournamentEventTracker {
 public:
  virtual ~IStreakTournamentEventTracker() = default;
  virtual void OnLiveOpsStepReachedStreakTournament(const IStreakTournamentStepReachedEvent& event) = 0;
  virtual void OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent& event) = 0;
};

// For whoever wants to hear of milestones and finished races, too. Found in the service registry while the module runs.
class IStreakTournamentTrackerRegistry {
 public:
  virtual ~IStreakTournamentTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<IStreakTournamentEventTracker> tracker) = 0;
};

class StreakTournamentTrackerRegistry : public TrackerRegistryBase<IStreakTournamentEventTracker>,
                                        public IStreakTournamentTrackerRegistry {
 public:
  void Register(std::shared_ptr<IStreakTournamentEventTracker> tracker) override {
    TrackerRegistryBase::Register(std::move(tracker));
  }
  void NotifyStepReached(const std::shared_ptr<const IStreakTournamentStepReachedEvent>& event) const;
  void NotifyEnded(const std::shared_ptr<const IStreakTournamentEndedEvent>& event) const;

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends them to the analytics.
class StreakTournamentKelEventTracker : public IStreakTournamentEventTracker {
 public:
  void OnLiveOpsStepReachedStreakTournament(const IStreakTournamentStepReachedEvent& event) override;
  void OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent& event) override;
};

}  // namespace server
