#include "base/Cancellation.h"

#include <atomic>
#include <mutex>

#include "base/Log.h"
#include "base/detail/Workers.h"

namespace base {

struct detail::CancellationState {
  std::stop_source stop;
  std::atomic<int> timer = 0;  // number of the latest CancelAfter; earlier ones have no effect
  std::mutex mutex;
  std::vector<std::exception_ptr> errors;  // thrown by callbacks
  std::vector<CancellationRegistration> links;

  void Cancel() {
    if (!stop.request_stop()) return;
    std::vector<std::exception_ptr> thrown;
    {
      const std::lock_guard lock(mutex);
      thrown.swap(errors);
    }
    if (!thrown.empty()) throw AggregateError("One or more cancellation callbacks failed.", std::move(thrown));
  }
};

CancellationToken CancellationToken::Cancelled() {
  static const CancellationSource source = [] {
    CancellationSource fresh;
    fresh.Cancel();
    return fresh;
  }();
  return source.Token();
}

bool CancellationToken::IsCancelled() const { return state_ && state_->stop.stop_requested(); }

void CancellationToken::ThrowIfCancelled() const {
  if (IsCancelled()) throw base::Cancelled(*this);
}

// Takes copies: a callback may destroy its own registration.
static void CallBack(detail::CancellationState* state, std::function<void()> callback) {
  try {
    callback();
  } catch (...) {
    const std::lock_guard lock(state->mutex);
    state->errors.push_back(std::current_exception());
  }
  // While the program has a single thread, the standard library of GCC 12 does not mark a callback as ended. A thread
  // that is started later would block for ever when it destroys the registration.
  detail::StartWorkers();
}

CancellationRegistration CancellationToken::OnCancelled(std::function<void()> callback) const {
  CancellationRegistration registration;
  if (!state_) return registration;
  if (IsCancelled()) {
    callback();
    return registration;
  }
  registration.state_ = state_;
  registration.callback_ = std::make_unique<CancellationRegistration::Callback>(
      state_->stop.get_token(), [state = state_.get(), callback = std::move(callback)] { CallBack(state, callback); });
  return registration;
}

CancellationSource::CancellationSource() : state_(std::make_shared<detail::CancellationState>()) {}

CancellationSource::CancellationSource(std::initializer_list<CancellationToken> linked) : CancellationSource() {
  for (const CancellationToken& token : linked) {
    state_->links.push_back(token.OnCancelled([weak = std::weak_ptr(state_)] {
      if (const auto state = weak.lock()) state->Cancel();
    }));
  }
}

CancellationToken CancellationSource::Token() const {
  CancellationToken token;
  token.state_ = state_;
  return token;
}

void CancellationSource::Cancel() const {
  const auto state = state_;  // a callback may destroy this source
  state->Cancel();
}

void CancellationSource::CancelAfter(std::int64_t milliseconds) const {
  const int timer = ++state_->timer;
  if (milliseconds < 0) return;
  const auto cancel = [weak = std::weak_ptr(state_), timer] {
    const auto state = weak.lock();
    if (!state || state->timer != timer) return;
    try {
      state->Cancel();
    } catch (...) {
      LogException("a callback of a timed cancellation threw");
    }
  };
  detail::RunOnWorker(cancel, static_cast<double>(milliseconds) / 1000);
}

}  // namespace base
