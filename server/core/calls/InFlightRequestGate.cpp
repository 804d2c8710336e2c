/*
 * Keeps a list of the calls that run through its links, so that a shutdown can refuse new calls,
 * cancel the open ones and wait for their end. A link enters a call before it starts, then stores
 * how to cancel it, and removes it when it has ended. Gate, links and end callbacks share one
 * State, which therefore outlives the gate while calls still run.
 */
#include "server/core/calls/InFlightRequestGate.h"

#include <chrono>
#include <list>
#include <variant>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Monitor.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
constexpr std::string_view longLivedKey = "x-morvik-long-lived";

// Removes the mark, so that later steps do not see it, and tells whether it was there. Only the
// key counts, not its value. Metadata without the mark is left untouched.
bool TakeLongLivedMark(Metadata& metadata) {
  if (!metadata.Find(longLivedKey)) return false;
  Metadata rest;
  for (const Metadata::Entry& entry : metadata.Entries()) {
    if (!base::IsSameInAnyCase(entry.key, longLivedKey)) rest.Add(entry.key, entry.value);
  }
  metadata = std::move(rest);
  return true;
}
}  // namespace

// The monitor guards the list, the count of long-lived calls and the closed flag, which have to
// change together.
struct InFlightRequestGate::State {
  struct Open {
    bool isLongLived;
    // Empty between Enter and Keep, while the call is still being started.
    std::function<void()> dispose;
  };
  using Place = std::list<Open>::iterator;

  explicit State(std::string text) : refusal(std::move(text)) {}

  std::optional<Place> Enter(bool isLongLived) {
    const std::lock_guard lock(monitor);
    if (closed) return std::nullopt;
    longLived += isLongLived;
    // Iterators of a std::list stay valid while other entries come and go, so the place identifies
    // this call until Leave.
    return open.insert(open.end(), {isLongLived, nullptr});
  }
  // False if the gate was closed after the call had entered: the caller must end the call.
  bool Keep(Place place, std::function<void()> dispose) {
    // Keep and Close use the same lock, so no call slips between them: either Close finds the
    // function in the list, or Keep sees the closed flag and returns false.
    const std::lock_guard lock(monitor);
    place->dispose = std::move(dispose);
    return !closed;
  }
  // Call it once for each place, since erasing the entry makes the iterator invalid.
  void Leave(Place place) {
    Open left{};  // destroyed outside the lock
    const std::lock_guard lock(monitor);
    longLived -= place->isLongLived;
    left = std::move(*place);
    open.erase(place);
    // An open gate may be empty many times. Only a closed one stays empty, so idle must not
    // complete earlier.
    if (closed && open.empty()) idle.TrySucceed();
    monitor.WakeAll();
  }
  // Returns the number of calls still open, not whether the condition was met. The condition runs
  // under the lock and should look only at its two arguments.
  int WaitUntil(const Condition& condition, double seconds) {
    using Clock = std::chrono::steady_clock;  // the game's clock may stand still at the end
    const Clock::time_point begun = Clock::now();
    const std::lock_guard lock(monitor);
    while (!condition(static_cast<int>(open.size()), longLived)) {
      // Each wake-up shortens the rest: of 5 seconds, 3 are left after a wake-up at 2. With 0
      // seconds the condition is checked once, without waiting.
      const double left = seconds - std::chrono::duration<double>(Clock::now() - begun).count();
      if (left <= 0) break;
      monitor.Wait(left);
    }
    return static_cast<int>(open.size());
  }
  // Returns what went wrong. If a call cannot be cancelled, the other calls still are.
  std::exception_ptr Close() {
    // Copied, so that the calls are cancelled without the lock. A cancelled call may end at once
    // and run Leave, which locks the monitor and changes the list.
    std::vector<std::function<void()>> calls;
    {
      const std::lock_guard lock(monitor);
      closed = true;
      for (const Open& one : open) {
        if (one.dispose) calls.push_back(one.dispose);
      }
      // Without open calls no Leave will follow, so idle has to complete here.
      if (open.empty()) idle.TrySucceed();
    }
    std::vector<std::exception_ptr> failures;
    for (const auto& dispose : calls) {
      try {
        dispose();
      } catch (...) {
        failures.push_back(std::current_exception());
      }
    }
    if (failures.empty()) return nullptr;
    return std::make_exception_ptr(base::AggregateError("Some calls could not be cancelled.", std::move(failures)));
  }

