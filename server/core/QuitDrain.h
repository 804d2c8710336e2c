#pragma once
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: what must be done gets 300 ms, then new calls are refused and the open ones
// cancelled. Nothing begins after it.
class QuitDrain {
 public:
  // Seconds: for what must be done, for what was cancelled, and for the last words of a stream.
  static constexpr double FinishTimeout = 0.3, CancelTimeout = 0.2, StreamWriteGrace = 0.05;

  // To the one whose end is the program's; leaves the one before. None changes nothing.
  static void Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle);
  static void Run();  // blocks, about half a second at most; acts once

 private:
  static std::string DrainRequests();  // what went wrong; empty when nothing did
  inline static bool isDone_ = false;
  inline static std::weak_ptr<sdk::OstraLifecycleService> lifecycle_;
  inline static base::Subscription onQuit_;
};

}  // namespace server
