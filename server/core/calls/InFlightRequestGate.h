#pragma once
#include <exception>
#include <functional>
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// How the calls ended that were open when the program did.
struct DrainOutcome {
  int StillAlive = 0;              // have not ended in time
  std::exception_ptr CancelError;  // a base::AggregateError of those that would not be cancelled; none when all were
};

// Counts the calls that pass, and can end them all. Every channel has one for its own end, and the process has one for
// the end of the program. A call with the header "x-morvik-long-lived" counts as long-lived; the header stays here.
class InFlightRequestGate {
 public:
  // Once closed, calls fail with this text, as cancelled ones. Those that were open fail with the status Cancelled: the
  // server may have done what they asked for.
  explicit InFlightRequestGate(std::string refusal);
  static InFlightRequestGate& Process();

  std::shared_ptr<ICallInvoker> Guard(std::shared_ptr<ICallInvoker> next);

  bool HasOpenLongLived() const;
  base::SharedTask<> CloseAsync();  // refuses new calls, cancels the open ones, and ends when they have ended

  // For the end of the program, on its main thread: these three block, `seconds` at most.
  using Condition = std::function<bool(int inFlight, int longLived)>;  // the long-lived ones are in flight, too
  int WaitUntil(const Condition& condition, double seconds) const;     // how many are in flight then
  void WaitForShortRequests(double seconds) const;
  DrainOutcome CloseAndCancel(double seconds);

 private:
  struct State;
  class Link;
  std::shared_ptr<State> state_;
};

}  // namespace server
