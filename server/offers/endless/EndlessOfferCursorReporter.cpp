#include "server/offers/endless/EndlessOfferCursorReporter.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/endless/EndlessOffersLogger.h"

namespace server {

EndlessOfferCursorReporter::EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client,
                                                       std::function<std::string()> getUserId)
    : client_(std::move(client)), getUserId_(std::move(getUserId)) {
  if (!client_) throw base::ArgumentNullError("client");
}

void EndlessOfferCursorReporter::Report(std::string instanceId, EndlessOfferCursor position) {
  const std::string userId = getUserId_();
  if (userId.empty() || !client_->IsReady()) return;
  {
    const std::lock_guard lock(mutex_);
    if (!isClosed_) {
      next_[instanceId] = {std::move(position), userId};
      if (!senders_.contains(instanceId)) senders_[instanceId].work = SendAllAsync(instanceId);
      return;
    }
  }
  EndlessOffersLog().Warn(
      "The claimed position for instance '{}' was not reported: the service is shutting down and the drain has already "
      "completed. The server keeps its previous position for this instance.",
      instanceId);
}

std::optional<EndlessOfferCursorReporter::Position> EndlessOfferCursorReporter::TakeNext(
    const std::string& instanceId) {
  const std::lock_guard lock(mutex_);
  const auto taken = next_.extract(instanceId);
  if (!taken) {
    senders_.erase(instanceId);
    return {};
  }
  senders_[instanceId].hasBegun = true;
  return taken.mapped();
}

base::SharedTask<> EndlessOfferCursorReporter::SendAllAsync(std::string instanceId) {
  co_await base::Yield();  // the caller holds the lock
  while (const auto position = TakeNext(instanceId)) co_await SendAsync(instanceId, *position).Anywhere();
}

// The client may be the game's own; whatever that throws is a failure of the call.
static base::SharedTask<EndlessOfferCursor> SyncAsync(std::shared_ptr<IEndlessOffersClient> client,
                                                      std::string instanceId, EndlessOfferCursor position) {
  co_return co_await client->SyncAsync(std::move(instanceId), std::move(position)).Anywhere();
}

base::SharedTask<> EndlessOfferCursorReporter::SendAsync(std::string instanceId, Position position) {
  if (position.userId != getUserId_()) co_return;
  const auto sending = SyncAsync(client_, instanceId, position);
  co_await base::Settled(sending).Anywhere();
  if (!sending.HasFailed()) co_return;
  EndlessOffersLog().Warn(
      "Reporting the claimed position for instance '{}' failed: {}. The next synchronization reports it again.",
      instanceId, base::MessageOf(sending.Failure()));
}

base::SharedTask<> EndlessOfferCursorReporter::DrainAsync() {
  std::vector<base::AnySharedTask> pending;
  std::map<std::string, Position> last;
  {
    const std::lock_guard lock(mutex_);
    isClosed_ = true;
    for (const auto& [instanceId, sender] : std::exchange(senders_, {})) {
      if (sender.hasBegun) pending.push_back(sender.work);  // the others find nothing any more
    }
    last = std::exchange(next_, {});
  }
  // There is no time to wait for the ones before.
  for (const auto& [instanceId, position] : last) pending.push_back(SendAsync(instanceId, position));
  const std::size_t count = pending.size();
  if (co_await base::EndsWithin(base::AllOf(std::move(pending)), static_cast<std::int64_t>(DrainTimeout * 1000))
          .Anywhere())
    co_return;
  EndlessOffersLog().Warn(
      "{} claimed position(s) were still being reported after {}s of shutdown; they will be reported again on the next "
      "synchronization.",
      count, DrainTimeout);
}

}  // namespace server
