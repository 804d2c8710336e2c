#pragma once
#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: what must be done gets 300 ms, then new calls are refused and the open ones
// cancelled. Nothing begins after it.
class QuitDrain {
 public:
  static void Attach(sdk::OstraLifecycleService& lifecycle);  // each life of the package once
  static void Run();                                          // blocks, about half a second at most; acts once

 private:
  inline static bool isDone_ = false;
};

}  // namespace server
