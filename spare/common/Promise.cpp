#include "spare/common/Promise.h"

#include <utility>

#include "base/Log.h"

namespace game {

// Logs exceptions, so that the other steps still run.
static void Run(const std::function<void()>& call) {
  try {
    call();
  } catch (...) {
    base::LogException("promise");
  }
}

Promise Promise::Resolved() {
  const Promise promise;
  promise.Resolve();
  return promise;
}

void Promise::Resolve() const {
  if (std::exchange(state_->resolved, true)) return;
  const std::shared_ptr<State> state = state_;  // a step may destroy the last copy of this promise
  for (const auto& call : std::exchange(state->calls, {})) Run(call);
}

void Promise::WhenResolved(std::function<void()> call) const {
  if (state_->resolved) return Run(call);
  state_->calls.push_back(std::move(call));
}

base::Wait Promise::Ended() const {
  if (state_->resolved) return {.over = true};
  return base::Until([state = state_] { return state->resolved; });
}

}  // namespace game
