#pragma once
#include <exception>
#include <functional>
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// The outcome for open calls when the program ends.
struct DrainOutcome {
  int StillAlive = 0;  // calls that have not ended in time
  // A base::AggregateError of calls that could not be cancelled; null if there are none.
  std::exception_ptr CancelError;
};

// Counts the open calls and can end all of them. Each channel has a gate, which closes when the channel is shut down.
// The process has another one, which closes when the program ends. Calls with the header "x-morvik-long-lived" count as
// long-lived; the header is not sent.
class InFlightRequestGate {
 public:
  // Once the gate is closed, new calls throw base::Cancelled with the message `refusal`. Open calls fail with the
  // status Cancelled instead, since the server may have executed them.
  explicit InFlightRequestGate(std::string refusal);
  static InFlightRequestGate& Process();

  std::shared_ptr<ICallInvoker> Guard(std::shared_ptr<ICallInvoker> next);

  bool HasOpenLongLived() const;
  base::SharedTask<> CloseAsync();  // refuses new calls, cancels the open ones, and ends when they have ended

  // For the end of the program or of the server client. WaitUntil, WaitForShortRequests and CloseAndCancel block the
  // calling thread for `seconds` at most.
  using Condition = std::function<bool(int inFlight, int longLived)>;  // `inFlight` includes the long-lived calls
  int WaitUntil(const Condition& condition, double seconds) const;     // returns the number of open calls
  void WaitForShortRequests(double seconds) const;
  DrainOutcome CloseAndCancel(double seconds);

 private:
  struct State;
  class Link;
  std::shared_ptr<State> state_;
};

}  // namespace server
