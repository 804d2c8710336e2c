#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "tests/server/support/StandInServer.h"

// The live features of the stand-in server: the list of running ones, a week of daily rewards, a season with three
// milestones, and a gift.
class StandInLiveOps {
 public:
  explicit StandInLiveOps(std::shared_ptr<StandInServer> server);

  void Run(const std::string& featureId, const std::string& containerId);  // starts a feature for all players
  void End(const std::string& featureId);
  int day = 1;      // of the week, for the daily rewards
  int tokens = 25;  // the balance of all players in the season

 private:
  std::mutex mutex_;
  std::map<std::string, std::string> running_;  // container ids by feature id
};
