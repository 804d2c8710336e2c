#pragma once
#include <optional>

#include "server/core/calls/INakamaClient.h"
#include "server/liveops/battlepass/BattlePassData.h"

namespace server {

// The calls of the server's service "BattlePass". They fail with InvalidOperation when the server has failed, and give
// none when it has no data.
class IBattlePassClient : public virtual INakamaClient {
 public:
  // Tells the server what the player has, and gives what the server has.
  virtual base::SharedTask<std::optional<BattlePassData>> SyncAsync(std::string instanceId,
                                                                    std::map<std::string, int> balance,
                                                                    std::vector<BattlePassClaimedMilestoneRef> claimed,
                                                                    int infiniteClaimCount,
                                                                    base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<std::optional<BattlePassData>> UnlockTrackAsync(std::string instanceId, std::string trackId,
                                                                           base::CancellationToken token = {}) = 0;
};

}  // namespace server
