#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "server/offers/endless/IEndlessOffersClient.h"

namespace server {

// Tells the server where the player is in his endless offers, while the game goes on. Each position is sent at once:
// the player may sign out before the last one is answered. One that it may have overtaken is followed by it once more.
// What the server does not hear now, the next synchronization tells it. From any thread.
class EndlessOfferCursorReporter : public std::enable_shared_from_this<EndlessOfferCursorReporter> {
 public:
  static constexpr double DrainTimeout = 2;  // seconds

  EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client, std::function<std::string()> getUserId);

  void Report(std::string instanceId, EndlessOfferCursor position);
  base::SharedTask<> ReportedAsync();  // ends with the reports under way, and never fails
  // The position that the server is known to have of the signed-in player: the last one that it told or confirmed.
  void NoteConfirmed(const std::string& instanceId, const EndlessOfferCursor& position);
  bool IsConfirmed(const std::string& instanceId, const EndlessOfferCursor& position) const;
  base::SharedTask<> DrainAsync();  // gives what is under way its time, and takes nothing more

 private:
  base::SharedTask<> SendAsync(std::string instanceId, EndlessOfferCursor position);
  EndlessOfferCursor LatestOf(const std::string& instanceId);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::function<std::string()> getUserId_;
  mutable std::mutex mutex_;
  std::vector<base::AnySharedTask> pending_;
  std::map<std::string, EndlessOfferCursor> latest_;                             // by instance
  std::map<std::pair<std::string, std::string>, EndlessOfferCursor> confirmed_;  // by user and instance
  bool isClosed_ = false;
};

}  // namespace server
