#include "sdk/facade/StartState.h"

namespace sdk {

StartState& StartState::Get() {
  static StartState state;
  return state;
}

void StartState::Finish(MorvikTevlaInitCallbackResult wanted) {
  result = std::move(wanted);
  for (const auto& send : std::exchange(earlyEvents, {})) send();
  std::exchange(initFinished, {}).Raise(*result);
}

}  // namespace sdk
