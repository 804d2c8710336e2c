#pragma once
#include <string>

#include "sdk/analytics/Properties.h"
#include "server/liveops/battlepass/BattlePassData.h"

namespace server {

// The analytics event "qb_battlepass_step_reached": the balance has reached a further milestone of a track.
sdk::Properties BattlePassStepReached(const BattlePassData& data, const std::string& trackId, int step,
                                      const std::string& featureInstanceId, const std::string& premiumTrackId);

}  // namespace server
