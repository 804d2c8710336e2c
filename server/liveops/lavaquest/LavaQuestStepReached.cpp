#include "server/liveops/lavaquest/LavaQuestStepReached.h"

#include "server/liveops/LiveOpsRewards.h"

namespace server {

sdk::Properties LavaQuestStepReached(const LavaQuestData& data, int totalLevels, const std::string& featureInstanceId) {
  const LavaQuestRun& run = data.Run.value();
  const int step = std::min(run.CurrentStep, totalLevels - 1);
  const bool isWon = run.State == LavaQuestRunState::Won || run.State == LavaQuestRunState::Claimed;
  const std::vector<sdk::Properties> tracks = {
      {{"track_id", "lava_quest"}, {"participation_count", data.StartedCount}, {"current_step", step}}};
  return {{"name", "lava_quest"},
          {"track_id", "lava_quest"},
          {"current_step", step},
          {"rewards", RewardItems(run.EarnedReward)},
          {"is_last_step", isWon || step >= totalLevels - 1},
          {"feature_instance_id", featureInstanceId},
          {"tracks", sdk::Properties{{"tracks", tracks}}.ToJson()}};
}

}  // namespace server
