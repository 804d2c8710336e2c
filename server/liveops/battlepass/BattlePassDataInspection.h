#pragma once
#include "server/liveops/battlepass/BattlePassData.h"

namespace server {

// Questions about a season's data.
class BattlePassDataInspection {
 public:
  struct Found {
    std::string TrackId;
    int MilestoneNum = 0;
    BattlePassMilestoneData Milestone;
  };
  // By track and number; of all tracks without an id.
  static std::vector<Found> GetMilestonesByStatus(const BattlePassData& data, const std::string& trackId,
                                                  BattlePassMilestoneStatus status);
  // The number of the highest one whose requirement the balance meets; lower ones need not be met.
  static std::optional<int> GetHighestSatisfiedMilestoneByTokens(const std::string& trackId,
                                                                 const std::map<std::string, int>& balance,
                                                                 const BattlePassData& data);

  // Of what is required tokens count, or the one thing that is asked for. More than that cannot be compared: both are 0
  // then.
  static int GetTokenRequirementThreshold(const std::map<std::string, int>& requirements);
  static int GetBalanceForRequirementKey(const std::map<std::string, int>& balance,
                                         const std::map<std::string, int>& requirements);
};

}  // namespace server
