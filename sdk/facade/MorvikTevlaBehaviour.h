#pragma once
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// Starts the SDK. The first scene calls Start. The start-up continues when the question for consent is answered, and
// ends with the init-finished event, even if steps have failed. If the question is still open after 5 seconds, this
// event comes first, with both consents off, so that the game can begin; analytics and adverts start with the answer.
// Main thread only.
class MorvikTevlaBehaviour {
 public:
  // Raised when the question is answered, before the analytics start. The value is true if the player allows analytics.
  inline static base::Event<bool> AnalyticsConsentAnswered;

  static void Start(Vendors vendors = Vendors::Simulated());  // does nothing if already running
  static bool Exists();                                       // true from Start to Stop
  static void Stop();  // call at the end of the program; Start may be called again
};

}  // namespace sdk
