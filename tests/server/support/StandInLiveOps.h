#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "tests/server/support/StandInServer.h"

// The live features of the stand-in server: which ones there are, the rewards of a week for coming back, and a gift.
class StandInLiveOps {
 public:
  explicit StandInLiveOps(std::shared_ptr<StandInServer> server);

  void Run(const std::string& featureId, const std::string& containerId);  // for everybody, from now on
  void End(const std::string& featureId);
  int day = 1;  // of the week

 private:
  std::mutex mutex_;
  std::map<std::string, std::string> running_;  // container by feature
};
