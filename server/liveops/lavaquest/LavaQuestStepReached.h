#pragma once
#include "sdk/analytics/Properties.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

// The analytics event "qb_lava_quest_step_reached": the run has come to a further step. The data has a run.
sdk::Properties LavaQuestStepReached(const LavaQuestData& data, int totalLevels, const std::string& featureInstanceId);

}  // namespace server
