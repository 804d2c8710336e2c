#include "server/liveops/lavaquest/LavaQuestStepReached.h"

#include "server/liveops/LiveOpsRewards.h"

namespace server {
using Builder = LavaQuestStepReachedPayloadBuilder;

int Builder::ToLiveOpsCurrentStep0Based(const LavaQuestRun* run, int totalLevels) {
  if (!run) return -1;
  return totalLevels < 1 || run->CurrentStep < totalLevels ? run->CurrentStep : totalLevels - 1;
}

bool Builder::ComputeIsLastStep(const LavaQuestRun* run, int totalLevels, int step) {
  if (!run || totalLevels < 1) return false;
  return run->State == LavaQuestRunState::Won || run->State == LavaQuestRunState::Claimed || step >= totalLevels - 1;
}

std::vector<sdk::Properties> Builder::BuildRewards(const LavaQuestRun* run) {
  return run ? RewardItems(run->EarnedReward) : std::vector<sdk::Properties>();
}

std::string Builder::BuildTracksJson(const LavaQuestData* data, const std::string& trackId, int step) {
  const std::vector<sdk::Properties> rows = {
      {{"track_id", trackId}, {"participation_count", data ? data->StartedCount : 0}, {"current_step", step}}};
  return sdk::Properties{{"tracks", rows}}.ToJson();
}

std::shared_ptr<const ILavaQuestLiveOpsStepReachedLavaQuestEvent> Builder::CreateEvent(
    const LavaQuestData* data, const LavaQuestRun* run, const std::string& featureInstanceId,
    const std::string& liveOpsName, const std::string& trackId, std::optional<int> totalLevels) {
  if (!totalLevels && data && data->Info) totalLevels = data->Info->TotalLevels;
  const int step = ToLiveOpsCurrentStep0Based(run, totalLevels.value_or(0));
  const sdk::Properties parameters = {{"name", liveOpsName},
                                      {"track_id", trackId},
                                      {"current_step", step},
                                      {"rewards", BuildRewards(run)},
                                      {"is_last_step", ComputeIsLastStep(run, totalLevels.value_or(0), step)},
                                      {"feature_instance_id", featureInstanceId},
                                      {"tracks", BuildTracksJson(data, trackId, step)}};
  return std::make_shared<const LavaQuestStepReachedEvent>(LavaQuestStepReachedEvent::DefaultName, parameters);
}

}  // namespace server
