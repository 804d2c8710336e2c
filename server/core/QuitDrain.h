#pragma once
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: waits up to 300 ms for NakamaQuitWork and for open calls other than streams,
// then refuses new calls and cancels open ones. Main thread only.
class QuitDrain {
 public:
  // The longest waits, in seconds: for that work and these calls, for cancelled calls to end, and for the last message
  // of a stream.
  static constexpr double FinishTimeout = 0.3, CancelTimeout = 0.2, StreamWriteGrace = 0.05;

  // Makes the program call Run when it ends. Subscribers of the service that was passed to Attach are called before
  // Run, so that they can still add work to NakamaQuitWork. A second call does nothing.
  static void Listen();
  // Sets the service that reports the end of the program, in place of an earlier one. Null is ignored.
  static void Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle);
  static void Run();  // blocks for 0.55 seconds at most; a second call does nothing

 private:
  static void OnQuitting();
  static std::string DrainRequests();  // returns what went wrong; empty on success
  inline static bool isListening_ = false, hasLifecycleQuit_ = false, isDone_ = false;
  inline static base::Ref<sdk::OstraLifecycleService> lifecycle_;
  inline static base::Subscription onQuit_;
};

}  // namespace server
