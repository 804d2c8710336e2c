/*
 * Sends claimed positions to the server and remembers which ones were confirmed. Report records
 * the newest position of an instance and starts SendAsync, which goes on until the position it
 * sent is still the newest, a request fails or the player changes. The latest, confirmed and
 * pending reports are shared under mutex_. DrainAsync closes the reporter, so that new reports are
 * refused, and waits a limited time for the pending ones.
 */
#include "server/offers/endless/EndlessOfferCursorReporter.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/endless/EndlessOffersLogger.h"

namespace server {

EndlessOfferCursorReporter::EndlessOfferCursorReporter(std::shared_ptr<IEndlessOffersClient> client,
                                                       std::function<std::string()> getUserId)
    : client_(std::move(client)), getUserId_(std::move(getUserId)) {
  if (!client_) throw base::ArgumentNullError("client");
}

static void DropEnded(std::vector<base::AnySharedTask>& tasks) {
  std::erase_if(tasks, [](const base::AnySharedTask& task) { return task.HasEnded(); });
}

void EndlessOfferCursorReporter::Report(std::string instanceId, EndlessOfferCursor position) {
  if (getUserId_().empty() || !client_->IsReady()) return;
  const base::SharedCompletion<> sent;
  bool isTooLate = false;
  {
    const std::lock_guard lock(mutex_);
    isTooLate = isClosed_;
    DropEnded(pending_);
    if (!isTooLate) {
      // Registered under the same lock as the check of isClosed_, so DrainAsync either finds this
      // report in the list or makes it too late.
      pending_.push_back(sent.Task());
      latest_[instanceId] = position;
    }
  }
  if (isTooLate) {
    EndlessOffersLog().Warn(
        "The claimed position for instance '{}' was not reported: the service is shutting down and the drain has "
        "already completed. The server keeps its previous position for this instance.",
        instanceId);
  } else {
    // Started after the lock is released, because SendAsync locks mutex_ itself.
    SendAsync(std::move(instanceId), std::move(position)).WhenEnded([sent] { sent.TrySucceed(); });
  }
}

static base::FreeTask<bool> TrySendAsync(std::shared_ptr<IEndlessOffersClient> client, std::string instanceId,
                                         EndlessOfferCursor position) {
  const auto sending =
      co_await base::Settled(sdk::InvokeAsync([&] { return client->SyncAsync(instanceId, position); }));
  if (sending.HasFailed()) {
    EndlessOffersLog().Warn(
        "Reporting the claimed position for instance '{}' failed: {}. The next synchronization reports it again.",
        instanceId, base::MessageOf(sending.Failure()));
  }
  co_return sending.HasSucceeded();
}

base::FreeTask<> EndlessOfferCursorReporter::SendAsync(std::string instanceId, EndlessOfferCursor position) {
  const std::string userId = getUserId_();
  while (co_await TrySendAsync(client_, instanceId, position)) {
    if (userId != getUserId_()) co_return;
    NoteConfirmed(instanceId, position);
    // Reports for one instance can overlap, and an older one may finish last. If cycle 2 became
    // the latest while cycle 1 was being sent, cycle 2 is sent again here, so that the newest
    // position is also the last one confirmed.
    const EndlessOfferCursor sent = std::exchange(position, LatestOf(instanceId));
    if (position == sent) co_return;
  }
}

void EndlessOfferCursorReporter::NoteConfirmed(const std::string& instanceId, const EndlessOfferCursor& position) {
  // Read before locking, so that the callback does not run under mutex_. The user is part of the
  // key, so one player's confirmation does not count for another.
  const std::string userId = getUserId_();
  const std::lock_guard lock(mutex_);
  confirmed_[{userId, instanceId}] = position;
}

bool EndlessOfferCursorReporter::IsConfirmed(const std::string& instanceId, const EndlessOfferCursor& position) const {
  const std::string userId = getUserId_();
  const std::lock_guard lock(mutex_);
  const auto known = confirmed_.find({userId, instanceId});
  return known != confirmed_.end() && known->second == position;
}

base::SharedTask<> EndlessOfferCursorReporter::ReportedAsync() {
  std::vector<base::AnySharedTask> pending;
  {
    const std::lock_guard lock(mutex_);
    // Copied, not taken, so that a later DrainAsync still finds these tasks. Reports made after
    // this point are not waited for.
    pending = pending_;
  }
  return base::AllOf(std::move(pending));
}

EndlessOfferCursor EndlessOfferCursorReporter::LatestOf(const std::string& instanceId) {
  const std::lock_guard lock(mutex_);
  return latest_[instanceId];
}

base::FreeTask<> EndlessOfferCursorReporter::DrainAsync() {
  std::vector<base::AnySharedTask> pending;
  {
    const std::lock_guard lock(mutex_);
    isClosed_ = true;
    pending = std::exchange(pending_, {});
  }
  DropEnded(pending);
  // Counted now, because the next statement moves the list away.
  const std::size_t count = pending.size();
  if (co_await base::EndsWithin(base::AllOf(std::move(pending)), static_cast<std::int64_t>(DrainTimeout * 1000)))
    co_return;
  EndlessOffersLog().Warn(
      "{} claimed position(s) were still being reported after {}s of shutdown; they will be reported again on the next "
      "synchronization.",
      count, DrainTimeout);
}

}  // namespace server
