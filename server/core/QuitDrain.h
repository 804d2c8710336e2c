#pragma once
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace server {

// Ends the network when the program ends: waits up to 300 ms for work that must finish, then refuses new calls and
// cancels open ones. Nothing can start afterwards. Main thread only.
class QuitDrain {
 public:
  // In seconds: for work that must finish, for cancelled calls, and for the last message of a stream.
  static constexpr double FinishTimeout = 0.3, CancelTimeout = 0.2, StreamWriteGrace = 0.05;

  // Makes the program call Run when it ends. Subscribers of the service that was passed to Attach are called before
  // Run, so that they can still add work to NakamaQuitWork. A second call does nothing.
  static void Listen();
  // Sets the service that reports the end of the program, in place of an earlier one. Null is ignored.
  static void Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle);
  static void Run();  // blocks for half a second at most; runs once

 private:
  static void OnQuitting();
  static std::string DrainRequests();  // returns what went wrong; empty on success
  inline static bool isListening_ = false, hasLifecycleQuit_ = false, isDone_ = false;
  inline static base::Ref<sdk::OstraLifecycleService> lifecycle_;
  inline static base::Subscription onQuit_;
};

}  // namespace server
