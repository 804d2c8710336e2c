#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/liveops/LiveOpsStepReachedEvent.h"
#include "server/liveops/battlepass/BattlePassData.h"
#include "server/liveops/battlepass/BattlePassSettingsAsset.h"

namespace server {

// An analytics event: the player has collected enough for a further milestone of a track. Steps count from 0.
class IBattlePassLiveOpsStepReachedBattlePassEvent : public virtual ILiveOpsStepReachedEvent {};
class BattlePassStepReachedEvent : public LiveOpsStepReachedEvent, public IBattlePassLiveOpsStepReachedBattlePassEvent {
 public:
  static constexpr const char* DefaultName = "qb_battlepass_step_reached";
  using LiveOpsStepReachedEvent::LiveOpsStepReachedEvent;
};

// Builds the event from a season's data. `data` may be null, and the track may be missing.
class BattlePassStepReachedPayloadBuilder {
 public:
  using Data = const BattlePassData*;
  static std::shared_ptr<const IBattlePassLiveOpsStepReachedBattlePassEvent> CreateEvent(
      const std::string& trackId, int step, Data data, const std::string& featureInstanceId,
      const std::string& liveOpsName, const std::string& premiumTrackId);

  static std::string ResolvePremiumTrackId(const BattlePassSettingsAsset* settings);         // never blank
  static int ComputeHighestSatisfiedStepIndex0Based(const std::string& trackId, Data data);  // -1 if there is none
  static std::optional<int> ComputeHighestClaimedRewardStepIndex0Based(const std::string& trackId, Data data);
  static bool ComputeIsTrackPayer(Data data, const std::string& premiumTrackId);
  static bool ComputeIsLastStepForTrack(const std::string& trackId, int step, Data data);
  static std::vector<sdk::Properties> BuildRewardsForStep(const std::string& trackId, int step, Data data);
  static std::vector<sdk::Properties> BuildBalanceItems(Data data);
  static std::string BuildTracksJsonStepReached(Data data);  // the highest step on each unlocked track, as JSON
};

}  // namespace server
