#include "server/offers/endless/EndlessOfferCursorReporter.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/common/OffersLogger.h"

namespace server {

void EndlessOfferCursorReporter::Report(std::string instanceId, EndlessOfferCursor position) {
  const std::string userId = getUserId_();
  if (userId.empty() || !client_->IsReady()) return;
  if (!isClosed_) return sdk::Forget(SendAsync(userId, std::move(instanceId), std::move(position)));
  OffersLog().Warn(
      "The claimed position for instance '{}' was not reported: the service is shutting down and the drain has already "
      "completed. The server keeps its previous position for this instance.",
      instanceId);
}

base::SharedTask<> EndlessOfferCursorReporter::SendAsync(std::string userId, std::string instanceId,
                                                         EndlessOfferCursor position) {
  co_await turn_.Enter().Anywhere();
  if (userId == getUserId_()) {
    const auto sending = client_->SyncAsync(instanceId, position);
    co_await base::Settled(sending).Anywhere();
    if (sending.HasFailed()) {
      OffersLog().Warn(
          "Reporting the claimed position for instance '{}' failed: {}. The next synchronization reports it again.",
          instanceId, base::MessageOf(sending.Failure()));
    }
  }
  turn_.Leave();
}

base::SharedTask<> EndlessOfferCursorReporter::DrainAsync() {
  constexpr std::int64_t patienceMs = 2000;
  isClosed_ = true;
  const base::SharedTask<> allSent = turn_.Enter();  // the last in the line
  if (co_await base::EndsWithin(allSent, patienceMs).Anywhere()) co_return;
  OffersLog().Warn(
      "Claimed positions were still being reported after 2s of shutdown; they will be reported again on the next "
      "synchronization.");
}

}  // namespace server