  const std::string refusal;
  base::Monitor monitor;
  std::list<Open> open;
  int longLived = 0;
  bool closed = false;
  const base::SharedCompletion<> idle;
};

class InFlightRequestGate::Link : public ICallInvoker {
 public:
  Link(std::shared_ptr<State> state, std::shared_ptr<ICallInvoker> next)
      : state_(std::move(state)), next_(std::move(next)) {}

  std::shared_ptr<ICall> Start(CallContext context, Message request) override {
    // Comes first, because it takes the mark out of the context before the context is moved on.
    // Throws Cancelled if the gate is closed.
    const auto place = Enter(context);
    return Watch(place, [&] { return next_->Start(std::move(context), std::move(request)); }, &ICall::ResponseAsync);
  }
  std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) override {
    const auto place = Enter(context);
    return Watch(place, [&] { return next_->StartDuplex(std::move(context)); }, &IDuplexCall::EndedAsync);
  }

 private:
  State::Place Enter(CallContext& context) {
    const auto place = state_->Enter(TakeLongLivedMark(context.metadata));
    if (!place) throw base::Cancelled({}, state_->refusal);
    return *place;
  }
  // Serves both kinds of calls; `ended` names the method whose task marks the end of the call.
  template <class Start, class Ended>
  std::invoke_result_t<Start> Watch(State::Place place, Start start, Ended ended) {
    std::invoke_result_t<Start> call;
    try {
      call = start();
    } catch (...) {
      // Otherwise the place would stay in the list for good, and the task of CloseAsync would
      // never end.
      state_->Leave(place);  // a later step has refused the call
      throw;
    }
    // Must come before WhenEnded, whose callback erases the place that Keep writes to. A call
    // disposed here still leaves through that callback.
    if (!state_->Keep(place, [call] { call->Dispose(); })) call->Dispose();
    ((*call).*ended)().WhenEnded([state = state_, place] { state->Leave(place); });
    return call;
  }

  const std::shared_ptr<State> state_;
  const std::shared_ptr<ICallInvoker> next_;
};

InFlightRequestGate::InFlightRequestGate(std::string refusal) : state_(std::make_shared<State>(std::move(refusal))) {}

InFlightRequestGate& InFlightRequestGate::Process() {
  // Never destroyed, since calls may still run while the program exits.
  static InFlightRequestGate& gate = *new InFlightRequestGate("The app is quitting; no new Nakama request is sent.");
  return gate;
}

std::shared_ptr<ICallInvoker> InFlightRequestGate::Guard(std::shared_ptr<ICallInvoker> next) {
  return std::make_shared<Link>(state_, std::move(next));
}

bool InFlightRequestGate::HasOpenLongLived() const {
  const std::lock_guard lock(state_->monitor);
  return state_->longLived > 0;
}

// A failed cancellation is only logged. The task ends when the last call has left, or at once if
// none is open.
base::SharedTask<> InFlightRequestGate::CloseAsync() {
  if (const std::exception_ptr failure = state_->Close()) {
    NakamaLogger::Server().Exception(failure, "Closing the connection");
  }
  return state_->idle.Task();
}

int InFlightRequestGate::WaitUntil(const Condition& condition, double seconds) const {
  return state_->WaitUntil(condition, seconds);
}
void InFlightRequestGate::WaitForShortRequests(double seconds) const {
  // With 3 open calls, 1 of them long-lived, this waits until the other 2 have ended. The gate
  // stays open, so calls that start meanwhile count too.
  WaitUntil([](int inFlight, int longLived) { return inFlight == longLived; }, seconds);
}

DrainOutcome InFlightRequestGate::CloseAndCancel(double seconds) {
  // Closed before the wait, so that no new call can raise the number again.
  const std::exception_ptr failure = state_->Close();
  const int alive = WaitUntil([](int inFlight, int) { return inFlight == 0; }, seconds);
  return {.StillAlive = alive, .CancelError = failure};
}

}  // namespace server
