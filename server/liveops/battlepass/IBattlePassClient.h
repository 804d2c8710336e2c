#pragma once
#include <optional>

#include "server/core/calls/INakamaClient.h"
#include "server/liveops/battlepass/BattlePassData.h"

namespace server {

// Calls the server's service "BattlePass". The calls fail with base::RpcError, or with InvalidOperation if the answer
// reports a failure. They return empty if the server has no data.
class IBattlePassClient : public virtual INakamaClient {
 public:
  // Sends the player's state to the server, and returns the server's state.
  virtual base::FreeTask<std::optional<BattlePassData>> SyncAsync(std::string instanceId,
                                                                  std::map<std::string, int> balance,
                                                                  std::vector<BattlePassClaimedMilestoneRef> claimed,
                                                                  int infiniteClaimCount,
                                                                  base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<std::optional<BattlePassData>> UnlockTrackAsync(std::string instanceId, std::string trackId,
                                                                         base::CancellationToken token = {}) = 0;
};

}  // namespace server
