#pragma once
#include <atomic>
#include <functional>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "sdk/core/CancelLogged.h"

namespace sdk {

enum class CancellationPolicy { CancelWhenAny, CancelWhenAll };

// One operation that several callers want, each with its own token. With CancelWhenAny, the operation is cancelled as
// soon as one of the tokens is cancelled. With CancelWhenAll, it is cancelled when all tokens are cancelled, so that a
// token that can never be cancelled keeps it running.
template <class T>
class CancellationConsentRequest {
 public:
  CancellationConsentRequest(std::function<base::SharedTask<T>(base::CancellationToken)> factory,
                             CancellationPolicy policy)
      : policy_(policy), task_(base::Given(std::move(factory), "factory")(state_->stop.Token())) {}
  ~CancellationConsentRequest() { Dispose(); }
  CancellationConsentRequest(const CancellationConsentRequest&) = delete;
  CancellationConsentRequest& operator=(const CancellationConsentRequest&) = delete;

  base::SharedTask<T> Task() const { return task_; }

  void Dispose() {
    if (!state_->disposed.exchange(true)) state_->Cancel();
  }

  // ---- for callers outside this game ----
  // False if the request was cancelled or disposed: create a new one.
  bool TryRegisterCaller(const base::CancellationToken& caller) {
    if (state_->disposed || state_->stop.IsCancelled()) return false;
    if (policy_ == CancellationPolicy::CancelWhenAll) ++state_->callers;
    if (!caller.CanBeCancelled()) return true;
    auto registration = std::make_shared<base::CancellationRegistration>(
        caller.OnCancelled([state = state_, all = policy_ == CancellationPolicy::CancelWhenAll] {
          if ((!all || --state->callers == 0) && !state->disposed) state->Cancel();
        }));
    task_.WhenEnded([registration = std::move(registration)]() mutable { registration.reset(); });
    return true;
  }

 private:
  struct State {
    void Cancel() { CancelLogged(stop, CoreLog(), "A shared request's cancellation callback threw"); }
    base::CancellationSource stop;
    std::atomic<int> callers = 0;
    std::atomic<bool> disposed = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
  CancellationPolicy policy_;
  base::SharedTask<T> task_;
};

}  // namespace sdk
