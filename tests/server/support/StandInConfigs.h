#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "tests/server/support/StandInServer.h"

// The settings that the stand-in server has for all players, as JSON by key. After a change, every answer signals it.
class StandInConfigs {
 public:
  explicit StandInConfigs(std::shared_ptr<StandInServer> server);

  void Set(const std::string& key, const std::string& json);
  void Remove(const std::string& key);

 private:
  void Signal();
  const std::shared_ptr<StandInServer> server_;
  std::mutex mutex_;
  std::map<std::string, std::pair<std::string, std::string>> configs_;  // version and JSON
  int changes_ = 0;
};
