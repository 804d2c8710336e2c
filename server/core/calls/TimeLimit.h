#pragma once
#include <functional>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/calls/RpcStatus.h"

namespace server {

// Starts work and waits for it. Fails with base::TimeoutError after the time limit, or with base::Cancelled if `token`
// is cancelled. In both cases, also cancels the work. If the work does not end at once, `onAbandoned` gets its task.
template <class T>
base::FreeTask<T> WithinTimeAsync(std::int64_t milliseconds,
                                  std::function<base::SharedTask<T>(base::CancellationToken)> start,
                                  base::CancellationToken token,
                                  std::function<void(base::AnySharedTask)> onAbandoned = nullptr) {
  token.ThrowIfCancelled();
  const base::CancellationSource limit({token});
  limit.CancelAfter(milliseconds);
  const base::SharedTask<T> work =
      sdk::InvokeAsync([start = std::move(start), stop = limit.Token()] { return start(stop); });
  co_await base::FirstOf({work, base::Delay(-1, limit.Token())});
  const bool isLate = limit.IsCancelled() && !token.IsCancelled();
  limit.CancelAfter(-1);
  const base::TimeoutError late(base::Format("Operation timed out after {}ms.", milliseconds));
  if (work.HasEnded()) {
    if (isLate && IsCancellation(work.Failure())) throw late;
    co_return work.Result();
  }
  if (onAbandoned) onAbandoned(work);
  token.ThrowIfCancelled();
  throw late;
}

}  // namespace server
