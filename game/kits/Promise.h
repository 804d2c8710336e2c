#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/Routine.h"

namespace game {

// Something that will have happened once. Copies name the same promise. Screens chain their steps with it; inside a
// routine, co_await does the same with less.
//
//   PromiseTools::Duration(0.5f, true).Then([=] { return panel->Open(); }).Then([=] { ShowButtons(); });
class Promise {
 public:
  static Promise Resolved();
  void Resolve() const;  // runs what waits for it; the second time nothing happens
  bool IsResolved() const { return state_->resolved; }
  base::Wait Ended() const;

  // Runs the step when this one is resolved, at once when it is. The result is resolved when the step has ended, or
  // what the step gives back is resolved; never, when the step throws, which is logged.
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
  Promise ThenIf(Condition condition, Step step) const {  // asked now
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
