#pragma once
#include "base/SharedSemaphore.h"
#include "server/offers/endless/IEndlessOffersClient.h"

namespace server {

// Tells the server where the player is in his endless offers, in the order in which he got there, while the game goes
// on. What it does not hear now, the next synchronization tells it. From any thread.
class EndlessOfferCursorReporter : public std::enable_shared_from_this<EndlessOfferCursorReporter> {
 public:
  EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client, std::function<std::string()> getUserId)
      : client_(std::move(client)), getUserId_(std::move(getUserId)) {}

  void Report(std::string instanceId, EndlessOfferCursor position);
  base::SharedTask<> DrainAsync();  // gives what is under way two more seconds, and takes nothing more

 private:
  base::SharedTask<> SendAsync(std::string userId, std::string instanceId, EndlessOfferCursor position);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::function<std::string()> getUserId_;
  base::SharedSemaphore turn_{1};
  std::atomic<bool> isClosed_ = false;
};

}  // namespace server
