#include "server/liveops/battlepass/BattlePassStepReached.h"

#include "base/Letters.h"
#include "server/liveops/LiveOpsRewards.h"

namespace server {
using Builder = BattlePassStepReachedPayloadBuilder;

static const BattlePassTrackData* Find(const BattlePassData* data, const std::string& trackId) {
  if (!data) return nullptr;
  const auto found = data->Tracks.find(trackId);
  return found != data->Tracks.end() ? &found->second : nullptr;
}

std::string Builder::ResolvePremiumTrackId(const BattlePassSettingsAsset* settings) {
  const bool isNamed = settings && !base::IsBlank(settings->premiumTrackId);
  return isNamed ? std::string(base::Trim(settings->premiumTrackId)) : "battlepass_premium";
}

int Builder::ComputeHighestSatisfiedStepIndex0Based(const std::string& trackId, Data data) {
  return data ? data->HighestSatisfiedStep(trackId) : -1;
}

std::optional<int> Builder::ComputeHighestClaimedRewardStepIndex0Based(const std::string& trackId, Data data) {
  const BattlePassTrackData* track = Find(data, trackId);
  std::optional<int> claimed;
  if (!track) return claimed;
  int step = 0;
  for (const auto& [num, milestone] : track->Milestones) {
    if (milestone.IsClaimed()) claimed = step;
    ++step;
  }
  return claimed;
}

bool Builder::ComputeIsTrackPayer(Data data, const std::string& premiumTrackId) {
  const BattlePassTrackData* premium = Find(data, premiumTrackId);
  return premium && !premiumTrackId.empty() && !premium->Locked;
}

bool Builder::ComputeIsLastStepForTrack(const std::string& trackId, int step, Data data) {
  const BattlePassTrackData* track = Find(data, trackId);
  return track && !track->Milestones.empty() && step >= std::ssize(track->Milestones) - 1;
}

std::vector<sdk::Properties> Builder::BuildRewardsForStep(const std::string& trackId, int step, Data data) {
  const BattlePassTrackData* track = Find(data, trackId);
  if (!track || step < 0 || step >= std::ssize(track->Milestones)) return {};
  return RewardItems(std::next(track->Milestones.begin(), step)->second.Rewards);
}

std::vector<sdk::Properties> Builder::BuildBalanceItems(Data data) {
  return data ? RewardItems(data->Balance) : std::vector<sdk::Properties>();
}

std::string Builder::BuildTracksJsonStepReached(Data data) {
  std::vector<sdk::Properties> rows;
  for (const auto& [id, track] : data ? data->Tracks : std::map<std::string, BattlePassTrackData>()) {
    const int step = ComputeHighestSatisfiedStepIndex0Based(id, data);
    if (track.Locked || step < 0) continue;
    rows.push_back({{"track_id", id}, {"participation_count", 0}, {"current_step", step}});
  }
  return sdk::Properties{{"tracks", rows}}.ToJson();
}

std::shared_ptr<const IBattlePassLiveOpsStepReachedBattlePassEvent> Builder::CreateEvent(
    const std::string& trackId, int step, Data data, const std::string& featureInstanceId,
    const std::string& liveOpsName, const std::string& premiumTrackId) {
  sdk::Properties parameters = {{"name", liveOpsName},
                                {"track_id", trackId},
                                {"current_step", step},
                                {"rewards", BuildRewardsForStep(trackId, step, data)},
                                {"balance", BuildBalanceItems(data)},
                                {"is_last_step", ComputeIsLastStepForTrack(trackId, step, data)},
                                {"is_track_payer", ComputeIsTrackPayer(data, premiumTrackId)},
                                {"feature_instance_id", featureInstanceId},
                                {"tracks", BuildTracksJsonStepReached(data)}};
  const std::optional<int> claimed = ComputeHighestClaimedRewardStepIndex0Based(trackId, data);
  if (claimed && *claimed != step) parameters["completed_rewards"] = *claimed;
  return std::make_shared<const BattlePassStepReachedEvent>(BattlePassStepReachedEvent::DefaultName, parameters);
}

}  // namespace server
