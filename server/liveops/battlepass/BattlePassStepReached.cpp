#include "server/liveops/battlepass/BattlePassStepReached.h"

#include "server/liveops/LiveOpsRewards.h"

namespace server {

static std::string ReachedTracks(const BattlePassData& data) {
  std::vector<sdk::Properties> rows;
  for (const auto& [id, track] : data.Tracks) {
    const int step = data.HighestSatisfiedStep(id);
    if (track.Locked || step < 0) continue;
    rows.push_back({{"track_id", id}, {"participation_count", 0}, {"current_step", step}});
  }
  return sdk::Properties{{"tracks", rows}}.ToJson();
}

sdk::Properties BattlePassStepReached(const BattlePassData& data, const std::string& trackId, int step,
                                      const std::string& featureInstanceId, const std::string& premiumTrackId) {
  const auto& milestones = data.Tracks.at(trackId).Milestones;
  const auto premium = data.Tracks.find(premiumTrackId);
  int claimed = static_cast<int>(milestones.size()) - 1;
  while (claimed >= 0 && !milestones[static_cast<std::size_t>(claimed)].IsClaimed) --claimed;

  sdk::Properties event = {{"name", "battle_pass"},
                           {"track_id", trackId},
                           {"current_step", step},
                           {"rewards", RewardItems(milestones.at(static_cast<std::size_t>(step)).Rewards)},
                           {"balance", RewardItems(data.Balance)},
                           {"is_last_step", step + 1 >= static_cast<int>(milestones.size())},
                           {"is_track_payer", premium != data.Tracks.end() && !premium->second.Locked},
                           {"feature_instance_id", featureInstanceId},
                           {"tracks", ReachedTracks(data)}};
  if (claimed >= 0 && claimed != step) event["completed_rewards"] = claimed;
  return event;
}

}  // namespace server
