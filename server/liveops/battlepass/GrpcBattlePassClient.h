#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/battlepass/IBattlePassClient.h"

namespace server {

class GrpcBattlePassClient : public GrpcNakamaClientBase, public IBattlePassClient {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override;
  base::FreeTask<std::optional<BattlePassData>> SyncAsync(std::string instanceId, std::map<std::string, int> balance,
                                                          std::vector<BattlePassClaimedMilestoneRef> claimed,
                                                          int infiniteClaimCount,
                                                          base::CancellationToken token = {}) override;
  base::FreeTask<std::optional<BattlePassData>> UnlockTrackAsync(std::string instanceId, std::string trackId,
                                                                 base::CancellationToken token = {}) override;
};

}  // namespace server
