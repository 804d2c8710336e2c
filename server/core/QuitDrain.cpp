/*
 * Closes the network when the program ends, in a fixed order and with limited waits. The engine's
 * quitting notification and the quit event of the life-cycle service may come in either order, so
 * a flag set by the event tells OnQuitting whether to drain at once or after the event. Both ways
 * lead to Run, which drains once and logs a problem instead of throwing it. The shared state is
 * static and has no lock.
 */
#include "server/core/QuitDrain.h"

#include <chrono>
#include <thread>

#include "base/Errors.h"
#include "base/Time.h"
#include "engine/platform/AppEvents.h"
#include "server/core/NakamaQuitWork.h"
#include "server/core/calls/InFlightRequestGate.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

void QuitDrain::Listen() {
  if (!std::exchange(isListening_, true)) engine::AppEvents::Quit.Add([] { OnQuitting(); });
}

void QuitDrain::Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle) {
  if (!lifecycle || lifecycle_ == lifecycle.get()) return;
  // Without this, the quit event of the replaced service would still set the flag.
  if (lifecycle_) lifecycle_->OnApplicationQuitEvent.Remove(onQuit_);
  lifecycle_ = lifecycle.get();
  onQuit_ = lifecycle->OnApplicationQuitEvent.Add([] { hasLifecycleQuit_ = true; });
}

// Called when the program ends. The life-cycle service handles the same event, before or after this function.
void QuitDrain::OnQuitting() {
  const sdk::LogCategory& log = NakamaLogger::Server();
  if (hasLifecycleQuit_) {
    log.Info("Nakama quit: the application-quit event came first; draining at the quitting notification.");
  } else if (!lifecycle_) {
    log.Info("Nakama quit: no life-cycle service; draining at the quitting notification.");
  } else {
    log.Info("Nakama quit: the quitting notification came first; draining after the application-quit event.");
    lifecycle_->OnApplicationQuitEvent.Add([] { Run(); });
    return;
  }
  Run();
}

void QuitDrain::Run() {
  if (std::exchange(isDone_, true)) return;
  std::string problem;
  try {
    problem = DrainRequests();
  } catch (...) {
    problem = "drain failed: " + base::Describe(std::current_exception());
  }
  if (!problem.empty()) NakamaLogger::Server().Warn("Nakama quit shutdown: {}", problem);
}

std::string QuitDrain::DrainRequests() {
  const double start = base::Uptime();
  InFlightRequestGate& gate = InFlightRequestGate::Process();
  const bool isWorkDone = NakamaQuitWork::WaitForPending(FinishTimeout);
  // Both waits share one limit: if the pending work took 0.2 s, 0.1 s is left for the requests,
  // and after 0.3 s nothing is left.
  gate.WaitForShortRequests(std::max(FinishTimeout - (base::Uptime() - start), 0.0));
  if (gate.HasOpenLongLived()) std::this_thread::sleep_for(std::chrono::duration<double>(StreamWriteGrace));
  NakamaQuitWork::MarkNetworkClosed();
  const DrainOutcome outcome = gate.CloseAndCancel(CancelTimeout);
  // One problem is reported at most: a failed cancellation comes before responses that are still
  // alive, and these come before an unfinished flush.
  if (outcome.CancelError) return "cancelling failed: " + base::Describe(outcome.CancelError);
  if (outcome.StillAlive > 0) return base::Format("{} response(s) still not released", outcome.StillAlive);
  return isWorkDone ? "" : "the quit-time storage flush did not finish in time";
}

}  // namespace server
