#pragma once
#include "server/liveops/battlepass/BattlePassData.h"

namespace server {

// Queries on a season's data.
class BattlePassDataInspection {
 public:
  struct Found {
    std::string TrackId;
    int MilestoneNum = 0;
    BattlePassMilestoneData Milestone;
  };
  // Sorted by track and number. An empty `trackId` searches all tracks.
  static std::vector<Found> GetMilestonesByStatus(const BattlePassData& data, const std::string& trackId,
                                                  BattlePassMilestoneStatus status);
  // The number of the highest milestone whose requirement the balance meets, as compared by the two functions below.
  // Lower milestones need not be met.
  static std::optional<int> GetHighestSatisfiedMilestoneByTokens(const std::string& trackId,
                                                                 const std::map<std::string, int>& balance,
                                                                 const BattlePassData& data);

  // A milestone requires amounts of items. Only one item counts: the item "tokens", or else the only item that is
  // required. GetTokenRequirementThreshold returns the required amount of that item, and GetBalanceForRequirementKey
  // the amount that the player has. Both return 0 if several items but no "tokens" are required; the milestone then
  // counts as met.
  static int GetTokenRequirementThreshold(const std::map<std::string, int>& requirements);
  static int GetBalanceForRequirementKey(const std::map<std::string, int>& balance,
                                         const std::map<std::string, int>& requirements);
};

}  // namespace server
