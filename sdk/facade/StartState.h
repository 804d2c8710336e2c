#pragma once
#include <optional>
#include <vector>

#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// How far the start-up has come. Shared by those who start the SDK and those who answer for it.
struct StartState {
  static StartState& Get();
  void Finish(MorvikTevlaInitCallbackResult wanted);
  static void SendSafely(const std::function<void()>& send);  // what a vendor throws is logged, and harms nobody
  static DeviceFacts Device();                                // at this moment; no facts when nobody tells them

  bool started = false;
  std::int64_t startTime = 0;                           // Unix time in milliseconds
  bool wasInteractable = false;                         // the player could do something
  std::optional<MorvikTevlaInitCallbackResult> result;  // from the moment when the start-up has ended
  base::Event<const MorvikTevlaInitCallbackResult&> initFinished;
  std::vector<std::function<void()>> earlyEvents;  // for vendors that had not started
  Vendors vendors;
};

}  // namespace sdk
