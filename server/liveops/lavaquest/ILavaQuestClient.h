#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

enum class LavaQuestSyncStatus { Ok = 0, StaleCycle = 1, StaleRunId = 2 };  // values as the server sends them
const base::EnumNames& NamesOf(LavaQuestSyncStatus);

struct LavaQuestLocalRunSnapshot {  // the run as the game knows it
  int RunId = 0, CurrentStep = 0, ResurrectCount = 0;
  std::int64_t UpdatedAtUnix = 0;
  LavaQuestRunState RunStatus = LavaQuestRunState::Unspecified;
};

struct LavaQuestClientSyncResult {
  LavaQuestSyncStatus Status = LavaQuestSyncStatus::Ok;  // stale: the server no longer knows the run that was sent
  std::optional<LavaQuestData> Data;
};

// Calls the server's service "LavaQuest".
class ILavaQuestClient : public virtual INakamaClient {
 public:
  // Fails with InvalidOperation if the answer reports a failure or has an unknown status.
  virtual base::FreeTask<LavaQuestClientSyncResult> SyncAsync(std::string containerId,
                                                              std::optional<LavaQuestLocalRunSnapshot> run,
                                                              base::CancellationToken token = {}) = 0;
};

}  // namespace server
