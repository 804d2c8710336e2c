#pragma once
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// Starts the SDK. The first scene calls Start. Some frames later the init-finished event is raised, even if steps have
// failed. Main thread only.
class MorvikTevlaBehaviour {
 public:
  inline static base::Event<bool> AnalyticsConsentAnswered;  // raised before the analytics start

  static void Start(Vendors vendors = Vendors::Simulated());  // does nothing if already running
  static bool Exists();                                       // whether Start was called
  static void Stop();  // call at the end of the program; Start may be called again
};

}  // namespace sdk
