#pragma once
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: what must be done gets 300 ms, then new calls are refused and the open ones
// cancelled. Nothing begins after it. Main thread only.
class QuitDrain {
 public:
  // Seconds: for what must be done, for what was cancelled, and for the last words of a stream.
  static constexpr double FinishTimeout = 0.3, CancelTimeout = 0.2, StreamWriteGrace = 0.05;

  // From now on it runs when the program ends: after all that hear of it from the attached service, so that each of
  // them can still give NakamaQuitWork something to do. A second call changes nothing.
  static void Listen();
  // To the one that tells of the program's end; leaves the one before. None changes nothing.
  static void Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle);
  static void Run();  // blocks, about half a second at most; acts once

 private:
  static void OnQuitting();
  static std::string DrainRequests();  // what went wrong; empty when nothing did
  inline static bool isListening_ = false, hasLifecycleQuit_ = false, isDone_ = false;
  inline static base::Ref<sdk::OstraLifecycleService> lifecycle_;
  inline static base::Subscription onQuit_;
};

}  // namespace server
