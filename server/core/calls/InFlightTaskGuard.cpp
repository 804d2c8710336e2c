/*
 * Keeps one flight per scope: under the mutex a caller joins the recorded task or records a new
 * one, whose work starts after the lock is released.
 */
#include "server/core/calls/InFlightTaskGuard.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"

namespace server {

static base::FreeTask<> Drive(std::function<base::SharedTask<>()> factory, base::SharedCompletion<> ended) {
  // Without this, the factory would start inside the caller's RunOrJoin.
  co_await base::Yield();
  ended.TryEndAs(co_await base::Settled(sdk::InvokeAsync(std::move(factory))));
}

base::SharedTask<> InFlightTaskGuard::RunOrJoin(const std::string& scope, base::CancellationToken lifetime,
                                                std::function<base::SharedTask<>()> factory) {
  if (scope.empty()) throw base::ArgumentError("A non-empty scope is required.", "scope");
  if (!factory) throw base::ArgumentNullError("factory");
  const base::SharedCompletion<> ended;
  {
    const std::lock_guard lock(mutex_);
    const auto found = flights_.find(scope);
    if (found != flights_.end() && !found->second.task.HasEnded() && !found->second.lifetime.IsCancelled()) {
      // A flight that could not be cancelled so far takes the lifetime of the caller who joins.
      if (!found->second.lifetime.CanBeCancelled()) found->second.lifetime = std::move(lifetime);
      return found->second.task;
    }
    // Replaces an ended or cancelled flight; its task stays valid for those who hold it.
    flights_[scope] = {ended.Task(), std::move(lifetime)};
  }
  sdk::Forget(Drive(std::move(factory), ended));
  return ended.Task();
}

void InFlightTaskGuard::Reset() {
  const std::lock_guard lock(mutex_);
  flights_.clear();
}

}  // namespace server
