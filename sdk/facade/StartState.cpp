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
  const Vendors& vendors = Get().vendors;
  SendSafely([&] {
    if (vendors.device) facts = vendors.device->Current();
  });
  if (!vendors.CurrentConsent().ads) facts.advertisingId.clear();
  return facts;
}

void StartState::Finish(MorvikTevlaInitCallbackResult wanted) {
  result = wanted;
  isAnswered = true;
  for (const auto& send : std::exchange(earlyEvents, {})) {
    if (isAnswered) SendSafely(send);  // a previous callback may have ended the SDK
  }
  std::exchange(initFinished, {}).Raise(wanted);  // taken out first, since a subscriber may end the SDK
}

void StartState::GoOnUnanswered(MorvikTevlaInitCallbackResult now) {
  result = now;
  std::exchange(initFinished, {}).Raise(now);
}

}  // namespace sdk
