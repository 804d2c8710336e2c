/*
 * Joins the shared Nakama call base to the quest's sync interface; SyncAsync takes its arguments
 * by value, so a suspended call does not depend on the caller's variables.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/lavaquest/ILavaQuestClient.h"

namespace server {

class GrpcLavaQuestClient : public GrpcNakamaClientBase, public ILavaQuestClient {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override;
  base::FreeTask<LavaQuestClientSyncResult> SyncAsync(std::string containerId,
                                                      std::optional<LavaQuestLocalRunSnapshot> run,
                                                      base::CancellationToken token = {}) override;
};

}  // namespace server
