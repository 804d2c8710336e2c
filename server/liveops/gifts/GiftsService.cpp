/*
 * Loads the player's pending gifts and tells subscribers about them after a sign-in.
 * GetPendingGiftsAsync turns exceptions of the client into error results, and
 * FetchPendingGiftsAfterAuthAsync builds on it, then moves to the main thread to raise the event.
 */
#include "server/liveops/gifts/GiftsService.h"

#include "server/core/NakamaMainThread.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/RaiseLogged.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/liveops/gifts/GiftsLogger.h"

namespace server {
ENUM_NAMES(GiftsError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

GiftsService::GiftsService(std::shared_ptr<IGiftsClient> client) : client_(std::move(client)) {
  // Tests the member, because the parameter is empty after the move.
  if (!client_) throw base::ArgumentNullError("client");
}

base::FreeTask<IGiftsService::Pending> GiftsService::GetPendingGiftsAsync(base::CancellationToken token) {
  if (!IsReady()) co_return sdk::Error(GiftsError::NotReady, DescribeNotReady(typeid(IGiftsClient)));
  try {
    co_return co_await client_->GetPendingGiftsAsync(token);
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    // Separates a caller who gave up from a request that failed, as both arrive here as
    // exceptions.
    const bool gaveUp = LiveOpsCallerCancellation::IsCallerCancellation(error, token);
    co_return sdk::Error(gaveUp ? GiftsError::Cancelled : GiftsError::RequestFailed, error);
  }
}

base::FreeTask<> GiftsService::FetchPendingGiftsAfterAuthAsync(base::CancellationToken token,
                                                               std::function<bool()> isCurrentUser) {
  const Pending pending = co_await GetPendingGiftsAsync(token);
  const auto tell = [this, pending, isCurrentUser] {
    // Checked on the main thread just before the event, because the account can change during the
    // request or the thread switch. It comes first, so even a failure for a former user is only
    // noted as discarded. Without a function, no check is made.
    if (isCurrentUser && !isCurrentUser()) {
      GiftsLog().Info("Discarding pending-gifts result because the authenticated user changed.");
    } else if (pending.IsFailure()) {
      GiftsLog().Warn("Post-auth pending-gifts fetch failed: {}", pending.GetError().ToText());
    } else if (!pending.Value().empty()) {
      RaiseLogged(OnPendingGiftsAfterAuth, GiftsLog(), "OnPendingGiftsAfterAuth subscriber threw; continuing.",
                  pending.Value());
    }
  };
  co_await RunOn(main_, tell);
}

}  // namespace server
