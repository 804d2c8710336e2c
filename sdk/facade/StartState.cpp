#include "sdk/facade/StartState.h"

#include "base/Log.h"

namespace sdk {

StartState& StartState::Get() {
  static StartState state;
  return state;
}

void StartState::SendSafely(const std::function<void()>& send) {
  try {
    send();
  } catch (...) {
    base::LogException("Exception happened on Analytics Module");
  }
}

DeviceFacts StartState::Device() {
  DeviceFacts facts;
  SendSafely([&facts] {
    if (const auto& device = Get().vendors.device) facts = device->Current();
  });
  return facts;
}

void StartState::Finish(MorvikTevlaInitCallbackResult wanted) {
  result = wanted;
  for (const auto& send : std::exchange(earlyEvents, {})) {
    if (result) SendSafely(send);  // a previous callback may have ended the SDK
  }
  std::exchange(initFinished, {}).Raise(wanted);  // taken out first, since a subscriber may end the SDK
}

}  // namespace sdk
