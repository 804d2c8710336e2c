#pragma once
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// Starts the SDK. The first scene calls Start; it ends a few frames later with the init-finished event, whatever
// happened on the way. Main thread only.
class MorvikTevlaBehaviour {
 public:
  inline static base::Event<bool> AnalyticsConsentAnswered;  // before the analytics start

  static void Start(Vendors vendors = Vendors::Simulated());  // harmless when it runs already
  static bool Exists();                                       // Start was called
  static void Stop();                                         // at the end of the program; it can be started again
};

}  // namespace sdk
