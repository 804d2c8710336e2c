#pragma once
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: what must be done gets 300 ms, then new calls are refused and the open ones
// cancelled. Nothing begins after it.
class QuitDrain {
 public:
  // Seconds: for what must be done, for what was cancelled, and for the last words of a stream.
  static constexpr double FinishTimeout = 0.3, CancelTimeout = 0.2, StreamWriteGrace = 0.05;

  static void Attach(sdk::OstraLifecycleService& lifecycle);  // each life of the package once
  static void Run();                                          // blocks, about half a second at most; acts once

 private:
  static std::string DrainRequests();  // what went wrong; empty when nothing did
  inline static bool isDone_ = false;
};

}  // namespace server
