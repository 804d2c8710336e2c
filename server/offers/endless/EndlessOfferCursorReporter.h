#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "server/offers/endless/IEndlessOffersClient.h"

namespace server {

// Tells the server where the player is in his endless offers, while the game goes on. Of one offer it sends one
// position after another, and leaves out those that he has passed meanwhile. What the server does not hear now, the
// next synchronization tells it. From any thread.
class EndlessOfferCursorReporter : public std::enable_shared_from_this<EndlessOfferCursorReporter> {
 public:
  static constexpr double DrainTimeout = 2;  // seconds

  EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client, std::function<std::string()> getUserId);

  void Report(std::string instanceId, EndlessOfferCursor position);
  base::SharedTask<> DrainAsync();  // gives what is under way its time, and takes nothing more

 private:
  struct Position : EndlessOfferCursor {
    std::string userId;
  };
  struct Sender {
    base::SharedTask<> work;
    bool hasBegun = false;
  };
  base::SharedTask<> SendAllAsync(std::string instanceId);
  base::SharedTask<> SendAsync(std::string instanceId, Position position);
  std::optional<Position> TakeNext(const std::string& instanceId);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::function<std::string()> getUserId_;
  std::mutex mutex_;
  // By instance:
  std::map<std::string, Position> next_;
  std::map<std::string, Sender> senders_;
  bool isClosed_ = false;
};

}  // namespace server
