#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "tests/server/support/StandInServer.h"

namespace nakama::api {
class SingleOfferServerConfig;
class SingleOfferRunState;
class EndlessOfferServerConfig;
}  // namespace nakama::api

// The offers of the stand-in server. There is one for every requested feature instance. The server measures each
// player's time, and counts each claim once.
class StandInOffers {
 public:
  explicit StandInOffers(std::shared_ptr<StandInServer> server);

  // Changes the offer of an instance. The default is a free gift of 100 coins that can be claimed three times, for a
  // day after the player has seen it.
  std::function<void(const std::string& instanceId, nakama::api::SingleOfferServerConfig& config)> edit;
  int ClaimsOf(const std::string& userId, const std::string& instanceId) const;

  // Does the same for endless offers. The default has the free slots "first", "second" and "third", and returns to the
  // second one.
  std::function<void(const std::string& instanceId, nakama::api::EndlessOfferServerConfig& config)> editEndless;
  std::string PositionOf(const std::string& userId, const std::string& instanceId) const;  // "second 0"
  void MoveTo(const std::string& userId, const std::string& instanceId, const std::string& slotId, int cycle);

 private:
  struct Run {
    std::int64_t shown = 0, lastClaim = 0;  // Unix seconds
    std::set<std::string> claims = {};
  };
  nakama::api::SingleOfferServerConfig ConfigOf(const std::string& instanceId) const;
  nakama::api::SingleOfferRunState StateOf(const std::string& instanceId, const Run& run) const;
  void AddSingleOffers(StandInServer& server);
  nakama::api::EndlessOfferServerConfig EndlessConfigOf(const std::string& instanceId) const;
  void AddEndlessOffers(StandInServer& server);

  mutable std::mutex mutex_;
  // By user id and instance id:
  std::map<std::pair<std::string, std::string>, Run> runs_;
  std::map<std::pair<std::string, std::string>, std::pair<std::string, int>> positions_;  // slot id and cycle
};
