#pragma once
#include <memory>
#include <optional>

#include "server/liveops/LiveOpsStepReachedEvent.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

// An analytics event: the run has reached a further step.
class ILavaQuestLiveOpsStepReachedLavaQuestEvent : public virtual ILiveOpsStepReachedEvent {};
class LavaQuestStepReachedEvent : public LiveOpsStepReachedEvent, public ILavaQuestLiveOpsStepReachedLavaQuestEvent {
 public:
  static constexpr const char* DefaultName = "qb_lava_quest_step_reached";
  using LiveOpsStepReachedEvent::LiveOpsStepReachedEvent;
};

// Builds the event from a quest's data. `data` and `run` may be null.
class LavaQuestStepReachedPayloadBuilder {
 public:
  // If `totalLevels` is empty, the length from the server's data is used.
  static std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent> CreateEvent(
      const LavaQuestData* data, const LavaQuestRun* run, const std::string& featureInstanceId,
      const std::string& liveOpsName, const std::string& trackId, std::optional<int> totalLevels);

  static int ToLiveOpsCurrentStep0Based(const LavaQuestRun* run, int totalLevels);  // -1 if `run` is null
  static bool ComputeIsLastStep(const LavaQuestRun* run, int totalLevels, int step);
  static std::vector<sdk::Properties> BuildRewards(const LavaQuestRun* run);
  static std::string BuildTracksJson(const LavaQuestData* data, const std::string& trackId, int step);
};

}  // namespace server
