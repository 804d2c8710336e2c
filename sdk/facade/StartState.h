#pragma once
#include <optional>
#include <vector>

#include "base/Routine.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// The progress of the start-up, shared by the classes that start the SDK and those that use it.
struct StartState {
  static StartState& Get();
  void Finish(MorvikTevlaInitCallbackResult wanted);          // the vendors have started with the player's consent
  void GoOnUnanswered(MorvikTevlaInitCallbackResult now);     // ends the start-up for the game; Finish follows later
  static void SendSafely(const std::function<void()>& send);  // logs what a vendor throws
  // Returns the present facts, without the advertising id unless the player allows personalized ads. Empty if no vendor
  // provides them.
  static DeviceFacts Device();

  bool started = false;
  std::int64_t startTime = 0;                           // Unix time in milliseconds
  bool wasInteractable = false;                         // MorvikTevla::OnGameInteractable has been called
  std::optional<MorvikTevlaInitCallbackResult> result;  // set when the start-up has ended
  bool isAnswered = false;                              // the consent is known, and the vendors have started
  base::RoutineHandle patience;                         // ends the wait for the consent
  base::Event<const MorvikTevlaInitCallbackResult&> initFinished;
  std::vector<std::function<void()>> earlyEvents;  // called when isAnswered
  Vendors vendors;
};

}  // namespace sdk
