/*
 * Keeps the resolved flag and the waiting calls in a state shared by all copies, and runs those
 * calls once, in the order they were added.
 */
#include "game/kits/Promise.h"

#include <utility>

namespace game {

Promise Promise::Resolved() {
  const Promise promise;
  promise.Resolve();
  return promise;
}

void Promise::Resolve() const {
  // The flag is set before the calls run, so a step added by one of them runs at once instead of
  // being lost.
  if (std::exchange(state_->resolved, true)) return;
  const std::shared_ptr<State> state = state_;  // a call may drop the last copy of this promise
  for (const auto& call : std::exchange(state->calls, {})) call();
}

void Promise::WhenResolved(std::function<void()> call) const {
  if (state_->resolved) return call();
  state_->calls.push_back(std::move(call));
}

base::Wait Promise::Ended() const {
  if (state_->resolved) return {.over = true};
  // Holds the state itself, so the wait outlasts the promise.
  return base::Until([state = state_] { return state->resolved; });
}

}  // namespace game
