#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/Routine.h"

namespace game {

// An event that happens once. Copies refer to the same promise. Screens use promises to chain their steps. New code
// needs none: write the steps as a Routine.
//
//   PromiseTools::Duration(0.5f, true).Then([=] { return panel->Open(); }).Then([=] { ShowButtons(); });
class Promise {
 public:
  static Promise Resolved();
  void Resolve() const;  // runs the waiting steps; a second call does nothing
  bool IsResolved() const { return state_->resolved; }
  base::Wait Ended() const;

  // Runs the step when this promise is resolved, or at once if it already is. The returned promise is resolved when the
  // step, or the promise that it returns, has ended. If the step throws, this is logged, and the promise is never
  // resolved.
  template <class Step>
  Promise Then(Step step) const {
    const Promise result;
    if constexpr (std::convertible_to<std::invoke_result_t<Step>, Promise>) {
      WhenResolved([step, result] { step().WhenResolved([result] { result.Resolve(); }); });
    } else {
      WhenResolved([step, result] {
        step();
        result.Resolve();
      });
    }
    return result;
  }
  template <class Step>
  Promise ThenIf(bool condition, Step step) const {
    return condition ? Then(step) : *this;
  }
  template <std::predicate Condition, class Step>
  Promise ThenIf(Condition condition, Step step) const {  // checks the condition now, not when the promise is resolved
    return ThenIf(condition(), step);
  }
  void WhenResolved(std::function<void()> call) const;

 private:
  struct State {
    bool resolved = false;
    std::vector<std::function<void()>> calls;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace game
