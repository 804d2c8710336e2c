#pragma once
#include <optional>
#include <vector>

#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// The progress of the start-up, shared by the classes that start the SDK and those that use it.
struct StartState {
  static StartState& Get();
  void Finish(MorvikTevlaInitCallbackResult wanted);
  static void SendSafely(const std::function<void()>& send);  // logs what a vendor throws
  static DeviceFacts Device();                                // the present facts; empty if no vendor provides them

  bool started = false;
  std::int64_t startTime = 0;                           // Unix time in milliseconds
  bool wasInteractable = false;                         // MorvikTevla::OnGameInteractable has been called
  std::optional<MorvikTevlaInitCallbackResult> result;  // set when the start-up has ended
  base::Event<const MorvikTevlaInitCallbackResult&> initFinished;
  std::vector<std::function<void()>> earlyEvents;  // for vendors that had not started yet
  Vendors vendors;
};

}  // namespace sdk
