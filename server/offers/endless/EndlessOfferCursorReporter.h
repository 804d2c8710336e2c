#pragma once
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "server/offers/endless/IEndlessOffersClient.h"

namespace server {

// Sends the player's positions in endless offers to the server, in the background. Each position is sent at once, since
// the player may sign out before the last one was answered. If positions may have arrived out of order, the latest one
// is sent again. Failed reports are repeated by the next sync. Thread-safe.
class EndlessOfferCursorReporter : public std::enable_shared_from_this<EndlessOfferCursorReporter> {
 public:
  static constexpr double DrainTimeout = 2;  // seconds

  EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client, std::function<std::string()> getUserId);

  void Report(std::string instanceId, EndlessOfferCursor position);
  base::SharedTask<> ReportedAsync();  // ends when the current reports have ended; never fails
  // Call NoteConfirmed with each position that the server has sent for the signed-in player. Successful reports are
  // noted without a call. IsConfirmed returns whether `position` is the one that was noted last.
  void NoteConfirmed(const std::string& instanceId, const EndlessOfferCursor& position);
  bool IsConfirmed(const std::string& instanceId, const EndlessOfferCursor& position) const;
  base::FreeTask<> DrainAsync();  // waits up to DrainTimeout for the current reports, and accepts no more

 private:
  base::FreeTask<> SendAsync(std::string instanceId, EndlessOfferCursor position);
  EndlessOfferCursor LatestOf(const std::string& instanceId);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::function<std::string()> getUserId_;
  mutable std::mutex mutex_;
  std::vector<base::AnySharedTask> pending_;
  std::map<std::string, EndlessOfferCursor> latest_;                             // by instance id
  std::map<std::pair<std::string, std::string>, EndlessOfferCursor> confirmed_;  // by user id and instance id
  bool isClosed_ = false;
};

}  // namespace server
