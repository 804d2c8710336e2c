#pragma once
#include <memory>
#include <optional>

#include "sdk/analytics/Properties.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

// For the analytics: the run has come to a further step.
class ILavaQuestLiveOpsStepReachedLavaQuestEvent {
 public:
  virtual ~ILavaQuestLiveOpsStepReachedLavaQuestEvent() = default;
  virtual const std::string& EventName() const = 0;
  virtual const sdk::Properties& ToLiveOpsStepReachedParameters() const = 0;
};

class LavaQuestStepReachedEvent : public ILavaQuestLiveOpsStepReachedLavaQuestEvent {
 public:
  static constexpr const char* DefaultName = "qb_lava_quest_step_reached";
  LavaQuestStepReachedEvent(std::string eventName, sdk::Properties parameters)
      : eventName_(std::move(eventName)), parameters_(std::move(parameters)) {}
  const std::string& EventName() const override { return eventName_; }
  const sdk::Properties& ToLiveOpsStepReachedParameters() const override { return parameters_; }

 private:
  const std::string eventName_;
  const sdk::Properties parameters_;
};

// Makes it of what is known of a quest; data and run may be none.
class LavaQuestStepReachedPayloadBuilder {
 public:
  // Without a length it is the one that the server tells.
  static std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent> CreateEvent(
      const LavaQuestData* data, const LavaQuestRun* run, const std::string& featureInstanceId,
      const std::string& liveOpsName, const std::string& trackId, std::optional<int> totalLevels);

  static int ToLiveOpsCurrentStep0Based(const LavaQuestRun* run, int totalLevels);  // -1 without a run
  static bool ComputeIsLastStep(const LavaQuestRun* run, int totalLevels, int step);
  static std::vector<sdk::Properties> BuildRewards(const LavaQuestRun* run);
  static std::string BuildTracksJson(const LavaQuestData* data, const std::string& trackId, int step);
};

}  // namespace server
